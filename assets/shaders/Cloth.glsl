// The vertex stage of a sheet that hangs in a stand and stirs a little. Its mesh is 1 x 1; the object gives the size.
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform float time;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
out vec2 place;
flat out vec2 size, light;

void Hang() {
    vec4 world = toWorld * vec4(position, 1);
    world.y += sin(floor(time * 8.0) * 0.3 + uv.x * 4.0 + toWorld[3].z) * 0.035;
    place = uv;
    size = vec2(length(toWorld[0].xyz), length(toWorld[1].xyz));
    light = sqrt(LightBeside(toWorld[3].xyz));   // cloth catches the floodlights
    gl_Position = worldToClip * world;
}
