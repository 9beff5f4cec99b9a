// A banner: two colours through the mask _BgTex, or a nation's flag; on it a slogan, and beside that a flag.
queue 2250
#vertex
#include "Cloth"
uniform vec3 _BgColor1, _BgColor2;
flat out vec3 first, second, letters, hem;

void main() {
    Hang();
    first = Printed(_BgColor1, true);
    second = Printed(_BgColor2, true);
    hem = ChalkInk;
    if (first == second) {   // it would vanish in a stand of the same ink: that goes into the hem
        hem = first;
        first = second = ChalkInk;
    }
    letters = Brightness(first) > 0.3 ? NightInk : ChalkInk;
}

#fragment
#include "Stadium"
uniform sampler2D _BgTex, _FlagTex, _SloganTex, _BumpMap;
uniform vec4 _SloganST;   // the slogan's share of the banner, before it grows to fill it
uniform vec3 _FlagColor1, _FlagColor2;
uniform float _OneInk;    // the slogan has no rim: all of it is letters
uniform float _ShowFlag, _ShowSlogan, _NationFlag, _NationFlagBg, _SloganOffsetX;
in vec2 place;
flat in vec2 size, light;
flat in vec3 first, second, letters, hem;
out vec4 color;

float Inside(vec2 at) {
    return step(abs(at.x - 0.5), 0.5) * step(abs(at.y - 0.5), 0.5);
}

void main() {
    vec3 back = texture(_BgTex, place).rgb;
    vec3 c = mix(mix(first, second, back.r), back, _NationFlagBg);

    vec2 onFlag = (place - vec2(0.04, 0.16)) / vec2(0.25, 0.68);
    vec3 flag = texture(_FlagTex, onFlag).rgb;
    c = mix(c, mix(mix(_FlagColor1, _FlagColor2, flag.r), flag, _NationFlag), _ShowFlag * Inside(onFlag));

    // Letters are white with a dark rim. They stand on a plate of the first colour, clear of the pattern.
    vec2 share = max(_SloganST.xy, 0.001);
    share *= min((0.9 - 2.0 * _SloganOffsetX) / share.x, 1.0 / share.y);
    vec2 onSlogan = (place - vec2(0.5 + _SloganOffsetX, 0.5)) / share + 0.5;
    vec4 words = texture(_SloganTex, onSlogan, -0.5);
    c = mix(c, mix(first, letters, mix(words.g, words.a, _OneInk)), _ShowSlogan * Inside(onSlogan));

    vec2 fromEdge = (0.5 - abs(place - 0.5)) * size;
    if (min(fromEdge.x, fromEdge.y) < 0.07) c = hem;
    if (texture(_BumpMap, place).r < 0.35) c = mix(c, NightInk, 0.12);
    color = vec4(Lit(c, light), 1);
}
