// One level of a picture, texel for texel. Where the target is larger, the picture's edge goes on.
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex;
uniform int _SourceMip, _FlipY;
uniform vec4 _ReadbackScale;
in vec2 place;
out vec4 color;

void main() {
    vec2 uv = min(place * _ReadbackScale.xy, 1.0 - _ReadbackScale.zw);
    if (_FlipY == 1) uv.y = 1.0 - uv.y;
    color = texelFetch(_MainTex, ivec2(uv * 0.5 / _ReadbackScale.zw), _SourceMip);
}
