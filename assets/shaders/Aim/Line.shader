// Paint on the grass, _Width metres wide; far away it keeps a pixel and a half. With DOTTED in dashes.
mix Transparent
sides Both
depth None
queue 1300
reach 1
#vertex
uniform mat4 toWorld, worldToClip;
uniform vec2 pictureSize;
uniform float _Width;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
out vec4 place;   // on the grass; metres along, -1 to 1 across

void main() {
    vec3 at = (toWorld * vec4(position, 1)).xyz, side = normalize(mat3(toWorld) * normal);
    vec4 middle = worldToClip * vec4(at, 1), beside = worldToClip * vec4(at + side * 0.1, 1);
    float wide = _Width / 2.0;
    if (min(middle.w, beside.w) > 0.1) {
        float pixelsPerMetre = length((beside.xy / beside.w - middle.xy / middle.w) * pictureSize) * 5.0;
        wide = min(max(wide, 0.75 / pixelsPerMetre) + 0.5 / pixelsPerMetre, 0.6);
    }
    at += side * wide * uv.y;
    place = vec4(at.xz, uv);
    gl_Position = worldToClip * vec4(at, 1);
}

#fragment
#include "Aim/Boards"
uniform vec4 _Color;
in vec4 place;
out vec4 color;

void main() {
    float covered = clamp((1.0 - abs(place.w)) / fwidth(place.w), 0.0, 1.0);
    if (any(greaterThan(abs(place.xy), boards))) covered = 0.0;
#ifdef DOTTED
    covered *= step(fract(place.z / 0.8), 0.55);
#endif
    color = vec4(_Color.rgb, 1) * covered * _Color.a;
}
