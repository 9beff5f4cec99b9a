// One block of ASTC 6x6 for each pixel of the target. A flat block is its one colour; any other is two end
// colours and a weight of 2 bits for each texel. That leaves the ends 80 levels, or 24 with alpha.
//
// Software drivers leave a loop early, but never an `if`: so the loops of a flat block have no rounds.
sides Both
depth None
#vertex
layout(location = 0) in vec3 position;
void main() { gl_Position = vec4(position, 1); }

#fragment
uniform sampler2D _CompressSourceTexture;
uniform int _CompressSourceTexture_MipLevel;
uniform vec4 _DestRect, _SourceUVBounds;
uniform vec4 integer_from_quints[32], integer_from_trits[61];
uniform vec4 color_quant_table[64], color_quant_table_24[64], color_unquant_table_24[6];
out uvec4 block;

#define ENTRY(table, place) uint(table[(place) >> 2][(place) & 3u])

vec2 corner, sourceSize;

vec4 Texel(int i) {
    int row = i * 43 >> 8;   // i / 6
    vec2 uv = clamp((corner + vec2(i - 6 * row, row)) * _DestRect.zw, _SourceUVBounds.xy, _SourceUVBounds.zw);
    return texelFetch(_CompressSourceTexture, ivec2(uv * sourceSize), _CompressSourceTexture_MipLevel);
}

uint Quantise(float value, bool hasAlpha) {
    uint byte = uint(clamp(value, 0.0, 1.0) * 255.0 + 0.5);
    return hasAlpha ? ENTRY(color_quant_table_24, byte) : ENTRY(color_quant_table, byte);
}

uint Unquantise(uint code, bool hasAlpha) {
    uint mirror = (code & 1u) * 0x1ffu, upper = code >> 1 & 7u;
    uint of80 = (mirror & 0x80u) | ((code >> 4) * 13u + (upper << 6 | upper >> 1) ^ mirror) >> 2;
    return hasAlpha ? ENTRY(color_unquant_table_24, min(code, 23u)) : of80;
}

uint PackQuints(uvec3 codes) {   // 19 bits
    uvec3 low = codes & 15u, high = codes >> 4;
    uint place = min(high.x + 5u * high.y + 25u * high.z, 124u), q = ENTRY(integer_from_quints, place);
    return low.x | (q & 7u) << 4 | low.y << 7 | (q >> 3 & 3u) << 11 | low.z << 13 | (q >> 5) << 17;
}

uint PackTrits(uvec3 codes, uvec2 more) {   // 23 bits
    uvec3 low = codes & 7u, high = codes >> 3;
    uint place = min(high.x + 3u * high.y + 9u * high.z + 27u * (more.x >> 3) + 81u * (more.y >> 3), 242u);
    uint t = ENTRY(integer_from_trits, place);
    return low.x | (t & 3u) << 3 | low.y << 5 | (t >> 2 & 3u) << 8 | low.z << 10 | (t >> 4 & 1u) << 13 |
           (more.x & 7u) << 14 | (t >> 5 & 3u) << 17 | (more.y & 7u) << 19 | (t >> 7) << 22;
}

uvec4 TwoEnds(vec4 mean, vec4 spread, int texels, bool hasAlpha) {
    // The line that the colours lie along.
    mat4 scatter = mat4(0);
    for (int i = 0; i < texels; ++i) {
        vec4 off = Texel(i) - mean;
        scatter += outerProduct(off, off);
    }
    float widest = max(max(spread.r, spread.g), max(spread.b, spread.a));
    vec4 axis = spread.r == widest ? scatter[0] : spread.g == widest ? scatter[1] : spread.b == widest ? scatter[2] : scatter[3];
    axis = normalize(scatter * normalize(scatter * normalize(axis)));

    float least = 0.0, most = 0.0;
    for (int i = 0; i < texels; ++i) {
        float along = dot(Texel(i) - mean, axis);
        least = min(least, along);
        most = max(most, along);
    }

    // The weights, and the ends that fit them best.
    uvec3 weights = uvec3(0);
    float sum = 0.0, squares = 0.0, steps = 3.0 / (most - least);
    vec4 weighted = vec4(0);
    for (int i = 0; i < texels; ++i) {
        vec4 off = Texel(i) - mean;
        uint weight = uint((dot(off, axis) - least) * steps + 0.5);
        weights |= uvec3(equal(ivec3(i >> 4), ivec3(0, 1, 2))) * (weight << uint(2 * i & 31));
        float share = float(weight * 21u + (weight >> 1)) / 64.0;
        sum += share;
        squares += share * share;
        weighted += off * share;
    }
    vec4 way = weighted / (squares - sum * sum / 36.0), from = mean - way * sum / 36.0;

    uvec4 a = uvec4(0), b = uvec4(0);
    int brighter = 0;
    for (int channel = 0; channel < 4; ++channel) {
        a[channel] = Quantise(from[channel], hasAlpha);
        b[channel] = Quantise(from[channel] + way[channel], hasAlpha);
        if (channel < 3) brighter += int(Unquantise(b[channel], hasAlpha)) - int(Unquantise(a[channel], hasAlpha));
    }
    if (brighter < 0) {   // a darker second end would mean something else
        uvec4 first = a;
        a = b;
        b = first;
        weights ^= uvec3(~0u, ~0u, 255u);
    }

    // From bit 0: the grid of weights, the kind of ends, the ends. The weights run down from bit 127.
    uvec3 head = uvec3(a.r, b.r, a.g);
    uint low = hasAlpha ? PackTrits(head, uvec2(b.g, a.b)) : PackQuints(head);
    uint high = hasAlpha ? PackTrits(uvec3(b.b, a.a, b.a), uvec2(0)) << 8 : PackQuints(uvec3(b.g, a.b, b.b)) << 4;
    uvec3 reversed = bitfieldReverse(weights);
    return uvec4(0x108u | (hasAlpha ? 12u : 8u) << 13 | low << 17, low >> 15 | high | reversed.z, reversed.yx);
}

void main() {
    corner = floor(gl_FragCoord.xy) * 6.0 + 0.5;
    sourceSize = vec2(textureSize(_CompressSourceTexture, _CompressSourceTexture_MipLevel));

    // No filter reaches a block that begins more than a texel beyond the source.
    bool isRead = all(lessThan((corner - 1.0) * _DestRect.zw, vec2(1)));
    vec4 mean = Texel(0), least = mean, most = mean;
    for (int i = 1; i < (isRead ? 36 : 0); ++i) {
        vec4 texel = Texel(i);
        mean += texel;
        least = min(least, texel);
        most = max(most, texel);
    }
    mean /= isRead ? 36.0 : 1.0;

    uvec4 words = uvec4(mean * 255.0 + 0.5) * 257u;
    block = uvec4(0xfffffdfcu, ~0u, words.r | words.g << 16, words.b | words.a << 16);
    int texels = any(greaterThan(most - least, vec4(3.5 / 255.0))) ? 36 : 0;
    if (texels > 0) block = TwoEnds(mean, most - least, texels, least.a < 1.0);
}
