// Prints a white base in two colours through a mask: red = _Color2, green = trim, blue = the dark inside.
mix Transparent
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex, _AlphaTex;
uniform vec4 _Color1, _Color2;
in vec2 place;
out vec4 color;

void main() {
    const vec3 night = vec3(27, 26, 58) / 255.0, chalk = vec3(255, 246, 228) / 255.0, inside = vec3(15, 15, 40) / 255.0;
    vec4 base = texture(_MainTex, place);
    vec3 mask = texture(_AlphaTex, place).rgb;
    vec3 trim = dot(_Color1.rgb, vec3(0.3, 0.55, 0.15)) < 0.27 ? chalk : night;
    vec3 second = _Color2.a > 0.0 ? _Color2.rgb : _Color1.rgb;
    vec3 ink = mix(mix(mix(_Color1.rgb, second, mask.r), trim, mask.g), inside, mask.b);
    color = vec4(ink * base.rgb, base.a);
}
