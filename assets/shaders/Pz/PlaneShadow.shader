// Lays a mesh flat on the ground, away from a light. It is opaque, so shadows that cross do not darken.
// The +z of a light's direction is turned towards the sun. With THREE_LIGHTS each copy of the mesh takes one of
// _LightDir1 to _LightDir3.
// The faces that the light falls on cover all of it. The pitch's lines and the marks lie on top.
depth None
queue 1190
reach 4
#vertex
uniform mat4 toWorld, worldToClip;
uniform vec3 sun, _LightDir, _LightDir1, _LightDir2, _LightDir3, grassInk, shadowInk;
uniform vec4 _ShadowColor;
uniform float _ShadowY, _ShadowFalloff, _ShadowHFalloff;
layout(location = 0) in vec3 position;
flat out vec3 ink;
#ifdef VERTEX_ALPHA_OFFSET
layout(location = 3) in vec4 corner;
out float mark;
#endif

void main() {
#ifdef VERTEX_ALPHA_OFFSET
    mark = corner.a;
#endif
#ifdef THREE_LIGHTS
    vec3 light = gl_InstanceID == 0 ? _LightDir1 : gl_InstanceID == 1 ? _LightDir2 : _LightDir3;
#else
    vec3 light = _LightDir;
#endif
    vec2 ahead = normalize(sun.xz + vec2(1e-5, 0));
    vec2 slide = (vec2(ahead.y, -ahead.x) * light.x + ahead * light.z) / max(light.y, 0.01) * (1.0 + 2.4 * _ShadowFalloff);
    vec3 at = (toWorld * vec4(position, 1)).xyz;
    // Three shadows would fill the pitch: the more they fall off, the shorter they are.
    at.xz -= slide * max(at.y - _ShadowY, 0.0) / sqrt(max(_ShadowHFalloff, 1.0));
    gl_Position = light.y > 0.0 ? worldToClip * vec4(at.x, _ShadowY, at.z, 1) : vec4(2, 2, 2, 1);

    bool knowsGround = grassInk != vec3(0);
    vec3 grass = knowsGround ? grassInk : vec3(30, 145, 89) / 255.0;
    vec3 shade = knowsGround ? shadowInk : vec3(14, 79, 63) / 255.0;
    ink = mix(grass, shade + _ShadowColor.rgb, sqrt(min(_ShadowColor.a / 0.753, 1.0)));
}

#fragment
#include "Crumble"
uniform float marksLawn;   // 1 while Cutscene/Rewind has to know that it lies on the lawn
flat in vec3 ink;
out vec4 color;

void main() {
    Crumble();
    color = vec4(ink, mix(1.0, 0.625, marksLawn));
}
