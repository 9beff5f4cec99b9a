// A great sheet: a square picture on Chalk, before a band in the hosts' ink.
queue 2250
#vertex
#include "Cloth"
uniform vec3 _Color;
flat out vec3 hosts;

void main() {
    Hang();
    hosts = Printed(_Color, true);
}

#fragment
#include "Stadium"
uniform sampler2D _MainTex;
in vec2 place;
flat in vec2 size, light;
flat in vec3 hosts;
out vec4 color;

void main() {
    vec2 at = (place - 0.5) * size, onPicture = at / (min(size.x, size.y) * 0.86) + 0.5;
    vec4 picture = texture(_MainTex, onPicture, -0.5) * step(max(abs(onPicture.x - 0.5), abs(onPicture.y - 0.5)), 0.5);
    vec2 fromEdge = size * 0.5 - abs(at);
    float aside = abs(at.y - at.x / 7.0) / size.y;
    bool isBand = (aside < 0.15 || abs(aside - 0.21) < 0.02) && fromEdge.x > 0.14;
    color = vec4(Lit((isBand ? hosts : ChalkInk) * (1.0 - picture.a) + picture.rgb, light), 1);
}
