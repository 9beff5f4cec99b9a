// Anything solid in two tones: _MainTex times the colour of its corners, times _Color with TINTED; with
// SNOW_TINTED only in the SNOW.
#vertex
uniform mat4 toWorld, worldToClip;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
out vec3 direction, tint;
out vec2 place, front;
#ifdef VERTEX_ALPHA_OFFSET
out float mark;
#endif

void main() {
#ifdef VERTEX_ALPHA_OFFSET
    mark = color.a;
#endif
    direction = mat3(toWorld) * normal;
    place = uv;
    front = position.xy;
    tint = color.rgb;
    gl_Position = worldToClip * toWorld * vec4(position, 1);
}

#fragment
#include "Inks"
#include "Crumble"
uniform sampler2D _MainTex;
uniform vec3 sun, _Color;
uniform float _SingledOut;   // marks it for Cutscene/Rewind
in vec3 direction, tint;
in vec2 place, front;
#ifdef MARKED
uniform sampler2D _Detail;
uniform vec4 _DetailDimension;   // middle and size on the model's front, metres
uniform vec3 _DetailColor;
#endif
out vec4 color;

void main() {
    Crumble();
    vec3 c = texture(_MainTex, place).rgb * tint;
#if defined(TINTED) || defined(SNOW_TINTED) && defined(SNOW)
    c *= _Color;
#endif
#ifdef MARKED
    vec2 onMark = (front - _DetailDimension.xy) / _DetailDimension.zw + 0.5;
    if (onMark == clamp(onMark, 0.0, 1.0)) c = mix(c, _DetailColor, texture(_Detail, onMark).a);
#endif
    color = vec4(Printed(c, dot(normalize(direction), sun) > 0.1), 1.0 - _SingledOut);
}
