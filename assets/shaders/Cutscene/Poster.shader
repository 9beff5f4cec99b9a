// What stands behind a poster's men: sky, crowd and grass in tones of _Color, behind everything. Eight times a
// second each fan moves a little; uv.x is his own number, 0 for what stands still.
sides Both
depth None
queue 1100
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform float time;
uniform vec3 _Color;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
flat out vec3 ink;

void main() {
    ink = Painted(color, _Color, 0.0, vec2(1));
    float move = fract(sin(uv.x * 91.7 + floor(8.0 * time) * 4.13) * 437.5);
    gl_Position = worldToClip * toWorld * vec4(position + vec3(0, uv.x > 0.0 ? 0.1 * move : 0.0, 0), 1);
}

#fragment
#include "OneInk"
