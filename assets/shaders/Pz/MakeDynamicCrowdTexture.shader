// Prints the sheet of spectators in one tone: the light one of the team's ink or, with _OwnClothes, the dark one
// of the chairs'. Where _ColorMask is black they hold a scarf.
sides Both
depth None
#vertex
#include "Stadium"
uniform mat4 toWorld, worldToClip;
uniform vec4 _TeamColor;
uniform vec3 _ChairColor;
uniform float _OwnClothes;
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
out vec2 place;
flat out vec3 ink, scarf, chair;

void main() {
    vec3 team = (_TeamColor.rgb - 0.1584) / 0.72;   // it arrives brightened
    vec3 tint = _TeamColor.a > 0.0 && IsColorful(Printed(team, true)) ? team : _ChairColor;
    ink = _OwnClothes > 0.0 ? Tone(_ChairColor, 0.86) : Tone(tint, 0.24);
    scarf = Tone(tint, -0.3);
    chair = Tone(_ChairColor, 0.65);
    place = uv;
    gl_Position = worldToClip * toWorld * vec4(position, 1);
}

#fragment
uniform sampler2D _MainTex, _ColorMask, _ChairTex;
in vec2 place;
flat in vec3 ink, scarf, chair;
out vec4 color;

void main() {
    ivec2 texel = ivec2(place * vec2(textureSize(_MainTex, 0)));
    float person = texelFetch(_MainTex, texel, 0).a;
    float seat = texelFetch(_ChairTex, texel & ivec2(31, 63), 0).a;
    color = place.x > 31.0 / 32.0 ? vec4(chair, seat) : vec4(mix(scarf, ink, texelFetch(_ColorMask, texel, 0).r), person);
}
