/*
 * Checks pictures on their way through files, textures, batches and targets. The first tests
 * encode and decode without a driver, where row 0 is the bottom one and a damaged file gives no
 * image. The Drawing tests collect quads in a Batch, draw them to an offscreen screen of 200 x 150
 * and read pixels back, with the clips, masks and blends in force when each quad was added. The
 * last test makes the same kinds of calls with no driver set up.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "runtime/core/Log.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/blocks/CompressedTexture.h"
#include "runtime/draw/gpu/Gpu.h"

namespace rt {

static constexpr Color8 red8{255, 0, 0}, green8{0, 255, 0}, blue8{0, 0, 255}, black{0, 0, 0},
    white{255, 255, 255};

/// 2 wide, 3 high: every corner has a colour of its own, one pixel is half transparent.
static Image SmallPicture() {
    Image image(2, 3);
    const Color8 colors[] = {red8, green8, {10, 20, 30, 128}, white, blue8, black};
    // Fills from the bottom row up: red and green, then the half transparent one and white, then
    // blue and black.
    for (int i = 0; i < 6; ++i) image.SetPixel(i % 2, i / 2, colors[i]);
    return image;
}

TEST(Pictures, ComeBackFromFilesWithRowZeroAtTheBottom) {
    const Image image = SmallPicture();
    const auto png = DecodeImage(EncodePng(image), "small.png");
    ASSERT_TRUE(png);
    EXPECT_EQ(png->pixels, image.pixels);

    Image flat(32, 48, PixelFormat::Rgb);   // blocks that lossy formats keep
    // The borders lie on multiples of 16, so no block of a lossy format mixes two colours, and the
    // pixels tested keep away from them.
    for (int y = 0; y < 48; ++y)
        for (int x = 0; x < 32; ++x) flat.SetPixel(x, y, y < 16 ? red8 : x < 16 ? blue8 : white);
    const auto isNear = [](Color8 a, Color8 b) {
        return abs(a.r - b.r) + abs(a.g - b.g) + abs(a.b - b.b) < 24;
    };
    for (const auto& file : {EncodeJpg(flat), EncodeWebP(flat)}) {
        const auto decoded = DecodeImage(file, "flat");
        ASSERT_TRUE(decoded && decoded->width == 32 && decoded->height == 48);
        EXPECT_TRUE(isNear(decoded->Pixel(4, 4), red8));
        EXPECT_TRUE(isNear(decoded->Pixel(4, 44), blue8));
        EXPECT_TRUE(isNear(decoded->Pixel(28, 44), white));
    }
    const auto reduced = DecodeWebP(EncodeWebP(flat), "flat", 2);   // stands on its head
    ASSERT_TRUE(reduced && reduced->width == 16 && reduced->height == 24);
    // Row 0 is the top one here, so the red of the lowest 16 rows, halved to 8, is found in rows
    // 16 to 23.
    EXPECT_TRUE(isNear(reduced->Pixel(2, 22), red8));
}

TEST(Pictures, CutOrForeignFilesGiveNoneAndOneLine) {
    Image noise(40, 30);
    // The values hardly repeat, which keeps the files long enough for many different cuts.
    for (size_t i = 0; i < noise.pixels.size(); ++i) noise.pixels[i] = static_cast<uint8_t>(i * i * 31 >> 3);
    // The lengths begin with 0, so an empty file has to give its one line too.
    for (const auto& file : {EncodePng(noise), EncodeJpg(noise), EncodeWebP(noise)})
        for (size_t length = 0; length + 16 < file.size(); length += 37) {
            const Log::Capture log;
            EXPECT_FALSE(DecodeImage(std::span(file).first(length), "cut.png"))
                << length << " of " << file.size();
            EXPECT_EQ(log.Count("cut.png"), 1);
        }
}

/// Skips where the machine has no driver at all; ours does, in software.
struct Drawing : testing::Test {
    std::unique_ptr<Gpu> gpu = Gpu::Offscreen(200, 150);
    // Declared after gpu and therefore destroyed before it, while the driver's context still
    // exists.
    Batch batch;

    void SetUp() override {
        // Skips the body as well, so the tests need not ask for gpu again.
        if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
        gpu->Screen().Clear({0, 0, 0});
    }
    /// From the top left, as one reads a picture.
    Color8 At(int x, int yFromTop) { return gpu->Screen().Read(x, 149 - yFromTop, 1, 1)->Pixel(0, 0); }
};

TEST_F(Drawing, TexturesKeepTheirCorners) {
    const Texture texture(SmallPicture(), {.filter = Filter::Nearest});
    batch.Quad(&texture, {0, 0, 20, 30});
    batch.Draw(gpu->Screen());
    EXPECT_EQ(At(5, 145), red8);
    EXPECT_EQ(At(15, 145), green8);
    // Each pixel of the picture covers 10 x 10 on the screen. This is the half transparent one on
    // black: 10 * 128 / 255 = 5, and likewise 10 and 15.
    EXPECT_EQ(At(5, 135), (Color8{5, 10, 15}));
    EXPECT_EQ(At(5, 125), blue8);
}

TEST_F(Drawing, ClipsAndMasksCut) {
    const Rect all{0, 0, 200, 150};
    const Vec2 leaning[] = {{0, 0}, {50, 0}, {100, 100}, {50, 100}};
    batch.PushClip(leaning);
    // The second clip narrows the first and does not replace it; each needs a PopClip of its own.
    batch.PushClip({0, 50, 200, 100});
    batch.Quad(nullptr, all, red8);
    batch.PopClip();
    batch.PopClip();

    batch.BeginMask();
    // Quads between BeginMask and UseMask only shape the mask; their white is not seen on the
    // screen.
    batch.Quad(nullptr, {120, 0, 40, 40}, white);
    batch.UseMask();
    batch.Quad(nullptr, all, blue8);
    // Begun while the first mask is in use, so what follows shows only where both overlap, from
    // 140 to 160 and from 20 to 40.
    batch.BeginMask();
    batch.Quad(nullptr, {140, 20, 60, 60}, white);
    batch.UseMask();
    batch.Quad(nullptr, all, green8);
    batch.PopMask();
    batch.PopMask();
    batch.Quad(nullptr, {190, 0, 10, 10}, white);
    batch.Draw(gpu->Screen());

    const struct {
        const char* what;
        int x, fromTop;
        Color8 color;
    } cases[] = {
        {"inside both clips", 60, 70, red8},         {"left of the leaning edge", 20, 55, black},
        {"below the inner clip", 30, 145, black},    {"above the plate", 75, 40, black},
        {"in the outer mask", 125, 145, blue8},      {"in both masks", 150, 120, green8},
        {"only in the inner mask", 180, 100, black}, {"after the masks", 195, 145, white},
    };
    // Positions count from the top here but from the bottom in the quads. For 20, 55 the height is
    // 149 - 55 = 94, where the leaning edge is at 47, so the point lies outside.
    for (const auto& [what, x, fromTop, color] : cases) EXPECT_EQ(At(x, fromTop), color) << what;
}

TEST_F(Drawing, FewCallsKeepThePaintingOrder) {
    Texture one(SmallPicture()), two(SmallPicture());
    for (int i = 0; i < 300; ++i) {   // a plate, an icon on it, a mark on that: three textures, side by side
        const float x = static_cast<float>(i % 20) * 10, y = static_cast<float>(i / 20) * 10;
        batch.Quad(nullptr, {x, y, 9, 9}, red8);
        batch.Quad(&one, {x + 1, y + 1, 5, 5});
        batch.Quad(nullptr, {x + 2, y + 2, 4, 4}, blue8);
        batch.Quad(&two, {x + 8, y + 8, 1, 1});
    }
    batch.Draw(gpu->Screen());
    // There are 1200 quads, and drawn strictly in turn their texture would change at each one. The
    // groups do not touch one another, so like quads of different groups may be drawn together.
    EXPECT_LE(batch.DrawCalls(), 4);
    EXPECT_EQ(At(3, 146), blue8);
    EXPECT_EQ(At(197, 146), red8);

    batch.Quad(nullptr, {0, 0, 50, 50}, red8);
    batch.Quad(&one, {0, 0, 50, 50});
    batch.Quad(nullptr, {10, 10, 50, 50}, green8);   // must not slip below `one`
    batch.Draw(gpu->Screen());
    // Here the quads overlap, so the green one may not join the red one, though neither has a
    // texture.
    EXPECT_EQ(At(20, 129), green8);
}

TEST_F(Drawing, GreyAndAddedLight) {
    batch.Quad(nullptr, {0, 0, 10, 10}, {200, 0, 0}, {}, Blend::Grey);
    batch.Quad(nullptr, {20, 0, 10, 10}, {100, 0, 0});
    batch.Quad(nullptr, {20, 0, 10, 10}, {50, 80, 0}, {}, Blend::Add);
    batch.Draw(gpu->Screen());
    // Grey weighs the channels by brightness, and red counts about 0.3: 200 * 0.3 = 60.
    EXPECT_EQ(At(5, 145), (Color8{60, 60, 60}));
    // Added channel by channel: 100 + 50 = 150 and 0 + 80 = 80.
    EXPECT_EQ(At(25, 145), (Color8{150, 80, 0}));
}

TEST_F(Drawing, TargetsKeepTransparencyAndTheScreenComesBackAfterAFailure) {
    RenderTarget portrait(40, 40);
    batch.Quad(nullptr, {0, 0, 40, 20}, {200, 100, 50, 128});
    batch.Draw(portrait);
    const Color8 read = portrait.Read()->Pixel(5, 5);
    // Reading back gives the colour as it was put in, not the 100 that it would be after
    // multiplying by its transparency.
    EXPECT_NEAR(read.r, 200, 1);
    EXPECT_EQ(read.a, 128);
    EXPECT_EQ(portrait.Read()->Pixel(5, 30).a, 0);

    const RenderTarget::Use screen(gpu->Screen());
    try {
        // The exception ends this use early, and its destructor has to make the screen the target
        // again.
        const RenderTarget::Use other(portrait);
        throw std::runtime_error("while drawing");
    } catch (const std::runtime_error&) {
    }
    batch.Quad(portrait.Picture().get(), {0, 0, 40, 40});   // no dark rim: half of 200 on black
    batch.Draw(gpu->Screen());
    // 200 * 128 / 255 = 100. If transparency were applied twice, it would be about 50.
    EXPECT_NEAR(At(5, 145).r, 100, 1);
}

TEST_F(Drawing, CompressedBlocksCanBePutTogether) {
    if (!gpu->abilities.readsAstc) GTEST_SKIP() << "no ASTC";
    CompressedTexture sheet(Storage::Astc6x6, 24, 12), part(Storage::Astc6x6, 6, 6);
    // The parameters hide the colours of the same names above; here they are single channel
    // values.
    const auto fill = [](CompressedTexture& texture, uint8_t red8, uint8_t blue8) {   // blocks of one colour
        // An ASTC block takes 16 bytes whatever area it covers, so this steps from block to block.
        for (size_t i = 0; i < texture.Blocks(0).size(); i += 16) {
            const uint8_t block[] = {0xFC, 0xFD, 255, 255, 255,   255,   255, 255,
                                     red8, red8, 0,   0,   blue8, blue8, 255, 255};
            std::copy(std::begin(block), std::end(block), &texture.Blocks(0)[i]);
        }
    };
    fill(sheet, 255, 0);
    fill(part, 0, 255);
    // Blocks can be copied only whole, so the place has to be a multiple of 6. The one block of
    // the part lands on x 12 to 17 and y 6 to 11, counted from the bottom.
    sheet.CopyBlocks(part, 12, 6);
    batch.Quad(&sheet, {0, 0, 24, 12});
    batch.Draw(gpu->Screen());
    EXPECT_EQ(At(14, 140), blue8);
    // Just below the copied block, which must not have spilled over.
    EXPECT_EQ(At(14, 147), red8);
    EXPECT_EQ(At(3, 140), red8);
}

TEST(DrawingWithoutDriver, AcceptsEveryCall) {
    Texture texture(SmallPicture());
    RenderTarget target(10, 10);
    Batch batch;
    batch.Quad(&texture, {0, 0, 5, 5});
    batch.Draw(target);
    target.Clear({});
    // Nothing was drawn, so there is nothing to read, while the texture still knows its own size.
    EXPECT_FALSE(target.Read());
    EXPECT_EQ(texture.Width(), 2);
}

}   // namespace rt
