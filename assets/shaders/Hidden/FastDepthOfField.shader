// DOF_MIPMAP_GENERATION copies the frame into the working picture. Else that is read back, the blurrier the
// farther a pixel lies behind the focus; DOF_DEBUG shows how far. What is nearer stays sharp: a soft scorer or
// soft grass at the picture's foot would only look like a fault.
mix Transparent
sides Both
depth None
#vertex
#include "Picture"
#fragment
uniform sampler2D _MainTex, _CameraDepthTexture;
uniform vec2 _UVScale;
uniform float _FocusDistance, _FocusRange, _MaxTexLOD;
uniform vec3 clipPlanes;   // near, far, and the eye's height over the grass
uniform vec3 rayFall;      // m that a ray falls in 1 m of depth: for each unit of place.x and place.y, and at 0, 0
in vec2 place;
out vec4 color;

void main() {
#ifdef DOF_MIPMAP_GENERATION
    color = vec4(texture(_MainTex, place * _UVScale).rgb, 1);
#else
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    float stored = texelFetch(_CameraDepthTexture, pixel, 0).r;
    float depth = clipPlanes.x * clipPlanes.y / mix(clipPlanes.y, clipPlanes.x, stored);
    depth = min(depth, clipPlanes.z / max(dot(rayFall, vec3(place, 1)), 1e-5));   // grass writes none
    float blur = clamp((depth - _FocusDistance - _FocusRange) / (3.0 * _FocusRange), 0.0, 1.0);
#ifdef DOF_DEBUG
    color = vec4(vec3(blur), 1);
#else
    // Over the sharp frame. Fading in hides the steps between the levels.
    color = vec4(textureLod(_MainTex, place * _UVScale, blur * _MaxTexLOD).rgb, 1) * min(2.0 * blur, 1.0);
#endif
#endif
}
