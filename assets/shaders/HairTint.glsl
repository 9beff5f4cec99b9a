// A hair's picture in its colours: red = dark strands, green = highlights.
uniform vec3 _Color, _DarkColor, _SpecColor;
uniform float _AlphaCutoff;
#ifdef VERTEX_ALPHA_OFFSET
const float thickening = 0.0;   // the offset lets the whole figure crumble now
#else
uniform float _VertexAlphaOffset;
#define thickening _VertexAlphaOffset
#endif

vec4 TintedHair(vec4 picture) {
    if (picture.a + thickening < _AlphaCutoff) discard;
    return vec4(mix(mix(_Color, _DarkColor, picture.r), _SpecColor, picture.g), 1);
}
