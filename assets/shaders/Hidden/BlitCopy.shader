// A picture as it is.
mix Transparent
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex;
in vec2 place;
out vec4 color;

void main() { color = texture(_MainTex, place); }
