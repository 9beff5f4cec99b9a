// Tints a hair into its cell of an atlas.
sides Both
depth None
#vertex
#include "Picture"
#fragment
#include "HairTint"
uniform sampler2D _MainTex;
in vec2 place;
out vec4 color;

void main() { color = TintedHair(texture(_MainTex, place)); }
