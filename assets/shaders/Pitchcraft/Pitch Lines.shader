// Lines are pairs of corners on their middle. Far ones stay a pixel wide, so that they never break, and turn paler.
mix Transparent
sides Both
depth None
queue 1200
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec3 _LineColor, _LineInk, pictureSize;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;   // to the corner's side; none for a spot
out vec4 paint;

void main() {
    vec3 at = (toWorld * vec4(position, 1)).xyz;
    vec4 middle = worldToClip * vec4(at, 1);
    vec4 beside = middle + worldToClip * vec4(normal * 0.1, 0), ahead = middle + worldToClip * vec4(normal.z, 0, -normal.x, 0) * 0.1;
    float wide = 0.06;
    if (min(middle.w, min(beside.w, ahead.w)) > 0.1 && normal != vec3(0)) {
        vec2 across = (beside.xy / beside.w - middle.xy / middle.w) * pictureSize.xy * 5.0;   // pixels a metre
        vec2 along = normalize((ahead.xy / ahead.w - middle.xy / middle.w) * pictureSize.xy);
        wide = clamp(0.55 / abs(across.x * along.y - across.y * along.x), 0.06, 1.2);
    }
#ifdef SNOW
    vec3 ink = vec3(30, 145, 89) / 255.0;
#else
    vec3 ink = _LineInk;
#endif
    paint = vec4(ink * _LineColor / 0.7804, 1) * min(1.0, 0.06 / wide + 0.35);
    gl_Position = worldToClip * vec4(at + normal * wide, 1);
}

#fragment
in vec4 paint;
out vec4 color;

void main() {
    color = paint;
}
