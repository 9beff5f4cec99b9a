// The format tells how numbers are unpacked. Each table here is that rule turned round.

#include "game/avatar/compression/AstcTables.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

namespace ASTCEncoder {
namespace {

using AstcTable = std::vector<int>;

// Builds the lookup tables for encoding ASTC blocks by running the unpacking rules over their
// possible inputs. Packings turns digit groups into packed bits, Unquantised turns codes into
// bytes, and Quantised searches the latter backwards. InFours then lays each table out as vectors
// for the shader. Bit fields are cut out by this helper: BitsOf(22, 1, 2) shifts 10110 to 1011 and
// keeps the lowest two bits, 3.
constexpr int BitsOf(int value, int lowest, int count = 1) {
    return value >> lowest & ((1 << count) - 1);
}

/// Five digits of base 3, the first the lowest.
int UnpackTrits(int packed) {
    int low = BitsOf(packed, 0, 5), fourth = BitsOf(packed, 5, 2), fifth = BitsOf(packed, 7);
    // Three set bits here mark the case where the last two digits are both 2. The bits they would
    // have used then carry the upper part of `low`.
    if (BitsOf(packed, 2, 3) == 7) {
        low = BitsOf(packed, 5, 3) << 2 | BitsOf(packed, 0, 2);
        fourth = fifth = 2;
    } else if (fourth == 3) {
        // 3 is no digit of base 3, so it serves as a mark: the fifth digit is 2 and its bit holds
        // the fourth. Packed 96 has low 0 and fourth 3, which gives 0 + 27 * 0 + 81 * 2 = 162.
        fourth = fifth, fifth = 2;
    }
    const int firstThree = BitsOf(low, 0, 2) == 3 ? 18 + 3 * BitsOf(low, 4) + std::min(BitsOf(low, 2, 2), 2)
                           : BitsOf(low, 2, 2) == 3
                               ? 24 + BitsOf(low, 0, 2)
                               : 9 * BitsOf(low, 4) + 3 * BitsOf(low, 2, 2) + BitsOf(low, 0, 2);
    return firstThree + 27 * fourth + 81 * fifth;
}

/// Three digits of base 5.
int UnpackQuints(int packed) {
    int low = BitsOf(packed, 0, 5), third = BitsOf(packed, 5, 2);
    if (BitsOf(packed, 1, 2) == 3) {
        // The first two digits are both 4, which makes 4 + 5 * 4 = 24. Packed 7 has its lowest bit
        // set, so the third is 4 too, and the result is 24 + 100 = 124, the highest group.
        if (third == 0) return 24 + 25 * (BitsOf(packed, 0) ? 4 : BitsOf(packed, 3, 2));
        // `third` is 1 to 3 here, so its inverted bits are 2 to 0 and the lowest three bits of
        // `low` stay within 0 to 5, the values the last step can read.
        low = BitsOf(packed, 3, 2) << 3 | (~third & 3) << 1 | BitsOf(packed, 0);
        third = 4;
    }
    const int firstTwo =
        BitsOf(low, 0, 3) == 5 ? 20 + BitsOf(low, 3, 2) : 5 * BitsOf(low, 3, 2) + BitsOf(low, 0, 3);
    return firstTwo + 25 * third;
}

/// Of two ways to pack the same digits the lower counts: a group that is cut short loses only zeros.
AstcTable Packings(int combinations, int packings, int (*unpack)(int)) {
    AstcTable table(combinations);
    // Runs downwards so that the lowest packing is written last and stays. 256 trit packings share
    // 243 places.
    for (int packed = packings - 1; packed >= 0; --packed) table[unpack(packed)] = packed;
    return table;
}

/// The byte that each of 24 or 80 codes stands for.
AstcTable Unquantised(int levels) {
    AstcTable table;
    for (int code = 0; code < levels; ++code) {
        // Odd codes mirror the even code below them. Of 24 levels, code 2 has upper 1 and value
        // 133, which gives byte 33; code 3 flips the bits and gives 222, which is 255 - 33.
        const int mirror = code & 1 ? 0x1ff : 0, upper = BitsOf(code, 1, levels == 24 ? 2 : 3);
        const int value = levels == 24 ? (code >> 3) * 44 + (upper << 7 | upper << 2 | upper)
                                       : (code >> 4) * 13 + (upper << 6 | upper >> 1);
        table.push_back((mirror & 0x80) | (value ^ mirror) >> 2);
    }
    return table;
}

/// The nearest code for each byte.
AstcTable Quantised(int levels) {
    const AstcTable bytes = Unquantised(levels);
    AstcTable table(256);
    for (int byte = 0; byte < 256; ++byte)
        for (int code = 0; code < levels; ++code)
            if (std::abs(bytes[code] - byte) < std::abs(bytes[table[byte]] - byte)) table[byte] = code;
    return table;
}

std::vector<rt::Vec4> InFours(AstcTable table) {
    // Fills the last vector with zeros: 125 entries become 128, or 32 vectors.
    table.resize((table.size() + 3) / 4 * 4);
    // With the half added, cutting off the fraction gives the right whole number even if the float
    // arrives slightly low.
    const auto at = [&](size_t place) { return static_cast<float>(table[place]) + 0.5f; };
    std::vector<rt::Vec4> vectors;
    for (size_t i = 0; i < table.size(); i += 4) vectors.push_back({at(i), at(i + 1), at(i + 2), at(i + 3)});
    return vectors;
}

}   // namespace

void SetAstcTables(rt::ShaderValues& values) {
    // Built at the first call and shared by later ones, as the tables depend on nothing but the
    // format.
    static const auto s_IntegerFromQuints = InFours(Packings(125, 128, UnpackQuints)),
                      s_IntegerFromTrits = InFours(Packings(243, 256, UnpackTrits)),
                      s_ColorQuantTable = InFours(Quantised(80)),
                      s_ColorQuantTable24 = InFours(Quantised(24)),
                      s_ColorUnquantTable24 = InFours(Unquantised(24));
    values.SetVectors("integer_from_quints", s_IntegerFromQuints);
    values.SetVectors("color_quant_table", s_ColorQuantTable);
    values.SetVectors("integer_from_trits", s_IntegerFromTrits);
    values.SetVectors("color_quant_table_24", s_ColorQuantTable24);
    values.SetVectors("color_unquant_table_24", s_ColorUnquantTable24);
}

}   // namespace ASTCEncoder
