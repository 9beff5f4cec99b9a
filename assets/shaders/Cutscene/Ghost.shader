// An after-image of _MainTex times _Color. Nothing is blended: alpha thins it to slanted lines.
#vertex
#include "Picture"
#fragment
#include "Tiled"
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 place;
out vec4 color;

void main() {
    if (fract((gl_FragCoord.y - gl_FragCoord.x / 7.0) / 6.0) > 0.7 * _Color.a) discard;
    color = vec4(texture(_MainTex, Tiled(place)).rgb * _Color.rgb, 1);
}
