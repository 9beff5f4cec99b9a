// Nets and fences: lines of one pixel in _Color, which fade where they would close up.
mix Transparent
depth Test
queue 3000
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec4 _Color;
uniform vec3 pictureSize, grassInk;
uniform float _Mesh;   // metres between two threads
layout(location = 0) in vec3 position;
out vec4 paint;

void main() {
    gl_Position = worldToClip * toWorld * vec4(position, 1);
    float lens = length(vec3(worldToClip[0].y, worldToClip[1].y, worldToClip[2].y));
    float pixelsApart = _Mesh * lens * pictureSize.y * 0.5 / max(gl_Position.w, 0.1);
    vec3 ink = Printed(_Color.rgb, true);
    // From afar a net stands before the dark boards; from near, before sand or snow.
    if (min(Brightness(ink), Brightness(grassInk)) > 0.45) ink = mix(ink, SlateInk, 0.75 * smoothstep(10.0, 16.0, pixelsApart));
    paint = vec4(ink, 1) * _Color.a * clamp(pixelsApart * 0.04, 0.14, 0.62);
}

#fragment
in vec4 paint;
out vec4 color;

void main() {
    color = paint;
}
