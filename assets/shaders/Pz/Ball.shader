// The ball: twelve plates of _Color, which show its spin, on Chalk; on Orange in the SNOW.
// PALE is for pictures in blue, which take Chalk for snow.
#vertex
uniform mat4 toWorld, worldToClip;
layout(location = 0) in vec3 position;
out vec3 onBall, direction;

void main() {
    onBall = position;
    direction = mat3(toWorld) * position;
    gl_Position = worldToClip * toWorld * vec4(position, 1);
}

#fragment
#include "Inks"
uniform vec3 sun, _Color;
in vec3 onBall, direction;
out vec4 color;

void main() {
#if defined(PALE)
    const vec3 leather = vec3(0.88, 0.96, 1);
#elif defined(SNOW)
    const vec3 leather = vec3(244, 123, 32) / 255.0;
#else
    const vec3 leather = vec3(255, 246, 228) / 255.0;
#endif
    const float a = 0.5257311, b = 0.8506508;
    const vec3 plates[6] = vec3[](vec3(0, a, b), vec3(0, -a, b), vec3(a, b, 0), vec3(-a, b, 0), vec3(b, 0, a), vec3(b, 0, -a));
    vec3 p = normalize(onBall);
    vec4 near = vec4(-1);   // cosines of the angles to the four nearest plates; each has one opposite
    for (int i = 0; i < 6; ++i) {
        float c = abs(dot(p, plates[i]));
        near.w = max(near.w, min(c, near.z));
        near.z = max(near.z, min(c, near.y));
        near.y = max(near.y, min(c, near.x));
        near.x = max(near.x, c);
    }
    // A plate has a straight edge towards each of its neighbours. Two light fields meet where the third and the
    // fourth plate are equally far.
    bool isPlate = near.y < 0.268 + 0.447 * near.x;
    bool isSeam = !isPlate && near.z - near.w < 0.045;
    color = vec4(Printed(isPlate ? _Color : leather, !isSeam && dot(normalize(direction), sun) > 0.1), 1);
}
