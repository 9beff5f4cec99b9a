// What stands behind a headline: its letters smeared sideways into one hard shape, in slanted bands of three inks.
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex;
uniform float _BlurWidth, _GlowDensity, _GlowOpacity, _GoalUvScale, _GoalUvBias, _RampStart, _RampMid, _RampEnd;
uniform vec4 _GoalColorStart, _GoalColorMid, _GoalColorEnd;
in vec2 place;
out vec4 color;

void main() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    float lean = (place.y - 0.5) * 0.2 * size.y / size.x;
    float reach = max(_BlurWidth - 0.1 * size.y / size.x, 0.0), covered = 0.0;
    for (int tap = -24; tap <= 24; ++tap)
        for (float height = 0.3; height < 0.75; height += 0.1)   // the first letter's curve must not show at the end
            covered += texture(_MainTex, vec2(place.x - lean + reach * float(tap) / 24.0, height)).a;

    float ramp = (place.x - lean) * _GoalUvScale + _GoalUvBias, edge = fwidth(ramp) * 0.5;
    float first = (_RampStart + _RampMid) * 0.5, second = (_RampMid + _RampEnd) * 0.5;
    vec4 ink = mix(mix(_GoalColorStart, _GoalColorMid, smoothstep(first - edge, first + edge, ramp)), _GoalColorEnd,
                   smoothstep(second - edge, second + edge, ramp));
    color = vec4(ink.rgb, 1) * ink.a * _GlowOpacity * min(covered * _GlowDensity, 1.0);
}
