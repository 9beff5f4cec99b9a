// With VERTEX_ALPHA_OFFSET a surface crumbles into dots round its marked corners: whole at an offset of 1, gone
// at -1. See VertexFadeEffect. The vertex stage hands on a corner's alpha as `mark`.
#ifdef VERTEX_ALPHA_OFFSET
uniform float _VertexAlphaOffset;
in float mark;

void Crumble() {
    if (sqrt(max(mark, 0.0)) * 2.0 + _VertexAlphaOffset < 1.0 || _VertexAlphaOffset <= -1.0) discard;
}
#else
void Crumble() {}
#endif
