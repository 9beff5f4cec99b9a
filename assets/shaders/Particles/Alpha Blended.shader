// A picture times _TintColor.
mix Transparent
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex;
uniform vec4 _TintColor;
in vec2 place;
out vec4 color;

void main() { color = texture(_MainTex, place) * vec4(_TintColor.rgb * _TintColor.a, _TintColor.a); }
