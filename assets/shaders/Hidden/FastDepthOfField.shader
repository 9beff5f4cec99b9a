// DOF_MIPMAP_GENERATION copies the frame into the working picture. DOF_VEIL reads that into a small picture,
// the blurrier and the more opaque the farther a place lies behind the focus; DOF_DEBUG shows how far. Else the
// veil is hung into the frame where the sharp range ends. What is nearer stays sharp: a soft scorer or soft
// grass at the picture's foot would only look like a fault.
mix Transparent
sides Both
depth Test
#vertex
uniform mat4 toWorld, worldToClip;
uniform float veilDepth;   // in clip space
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
out vec2 place;

void main() {
    place = uv;
    gl_Position = vec4((worldToClip * toWorld * vec4(position, 1)).xy, veilDepth, 1);
}

#fragment
uniform sampler2D _MainTex, _CameraDepthTexture;
uniform vec2 _UVScale;
uniform float _FocusDistance, _FocusRange, _MaxTexLOD;
uniform vec3 clipPlanes;   // near, far, and the eye's height over the grass
uniform vec3 rayFall;      // m that a ray falls in 1 m of depth: for each unit of place.x and place.y, and at 0, 0
in vec2 place;
out vec4 color;

void main() {
#if defined(DOF_MIPMAP_GENERATION)
    // With a single read the threads of the net would come and go.
    vec2 at = place * _UVScale, aside = 0.25 * vec2(dFdx(at.x), dFdy(at.y));
    color = vec4(0.5 * (texture(_MainTex, at - aside).rgb + texture(_MainTex, at + aside).rgb), 1);
#elif defined(DOF_VEIL) || defined(DOF_DEBUG)
    float stored = texture(_CameraDepthTexture, place).r;
    float depth = clipPlanes.x * clipPlanes.y / mix(clipPlanes.y, clipPlanes.x, stored);
    depth = min(depth, clipPlanes.z / max(dot(rayFall, vec3(place, 1)), 1e-5));   // grass writes none
    float blur = clamp((depth - _FocusDistance - _FocusRange) / (3.0 * _FocusRange), 0.0, 1.0);
#ifdef DOF_DEBUG
    color = vec4(vec3(blur), 1);
#else
    // The working picture begins at level 1. Fading in hides the steps between the levels.
    color = vec4(textureLod(_MainTex, place * _UVScale, blur * _MaxTexLOD - 1.0).rgb, 1) * min(1.5 * blur, 1.0);
#endif
#else
    color = texture(_MainTex, place);
#endif
}
