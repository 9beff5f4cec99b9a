// A picture turned clockwise by _RAngle degrees within its rectangle.
mix Transparent
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex;
uniform float _RAngle;
in vec2 place;
out vec4 color;

void main() {
    float c = cos(radians(_RAngle)), s = sin(radians(_RAngle));
    color = texture(_MainTex, mat2(c, s, -s, c) * (place - 0.5) + 0.5);
}
