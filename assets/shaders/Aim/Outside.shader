// One coat of _Color on the grass.
mix Transparent
sides Both
depth None
queue 1290
#vertex
uniform mat4 toWorld, worldToClip;
layout(location = 0) in vec3 position;
out vec2 place;

void main() {
    vec4 at = toWorld * vec4(position, 1);
    place = at.xz;
    gl_Position = worldToClip * at;
}

#fragment
#include "Aim/Boards"
uniform vec4 _Color;
in vec2 place;
out vec4 color;

void main() { color = vec4(_Color.rgb, 1) * (all(lessThan(abs(place), boards)) ? _Color.a : 0.0); }
