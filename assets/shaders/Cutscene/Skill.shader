// A player who uses a skill: his own picture, and the skill's ink _Color round his outline.
#vertex
uniform mat4 toWorld, worldToClip;
uniform vec3 eye;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
out vec3 direction;
out vec2 place;
out float facing;

void main() {
    vec4 at = toWorld * vec4(position, 1);
    direction = normalize(mat3(toWorld) * normal);
    facing = dot(direction, normalize(eye - at.xyz));
    place = uv;
    gl_Position = worldToClip * at;
}

#fragment
#include "Inks"
#include "Tiled"
uniform sampler2D _MainTex;
uniform vec3 sun, _Color;
in vec3 direction;
in vec2 place;
in float facing;
out vec4 color;

void main() {
    bool isRim = facing < 0.5, isLit = dot(direction, sun) > 0.1;
    color = vec4(Printed(isRim ? _Color : texture(_MainTex, Tiled(place), -1.5).rgb, isRim || isLit), 1);
}
