// A flag on a pole along y that somebody swings. Its cloth waves in two tones; _MainTexST picks its cell of an
// atlas and may point beyond it, as into a repeating picture.
queue 2250
reach 3
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec4 _MainTexST;
uniform float _AnimIdx, _AnimSpeed, time;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;   // x below 0: the pole
out vec2 place;
out float fold;
flat out vec3 light;               // z: 1 for the pole

void main() {
    float beat = time * _AnimSpeed * 3.2 + _AnimIdx * 2.1 + toWorld[3].x + toWorld[3].z, free = max(uv.x, 0.0);
    float wave = beat * 2.0 - free * (6.0 + _AnimIdx) + uv.y * 1.5;
    vec3 at = position + vec3(0, sin(wave) * 0.16 - free * 0.25, cos(wave) * 0.3) * free;
    float lean = sin(beat - free) * (0.16 + 0.07 * _AnimIdx);
    at.xy = mat2(cos(lean), sin(lean), -sin(lean), cos(lean)) * at.xy;
    vec4 world = toWorld * vec4(at, 1);
    place = (0.02 + vec2(free, uv.y) * 0.96) * _MainTexST.xy + fract(_MainTexST.zw);
    fold = cos(wave);
    light = vec3(sqrt(LightBeside(toWorld[3].xyz)), step(uv.x, -0.5));
    gl_Position = worldToClip * world;
}

#fragment
#include "Stadium"
uniform sampler2D _MainTex;
in vec2 place;
in float fold;
flat in vec3 light;
out vec4 color;

void main() {
    vec3 c = mix(Printed(texture(_MainTex, place, -0.7).rgb, true), ChalkInk, light.z);
    color = vec4(Lit(fold < -0.45 ? mix(c, NightInk, 0.24) : c, light.xy), 1);
}
