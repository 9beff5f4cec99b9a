// The picture in four blues, but for what is Sun, and in reds where its alpha is 0: who is singled out. With _HasSun an alpha of a half is printed in Sun. Cut into strips along the poster's slope that slip against each other.
// _Slip: of the strips, of the whole picture, the number of this slip, width by height.
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex;
uniform vec4 _Slip;
uniform float _Blue, _HasSun;
in vec2 place;
out vec4 color;

float Chance(float seed) { return fract(sin(seed * 12.9898 + _Slip.z * 4.1414) * 437.5453) - 0.5; }

float Brightness(vec3 c) { return dot(c, vec3(0.3, 0.59, 0.11)); }

// The lawn has an ink of its own, between light and dark: whoever were printed in it would fade into it.
float Light(vec4 seen) {
    if (abs(seen.a - 0.75) < 0.05) return 0.4;
    if (abs(seen.a - 0.625) < 0.05) return 0.3;   // a shadow on it
    float light = Brightness(seen.rgb);
    return light > 0.375 && light <= 0.5 ? 0.55 : light;
}

void main() {
    float slope = _Slip.w / 7.0;
    float strip = floor((place.y - place.x * slope) * 13.0 + 0.6 * Chance(91.0));
    float slip = Chance(strip);
    slip = step(0.2, abs(slip)) * slip * 0.3 * _Slip.x + 0.02 * _Slip.y * Chance(77.0);
    vec4 seen = texture(_MainTex, place - slip * vec2(1, slope));
    vec3 c = seen.rgb;
    float light = Light(seen);
    vec3 blue = light > 0.74 ? vec3(0.78, 0.87, 0.92)
              : light > 0.5 ? vec3(0.29, 0.52, 0.74)
              : light > 0.375 ? vec3(0.17, 0.31, 0.55)
              : light > 0.2 ? vec3(0.13, 0.14, 0.33) : vec3(0.06, 0.06, 0.3);
    bool isSun = distance(c, vec3(1, 0.753, 0.118)) < 0.1;   // the swipe
    bool isRed = distance(c, vec3(1, 0, 0)) < 0.25;
    float bright = Brightness(c);
    vec3 red = bright > 0.6 ? vec3(1, 0.55, 0.42) : bright > 0.25 ? vec3(0.933, 0.247, 0.141) : vec3(0.549, 0.102, 0.2);
    if (_HasSun > 0.5 && abs(seen.a - 0.5) < 0.05)
        red = bright > 0.6 ? vec3(1, 0.88, 0.55) : bright > 0.25 ? vec3(1, 0.753, 0.118) : vec3(0.85, 0.54, 0.07);
    color = vec4(isSun ? c : isRed ? vec3(0.933, 0.247, 0.141) : mix(c, seen.a < 0.55 ? red : blue, _Blue), 1);
}
