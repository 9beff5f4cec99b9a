// A hair's picture in its colours: red = dark strands, green = highlights.
uniform vec3 _Color, _DarkColor, _SpecColor;
uniform float _AlphaCutoff, _VertexAlphaOffset;

vec4 TintedHair(vec4 picture) {
    if (picture.a + _VertexAlphaOffset < _AlphaCutoff) discard;
    return vec4(mix(mix(_Color, _DarkColor, picture.r), _SpecColor, picture.g), 1);
}
