// A board. Its picture is a mask on Night: red prints Chalk, green the hosts' ink. _FadeOffset, from 0 to 2, wipes
// it in along the slope.
queue 2200
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec4 _MainTexTiling;
uniform vec3 _Color;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
out vec3 place;
flat out vec3 hosts;

void main() {
    place = vec3(uv * _MainTexTiling.xy + _MainTexTiling.zw, 0.1 + uv.x * 1.8 - uv.y * 0.03);
    hosts = Printed(_Color, true);
    hosts = mix(hosts, ChalkInk, clamp((0.24 - Brightness(hosts)) * 2.2, 0.0, 0.35));   // must read on Night
    gl_Position = worldToClip * toWorld * vec4(position, 1);
}

#fragment
uniform sampler2D _MainTex;
uniform float _FadeOffset, _OwnColors;
in vec3 place;
flat in vec3 hosts;
out vec4 color;

void main() {
    const vec3 night = vec3(27, 26, 58) / 255.0, chalk = vec3(255, 246, 228) / 255.0;
    vec3 mask = texture(_MainTex, place.xy, -0.7).rgb * step(place.z, _FadeOffset);
    color = vec4(mix(mix(mix(night, hosts, mask.g), chalk, mask.r), mask, _OwnColors), 1);
}
