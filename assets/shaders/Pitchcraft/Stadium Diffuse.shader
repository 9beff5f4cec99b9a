// Stands, roofs and scenery: every face one flat tone. With GLOWS it is _Color, whatever the light.
queue 2450
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec3 _Color;
uniform sampler2D lightDirections;   // red, green: towards the light along x and z; blue: 1 less its strength
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 3) in vec4 color;
flat out vec3 ink;

void main() {
    vec4 world = toWorld * vec4(position, 1);
    float darker = 0.0;
#ifndef LOW_DETAIL
    vec3 toLight = texelFetch(lightDirections, ivec2(0), 0).rgb;
    if (dot((mat3(toWorld) * normal).xz, toLight.rg * 2.0 - 1.0) < -0.4) darker = 1.0 - toLight.b;
#endif
#ifdef GLOWS
    ink = _Color;
#else
    ink = Painted(color, _Color, darker, LightBeside(world.xyz));
#endif
    gl_Position = worldToClip * world;
}

#fragment
#include "OneInk"
