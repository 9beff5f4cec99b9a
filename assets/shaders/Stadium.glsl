// How a ground is printed: tones of one ink, then the light of the day.
#include "Inks"

const vec3 NightInk = vec3(27, 26, 58) / 255.0, ChalkInk = vec3(255, 246, 228) / 255.0, SlateInk = vec3(102, 111, 135) / 255.0;

// Covers 160 x 120 m round the centre spot. White changes nothing; what red lacks goes to Night, what green lacks
// to Slate. Its first texel is the sky's.
uniform sampler2D lightMap;

float Brightness(vec3 ink) {
    return dot(ink * ink, vec3(0.2126, 0.7152, 0.0722));
}

// Chalk, Night and greys are nobody's colour.
bool IsColorful(vec3 ink) {
    return max(ink.r, max(ink.g, ink.b)) - min(ink.r, min(ink.g, ink.b)) > 0.15;
}

// Tone 0 is the ink and 1 its shade; below lies Chalk, beyond lies Night. A light ink would bleach a stand, so it
// reaches its shade early.
vec3 Tone(vec3 tint, float tone) {
    vec3 ink = Printed(tint, true), shade = Printed(tint, false);
    if (tone < 0.0) return mix(ink, ChalkInk, min(-tone, 1.0));
    float shadeAt = Brightness(ink) > 0.4 ? 0.27 : 1.0;
    return tone < shadeAt ? mix(ink, shade, tone / shadeAt) : mix(shade, NightInk, min((tone - shadeAt) * 0.72, 1.0));
}

vec2 LightAt(vec3 world) {
    return textureLod(lightMap, clamp(world.xz / vec2(160, 120) + 0.5, 0.05, 0.95), 0.0).rg;
}

// Of whatever stands round the grass.
vec2 LightBeside(vec3 world) {
    return LightAt(world * 1.25);
}

vec2 SkyLight() {
    return texelFetch(lightMap, ivec2(0), 0).rg;
}

vec3 Lit(vec3 c, vec2 light) {
    return mix(NightInk, mix(SlateInk, c, light.g), light.r);
}

// A corner's colour says by its alpha what it is: 0 a tone of the tint, in red; a half, a colour that shines by
// itself; 1 a colour in the light of the day.
vec3 Painted(vec4 paint, vec3 tint, float darker, vec2 light) {
    if (paint.a < 0.25) return Lit(Tone(tint, paint.r * 2.55 - 0.8 + darker), light);
    return paint.a < 0.75 ? paint.rgb : Lit(paint.rgb, light);
}
