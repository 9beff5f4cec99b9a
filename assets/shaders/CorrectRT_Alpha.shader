// Hands on a figure that was drawn over nothing. No colour may outshine what it covers.
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex;
in vec2 place;
out vec4 color;

void main() {
    vec4 drawn = texture(_MainTex, place);
    color = vec4(min(drawn.rgb, drawn.a), drawn.a);   // multiplied in, as in all textures
}
