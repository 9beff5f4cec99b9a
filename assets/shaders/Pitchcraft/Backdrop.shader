// The floor round a pitch and, with SKY, the walls of the room that a ground stands in. Each face covers what was
// drawn before it, however far away it is.
depth None
queue 1000
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec3 _Color;
layout(location = 0) in vec3 position;
layout(location = 3) in vec4 color;
flat out vec3 ink;

void main() {
    vec4 world = toWorld * vec4(position, 1);
#ifdef SKY
    float lighter = Brightness(Printed(_Color, true)) < 0.1 ? 0.3 : 0.0;   // else it is night at noon
    ink = Painted(color, _Color, -lighter, SkyLight());
#else
    ink = Painted(color, _Color, 0.0, LightBeside(world.xyz));
#endif
    gl_Position = worldToClip * world;
    gl_Position.z = gl_Position.w - 0.2;   // cut 0.1 m before the lens, and never in the distance
}

#fragment
#include "OneInk"
