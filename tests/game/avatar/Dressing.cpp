/*
 * Checks what a man shows once his records are applied. Most tests change look or kit, call Dress
 * on a man and compare the names of the enabled renderers with a list. Men are often dressed again
 * and again, since what an earlier look left behind is the usual way to go wrong. Others cover the
 * shared hair atlas, the numbers of a team, the level of detail, and one played match.
 */
#include <gmock/gmock.h>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/catalogue/AvatarSave.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/HairTextureAtlas.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerLODController.h"
#include "game/foundation/data/Csv.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/protocol/message.pb.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "runtime/scene/Scene.h"
#include "tests/game/avatar/DressingRoom.h"
#include "tests/game/match/PlayedMatch.h"

using Dressing = DressingRoom;
using Helper = TeamAvatarHelper;

// A case changes the records, dresses the man and names the parts expected at level 0. For the
// plain woman that gives uniform_female_lod0, hand_lod0 and head_female_lod0, beside hair_short
// and shadow. Gloves show only outside a match, where they replace the hands.
TEST_F(Dressing, ShowsOnlyWhatHeWears) {
    const PlayerAppearancePathInfo plain = look;
    const auto woman = [&] { look.FaceTexturePaths = {Helper::GetFacePathByName("face/skin_female_asian")}; };
    const auto gloves = [&] { look.GlovePath = Helper::GetGlovePathByName("keeper_glove01"); };
    const struct {
        const char* what;
        std::function<void()> change;
        bool inMatch;
        Names drawn;   // beside hair and shadow
    } cases[] = {
        {"plain", [] {}, true, {"uniform", "skin", "hand", "shoes", "head"}},
        {"long sleeves",
         [&] { kit.SleeveType = SleeveType::ShowLongSleeve; },
         true,
         {"uniform_longsleeve", "skin_leg", "hand", "shoes", "head"}},
        {"a woman", woman, true, {"uniform_female", "hand", "head_female"}},
        {"arm sleeves, high boots",
         [&] { kit.SleeveType = SleeveType::ShowSleeve, look.HighHeel = true; },
         true,
         {"uniform", "skin_sleeve", "hand", "shoes_highheel", "head"}},
        {"a woman in gloves", [&] { woman(), gloves(); }, false, {"uniform_female", "head_female"}},
        {"gloves in a match", gloves, true, {"uniform", "skin", "hand", "shoes", "head"}},
        {"gloves in a cutscene", gloves, false, {"uniform", "skin", "glove", "shoes", "head"}},
    };
    rt::Object& man = NewMan();   // one for all: nothing may be left over from the case before
    game.Step();
    // Fixes the level, as the names carry it and the list is built with _lod0.
    man.Get<PlayerLODController>()->SetCurrentLevel(0);
    for (const auto& [what, change, inMatch, drawn] : cases) {
        SCOPED_TRACE(what);
        // Back to the plain records first: the changes only add to them, so a case would otherwise
        // inherit gloves or sleeves.
        look = plain, kit.SleeveType = SleeveType::NoneSleeve;
        change();
        Dress(man, inMatch);
        Names wanted{"hair_short", "shadow"};
        for (const std::string& part : drawn) wanted.insert(part + "_lod0");
        EXPECT_EQ(Drawn(man), wanted);

        // Enabling all of AllRenders must bring no hidden part back, so that list may hold only
        // what he wears now.
        for (const auto& renderer : man.Get<PlayerRenderers>()->AllRenders)
            renderer->SetEnabled(true);   // as a rewind ends
        EXPECT_EQ(Drawn(man), wanted);
    }
}

TEST_F(Dressing, SwapsWhatIsOnHisHeadAndLeavesNothingBehind) {
    rt::Object& man = NewMan();
    game.Step();
    const auto onHead = [&] {
        Dress(man);
        return Drawn(*man.FindBelow("Bip01 Head"));
    };
    const PlayerRenderers& model = *man.Get<PlayerRenderers>();
    look.HeroHeight = 198;
    look.GlassesPath = Helper::GetGlassesPathByName("glasses_white");
    look.FaceTexturePaths.push_back(Helper::GetBeardPathByName("Beard21"));
    EXPECT_EQ(onHead(), (Names{"hair_short", "glasses", "Beard21"}));
    // His height scales x and y against 180, so 198 gives 1.1; z stays 1.
    EXPECT_LT(rt::Length(man.Place().LocalScale() - rt::Vec3{1.1f, 1.1f, 1}), 1e-5f);
    // A beard that has no painted texture must not cost him his whole skin.
    EXPECT_TRUE(PlayerAppearanceTool::GetUniformSkinTex(&kit, &look, true)) << "nobody paints such a beard";

    // Kept to show that a swap puts another mesh into the same renderer and does not add a second
    // one.
    const auto glasses = model.Glasses, beard = model.beards;
    look.GlassesPath = Helper::GetGlassesPathByName("glasses_red");
    look.FaceTexturePaths[1] = Helper::GetBeardPathByName("Beard22");
    look.HairMeshName = "hair_bald";
    EXPECT_EQ(onHead(), (Names{"glasses", "Beard22"}));
    EXPECT_EQ(model.Glasses, glasses);
    // Changing the level switches renderers on and off, and the hair of a bald man must stay off
    // through it.
    man.Get<PlayerLODController>()->ForceChangeLOD3();
    EXPECT_EQ(Drawn(*man.FindBelow("Bip01 Head")), (Names{"glasses", "Beard22"}))
        << "a level of detail gives no hair back";

    look.GlassesPath = "";
    look.FaceTexturePaths[1] = Helper::GetBeardPathByName("Beard21");
    look.HairMeshName = "hair_afro";
    EXPECT_EQ(onHead(), (Names{"hair_afro_lod1", "Beard21"}));
    EXPECT_EQ(model.beards, beard);
    // Putting a beard on repeatedly must not list its renderer twice.
    EXPECT_EQ(std::ranges::count(model.AllRenders, beard), 1);

    // Only the face itself is left in the list, so the beard has to come off.
    look.FaceTexturePaths.resize(1);
    EXPECT_EQ(onHead(), Names{"hair_afro_lod1"});
}

TEST_F(Dressing, PutsOnEachCutAndAllGlassesOfTheTables) {
    rt::Object& man = NewMan();
    game.Step();
    const auto onHead = [&] {
        Dress(man);
        return Drawn(*man.FindBelow("Bip01 Head"));
    };
    // Column 1 holds the name. The checked at() guards the plain row[1] after it.
    for (const auto& row : Common::Util::ReadCsv("heroAvatar/glassesConfig.csv", true)) {
        look.GlassesPath = Helper::GetGlassesPathByName(row.at(1));
        // The short hair stays on, so one name means no glasses and two mean hair and glasses.
        EXPECT_EQ(onHead().size(), row[1].empty() ? 1 : 2) << row[1] << ": see PlayerRenderers.cpp";
    }
    look.GlassesPath = "";
    for (const auto& row : Common::Util::ReadCsv("heroAvatar/hairConfig.csv", true)) {
        look.HairMeshName = row.at(1);
        // Rows without a mesh and the bald cut draw no hair, so there is no name to compare.
        if (row[1].empty() || row[1] == "hair_bald") continue;
        EXPECT_THAT(onHead(), testing::AnyOf(Names{row[1]}, Names{row[1] + "_lod1"}))
            << "see PlayerAppearanceTool.cpp";
    }
}

TEST_F(Dressing, LeavesTheGamesChanceAlone) {
    // A copy, not a reference. If dressing took even one number from the shared generator, the two
    // would give different bits below.
    rt::Random chance = rt::Random::Shared();
    Dress(NewMan());
    EXPECT_EQ(rt::Random::Shared().Bits(), chance.Bits());
}

TEST_F(Dressing, HairSharesOneMaterialUntilTheAtlasIsFull) {
    rt::Object &first = NewMan(), &second = NewMan();
    const auto hair = [](rt::Object& man) {
        return static_cast<rt::MeshRenderer*>(man.Get<PlayerRenderers>()->hairs.Get());
    };
    // Each dressing takes a new cell, even for the same man with the same look. The tenth lands in
    // cell 9, the second of the second row, which is the rectangle checked below.
    for (int cell = 0; cell < 10; ++cell) Dress(first);
    for (const rt::Vec2 uv : hair(first)->mesh->Data().uv)
        ASSERT_TRUE((rt::Rect{0.125f, 0.75f, 0.125f, 0.125f}.Contains(uv)));
    // Another 54 dressings fill the last of the 64 cells, and both men still share one material.
    for (int cell = 10; cell < 64; ++cell) Dress(second);
    EXPECT_EQ(hair(first)->materials[0], hair(second)->materials[0]);

    // The next one finds no cell. It must still show hair, so it gets a material of its own in his
    // colour and the shipped mesh, whose coordinates were not moved into a cell.
    game.ExpectError("hair size out of usage");
    Dress(second);
    EXPECT_FALSE(HairTextureAtlas::Instance().UsesLegacyAtlas(hair(second)->materials[0].get()));
    EXPECT_EQ(hair(second)->materials[0]->values.GetColor("_Color"), *look.HairColor);
    EXPECT_EQ(hair(second)->mesh->Path(), "Assets/Models/player/Meshes/head/hair_short.mesh");
}

// The steps build on each other: a row for three men, one for the whole team, then two legends,
// then a hero with a number that someone may already have.
TEST_F(Dressing, TeamsGetTheirRowsAndNobodyElseTheHerosNumber) {
    std::vector<rt::Object*> team;
    for (int id = 0; id < 11; ++id) {
        team.push_back(&NewMan());
        team.back()->Add<PZ::PlayerInfo>().PlayerId = id;
    }
    const auto worn = [&](int man) -> const AppearanceData& { return *team[man]->Get<AppearanceData>(); };
    const auto number = [&](int man) {
        return Helper::GetNumberByCoatPath(worn(man).KitInfo.CoatNumberPath);
    };
    const auto texture = [&](int man) {
        return team[man]->Get<PlayerRenderers>()->uniforms[0]->materials[0]->values.GetTexture("_MainTex");
    };
    Helper::Apply(std::span(team).first(3), 1001, {}, true, {}, 13, false);
    EXPECT_EQ((std::array{number(0), number(1), number(2)}), (std::array{12, 24, 14}));
    // The whole team is dressed afresh, so the numbers of the first three from the call before do
    // not last.
    Helper::Apply(team, 1001, {}, false, {}, 7, false);
    EXPECT_EQ((std::array{number(5), number(6), number(7)}), (std::array{6, 18, 8}));

    std::vector<int> legends{4, 5, 6};
    // A copy, since the call below writes into the same record.
    const PlayerAppearancePathInfo before = worn(4).AppearanceInfo;
    EXPECT_TRUE(Helper::ApplyLegends(team, 1001, legends, false));
    // The list is also a result: it comes back cut to the men who really became legends, here
    // without man 6.
    EXPECT_EQ(legends, (std::vector{4, 5})) << "the file has two";
    EXPECT_FALSE(worn(4).AppearanceInfo.Equals(before));
    EXPECT_EQ((std::array{number(4), number(5)}), (std::array{77, 88})) << "what a replay names them by";

    team[9]->Get<PZ::PlayerInfo>()->IsHero = true;
    HeroAvatarConfig::ApplyToHero(*team[9], true, 1001, 3, true, false);
    // Taken after the hero is dressed and before the numbers are sorted out, so that only the
    // second step can explain a change.
    const auto ofHero = texture(9), ofThree = texture(2);
    HeroAvatarConfig::FixCoatNumberUnique(team, 3, true, false);
    EXPECT_EQ(texture(9), ofHero);
    EXPECT_NE(texture(2), ofThree);
    EXPECT_EQ(number(2), 5) << "the lowest that is free";
    // The material and the record have to agree: a new number in the record alone would leave the
    // old one on his back.
    EXPECT_EQ(texture(2),
              PlayerAppearanceTool::GetUniformSkinTex(&worn(2).KitInfo, &worn(2).AppearanceInfo, false));
}

// A man for matches and one for cutscenes stand at the origin while the camera moves. At quality 1
// the level rises from 0 at 11 to 1 at 13 and 2 at 21; better quality moves these limits out.
TEST_F(Dressing, DetailFallsWithDistanceAndQuality) {
    auto& camera = game.Add<rt::Camera>();
    camera.Owner().SetTag("MainCamera");
    camera.fieldOfView = 90;
    rt::Object &man = NewMan(), &actor = NewMan("player_timeline");
    Dress(man), Dress(actor, false);
    const struct {
        int quality;
        float distance;
        bool isInMiddle;   // else at the edge of the picture's central half
        int level;
    } cases[] = {{1, 11, false, 0}, {1, 13, false, 1}, {1, 21, false, 2}, {0, 9, false, 1},
                 {2, 30, false, 1}, {2, 30, true, 0},  {5, 34, false, 0}, {5, 90, false, 1}};
    for (const auto [quality, distance, isInMiddle, level] : cases) {
        SCOPED_TRACE(rt::Format("quality {0} at {1} m", quality, distance));
        rt::Quality::SetLevel(quality);
        camera.Place().SetPosition({0, 1, -distance});
        // Looking aside moves the men out of the middle: at 30 the aim is 8.4375 to the side. At
        // quality 2 this alone turns level 0 into level 1.
        camera.Place().LookAt({isInMiddle ? 0 : distance * 0.28125f, 0, 0});
        // The level follows the camera only as time passes, not at once.
        game.Wait(0.25);
        EXPECT_TRUE(Drawn(man).contains(rt::Format("uniform_lod{0}", level)));
        // Uniform, skin, hand, shoes, head, hair and shadow: a total of seven means that no second
        // level is drawn over the first. The actor has no shadow, hence six.
        EXPECT_EQ(Drawn(man).size(), 7u);
        EXPECT_TRUE(Drawn(actor).contains(rt::Format("uniform_lod{0}", level)));
        EXPECT_EQ(Drawn(actor).size(), 6u);
    }

    // When forced, the man goes to lod3 as a whole. The actor takes only the finest head and draws
    // his body at lod0, and the uniform_lod2 switched on by hand must vanish again.
    for (rt::Object* figure : {&man, &actor}) figure->Get<PlayerLODController>()->ForceChangeLOD3();
    actor.Find("uniform_lod2")->SetActive(true);   // as a track may
    game.Wait(0.25);
    EXPECT_EQ(Drawn(man), (Names{"uniform_lod3", "skin_lod3", "hand_lod3", "shoes_lod3", "head_lod03",
                                 "hair_short_lod1", "shadow"}));
    EXPECT_EQ(Drawn(actor), (Names{"uniform_lod0", "skin_lod0", "hand_lod0", "shoes_lod0", "head_lod03",
                                   "hair_short_lod1"}));
    man.Get<PlayerLODController>()->CancelForceLOD3();
    game.Wait(0.25);
    // The camera still stands where the last case left it, at 90 with quality 5, and that asks for
    // level 1.
    EXPECT_TRUE(Drawn(man).contains("uniform_lod1"));
}

TEST(DressingInAMatch, TheHeroAloneWearsHisNumber) {
    PlayedMatch game({.scene = 12});
    ASSERT_TRUE(game.WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }));
    // Set once the start scene is there and before the teams come on, so that the match dresses
    // them with this number.
    AvatarSave::SetAvatar(Srv::coat_number, 9, false);   // a team-mate's
    ASSERT_TRUE(game.ReachDecision());
    std::vector<const rt::Object*> nines;
    for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
        const rt::Object& man = game.Match().GetPlayer(0, slot)->Owner();
        if (TeamAvatarHelper::GetNumberByCoatPath(man.Get<AppearanceData>()->KitInfo.CoatNumberPath) == 9)
            nines.push_back(&man);
    }
    // Comparing the whole list covers both faults: a team-mate who kept the 9, and a hero who did
    // not get it.
    EXPECT_EQ(nines, std::vector<const rt::Object*>{&game.Match().heroBoneHolder->Owner()});
}
