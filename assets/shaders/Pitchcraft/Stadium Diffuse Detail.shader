// Grass. A cell takes one ink from the pattern, and the grass colours tint it by a fifth of what sets them apart
// from plain dry grass. With TUFTS: blades where _Detail is light, and bare patches where _Dirt is dark.
sides Both
depth None
queue 1100
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform sampler2D _MainTex, _Detail, _Dirt;
uniform vec4 _MainTexTiling, _DetailTiling;
uniform vec3 _Color, _LightColor, _Fresnel_Color, eye;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;   // of a tuft: from its root to this corner
layout(location = 2) in vec2 uv;       // 48 bands of 2.75 m
flat out vec3 ink;

vec3 Texel(sampler2D picture, vec2 place) {
    return texelFetch(picture, ivec2(fract(place) * vec2(textureSize(picture, 0))), 0).rgb;
}

void main() {
    vec4 world = toWorld * vec4(position, 1);
    bool isLightBand = fract(uv.x * 24.0) < 0.5;
    vec3 tint = _Color * (isLightBand ? _LightColor : _Fresnel_Color);
    vec3 plain = (isLightBand ? vec3(144, 166, 100) : vec3(105, 146, 58)) / 255.0 * 0.902;
    vec3 c = Texel(_MainTex, uv * _MainTexTiling.xy);
    vec2 light = LightAt(world.xyz);
#ifdef SNOW
    c = mix(c + (tint - plain) * 0.02, vec3(0.55, 0.62, 0.86), (1.0 - light.r) * 1.5);   // blue by night, not grey
    light.r = 1.0;
#else
    c += (tint - plain) * 0.2;
#endif
#ifdef TUFTS
    bool isPatch = position.y > 0.0;
    float size = isPatch ? step(Texel(_Dirt, uv).r, 0.5)
                         : step(0.5, Texel(_Detail, uv * _DetailTiling.xy).r) * clamp((30.0 - distance(eye, world.xyz)) / 8.0, 0.0, 1.0);
  #ifdef LOW_DETAIL
    size = 0.0;
  #endif
    world.xyz += normal * size;
    c = isPatch ? mix(c, vec3(191, 154, 76) / 255.0, 0.45) : c * 0.86;
#endif
    ink = Lit(c, light);
    gl_Position = worldToClip * world;
}

#fragment
uniform float marksLawn;   // 1 while Cutscene/Rewind has to tell it from a man
flat in vec3 ink;
out vec4 color;

void main() {
    color = vec4(ink, mix(1.0, 0.75, marksLawn));
}
