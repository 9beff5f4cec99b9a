// A hanging cloth with _MainTex on it. Waves of height _Wave run across it; their far slopes are in shade.
sides Both
#vertex
uniform mat4 toWorld, worldToClip;
uniform float time, _Wave;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
out vec2 place;
out float phase;

void main() {
    phase = 9.0 * position.x + 3.5 * position.y - 3.0 * time;
    place = uv;
    vec3 waved = position + vec3(0, 0.35, 1) * (_Wave * sin(phase));
    gl_Position = worldToClip * toWorld * vec4(waved, 1);
}

#fragment
#include "Inks"
#include "Tiled"
uniform sampler2D _MainTex;
uniform float _Wave;
in vec2 place;
in float phase;
out vec4 color;

void main() {
    color = vec4(Printed(texture(_MainTex, Tiled(place), -1.5).rgb, cos(phase) < 1.03 - 6.0 * _Wave), 1);
}
