// Men alone, before a plain background.

#include <functional>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/HairTextureAtlas.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/gamedata/FeatureTables.h"
#include "game/ui/Inks.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Frame.h"
#include "tools/look/scenes/ContactSheet.h"
#include "tools/look/scenes/Posing.h"
#include "tools/look/scenes/Scenes.h"

namespace {

using Helper = TeamAvatarHelper;
// FineLevel is the level of detail that Dress takes unless told otherwise; scenes pass 0, 1 or 2
// for the others. HarwickKit picks both the team rows and the number colour in Reset, so the two
// belong together.
constexpr int FineLevel = 3, HarwickKit = 1001;

/// One man who is dressed again and again.
class Studio {
public:
    Studio()
        : man(rt::Template::Load("Assets/GameData/Player/skin")->Copy()),
          camera(rt::Object::Create("Camera").Add<rt::Camera>()) {
        camera.background = inks::Pitch.color;
        auto& poster = camera.Owner().Add<PosterCamera>();
        poster.grain = 0;
        poster.smoothsAll = true;
        Reset();
    }

    PlayerKitPathInfo kit;
    PlayerAppearancePathInfo look;
    rt::Object& man;
    ContactSheet sheet;

    // Overwrites `kit` and `look` whole, so earlier changes to them are lost. Index 9 needs at
    // least ten rows for the team. His place, and what he already has on, stay as they are.
    void Reset() {
        std::tie(kit, look) = Helper::ParsePlayerInfo(
            Helper::ReadTeamRows(HarwickKit)[9], Helper::GetApproximateNumberColor(HarwickKit), false, -1, 1);
        look.HairMeshName = "hair_short";
        look.BodyType = BodyType::Normal;
        look.HeadMeshInfo.param = Helper::ParseHeadMorph("");
        SetPerson("southeuropean", "", 1);
    }

    // The skin's name goes into two paths: "asian" with "_2" gives "skin_asian" and
    // "face/skin_asian_2", for a woman "face/skin_female_asian_2". The list of face textures is
    // replaced, so a beard has to be pushed onto it after this call.
    void SetPerson(const std::string& skin, const std::string& face, int hairColor, bool isFemale = false) {
        look.SkinPath = Helper::GetSkinPathByName("skin_" + skin);
        look.FaceTexturePaths = {Helper::GetFacePathByName(
            rt::Format("face/skin_{0}{1}{2}", isFemale ? "female_" : "", skin, face))};
        // The inner assignment yields the hair colour just stored, and the beard takes the same
        // one.
        look.BeardColor = *(look.HairColor = Helper::GetHairColorByIndex(hairColor)[0]);
        look.HairDarkColor = Helper::GetHairColorByIndex(hairColor)[1];
        look.HairSpecColor = Helper::GetHairSpecColorByIndex(hairColor);
    }

    // The texture caches are emptied first, so that nothing composed for the last outfit is taken
    // up again.
    void Dress(int level = FineLevel) {
        HairTextureAtlas::Instance().ClearCache();
        PlayerAppearanceTool::ClearTexCache();
        man.Get<PlayerRenderers>()->female = look.IsFemale();
        PlayerAppearanceTool::ApplyAllInfo(man, kit, look, level != FineLevel, {}, true, true);
        man.Get<PlayerLODMatch>()->setCurrentLevel(level);
    }

    /// `span`: metres that the picture is high, round the height `middle`.
    void Take(float facing, float middle, float span, int width, int height,
              const Posture& posture = postures::Stand) {
        Pose(*man.Get<Common::PlayerBoneHolder>(), posture, place, facing);
        // At four spans away, half the picture's height is an eighth of the distance; atan(1/8) is
        // 7.125 degrees, and twice that is the field of view. A span of 0.46 puts the camera 1.84
        // m off. Change the 4 and the angle together.
        camera.Place().SetPosition(place + rt::Vec3{0, middle, -span * 4});
        camera.fieldOfView = 14.25f;
        camera.target =
            std::make_shared<rt::RenderTarget>(width, height, rt::RenderTargetOptions{.opaque = true});
        camera.Render();
        sheet.Add(*camera.target);
    }
    /// Towards -x, with the camera beside him.
    void Run(float speed, int frames) {
        // Run is for the time that passes, not for pictures: what the camera draws meanwhile goes
        // to 8 by 8 pixels, and Take brings its own target.
        camera.target = std::make_shared<rt::RenderTarget>(8, 8);
        for (; frames > 0; --frames) {
            // A frame lasts 1/60 s: at speed 8 he moves 0.133 m a frame, or 6.67 m in 50. `place`
            // keeps the result, and the next Run or Take goes on from there.
            place.x -= speed / 60;
            Pose(*man.Get<Common::PlayerBoneHolder>(), speed > 0 ? postures::Run : postures::Stand, place,
                 90);
            camera.Place().SetPosition(place + rt::Vec3{0, 1.55f, -3});
            rt::Frame::Run(1.0 / 60);
        }
    }
    void TakeHead(float facing) { Take(facing, 1.65f, 0.46f, 180, 220); }
    void TakeWhole(float facing, const Posture& posture = postures::Stand) {
        Take(facing, 0.95f, 2.05f, 220, 400, posture);
    }

private:
    rt::Camera& camera;
    rt::Vec3 place;
};

void ShowHair(Studio& studio) {
    const auto collection = rt::Template::Load("Assets/GameData/Player/PlayerHair");
    std::vector<std::string> cuts;
    for (const rt::Object* cut : collection->Tree().Children())
        if (!cut->Name().ends_with("_lod1")) cuts.push_back(cut->Name());
    // Fills one row: dresses him in up to `count` cuts from `first` on, stopping at the end of the
    // list, and calls `take` after each Dress.
    const auto each = [&](size_t first, size_t count, int level, const std::function<void()>& take) {
        for (size_t i = first; i < std::min(first + count, cuts.size()); ++i) {
            // The last four cuts go on a woman: of 15 cuts, those from index 11 on.
            studio.SetPerson("southeuropean", "", static_cast<int>(i % 4), i + 4 >= cuts.size());
            studio.look.HairMeshName = cuts[i];
            studio.Dress(level);
            take();
        }
        studio.sheet.NextRow();
    };
    for (size_t first = 0; first < cuts.size(); first += 8) {
        each(first, 8, FineLevel, [&] { studio.TakeHead(20); });
        each(first, 8, 0, [&] { studio.TakeHead(-110); });
    }
    each(0, cuts.size(), 0, [&] { studio.Take(50, 0.95f, 2.1f, 88, 150); });
}

void ShowFaces(Studio& studio) {
    const auto show = [&](int level = FineLevel) {
        studio.Dress(level);
        studio.TakeHead(15);
    };
    const char* skins[] = {"northeuropean", "asian", "southeuropean", "metis", "african"};
    const char* faces[] = {"", "_2", "_3", "_4"};
    const char* shapes[] = {"",
                            "smile,100",
                            "JawSize,100|Forehead,100",
                            "smile,40|wink,100",
                            "NoseXpos,100|Cheeks,100",
                            "JawSize_negative,100|NoseLength,100",
                            "",
                            "smile,70"};
    for (const int level : {FineLevel, 0}) {
        for (int i = 0; i < 8; ++i) {
            // The last two are women and use the first two faces. For i = 7: skin 7 % 5 = 2,
            // southeuropean; face 7 % 2 = 1, "_2"; hair colour 0, as 7 is odd. Colour 2 goes to i
            // = 0 and 5.
            studio.SetPerson(skins[i % 5], faces[i % (i > 5 ? 2 : 4)], i % 5 == 0 ? 2 : i % 2 ? 0 : 1, i > 5);
            studio.look.HairMeshName = i > 5 ? "hair_bun" : "hair_short";
            studio.look.HeadMeshInfo.param = Helper::ParseHeadMorph(shapes[i]);
            show(level);
        }
        studio.sheet.NextRow();
    }
    for (const char* beard : {"beard_stubble", "beard_short", "beard_moustache", "beard_goatee",
                              "beard_chinstrap", "Beard21", "Beard22", "beard_viking"}) {
        studio.Reset();
        // Reset has just rebuilt the face list, so no earlier beard stays, and this one comes
        // after the face.
        studio.look.FaceTexturePaths.push_back(Helper::GetBeardPathByName(beard));
        show();
    }
    studio.sheet.NextRow();
    for (const char* glasses : {"glasses_white", "glasses_red", "sunglasses", "sunglasses_green",
                                "glasses_cycling", "glasses_cycling1", "goggles", "face_mask"}) {
        studio.Reset();
        studio.look.GlassesPath = Helper::GetGlassesPathByName(glasses);
        show();
    }
}

/// All of the catalogue but the cuts: near, and on a man of 130 pixels.
void ShowItems(Studio& studio) {
    const AvatarManager& items = AvatarManager::Instance();
    // Each list fills two rows, one for each level. Reset comes before `wear`, so that an item
    // does not stay on for the next one, and Dress comes after it.
    const auto shelf = [&](const auto& list, float middle, float span, const auto& wear) {
        for (const int level : {FineLevel, 0}) {
            for (const auto* item : list) {
                studio.Reset();
                wear(*item);
                studio.Dress(level);
                level == FineLevel ? studio.Take(35, middle, span, 110, 130)
                                   : studio.Take(35, 0.95f, 1.95f, 110, 130);
            }
            studio.sheet.NextRow();
        }
    };
    // The reference stays good across Reset, which assigns to `look` in place.
    PlayerAppearancePathInfo& look = studio.look;
    shelf(items.GetAllBeardInfo(), 1.62f, 0.4f, [&](const BeardInfo& beard) {
        look.FaceTexturePaths.push_back(Helper::GetBeardPathByName(beard.Name));
    });
    shelf(items.GetAllGlasses(), 1.66f, 0.34f,
          [&](const GlassesInfo& glasses) { look.GlassesPath = Helper::GetGlassesPathByName(glasses.Name); });
    shelf(items.GetAllShoeInfo(), 0.2f, 0.62f, [&](const ShoeInfo& shoe) {
        look.ShoePath = Helper::GetShoePathByName(shoe.Name);
        look.HighHeel = shoe.HighHeel;
        look.UV2 = shoe.UV2;
    });
    shelf(items.GetAllGlove(), 1.05f, 0.9f,
          [&](const GloveInfo& glove) { look.GlovePath = Helper::GetGlovePathByName(glove.Name); });
}

void ShowOutfits(Studio& studio) {
    // `change` alters `kit` and `look`, so it runs before Dress; `after` works on the dressed man
    // himself. Vest and referee's flag are put away after each picture because Reset does not
    // reach them.
    const auto show = [&](const std::function<void()>& change, int level = FineLevel,
                          const std::function<void()>& after = {}) {
        studio.Reset();
        change();
        studio.Dress(level);
        if (after) after();
        studio.TakeWhole(20);
        PlayerAppearanceTool::DisableVest(studio.man);
        PlayerAppearanceTool::DisableRefereeFlag(studio.man);
    };
    const auto woman = [&] {
        studio.SetPerson("metis", "", 0, true), studio.look.HairMeshName = "hair_horsetail";
    };
    for (const int level : {FineLevel, 0, 1, 2}) show([] {}, level);
    show([&] {
        studio.look.BodyType = BodyType::Strong,
        studio.look.GlovePath = Helper::GetGlovePathByName("wrist_band_flare");
    });
    show([&] {
        studio.look.BodyType = BodyType::Thin, studio.look.HighHeel = true,
        studio.look.ShoePath = Helper::GetShoePathByName("shoe_high");
    });
    show([&] { studio.kit.SleeveType = SleeveType::ShowSleeve; }, 0,
         [&] { PlayerAppearanceTool::ShowCaptainFlag(studio.man); });
    studio.sheet.NextRow();
    show([&] {
        studio.kit.SleeveType = SleeveType::ShowLongSleeve,
        studio.look.GlovePath = Helper::GetGlovePathByName("keeper_glove02");
    });
    show(woman);
    show([&] {
        woman(), studio.kit.SleeveType = SleeveType::ShowLongSleeve,
                 studio.look.GlovePath = Helper::GetGlovePathByName("warm_glove04");
    });
    show([] {}, 0, [&] { PlayerAppearanceTool::ShowVest(studio.man, inks::Orange.color); });
    show(woman, 0, [&] { PlayerAppearanceTool::ShowVest(studio.man, inks::Royal.color); });
    show(
        [&] {
            // Whatever is not named here, the number and the player's name included, falls back to
            // its default. The new kit is built from the old one before it is assigned, so socks
            // and shorts carry over.
            studio.kit = {.Sock = studio.kit.Sock,
                          .Shorts = studio.kit.Shorts,
                          .Coat = {Helper::GetClothPathByName("uniform_referee_1")}};
        },
        0, [&] { PlayerAppearanceTool::ShowRefereeFlag(studio.man, false); });
    show([&] { studio.look.ChristmasSet = true; });
}

/// As near as a cutscene comes, with the joints bent as far as they go.
void ShowJoints(Studio& studio) {
    Posture flexed = postures::Stand, hanging = postures::Stand;
    // Four directions are given, so the foot takes its default, straight ahead. The thigh points
    // level forwards, which leaves the left foot as the lower one for Pose to stand him on.
    flexed.right = {{-1, 0.1f, 0}, {0.45f, 0.9f, 0}, {-0.2f, 0, 1}, {0, -0.8f, -0.6f}};
    flexed.left.upperArm = {0.7f, -0.7f, 0}, flexed.left.forearm = {-0.55f, -0.8f, 0.1f};
    hanging.right.upperArm = hanging.right.forearm = {-0.12f, -1, 0};
    hanging.left.upperArm = hanging.left.forearm = {0.12f, -1, 0};
    const auto show = [&](float facing, const Posture& posture) {
        studio.Take(facing, 1.25f, 1.8f, 460, 640, posture);
    };
    studio.Dress();
    show(20, flexed), show(10, postures::Cheer), show(70, postures::Run);
    studio.sheet.NextRow();
    show(0, hanging);
    // Nothing calls Reset here, so changes add up: the last picture has this hair together with
    // the long sleeves and the gloves.
    studio.look.HairMeshName = "hair_quiff";
    studio.Dress();
    show(200, hanging);
    studio.kit.SleeveType = SleeveType::ShowLongSleeve;
    studio.look.GlovePath = Helper::GetGlovePathByName("keeper_glove02");
    studio.Dress();
    show(-30, flexed);
}

}   // namespace

rt::Image DrawWardrobe(std::string_view shelf) {
    Studio studio;
    if (shelf == "hair") ShowHair(studio);
    if (shelf == "faces") ShowFaces(studio);
    if (shelf == "items") ShowItems(studio);
    if (shelf == "joints") ShowJoints(studio);
    if (shelf == "outfits") ShowOutfits(studio);
    return studio.sheet.Finish();
}

rt::Image DrawBraids() {
    Studio studio;
    // Two still frames before the first Dress let that choice pass, so it does not undo the level
    // that Dress sets.
    studio.Run(0, 2);   // he chooses his level of detail once
    for (const char* cut : {"hair_horsetail", "hair_braid", "hair_plaits", "hair_locks"}) {
        studio.look.HairMeshName = cut;
        studio.SetPerson("southeuropean", "", 3);
        studio.Dress();
        // Pictures come after a second at rest, after 50 frames at speed 8, then 4, 14 and 104
        // frames after he stops.
        for (const auto& [speed, frames] : {std::pair{0.f, 60}, {8.f, 50}, {0.f, 4}, {0.f, 10}, {0.f, 90}}) {
            studio.Run(speed, frames);
            studio.Take(90, 1.55f, 0.75f, 220, 220, speed > 0 ? postures::Run : postures::Stand);
        }
        studio.sheet.NextRow();
    }
    return studio.sheet.Finish();
}

// Shows each coat in the table from the front, from behind and small at level 0. Nothing calls
// Reset, so what varies from coat to coat is written anew on each pass.
rt::Image DrawKits() {
    RuntimeTextureCompression::MatchAvatarCompression::BeginBatch();
    Studio studio;
    const Ink colors[] = {inks::Flare,  inks::Chalk, inks::Plum, inks::Sky,
                          inks::Bottle, inks::Straw, inks::Royal};
    const char* names[] = {"Tarrow", "مهاجم", "ハヤテ", "Quennell-Ashby"};
    int i = 0;
    for (const auto& [coat, weight] : PZ::GameData::Features().JerseyUpCompareWeight) {
        const Ink& ink = colors[i % 7];
        studio.kit.Coat = {Helper::GetClothPathByName(coat), ink.color, colors[(i + 1) % 7].color};
        // Two coats in three get 10 + 7i: 10, 17, 31, 38. Each third one drops to a single digit,
        // 9 - i % 9: for i = 2 that is 24 - 17 = 7, then come 4 and 1.
        const int number = 10 + i * 7 - (i % 3 == 2 ? i * 7 + i % 9 + 1 : 0);
        studio.kit.CoatNumberPath = Helper::NumberPaths(i ? "black_outline" : "white", number);
        studio.kit.ShortsNumberPath = Helper::NumberPaths("white", number);
        studio.kit.PlayerName = names[i % 4];
        studio.kit.ShoulderLogoPath = studio.kit.SockLogoPath = i == 0 ? studio.kit.ChestLogoPath : "";
        studio.kit.FlagPath = i == 1 ? "NationIcons/Sweden" : "";
        PlayerAppearanceTool::ReleaseCompositionSources();
        studio.Dress();
        for (const float facing : {12.f, 190.f}) studio.Take(facing, 1.08f, 1.1f, 190, 270);
        studio.Dress(0);
        // 4.05 m over 270 pixels is 66.7 pixels a metre, so a man of 1.95 m comes to 130.
        studio.Take(180, 0.95f, 4.05f, 90, 270);   // 130 pixels tall, as in play
        // i goes up here, after its last use for this coat. Four coats of three pictures make a
        // row of twelve.
        if (++i % 4 == 0) studio.sheet.NextRow();
    }
    return studio.sheet.Finish();
}
