/*
 * Checks that kits and hair are compressed while a match is set up and still look right. Men are
 * dressed between Begin and Complete of the match's hair, which gathers their hair into one atlas
 * and finishes it at the end. Pictures are decoded and compared with the plain ones by signal to
 * noise, where more is better. The flag, the system level and the driver's abilities decide the
 * format, so the tests set them before the match opens.
 */
#include "game/avatar/compression/GPUTextureCompressor.h"
#include "game/avatar/compression/MatchAvatarCompressionControls.h"
#include "game/avatar/compression/MatchAvatarCompressionSettings.h"
#include "game/avatar/dressing/HairTextureAtlas.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/net/save/ABTestSave.h"
#include "runtime/core/Random.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Quality.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"
#include "tests/game/avatar/DressingRoom.h"
#include "tools/look/scenes/Likeness.h"

namespace {

using Compression = RuntimeTextureCompression::MatchAvatarCompression;
using CompressionMode = RuntimeTextureCompression::MatchAvatarCompressionMode;

struct CompressedMatch : DrawnDressingRoom {
    // Must come before AddMan, which hangs the man under the owner of hair. The caller ends the
    // batch with Complete.
    void OpenMatch() {
        hair = &game.Add<PZ::MatchHair>();
        hair->Open();
        hair->Begin(false);
    }
    PlayerRenderers& AddMan() {
        rt::Object& man = NewMan();
        man.SetParent(hair->Owner());
        PlayerAppearanceTool::ApplyAllInfo(man, kit, look, true, {}, true, true);
        return *man.Get<PlayerRenderers>();
    }
    // The values belong to the first material, and the reference lasts only as long as that
    // material.
    static const rt::ShaderValues& Worn(const rt::Ref<rt::Renderer>& part) {
        return part->materials[0]->values;
    }

    /// Patches of random colours, with soft edges and some alpha: every kind of block is needed for it.
    static std::shared_ptr<rt::Texture> Patchwork(int side, bool hasAlpha) {
        // A fixed seed gives the same patches in each run, so the limits on noise do not waver.
        rt::Random random(5);
        // A side of 250 gives 20 by 20 patches, as the division drops the rest.
        rt::Image patches(side / 12, side / 12);
        for (uint8_t& byte : patches.pixels) byte = static_cast<uint8_t>(random.Float() * 256);
        // The alpha byte is the fourth of each pixel, hence the start at 3.
        for (size_t i = 3; i < patches.pixels.size() && !hasAlpha; i += 4) patches.pixels[i] = 255;
        rt::RenderTarget target(side, side, {.depth = false});
        const rt::Texture hard(patches, {.filter = rt::Filter::Nearest}), soft(patches);
        rt::PixelDrawing drawing(target, {0, 0, 1, 1});
        // Only a thin strip of the patches is stretched over each half. For a side of 250 the hard
        // half shows 18 patches, about 14 pixels wide each, whose edges fall at odd places within
        // the blocks. The soft half spreads 4 patches into long gradients.
        drawing.Add(hard, {0, 0, 1, 0.5f}, {0.013f, 0, 0.9f, 0.04f});
        drawing.Add(soft, {0, 0.5f, 1, 0.5f}, {0, 0, 0.2f, 0.03f});
        return target.Picture();
    }

    PZ::MatchHair* hair = nullptr;
};

// One driver and what should come of it. The abilities are changed through a plain function
// pointer, so the lambdas in the table can capture nothing.
struct DriverCase {
    const char* what;
    int systemLevel;
    void (*weaken)(rt::GpuAbilities&);
    const char *kit, *atlas;   // names of the textures; empty: not compressed
    int levels;
};
struct CompressionByDriver : CompressedMatch, testing::WithParamInterface<DriverCase> {};

TEST_P(CompressionByDriver, ShrinksKitAndHairAndKeepsTheirPicture) {
    const DriverCase& wanted = GetParam();
    if (!gpu->abilities.readsAstc || !gpu->abilities.copies) GTEST_SKIP() << "this driver is weak already";
    // Fetched before the flag is set, so this is the uncompressed picture that the compressed one
    // is measured against.
    const auto plain = PlayerAppearanceTool::GetUniformSkinTex(&kit, &look, true);
    ABTestSave::SetString("jersey_texture_limit", "1");
    rt::Profile::Current().systemLevel = wanted.systemLevel;
    wanted.weaken(gpu->abilities);
    OpenMatch();
    const PlayerRenderers& first = AddMan();
    // Another colour for the second man only, so that his place in the atlas can be told by its
    // red, 0xE0.
    look.HairColor = rt::Color::Hex(0xE0B040);
    const PlayerRenderers& second = AddMan();
    hair->Complete();

    const auto worn = Worn(first.uniforms[0]).GetTexture("_MainTex");
    // The texture is larger than the kit to fill whole blocks, and the scale says which part of it
    // the kit covers. Without it the comparison would stretch the padding in.
    const rt::Vec4 scale = Worn(first.uniforms[0]).Vector("_MainTexUVScale");
    EXPECT_EQ(worn->Name(), wanted.kit);
    EXPECT_EQ(worn->Levels(), wanted.levels);
    EXPECT_GT(SignalToNoise(Decoded(*plain), Decoded(*worn, {scale.x, scale.y})), 32);
    const auto atlas = Worn(second.hairs).GetTexture("_MainTex");
    EXPECT_EQ(atlas->Name(), wanted.atlas);
    // With an empty name nothing was compressed, so there is no saving to ask for.
    if (*wanted.kit) {
        EXPECT_LE(worn->Bytes() * 2, plain->Bytes());   // of 16 bits a pixel
        // A quarter of 2048 by 2048 pixels at four bytes, which is 4194304 bytes with all its
        // levels.
        EXPECT_LE(atlas->Bytes() * 4, 2048u * 2048 * 4);
    }
    const rt::Vec2 uv = dynamic_cast<rt::MeshRenderer&>(*second.hairs).mesh->Data().uv[0];
    rt::RenderTarget texel(1, 1);
    // A source of no size reads one point of the atlas, the one that the first vertex of his hair
    // points at.
    rt::PixelDrawing(texel).Add(*atlas, {0, 0, 1, 1}, {uv.x, uv.y, 0, 0});
    EXPECT_NEAR(texel.Read()->Pixel(0, 0).r, 0xE0, 6);
    // Holds for the driver without formats too: choosing no compression is not a failed one.
    EXPECT_EQ(Compression::FallbackImages(), 0);
}

// Without copies ASTC remains, but under another size; without compute as well, or on system level
// 25, it becomes ETC2. The levels differ with the format: the eighth of 1024 by 512 is 8 by 4, a
// single ETC2 block high, while 11 levels lead from 1024 down to 1.
INSTANTIATE_TEST_SUITE_P(
    Drivers, CompressionByDriver,
    testing::Values(DriverCase{"Whole", 34, [](rt::GpuAbilities&) {}, "MatchAvatar_ASTC6x6_1152x768",
                               "MatchHair_Astc_Atlas", 7},
                    DriverCase{"NoCopies", 34, [](rt::GpuAbilities& can) { can.copies = 0; },
                               "MatchAvatar_ASTC6x6_1024x512", "MatchHair_Astc_Atlas", 7},
                    DriverCase{"NoCopiesNoCompute", 34,
                               [](rt::GpuAbilities& can) { can.copies = can.runsCompute = false; },
                               "MatchAvatar_ETC2_1024x512", "MatchHair_Etc2_Atlas", 8},
                    DriverCase{"OldSystem", 25, [](rt::GpuAbilities&) {}, "MatchAvatar_ETC2_1024x512",
                               "MatchHair_Etc2_Atlas", 8},
                    DriverCase{"NoFormat", 34,
                               [](rt::GpuAbilities& can) { can.readsAstc = can.readsEtc2 = false; }, "", "",
                               11}),
    [](const auto& info) { return info.param.what; });

// The parameter is the number of the mode: 1 is ASTC and 2 is ETC2.
struct Encoders : CompressedMatch, testing::WithParamInterface<int> {};

TEST_P(Encoders, WriteBlocksThatTheDriverReadsBack) {
    StagedGame::CompressTextures(GetParam());
    OpenMatch();
    // A driver without the format ends up in another mode, which would test the wrong encoder.
    if (static_cast<int>(Compression::CurrentMode()) != GetParam())
        GTEST_SKIP() << "the driver lacks this format";
    for (const bool hasAlpha : {false, true}) {
        const auto source = Patchwork(250, hasAlpha);   // no whole number of blocks
        const auto result = Compression::Compress(source);
        // 252 is the next multiple of 4 and of 6 after 250, so both kinds of block arrive at the
        // same width.
        EXPECT_EQ(result->Width(), 252);
        // Only ETC2 has a smaller form for pictures without alpha; ASTC stores both alike.
        EXPECT_EQ(result->StoredAs() == rt::Storage::Etc2Rgb, GetParam() == 2 && !hasAlpha);
        EXPECT_GT(SignalToNoise(Decoded(*source), Decoded(*result, Compression::UVScale(result)), 4), 32)
            << hasAlpha;
    }

    rt::Quality::SetTextureLimit(1);
    const auto plain = PlayerAppearanceTool::GetUniformSkinTex(&kit, &look, true);
    const auto halved = Compression::Compress(plain);
    // A chain of levels without its largest is about a quarter of the whole, so less than a third
    // shows that the driver was spared that level. The picture is then coarser, hence the lower
    // limit of 24 below.
    EXPECT_LT(halved->DriverBytes() * 3, halved->Bytes());
    EXPECT_GT(SignalToNoise(Decoded(*plain), Decoded(*halved, Compression::UVScale(halved))), 24);
}
INSTANTIATE_TEST_SUITE_P(Modes, Encoders, testing::Values(1, 2));

TEST_F(CompressedMatch, TheProbeRefusesBlocksThatComeBackWrong) {
    if (!gpu->abilities.readsAstc || !gpu->abilities.copies) GTEST_SKIP() << "no ASTC";
    // This shader ignores its source and writes one constant block everywhere. The probe has to
    // compare the decoded picture, since drawing with it raises no error.
    const auto allWhite = std::make_shared<rt::Shader>(
        "white blocks",
        "layout(location = 0) in vec3 position;\nvoid main() { gl_Position = vec4(position, 1); }",
        "out uvec4 block;\nvoid main() { block = uvec4(0xfffffdfcu, ~0u, ~0u, ~0u); }");
    EXPECT_FALSE(ASTCEncoder::GPUTextureCompressor::ValidateOutput(allWhite, nullptr, true));
}

TEST_F(CompressedMatch, IsOffWithoutTheFlagAndEndsAtTheFourthFailureOfEtc2) {
    EXPECT_EQ(RuntimeTextureCompression::MatchAvatarCompressionSettings::RequestedMode(),
              CompressionMode::Original);
    ABTestSave::SetString("jersey_texture_limit", "1");
    rt::Profile::Current().systemLevel = 25;
    OpenMatch();
    // Two pixels a side is too small to compress, which makes a failure on demand.
    const auto tiny = rt::RenderTarget(2, 2).Picture();
    for (int failure = 1; failure <= 4; ++failure) {
        // Asked before each attempt: after three failures compression is still on, and only the
        // fourth ends it. Each failure hands back the source itself, not a copy.
        EXPECT_TRUE(Compression::IsCompressionEnabled());
        EXPECT_EQ(Compression::Compress(tiny), tiny);
    }
    EXPECT_EQ(tiny->Name(), "MatchAvatar_Original_FallbackFromEtc2");
    EXPECT_FALSE(Compression::IsCompressionEnabled());

    const PlayerRenderers& man = AddMan();   // the atlas was collecting already
    hair->Complete();
    EXPECT_EQ(Worn(man.hairs).GetTexture("_MainTex")->Name(), "MatchHair_Original_Atlas");
}

TEST_F(CompressedMatch, AtlasHas64SlotsAndAReplayFindsThemAgain) {
    StagedGame::CompressTextures(2);
    OpenMatch();
    const auto strands = rt::Texture::White();
    const auto slotOf = [&](int shade) {
        // The colour tells the entries apart. Dividing by 70 keeps all 66 shades different and
        // below 1.
        return HairTextureAtlas::Instance().TryAllocateMatchTexture(
            *hair->HairAtlas, {float(shade) / 70, 0, 0}, {}, {}, 0, strands, nullptr);
    };
    // Shades 0 to 63 get a slot, 64 and 65 get none, and the two refusals are logged once.
    for (int shade = 0; shade < 66; ++shade) EXPECT_EQ(slotOf(shade).has_value(), shade < 64);
    hair->Complete();
    EXPECT_EQ(game.Log().Count("All 64 atlas slots are used"), 1);
    const auto atlas = hair->HairAtlas->AtlasTexture;
    EXPECT_EQ(std::pair(atlas->Width(), atlas->Height()), std::pair(2048, 2048));

    hair->Begin(true);
    // The atlas has 8 by 8 slots, counted from the top left. Slot 9 is the second of the second
    // row: x is 1 / 8 and y is 1 - 2 / 8 = 0.75. It is found by its colour, although shades 0 to 8
    // were not asked for again.
    EXPECT_EQ(slotOf(9), (rt::Rect{0.125f, 0.75f, 0.125f, 0.125f}));
    hair->Complete();
    EXPECT_EQ(hair->HairAtlas->AtlasTexture, atlas);
}

TEST_F(CompressedMatch, AManKeepsHisKitBeyondTheBatchButTheCacheForgetsIt) {
    StagedGame::CompressTextures(1);
    OpenMatch();
    if (Compression::CurrentMode() != CompressionMode::Astc) GTEST_SKIP() << "no ASTC";
    const auto worn = Worn(AddMan().uniforms[0]).GetTexture("_MainTex");
    // The batch lets go of its textures, but worn and the man's material still hold theirs. Asking
    // for the kit again gives a painted target, not the compressed texture.
    Compression::EndBatch();
    EXPECT_TRUE(PlayerAppearanceTool::GetUniformSkinTex(&kit, &look, false)->IsTarget());

    rt::Material skill(rt::Shader::Find("Cutscene/Skill"));
    Compression::SetMainTexture(skill, worn);
    // The kit fills 512 of the 768 rows. The same material then takes a texture without padding,
    // so the tiling has to be set back to 1 and not left over.
    EXPECT_NEAR(skill.values.Vector("_MainTexTiling").y, 512.f / 768, 1e-5f);
    Compression::SetMainTexture(skill, rt::Texture::White());
    EXPECT_NEAR(skill.values.Vector("_MainTexTiling").y, 1, 1e-5f);
}

TEST_F(DressingRoom, TheSelectorStoresAModeForTheNextStart) {
    using Controls = RuntimeTextureCompression::MatchAvatarCompressionControls;
    StagedGame::CompressTextures(7);
    rt::Object& model = rt::Object::Create("Model", rt::Object::Create("Panel"));
    model.Add<rt::UiBox>();
    model.Add<rt::UiText>();
    rt::Button& selector = Controls::CreateSelector(model.Add<rt::Button>());
    // Each click moves the saved mode on by one and the fourth comes round to auto. The running
    // atlas stays at auto throughout, as a choice counts only after a restart.
    for (const char* saved : {"original (restart required)", "etc2 (restart required)",
                              "astc (6×6) (restart required)", "auto"}) {
        selector.Click();
        EXPECT_EQ(selector.Get<rt::UiText>()->Text(), std::string("Atlas: auto\nSaved: ") + saved);
    }
    // The unit is chosen by the bytes before rounding: 1048575 is one short of a MiB, stays in KiB
    // and rounds up to 1024.00.
    EXPECT_EQ(Controls::FormatSize(1048575), "1024.00 KiB");
    EXPECT_EQ(Controls::FormatSize(1048576), "1.000 MiB");
}

}   // namespace
