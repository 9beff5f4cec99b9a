// Cuts a figure out: where its picture over blue differs from that over black, the background shone through.
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex, _RGBTex;
in vec2 place;
out vec4 color;

void main() {
    vec3 overBlack = texture(_RGBTex, place).rgb;
    float covered = clamp(1.0 - texture(_MainTex, place).b + overBlack.b, 0.0, 1.0);
    color = vec4(overBlack, covered);   // multiplied in, as in all textures
}
