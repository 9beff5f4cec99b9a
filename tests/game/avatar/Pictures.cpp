/*
 * Dresses a player from two records, the kit and the look, draws him off screen and judges the
 * pixels. Some tests read the composed uniform sheet directly, others photograph the finished man,
 * and the last ones place him in a stadium. The fixture's records are changed in place and then
 * handed to the dressing code. Composed sheets are cached, and not every field counts for finding
 * them again, so a test that needs a fresh sheet must clear the cache first. Colours are mostly
 * compared exactly, which works because the camera's grain is switched off.
 */
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/ChangeJersy.h"
#include "game/avatar/dressing/GraphicsUtils.h"
#include "game/avatar/dressing/HairTextureAtlas.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/avatar/light/PlayerLightingAmbientColor.h"
#include "game/avatar/light/PlayerLightingFieldLightmap.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/gamedata/GameData.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/ui/Inks.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Quality.h"
#include "tests/game/avatar/DressingRoom.h"
#include "tests/game/stadium/GroundGame.h"
#include "tools/look/scenes/Scenes.h"

namespace {

using Helper = TeamAvatarHelper;
using Tool = PlayerAppearanceTool;

struct PlayerPictures : DrawnDressingRoom {
    /// From the front, or from behind, and 2 m high.
    rt::Image Take(float turn = 0, float height = 0.95f) {
        // Every picture gets a camera of its own, which is destroyed at once so that it cannot
        // draw in later steps. The image is copied out before that, because the target goes with
        // the camera.
        auto& camera = game.Add<rt::Camera>("Camera");
        camera.Owner().Add<PosterCamera>().grain = 0;
        camera.background = inks::Pitch.color;
        camera.orthographicSize = 1;
        // The camera stands 5 m away and looks at a point 0.95 m up. A height of 6 therefore looks
        // down at about 45 degrees, and 40 from nearly overhead.
        camera.Place().SetPosition(rt::Quat::Euler(0, turn, 0) * rt::Vec3{0, height, -5});
        camera.Place().LookAt({0, 0.95f, 0});
        camera.target = std::make_shared<rt::RenderTarget>(400, 400, rt::RenderTargetOptions{.opaque = true});
        camera.Render();
        const rt::Image picture = *camera.target->Read();
        camera.Owner().DestroyNow();
        return picture;
    }

    static int Count(const rt::Image& picture, rt::Color8 color) {
        int count = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) count += picture.Pixel(x, y) == color;
        return count;
    }
};

/// In pixels. Where two parts meet, a few depend on which was switched on first.
int Differences(const std::pair<rt::Image, rt::Image>& a, const std::pair<rt::Image, rt::Image>& b) {
    return DifferentPixels(a.first, b.first) + DifferentPixels(a.second, b.second);
}

/// Before the game has read the device's memory.
struct PlayerPicturesOnAWeakDevice : PlayerPictures {
    // Set in the constructor, which googletest runs before SetUp.
    PlayerPicturesOnAWeakDevice() { rt::Profile::Current().memoryMB = 3072; }
};

}   // namespace

TEST_F(PlayerPictures, NumbersStandInTheMiddleOfBackAndLeg) {
    constexpr rt::Color8 red{255, 0, 0};
    // Digits become plain red blocks whose edges can be measured. All other pictures come from the
    // pool as usual.
    const auto loader = [&](const std::string& path, bool keep) {
        if (path.find("coat_number") == std::string::npos) return TexturePool::Loader(path, keep);
        rt::Image digit(100, 200);
        const int width = path.ends_with("/1.png") ? 56 : 100;   // a 1 is slim, and stands on the left
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < digit.height; ++y) digit.SetPixel(x, y, red);
        return std::make_shared<rt::Texture>(std::move(digit));
    };
    rt::RenderTarget other(8, 8);
    // Composing a sheet draws into targets of its own. This one is active meanwhile and must be
    // active again afterwards, which is checked below the loop.
    const GraphicsUtils::Into into(other);
    // With no path for the shorts the leg has to take the number of the shirt.
    kit.ShortsNumberPath.clear();
    for (const int number : {8, 38, 10, 31, 11}) {
        SCOPED_TRACE(number);
        kit.CoatNumberPath = Helper::NumberPaths("white", number);
        const rt::Image sheet = PixelsOf(*Tool::GetUniformSkinTex(&kit, &look, false, loader));
        ASSERT_EQ(std::pair(sheet.width, sheet.height), std::pair(1024, 512));
        // Red from 60 to 115 gives (60 + 115 + 1) / 2 = 88, the 1 being for the width of the last
        // pixel. A row without red gives 512.5, which fails both checks.
        const auto middle = [&](int row) {
            int first = sheet.width, last = 0;
            for (int x = 0; x < 512; ++x)
                if (sheet.Pixel(x, row) == red) first = std::min(first, x), last = x;
            return (first + last + 1) / 2.0;
        };
        EXPECT_NEAR(middle(100), 88, 1);
        EXPECT_NEAR(middle(320), 307, 1);
    }
    EXPECT_EQ(GraphicsUtils::ActiveRenderTexture(), &other);

    // The first sheet stays referenced, so a new one cannot appear at its address and pass for it.
    // Sleeves are not printed and so do not lead to a new sheet. Without a kit the call returns
    // the sheet made last.
    const auto texture = Tool::GetUniformSkinTex(&kit, &look, false, loader);
    kit.SleeveType = SleeveType::ShowLongSleeve;
    EXPECT_EQ(Tool::GetUniformSkinTex(&kit, &look, false, loader), texture);
    Tool::ClearTexCache();
    const auto anew = Tool::GetUniformSkinTex(&kit, &look, false, loader);
    EXPECT_NE(anew, texture);
    EXPECT_EQ(Tool::GetUniformSkinTex(nullptr, &look, false, loader), anew);
}

TEST_F(PlayerPicturesOnAWeakDevice, TheSmallTexturePrintsTheSameInks) {
    rt::Quality::SetTextureLimit(1);   // as at the lowest quality
    rt::Object& man = NewMan();
    for (const Ink& ink : {inks::Chalk, inks::Flare, inks::Night, inks::Plum, inks::Straw, inks::Sky,
                           inks::Orange, inks::Bottle}) {
        const rt::Color8 bytes = ink.color;
        // The plus turns each byte into an int, so that it is written as a number and not as a
        // character. Both colours are the same, so that the pattern cannot matter on the belly.
        kit.Coat.MainColor = kit.Coat.AuxilColor =
            Helper::StringToColor(rt::Format("{0},{1},{2}", +bytes.r, +bytes.g, +bytes.b), true);
        Dress(man);
        // The picture shows 2 m in 400 pixels, with 0.95 m at row 200. Row 235, counted from
        // below, is at 0.95 + 35 / 200 = 1.125 m.
        EXPECT_EQ(Take().Pixel(195, 235), bytes) << "on his belly";
    }
    const auto texture = Tool::GetUniformSkinTex(&kit, &look, false);
    EXPECT_EQ(std::pair(texture->Width(), texture->Height()), std::pair(512, 256));
    // This format keeps 5 bits of red and blue and 6 of green, so exact inks on the man are no
    // matter of course.
    EXPECT_EQ(texture->Format(), rt::TargetFormat::Rgb565);
}

TEST_F(PlayerPictures, EveryDrawnFieldOfTheRecordsChangesThePicture) {
    const rt::Color mint = inks::Mint.color;
    const std::string logo = kit.ChestLogoPath;
    // Numbers, a sock logo and a beard are put on first, because a change of their colours would
    // otherwise have nothing to show on.
    kit.CoatNumberPath = kit.ShortsNumberPath = Helper::NumberPaths("white", 8);
    kit.SockLogoPath = logo;
    look.FaceTexturePaths.push_back(Helper::GetBeardPathByName("beard_short"));
    look.BeardColor = inks::BrownHair.color;
    // clang-format off
#define CHANGE(change) {#change, [&] { change; }}
    // The macro keeps the text of the change as its label for a failure. A comma in a change must
    // stand within round brackets, or the preprocessor splits the argument there.
    const std::pair<const char*, std::function<void()>> changes[] = {
        CHANGE(kit.Coat.ClothPath = Helper::GetClothPathByName("jersey_up_white3")),
        CHANGE(kit.Coat.MainColor = mint), CHANGE(kit.Coat.AuxilColor = mint),
        CHANGE(kit.Shorts.MainColor = mint), CHANGE(kit.Shorts.AuxilColor = mint),
        CHANGE(kit.Sock.MainColor = mint), CHANGE(kit.Sock.AuxilColor = mint),
        CHANGE(kit.PlayerName = "Tarrow"), CHANGE(kit.PlayerName = "مهاجم"), CHANGE(kit.PlayerName = "ハヤテ"),
        CHANGE(kit.CoatNumberPath = Helper::NumberPaths("white", 3)), CHANGE(kit.CoatNumberColor = mint),
        CHANGE(kit.ShortsNumberPath = Helper::NumberPaths("white", 4)), CHANGE(kit.ShortsNumberColor = mint),
        CHANGE(kit.FlagPath = "NationIcons/Sweden"), CHANGE(kit.ShoulderLogoPath = logo),
        CHANGE(kit.KitFrontBackLogoPath = logo), CHANGE(kit.SockLogoPath = ""), CHANGE(kit.SockLogoColor = mint),
        CHANGE(kit.ChestLogoPath = ""), CHANGE(kit.ChestLogoColor = mint),
        CHANGE(kit.SleeveType = SleeveType::ShowSleeve), CHANGE(kit.SleeveType = SleeveType::ShowLongSleeve),
        CHANGE(look.SkinPath = Helper::GetSkinPathByName("skin_metis")),
        CHANGE(look.GlassesPath = Helper::GetGlassesPathByName("goggles")),
        CHANGE(look.GlovePath = Helper::GetGlovePathByName("wrist_band_flare")),
        CHANGE(look.ShoePath = Helper::GetShoePathByName("shoe_sun")),
        CHANGE(look.FaceTexturePaths[0] = Helper::GetFacePathByName("face/skin_asian_2")),
        CHANGE(look.HairColor = mint), CHANGE(look.HairDarkColor = mint), CHANGE(look.HairSpecColor = mint),
        CHANGE(look.BeardColor = mint), CHANGE(look.HairMeshName = "hair_afro"),
        CHANGE(look.BodyType = BodyType::Strong), CHANGE(look.BodyType = BodyType::Thin), CHANGE(look.HeroHeight = 170),
        CHANGE(look.ChristmasSet = true), CHANGE(look.HighHeel = true),
        CHANGE(look.HeadMeshInfo.param = Helper::ParseHeadMorph("smile,100")),
    };
#undef CHANGE
    // clang-format on
    rt::Object& man = NewMan();
    man.Get<PlayerLODMatch>()->setCurrentLevel(0);
    const auto bothSides = [&] {
        Tool::ClearTexCache();   // some fields are outside the hash
        HairTextureAtlas::Instance().ClearCache();
        Dress(man);
        // Set again after each dressing, so that all pictures show the same level whatever the
        // dressing switched on.
        man.Get<PlayerLODMatch>()->setCurrentLevel(0);
        return std::pair(Take(0, 2), Take(180, 2));
    };
    // Copies of both records, from which each round restores them.
    const auto records = std::pair(kit, look);
    const auto plain = bothSides();
    for (const auto& [what, change] : changes) {
        change();
        EXPECT_GT(Differences(bothSides(), plain), 10) << what;
        std::tie(kit, look) = records;
        // Dressing him in the old records must also undo the change, for instance take the glasses
        // off again. It stops here on failure, since later comparisons would start from a wrong
        // man.
        ASSERT_LE(Differences(bothSides(), plain), 10) << "something was left over of " << what;
    }
}

TEST_F(PlayerPictures, HisNameTakesTheInkOfANewShirt) {
    rt::Object& man = NewMan();
    kit.PlayerName = "Tarrow";
    const auto back = [&](const Ink& cloth) {
        kit.Coat.MainColor = kit.Coat.AuxilColor = cloth.color;
        Dress(man);
        return Take(180, 2);
    };
    // This picture is not needed. The dark shirt is worn first so that a name in its ink is
    // already there when the light one comes.
    back(inks::Night);
    const rt::Image after = back(inks::Chalk);
    // Now nothing is left to reuse, so the same shirt is composed from its sources and shows how
    // the name ought to look.
    Tool::ClearTexCache();
    Tool::ReleaseCompositionSources();
    EXPECT_LE(DifferentPixels(after, back(inks::Chalk)), 10);
}

TEST_F(PlayerPictures, NumbersCanBeReadOnEveryShirt) {
    std::string folder;   // of the digits that he gets; they are left out, to see what lies behind
    const auto loader = [&](const std::string& path, bool keep) {
        if (path.find("coat_number") == std::string::npos) return TexturePool::Loader(path, keep);
        // The digits asked for need not be the ones used, so the folder is taken from the first
        // path that is really loaded.
        if (folder.empty()) folder = path.substr(std::string(Helper::coatNumberFolder).size());
        return std::make_shared<rt::Texture>(rt::Image(80, 180));
    };
    const std::pair<Ink, Ink> pairs[] = {{inks::Night, inks::Night}, {inks::Chalk, inks::Night},
                                         {inks::Sky, inks::Plum},    {inks::Night, inks::Flare},
                                         {inks::Rose, inks::Night},  {inks::Royal, inks::Orange}};
    for (const char* pattern : {"", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "14"})
        for (const auto& [first, second] : pairs)
            for (const char* wanted : {"white", "black_outline2"}) {
                kit.Coat = {Helper::GetClothPathByName(rt::Format("jersey_up_white{0}", pattern)),
                            first.color, second.color};
                kit.CoatNumberPath = Helper::NumberPaths(wanted, 8);
                folder.clear();
                // A sheet from the cache would not call the loader. The folder would stay empty
                // and the letters would be taken for dark ones.
                Tool::ClearTexCache();
                const rt::Image sheet = PixelsOf(*Tool::GetUniformSkinTex(&kit, &look, false, loader));
                const float letters =
                    inks::Luminance((folder.starts_with("white") ? inks::Chalk : inks::Night).color) + 0.05f;
                float least = 100;
                // The field where the number stands: from 60 to 116 its middle is 88, as measured
                // above. The worst pixel decides. The ratio is the lighter luminance over the
                // darker, each with 0.05 added, so white on black gives 1.05 / 0.05 = 21, well
                // below the 100 it starts from.
                for (int x = 60; x < 116; ++x)
                    for (int y = 68; y < 132; ++y) {
                        const rt::Color8 cloth = sheet.Pixel(x, y);
                        const float behind =
                            inks::Luminance({cloth.r / 255.f, cloth.g / 255.f, cloth.b / 255.f}) + 0.05f;
                        least = std::min(least, std::max(letters, behind) / std::min(letters, behind));
                    }
                EXPECT_GT(least, 2.8f)
                    << folder << " on pattern " << pattern << ", inks at luminance "
                    << inks::Luminance(first.color) << " and " << inks::Luminance(second.color);
            }
}

TEST_F(PlayerPictures, WhatIsMissingLeavesAPlainMan) {
    rt::Object& man = NewMan();
    kit.Coat.ClothPath = Helper::GetClothPathByName("no_such_shirt");
    look.HairMeshName = "hair_unknown";
    game.ExpectError("no_such_shirt"), game.ExpectError("hair_unknown"),
        game.ExpectError("teamAvatar/4711.csv");
    Dress(man);
    EXPECT_EQ(Take().Pixel(195, 235), rt::Color8(inks::Stone.color));
    // Reported once, however often the picture is wanted while he is dressed.
    EXPECT_EQ(game.Log().Count("no_such_shirt"), 1);

    // A team whose list cannot be found leaves him in what he wears.
    Helper::Apply(std::array{&man}, 4711, {}, false, {}, -1, false);
    EXPECT_EQ(Take().Pixel(195, 235), rt::Color8(inks::Stone.color));
    EXPECT_EQ(game.Log().Count("4711"), 1);
}

TEST_F(PlayerPictures, NoGrassShowsThroughAManSeenFromAbove) {
    rt::Object& man = NewMan();
    Dress(man);
    for (int level = 0; level < 4; ++level)
        for (const float turn : {0.f, 180.f}) {
            man.Get<PlayerLODMatch>()->setCurrentLevel(level);
            const rt::Image picture = Take(turn, 6);
            // The background has the colour of the pitch, so such a pixel within his outline is a
            // gap between two parts. The strip of 36 pixels is 18 cm wide and stays well inside
            // the body.
            int holes = 0;
            for (int y = 200; y < 275; ++y)
                for (int x = 182; x < 218; ++x) holes += picture.Pixel(x, y) == rt::Color8(inks::Pitch.color);
            EXPECT_EQ(holes, 0) << "level " << level << " from " << turn;
        }
}

TEST_F(PlayerPictures, TheHeldUpShirtFollowsTheHerosName) {
    rt::Object &man = NewMan(), &shirt = NewMan();
    Dress(man);
    auto& worn = shirt.Add<AppearanceData>();
    worn.KitInfo = kit, worn.AppearanceInfo = look;
    auto& changer = shirt.Add<ChangeJersy>();
    changer.copyRender = man.Get<PlayerRenderers>()->uniforms[0];
    changer._mesh_shirt = shirt.Find("lod0/uniform_lod0");
    const auto shown = [&] {
        return changer._mesh_shirt->Get<rt::Renderer>()->materials[0]->values.GetTexture("_MainTex");
    };
    game.Step(2);
    ASSERT_EQ(shown(), Tool::GetUniformSkinTex(&kit, &look, false));

    // The pixels are kept, not the texture, which may be redrawn in place. No step follows the new
    // name, so the shirt has to change at once.
    const rt::Image nameless = PixelsOf(*shown());
    PZ::GameData::SetHeroName("Tarrow");
    EXPECT_TRUE(PixelsOf(*shown()).pixels != nameless.pixels);
}

TEST_F(PlayerPictures, TheLightOfTheStadiumReachesShadowsAndShades) {
    const auto shadowArea = [&](int status) {
        StadiumStatus::SetTargetStatus(status);
        rt::Object& man = NewMan();
        game.Step();
        man.Get<PlayerLODMatch>()->setCurrentLevel(-1);   // the shadow alone
        // Made smaller so that the shadow fits into the 2 m of the picture. Whatever is not pitch
        // is then counted as shadow.
        man.Place().SetLocalScale({0.3f, 0.3f, 0.3f});
        const int area = 400 * 400 - Count(Take(0, 40), inks::Pitch.color);
        man.DestroyNow();
        return area;
    };
    const int pool = shadowArea(3), one = shadowArea(1), three = shadowArea(2);
    EXPECT_GT(pool, 0);
    // Each kind must cover over half as much again as the one before: with a pool of 1000 pixels,
    // one needs more than 1500, and three more than half above that.
    EXPECT_GT(one, pool * 3 / 2);
    EXPECT_GT(three, one * 3 / 2);

    Dress(NewMan());
    const rt::Color8 lit = inks::Chalk.color, shade = inks::Chalk.shade;
    const int litPixels = Count(Take(), lit);
    auto& ambient = game.Add<PlayerLightingAmbientColor>();
    EXPECT_GT(Count(Take(), shade), 100);
    // The ambient colour may tint only the shaded tone. The lit one keeps its number of pixels to
    // within a hundredth.
    ambient._PlayerAmbient = {0.1f, 0.1f, 0.3f};
    ambient.SetGloalProperties();
    EXPECT_EQ(Count(Take(), shade), 0);
    EXPECT_NEAR(Count(Take(), lit), litPixels, litPixels / 100);

    auto& roof = game.Add<PlayerLightingFieldLightmap>();
    // A single pixel stands for the whole field, so no place is left where he could be lit.
    roof._lightmap = std::make_shared<rt::Texture>(1, 1, rt::PixelFormat::Rgb);
    roof.SetGloalProperties();
    EXPECT_EQ(Count(Take(), lit), 0);
}

TEST_F(PlayerPictures, AManDarkensWhereTheRoofShadesTheGrass) {
    Stage stage({.ground = "s3"});
    rt::Object& man = NewMan();
    Dress(man);
    const auto litAt = [&](rt::Vec3 place) {
        man.Place().SetPosition(place);
        stage.Wait(0.3f);
        const rt::Image picture =
            *stage.Take(Towards(place + rt::Vec3{0, 5, -4}, place + rt::Vec3{0, 1, 0}, 16, {400, 400}))
                 ->Read();
        return Count(picture, inks::Chalk.color);
    };
    // With 50 lit pixels in the shade the sunny place needs more than 20 * 50 + 1000 = 2000. The
    // 1000 keeps the test meaningful when the shade has none.
    EXPECT_GT(litAt({10, 0, 20}), 20 * litAt({10, 0, 30}) + 1000);
}

/// Squares of 8 pixels become one: letters and edges may differ a little between machines.
static rt::Image Reduced(const rt::Image& picture) {
    rt::Image small(picture.width / 8, picture.height / 8, rt::PixelFormat::Rgb);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            int sum[3] = {};
            // Counts through the square row by row: i = 19 is column 3 of row 2. Only the first
            // three channels are read, so a picture with alpha works too.
            for (int i = 0; i < 64; ++i) {
                const uint8_t* pixel = picture.At(x * 8 + i % 8, y * 8 + i / 8);
                for (int channel = 0; channel < 3; ++channel) sum[channel] += pixel[channel];
            }
            for (int channel = 0; channel < 3; ++channel)
                small.At(x, y)[channel] = static_cast<uint8_t>(sum[channel] / 64);
        }
    return small;
}

/// A mirrored goal, a sun from the wrong side or a man without legs fail no other test. After a wished change
/// look at `aim_now.png` in the build folder, then copy it over the known picture. The stands, which have
/// tests of their own, are left out.
TEST_F(PlayerPictures, TheAimingMomentLooksAsItDid) {
    Moment moment("aim");
    const rt::Image now = Reduced(*moment.stage.Take(moment.view)->Read(0, 0, 720, 760));
    const auto known = rt::LoadImage(SOURCE_DIR "/tests/game/avatar/aim.png");
    // Saved before the known picture is checked, so that there is one to look at even if the known
    // one is missing or has another size.
    ASSERT_TRUE(rt::SavePng(now, BUILD_DIR "/aim_now.png"));
    ASSERT_TRUE(known && known->width == now.width && known->height == now.height);
    int different = 0;
    for (size_t i = 0; i < now.pixels.size(); i += 3) {
        int distance = 0;
        for (size_t channel = 0; channel < 3; ++channel)
            distance += abs(now.pixels[i + channel] - known->pixels[i + channel]);
        // The three channels are added up: 30 off in each makes 90 and is let pass, 31 in each
        // makes 93 and counts.
        different += distance > 90;
    }
    // The part read is 720 x 760, reduced to 90 x 95 = 8550 pixels, so at most 84 may differ.
    EXPECT_LT(different, now.width * now.height / 100);
}
