// The matrix of a corner of moving hair, from the texture that BraidCompute writes.
layout(location = 6) in uvec4 boneIndexes;
layout(location = 7) in vec4 boneWeights;
uniform highp sampler2D _BoneMatrixTex;
uniform vec4 _BoneMatrixTex_TexelSize;
uniform int _BoneMatrixOffset;

mat4 BraidMatrix() {
    int columns = int(_BoneMatrixTex_TexelSize.z) / 2;
    mat3x4 rows = mat3x4(0);
    for (int i = 0; i < 4; ++i) {
        int matrix = _BoneMatrixOffset + int(boneIndexes[i]);
        ivec2 at = 2 * ivec2(matrix % columns, matrix / columns);
        rows += boneWeights[i] * mat3x4(texelFetch(_BoneMatrixTex, at, 0), texelFetch(_BoneMatrixTex, at + ivec2(1, 0), 0),
                                        texelFetch(_BoneMatrixTex, at + ivec2(0, 1), 0));
    }
#ifdef BONE_MATRIX_BYTES
    rows = (rows * 255.0 - 128.0) / 100.0;
#endif
    return mat4(transpose(rows));
}
