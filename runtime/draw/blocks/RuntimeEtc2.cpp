// A block is a number of 64 bits, stored with its highest byte first. Its 16 pixels count column by column.

#include "runtime/draw/blocks/RuntimeEtc2.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstring>
#include <vector>

namespace {

// Channels are plain ints, so the same type holds colours, sums over a block and negative
// differences.
struct Rgb {
    int r = 0, g = 0, b = 0;

    Rgb Each(auto change) const { return {change(r), change(g), change(b)}; }
    Rgb operator+(Rgb other) const { return {r + other.r, g + other.g, b + other.b}; }
    Rgb operator-(Rgb other) const { return {r - other.r, g - other.g, b - other.b}; }
    Rgb operator*(int factor) const { return {r * factor, g * factor, b * factor}; }
    int Square() const { return r * r + g * g + b * b; }
    Rgb Lifted(int by) const {
        return Each([by](int channel) { return std::clamp(channel + by, 0, 255); });
    }
    /// Of a sum of `count` colours: their mean in so many bits a channel.
    Rgb Narrowed(int bits, int count) const {
        // Scales the mean to the largest value of that many bits and rounds to the nearest. Eight
        // pixels of 100 in 5 bits: (800 * 31 + 127 * 8) / 2040 = 12.
        return Each([=](int sum) { return (sum * ((1 << bits) - 1) + 127 * count) / (255 * count); });
    }
    Rgb Widened(int bits) const {
        // Repeats the top bits below, as a decoder does, so that 0 stays 0 and the largest value
        // becomes 255: 12 in 5 bits is 96 + 3 = 99. Needs 4 to 8 bits; fewer would shift by a
        // negative number.
        return Each([bits](int value) { return value << (8 - bits) | value >> (2 * bits - 8); });
    }
    // One number of 12 bits, for storing and for comparing the order of two hues. Each channel
    // must be below 16.
    int Nibbles() const { return r << 8 | g << 4 | b; }
};

using Pixels = std::array<Rgb, 16>;
using Paints = std::array<Rgb, 4>;
using RawBlock = std::array<uint8_t, 64>;   // as in the picture, row by row

struct Coded {
    uint64_t bits = 0;
    // The largest error loses to any real attempt.
    int error = INT_MAX;

    void TakeIfBetter(const Coded& other) {
        // On a tie the earlier one stays. The searches rely on this: an attempt that gave up has
        // an error of at least the limit and is refused, so its unfinished bits never get out.
        if (other.error < error) *this = other;
    }
};

// Widens before shifting, as most fields lie above bit 31. Fields are joined with |, so a value
// must not be negative or wider than its field.
constexpr uint64_t At(int value, int shift) {
    return static_cast<uint64_t>(value) << shift;
}
constexpr uint64_t differential = At(1, 33);
constexpr int distances[] = {3, 6, 11, 16, 23, 32, 41, 64};

/// The newer kinds of block are told by the first channel whose base and difference leave 0 to 31.
uint64_t WithOverflow(uint64_t bits, int byte) {
    // In a channel's byte the upper five bits are the base, the lower three a signed difference.
    // Colours use two bits of each, a and b; the other four are free. If a + b is 4 or more, base
    // 28 + a plus b passes 31: 31 + 1 = 32. Otherwise the difference becomes b - 4 and the sum
    // falls below 0: 1 + 1 - 4 = -2.
    const bool upwards = (bits >> (byte + 3) & 3) + (bits >> byte & 3) >= 4;
    return bits | (upwards ? At(7, byte + 5) : At(1, byte + 2));
}
uint64_t WithoutOverflow(uint64_t bits, int byte) {
    // Copies the sign of the difference into the free top bit of the base. A negative difference
    // then meets a base of at least 16, a positive one a base of at most 15, so the sum stays in
    // range.
    return bits | (bits >> (byte + 2) & 1) << (byte + 7);
}

/// The nearest paint for each pixel of the mask. Gives up at the error `limit`.
Coded Paint(const Pixels& pixels, const Paints& paints, int limit, unsigned mask = 0xffff) {
    Coded coded{0, 0};
    // With a limit of 0 nothing is painted; the result has error 0, which does not beat 0 either.
    for (int pixel = 0; pixel < 16 && coded.error < limit; ++pixel) {
        if (!(mask >> pixel & 1)) continue;
        // Error and paint share one number, so the smallest has the least error and, on a tie, the
        // lowest paint. Error 50 with paint 2 is 202: 202 >> 2 = 50, 202 & 3 = 2.
        int best = INT_MAX;
        for (int paint = 0; paint < 4; ++paint)
            best = std::min(best, (pixels[pixel] - paints[paint]).Square() << 2 | paint);
        // The paint's high bit goes to the upper 16 bits, its low bit to the lower 16.
        coded.bits |= At(best >> 1 & 1, 16 + pixel) | At(best & 1, pixel);
        coded.error += best >> 2;
    }
    return coded;
}

/// A plane through the block: flat colours and gradients.
Coded EncodePlane(const Pixels& pixels) {
    Rgb sum, across, up;
    for (int pixel = 0; pixel < 16; ++pixel) {
        sum = sum + pixels[pixel];
        // Columns weigh -3, -1, 1, 3 and so do rows in `up`. The squares of these weights add up
        // to 80 over the block, which is where the factor 80 comes from.
        across = across + pixels[pixel] * (pixel / 4 * 2 - 3);
        up = up + pixels[pixel] * (pixel % 4 * 2 - 3);
    }
    const auto corner = [&](int x, int y) {   // least squares, 80 times too large
        // The mean is sum / 16, so sum * 5 is 80 times it. The slopes are already 80 times too
        // large. A grey block of 100 gives 1600 * 5 = 8000.
        const Rgb value = (sum * 5 + across * (2 * x - 3) + up * (2 * y - 3)).Each([](int channel) {
            return std::clamp(channel, 0, 255 * 80);
        });
        return Rgb{value.Narrowed(6, 80).r, value.Narrowed(7, 80).g, value.Narrowed(6, 80).b};
    };
    const auto widened = [](Rgb value) {
        return Rgb{value.Widened(6).r, value.Widened(7).g, value.Widened(6).b};
    };
    // The format wants the colours at column 4 and row 4, one step past the last pixel.
    const Rgb o = corner(0, 0), h = corner(4, 0), v = corner(0, 4);
    const Rgb origin = widened(o), right = widened(h) - origin, above = widened(v) - origin;
    int error = 0;
    for (int pixel = 0; pixel < 16; ++pixel) {
        // The decoder's own formula, with its rounding, so that the error is the one that will be
        // seen.
        const Rgb shown = (right * (pixel / 4) + above * (pixel % 4) + origin * 4).Each([](int channel) {
            return std::clamp((channel + 2) >> 2, 0, 255);
        });
        error += (shown - pixels[pixel]).Square();
    }
    const uint64_t bits = At(o.r, 57) | At(o.g >> 6, 56) | At(o.g & 63, 49) | At(o.b >> 5, 48) |
                          At(o.b >> 3 & 3, 43) | At(o.b & 7, 39) | At(h.r >> 1, 34) | differential |
                          At(h.r & 1, 32) | At(h.g, 25) | At(h.b, 19) | At(v.r, 13) | At(v.g, 6) | At(v.b, 0);
    // Red and green must stay in range and blue must leave it: that is the mark of this kind.
    // `WithOverflow` would mark another kind if it were applied to an earlier channel.
    return {WithOverflow(WithoutOverflow(WithoutOverflow(bits, 56), 48), 40), error};
}

/// Two halves, each one hue in four lights.
Coded EncodeHalves(const Pixels& pixels, bool isFlipped, int limit) {
    constexpr int steps[8][2] = {{2, 8},   {5, 17},  {9, 29},   {13, 42},
                                 {18, 60}, {24, 80}, {33, 106}, {47, 183}};
    // Pixels count down the columns, so 0x00ff is the two left columns and 0x3333 the first two
    // rows.
    const unsigned masks[] = {isFlipped ? 0x3333u : 0x00ffu, isFlipped ? 0xccccu : 0xff00u};
    Rgb sums[2];
    for (int pixel = 0; pixel < 16; ++pixel)
        sums[masks[1] >> pixel & 1] = sums[masks[1] >> pixel & 1] + pixels[pixel];
    // The second base can be stored as a difference of three bits, -4 to 3. Then both have 5 bits
    // a channel, else 4 each.
    const Rgb apart = sums[1].Narrowed(5, 8) - sums[0].Narrowed(5, 8);
    const bool areNear =
        std::min({apart.r, apart.g, apart.b}) >= -4 && std::max({apart.r, apart.g, apart.b}) <= 3;
    const int bits = areNear ? 5 : 4;
    const Rgb bases[] = {sums[0].Narrowed(bits, 8), sums[1].Narrowed(bits, 8)};
    // A base of 12 followed by 10 gives 12 * 8 + (-2 & 7) = 102. Base plus difference is the
    // second base itself, so it lies in 0 to 31 and the block is not taken for a newer kind.
    const Rgb bytes =
        areNear ? bases[0] * 8 + apart.Each([](int step) { return step & 7; }) : bases[0] * 16 + bases[1];

    Coded coded{At(bytes.r, 56) | At(bytes.g, 48) | At(bytes.b, 40) | At(areNear, 33) | At(isFlipped, 32), 0};
    for (int half = 0; half < 2; ++half) {
        const Rgb base = bases[half].Widened(bits);
        // The second half gets only what the first left of the limit. If no table is good enough,
        // the errors add up to the limit and the caller refuses the block.
        Coded best{0, limit - coded.error};
        for (int table = 0; table < 8; ++table) {
            const auto [small, large] = steps[table];
            // The order is fixed by the format: the high bit of a paint means darker, the low bit
            // the larger step.
            Coded tried = Paint(
                pixels, {base.Lifted(small), base.Lifted(large), base.Lifted(-small), base.Lifted(-large)},
                best.error, masks[half]);
            tried.bits |= At(table, 37 - 3 * half);
            best.TakeIfBetter(tried);
        }
        coded.bits |= best.bits;
        coded.error += best.error;
    }
    return coded;
}

/// The two colours that the pixels gather round, in 4 bits a channel.
std::array<Rgb, 2> FindHues(const Pixels& pixels) {
    const auto farthestFrom = [&](Rgb color) {
        return std::ranges::max(pixels, {}, [color](Rgb pixel) { return (pixel - color).Square(); });
    };
    // Starts with two pixels far apart: the farthest from pixel 0, then the farthest from that
    // one.
    std::array<Rgb, 2> hues{farthestFrom(pixels[0])};
    hues[1] = farthestFrom(hues[0]);
    for (int round = 0; round < 2; ++round) {
        Rgb sums[2];
        int counts[2] = {};
        for (const Rgb pixel : pixels) {
            // On a tie a pixel goes to the first hue, so a flat block leaves the second group
            // empty.
            const bool isSecond = (pixel - hues[1]).Square() < (pixel - hues[0]).Square();
            sums[isSecond] = sums[isSecond] + pixel;
            ++counts[isSecond];
        }
        // An empty group keeps its hue; its mean would divide by 0.
        for (int hue = 0; hue < 2; ++hue)
            if (counts[hue]) hues[hue] = sums[hue].Narrowed(8, counts[hue]);
    }
    return {hues[0].Narrowed(4, 1), hues[1].Narrowed(4, 1)};
}

/// One hue as it is and another in three lights.
Coded EncodeT(const Pixels& pixels, Rgb single, Rgb spread, int limit) {
    Coded best{0, limit};
    const Rgb first = single.Widened(4), second = spread.Widened(4);
    const uint64_t hues = At(single.r >> 2, 59) | At(single.r & 3, 56) | At(single.g, 52) | At(single.b, 48) |
                          At(spread.Nibbles(), 36) | differential;
    for (int step = 0; step < 8; ++step) {
        const int distance = distances[step];
        Coded tried =
            Paint(pixels, {first, second.Lifted(distance), second, second.Lifted(-distance)}, best.error);
        // The three bits of the step go round bit 33, which is `differential`. Red leaves its
        // range, which marks this kind.
        tried.bits |= WithOverflow(hues, 56) | At(step >> 1, 34) | At(step & 1, 32);
        best.TakeIfBetter(tried);
    }
    return best;
}

/// Two hues in two lights each. Their order holds the last bit of the distance.
Coded EncodeH(const Pixels& pixels, Rgb a, Rgb b, int limit) {
    Coded best{0, limit};
    // Equal hues have no order to hold the bit, so they are not tried; the returned error is then
    // the limit and is refused.
    for (int step = 0; step < 8 && a.Nibbles() != b.Nibbles(); ++step) {
        // An odd step needs the larger hue first, an even one the smaller. Step 5 stores 1 and 0
        // as its upper bits and puts the larger first. A swap stays for the next round, where the
        // order is tested again.
        if ((a.Nibbles() > b.Nibbles()) != (step & 1)) std::swap(a, b);
        const Rgb first = a.Widened(4), second = b.Widened(4);
        const int distance = distances[step];
        Coded tried = Paint(pixels,
                            {first.Lifted(distance), first.Lifted(-distance), second.Lifted(distance),
                             second.Lifted(-distance)},
                            best.error);
        const uint64_t hues = At(a.r, 59) | At(a.g >> 1, 56) | At(a.g & 1, 52) | At(a.b >> 3, 51) |
                              At(a.b & 7, 47) | At(b.Nibbles(), 35) | differential;
        // Red must stay in range here, as a decoder looks at it first; green leaves it.
        tried.bits |= WithOverflow(WithoutOverflow(hues, 56), 48) | At(step >> 2, 34) | At(step >> 1 & 1, 32);
        best.TakeIfBetter(tried);
    }
    return best;
}

// From the format's order by columns to the picture's by rows: pixel 6 is column 1, row 2, at byte
// 2 * 16 + 4 = 36.
const uint8_t* PixelOf(const RawBlock& block, int pixel) {
    return &block[pixel % 4 * 16 + pixel / 4 * 4];
}

// Mode 0 tries halves only, 1 adds planes, 2 the kinds with two hues. Each attempt gets the best
// error so far as its limit, so later ones give up early.
uint64_t EncodeColors(const RawBlock& block, int colorMode) {
    // 12 a pixel is being off by 2 in each channel. Once a block is this close, the remaining
    // kinds are not tried.
    constexpr int unseenError = 16 * 12;
    Pixels pixels;
    for (int pixel = 0; pixel < 16; ++pixel) {
        const uint8_t* color = PixelOf(block, pixel);
        pixels[pixel] = {color[0], color[1], color[2]};
    }
    Coded best = colorMode >= 1 ? EncodePlane(pixels) : Coded{};
    if (colorMode >= 2 && best.error > unseenError) {
        const auto [a, b] = FindHues(pixels);
        // The two hues play different parts in this kind, so both ways round are tried.
        best.TakeIfBetter(EncodeT(pixels, a, b, best.error));
        best.TakeIfBetter(EncodeT(pixels, b, a, best.error));
        best.TakeIfBetter(EncodeH(pixels, a, b, best.error));
    }
    for (const bool isFlipped : {false, true})
        if (best.error > unseenError) best.TakeIfBetter(EncodeHalves(pixels, isFlipped, best.error));
    return best.bits;
}

// One base, a factor and one of 16 tables give eight alphas; every pixel picks the nearest. Tries
// all tables unless one is exact.
uint64_t EncodeAlpha(const RawBlock& block) {
    /// The steps below the base. Those above are one smaller.
    constexpr int steps[16][4] = {{3, 6, 9, 15}, {3, 7, 10, 13}, {2, 5, 8, 13}, {2, 4, 6, 13},
                                  {3, 6, 8, 12}, {3, 7, 9, 11},  {4, 7, 8, 11}, {3, 5, 8, 11},
                                  {2, 6, 8, 10}, {2, 5, 8, 10},  {2, 4, 8, 10}, {2, 5, 7, 10},
                                  {3, 4, 7, 10}, {1, 2, 3, 10},  {4, 6, 8, 9},  {3, 5, 7, 9}};
    // Starting here ends the search at once for a flat block: the factor is 1, the base (2a + 1) /
    // 2 = a, and the step 0 hits it exactly.
    constexpr int finest = 13;   // the only one with a step of 0
    int least = 255, most = 0;
    for (int pixel = 0; pixel < 16; ++pixel) {
        least = std::min<int>(least, PixelOf(block, pixel)[3]);
        most = std::max<int>(most, PixelOf(block, pixel)[3]);
    }
    Coded best;
    for (int turn = 0; turn < 16 && best.error > 0; ++turn) {
        const int table = (finest + turn) % 16, span = 2 * steps[table][3] - 1;
        // The smallest factor whose steps span the range, rounded up. For 0 to 255 with this first
        // table, the span is 19 and the factor (255 + 18) / 19 = 14.
        const int factor = std::clamp((most - least + span - 1) / span, 1, 15);
        // The steps reach one factor less upwards than downwards, so the base lies half a factor
        // above the middle: (255 + 14) / 2 = 134, reaching from -6 to 260 before clamping.
        const int base = std::min((least + most + factor) / 2, 255);
        Coded tried{At(base, 56) | At(factor, 52) | At(table, 48), 0};
        for (int pixel = 0; pixel < 16; ++pixel) {
            int nearest = INT_MAX;
            for (int choice = 0; choice < 8; ++choice) {
                const int step = choice < 4 ? -steps[table][choice] : steps[table][choice - 4] - 1;
                const int off = std::clamp(base + step * factor, 0, 255) - PixelOf(block, pixel)[3];
                // Packed as in `Paint`, with three bits for the choice.
                nearest = std::min(nearest, off * off << 3 | choice);
            }
            // Pixel 0 takes the highest three of the 48 bits, pixel 15 the lowest.
            tried.bits |= At(nearest & 7, 45 - 3 * pixel);
            tried.error += nearest >> 3;
        }
        best.TakeIfBetter(tried);
    }
    return best.bits;
}

void Store(uint64_t bits, uint8_t* to) {
    // Shifts instead of copying memory, so the byte order of the processor does not matter.
    for (int byte = 0; byte < 8; ++byte) to[byte] = static_cast<uint8_t>(bits >> (56 - 8 * byte));
}

size_t HashOf(const RawBlock& block) {
    uint64_t words[8], hash = 0;
    std::memcpy(words, block.data(), sizeof words);
    for (const uint64_t word : words) hash = (hash ^ word) * 0x9E3779B97F4A7C15u + (hash >> 29);
    // The upper bits are the best mixed after a multiplication. Different blocks may share a hash,
    // so the caller compares the blocks themselves.
    return hash >> 40;
}

}   // namespace

int32_t RuntimeEtc2Version() {
    return 2;
}

// Returns the bytes written, or 0 without writing if the sizes do not fit together. Blocks follow
// the rows of `rgba` as they come.
int32_t RuntimeEtc2EncodeV3(const uint8_t* rgba, int32_t length, int32_t width, int32_t height, int32_t alpha,
                            int32_t, int32_t colorMode, uint8_t* output, int32_t capacity) {
    // In 64 bits, as width times height can exceed an int.
    const int64_t pixels = int64_t{width} * height, blockBytes = alpha ? 16 : 8;
    if (!rgba || !output || width <= 0 || height <= 0 || width % 4 || height % 4 || length / 4 != pixels ||
        capacity < pixels / 16 * blockBytes)
        return 0;

    // Flat inks and straight stripes repeat most blocks.
    struct Seen {
        RawBlock block;
        // Points into `output`, where finished blocks are not changed again.
        const uint8_t* coded = nullptr;
    };
    // One slot a block, up to 1024. The checks above leave at least one block, so the remainder
    // below never divides by 0.
    std::vector<Seen> seen(std::min<int64_t>(pixels / 16, 1024));
    uint8_t* to = output;
    for (size_t y = 0; y < size_t(height); y += 4)
        for (size_t x = 0; x < size_t(width); x += 4, to += blockBytes) {
            RawBlock block;
            for (size_t row = 0; row < 4; ++row)
                std::memcpy(&block[row * 16], rgba + ((y + row) * width + x) * 4, 16);
            Seen& same = seen[HashOf(block) % seen.size()];
            // A null `coded` tells an unused slot from a real block of zeros. A different block
            // with the same slot is replaced further down.
            if (same.coded && same.block == block) {
                std::memcpy(to, same.coded, blockBytes);
                continue;
            }
            if (alpha) Store(EncodeAlpha(block), to);
            // With alpha the colours are the second 8 of 16 bytes; without it the offset is 0.
            Store(EncodeColors(block, colorMode), to + blockBytes - 8);
            same = {block, to};
        }
    return static_cast<int32_t>(to - output);
}
