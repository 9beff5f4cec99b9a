/*
 * Runs whole matches in the real scene and checks what the match makes of the engine's data:
 * poses, teams, hero, clothing, marks, fireworks and the end of it all. PlayedMatch brings the
 * game to the match, to play or to a decision, and the tests then set up levels, send engine calls
 * or feed a frame directly. Several of them leave the match as well and check that nothing stays
 * behind, and the last one puts in an engine that never gets ready.
 */
#include "football/Match.h"

#include <gmock/gmock.h>

#include <set>

#include "football/link/Frame.h"
#include "football/link/Samples.h"
#include "football/world/World.h"
#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/GraphicsUtils.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/MatchRoles.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/stadium/ground/ClimateController.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Renderer.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/scene/Scene.h"
#include "tests/game/match/PlayedMatch.h"

namespace {

constexpr int smallSides = 11000, fullSides = 11014;   // levels

// Sets a level up within the match that is already running, so whatever the level before has left
// would show.
void SetUpLevel(PZ::Match& match, int level) {
    const LevelView data = LoadLevelData::LoadLevel(level);
    match.InitMatch(PZ::RemoteMatch::GetMatchConfig(data), data, false);
}

// Lists the names of the renderers below a man's mark. The list is empty when he wears none.
std::vector<std::string> MarksOf(const Common::PlayerBoneHolder& man) {
    std::vector<std::string> shown;
    for (const rt::Renderer* mark : man.selectedMark->AllBelow<rt::Renderer>()) shown.push_back(mark->Name());
    return shown;
}

/// How many texels of a composed kit's shirt have each of these inks.
std::vector<int> CountOnShirt(const std::shared_ptr<const rt::Texture>& kit,
                              std::span<const rt::Color> inks) {
    // Draws the kit into a small target first, because its pixels are read back from there.
    rt::RenderTarget target(128, 64);
    GraphicsUtils::Blit(kit, &target);
    const rt::Image picture = *target.Read();
    std::vector<int> counts(inks.size());
    // Counts just the left 44 of 128 columns, where the shirt lies, so that the rest of the kit
    // does not matter.
    for (int x = 0; x < 44; ++x)
        for (int y = 0; y < picture.height; ++y)
            for (size_t ink = 0; ink < inks.size(); ++ink) {
                const rt::Color8 seen = picture.Pixel(x, y), wanted = inks[ink];
                // The three channels may differ by less than 40 in sum, which allows for blending
                // and compression but keeps clearly different inks apart.
                counts[ink] +=
                    std::abs(seen.r - wanted.r) + std::abs(seen.g - wanted.g) + std::abs(seen.b - wanted.b) <
                    40;
            }
    return counts;
}

// Takes the first active root whose name begins with fireworks. A venue without one gives an empty
// list, for which the callers find nothing playing.
std::vector<rt::ParticleSystem*> Fireworks() {
    for (const rt::Object* root : PZ::StadiumSetup::Roots())
        if (root->Name().starts_with("fireworks") && root->IsActive())
            return root->AllBelow<rt::ParticleSystem>();
    return {};
}

}   // namespace

TEST(MatchScene, BonesStandWhereTheMatchEnginePutThem) {
    PlayedMatch game({.scene = 12, .levels = {fullSides}});
    ASSERT_TRUE(game.ReachPlay());
    // A second engine beside the game's own, so that the same moment can be worked out here and
    // compared with the models.
    football::Match engine;
    football::FrameWriter writer;
    engine.Start(football::MakeSample(football::Samples()[0], 3));
    writer.Begin(engine.Now(), engine.Settings());
    // Forty steps take the men out of their starting poses.
    for (int frame = 0; frame < 40; ++frame) engine.Step();
    const auto bytes = writer.Write(engine.Now(), engine.Settings());

    game.Match().UpdateFrame(EngineFrame({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}));
    // Numbers run through both teams: 5 is slot 5 of the first, and 14 is 14 / 11 = 1 and 14 % 11
    // = 3, so slot 3 of the second.
    for (const int man : {5, 14}) {
        const Common::PlayerBoneHolder& model = *game.Match().GetPlayer(man / 11, man % 11);
        // The expected joints are worked out with the same 1.8 for both men, so a scale of the
        // model's own would move its bones away from them.
        model.Place().SetLocalScale({1, 1, 1});
        const football::Joints joints(PosePlayer(engine.Now(), engine.Settings(), man), 1.8f);
        for (int bone = 1; bone < 16; ++bone) {
            const rt::Vec3 expected = Common::Extentions::ToSceneVector(joints.at[bone]);
            EXPECT_LT(rt::Length(model.body[bone]->Place().Position() - expected), 0.002f) << bone;
        }
    }
}

TEST(MatchScene, ASetUpLeavesNothingOfTheLevelBefore) {
    PlayedMatch game({.scene = 12});
    ASSERT_TRUE(game.ReachPlay());
    PZ::Match& match = game.Match();
    // Large and small teams alternate, so a man, a tag or an armband left over from a fuller level
    // would be found in the next one.
    for (const int level : {fullSides, smallSides, 11002, -1, fullSides}) {
        SCOPED_TRACE(level);
        SetUpLevel(match, level);
        // Runs on across both teams and counts only the men who are there, as the player ids must
        // do without gaps.
        int playerId = 0, heroes = 0, armbands = 0;
        for (int team = 0; team < 2; ++team) {
            const auto& players = match.GetMatchConfig().team_data(team).players();
            for (int slot = 0; slot < 11; ++slot) {
                const rt::Object& model = match.GetPlayer(team, slot)->Owner();
                const PZ::PlayerInfo* info = match.GetPlayerInfo(team, slot);
                heroes += model.Tag() == "Hero";
                // Slots beyond the team's size must be hidden and have no info. With five players,
                // slots 0 to 4 are active and 5 to 10 are not.
                ASSERT_EQ(model.IsActive(), slot < players.size());
                ASSERT_EQ(info != nullptr, slot < players.size());
                if (!info) continue;
                EXPECT_EQ(match.GetPlayerById(playerId++), match.GetPlayer(team, slot));
                EXPECT_EQ(match.GetPlayerInfoByDatabaseId(players[slot].playerid(), team), info);
                EXPECT_EQ(info->IsHero, info == match.heroInfo.Get());
                armbands += model.Get<PlayerRenderers>()->captainFlag->Owner().IsActive();
            }
            EXPECT_LE(match.LegendIds[team].size(), 3u);
        }
        // Counted over both teams and all 22 models, so a hero or captain of the level before
        // would make two.
        EXPECT_EQ(heroes, 1);
        EXPECT_EQ(armbands, 1);
        EXPECT_GT(match.GetPlayer(1, 0)->Place().Position().x, 45) << "their keeper is in his goal";
    }
}

TEST(MatchScene, TheHeroIsSomebodyOnThePitchAndInALegendaryMatchNotTheManOnTheBall) {
    PlayedMatch game({.scene = 12, .levels = {smallSides}});
    ASSERT_TRUE(game.ReachPlay());
    std::vector<PZ::PlayerInfo*> own;
    // Stops at the first empty slot, so it relies on the men filling the slots from 0 without a
    // gap.
    for (int slot = 0; game.Match().GetPlayerInfo(0, slot); ++slot)
        own.push_back(game.Match().GetPlayerInfo(0, slot));
    PZ::MatchRoles::SortByWayToGoal(own);
    const PZ::PlayerInfo& front = *own.front();
    // The ball is put where the foremost man stands, which makes him the man on the ball.
    const rt::Vec3 ball = front.Place().Position();
    EXPECT_EQ(PZ::MatchRoles::ChooseHero(10, own, ball), front.PlayerId);

    PZ::GameDataEffective::Now().IsLegendaryMatch = true;
    // The choice may depend on the score, so twenty scores are tried. None may pick the man on the
    // ball, and asking twice with the same score must give the same man.
    for (int score = 0; score < 20; ++score) {
        PZ::ContextCalls().legendaryTotalScore = [score] { return score; };
        const int hero = PZ::MatchRoles::ChooseHero(1, own, ball);
        EXPECT_NE(hero, front.PlayerId);
        EXPECT_EQ(PZ::MatchRoles::ChooseHero(1, own, ball), hero) << "the same at the next attempt";
    }
    // The flag is not held by the test's own objects, so it is put back by hand.
    PZ::GameDataEffective::Now().IsLegendaryMatch = false;
}

TEST(MatchScene, InSnowThreeOfFourWearSleevesAndTwoOfThemGloves) {
    PlayedMatch game({.scene = 12, .levels = {fullSides}});
    ASSERT_TRUE(game.ReachPlay());
    ClimateController::SetClimate(ClimateController::Climate::Snow);
    StadiumStatus::Instance()->Switch();
    // The level is set up again because the first setup came before the snow, and the clothes are
    // looked at after this one.
    SetUpLevel(game.Match(), fullSides);
    for (int slot = 1; slot < 11; ++slot) {
        // Legends are left out of the count. The other side's ids start at 11, so slot 4 has id
        // 15.
        if (std::ranges::count(game.Match().LegendIds[1], 11 + slot)) continue;
        const AppearanceData& worn = *game.Match().GetPlayer(1, slot)->Get<AppearanceData>();
        // The rest by four decides: 0 and 1 have sleeves and gloves, 2 has sleeves alone, and 3
        // has no gloves. Slot 6 gives 2, so sleeves and no warm gloves. What sleeves the fourth
        // man wears is left open.
        if (slot % 4 < 3) {
            EXPECT_EQ(worn.KitInfo.SleeveType, SleeveType::ShowSleeve) << slot;
        }
        EXPECT_EQ(worn.AppearanceInfo.GlovePath.find("warm_glove") != std::string::npos, slot % 4 < 2)
            << slot;
    }
}

TEST(MatchScene, MarksStandOverTheMatesThatTheyMean) {
    using testing::ElementsAre;
    PlayedMatch game({.scene = 12, .levels = {fullSides}});
    ASSERT_TRUE(game.ReachDecision());
    PZ::Match& match = game.Match();
    // The man given here gets no mark himself while a mate does, and the opponent in the same slot
    // as that mate must stay without.
    match.ShowSelectingMark(3);
    EXPECT_THAT(MarksOf(*match.GetPlayer(0, 3)), ElementsAre());
    EXPECT_THAT(MarksOf(*match.GetPlayer(0, 4)), ElementsAre("icon_mate_selecting"));
    EXPECT_THAT(MarksOf(*match.GetPlayer(1, 4)), ElementsAre());

    // Choosing a mate puts the other mark on him and takes the earlier ones away.
    match.ShowSelectedMark(9);
    game.Step(10);
    game.Picture("mark_selected");
    const Common::PlayerBoneHolder& mate = *match.GetPlayer(0, 9);
    ASSERT_THAT(MarksOf(mate), ElementsAre("icon_mate_selected"));
    EXPECT_THAT(MarksOf(*match.GetPlayer(0, 4)), ElementsAre());
    const rt::Vec3 over =
        mate.selectedMark->GetBelow<rt::Renderer>()->Place().Position() - mate.Place().Position();
    // The mark hangs about 2.1 m above his feet. The margin leaves room for its movement.
    EXPECT_LT(rt::Length(over - rt::Vec3{0, 2.1f, 0}), 0.25f);
}

TEST(MatchScene, FireworksAreForHomeGoalsAndGoWithTheMatch) {
    // Collects both kinds of venue, so that the test cannot pass with home or away grounds alone.
    std::set<bool> venues;
    for (const int scene : {12, 13, 15}) {
        SCOPED_TRACE(scene);
        PlayedMatch game({.scene = scene, .levels = {fullSides}});
        ASSERT_TRUE(game.ReachPlay());
        // From here on the test speaks for the engine, so no goal but the one told below can light
        // anything.
        game.TakeOverEngine();
        const bool isHome = PZ::GameDataEffective::Now().Scene->IsHome;
        venues.insert(isHome);
        const auto anyPlays = [] { return std::ranges::any_of(Fireworks(), &rt::ParticleSystem::IsPlaying); };
        EXPECT_FALSE(anyPlays());

        game.Tell(OpCode::ScSfxGoalScored);
        game.Step(2);
        EXPECT_EQ(anyPlays(), isHome);
        game.Driver().Restart(false, false);
        game.Wait(0.6);
        EXPECT_FALSE(anyPlays()) << "no confetti in the next level";

        const std::vector<rt::ParticleSystem*> lit = Fireworks();
        // This reference turns empty once its object is destroyed, which shows below that the
        // fireworks went with the match. At a venue that has none it is empty from the start.
        const rt::Ref<rt::ParticleSystem> first = lit.empty() ? nullptr : lit.front();
        game.Match().gameView->Back2Levels(false, false);
        ASSERT_TRUE(game.WaitUntil([] { return !PZ::Match::GetMatch(); }));
        // One more frame, so that objects marked for destruction are really gone.
        game.Step();
        EXPECT_FALSE(first);
    }
    EXPECT_EQ(venues.size(), 2u);
}

TEST(MatchScene, TheFirstPictureAfterTheOpeningShowsAFrameOfTheEngine) {
    PlayedMatch game({.scene = 12, .levels = {fullSides}});
    ASSERT_TRUE(game.ReachMatch());
    // Makes sure that the match is still held back here. Otherwise the wait below would end at
    // once and prove nothing.
    ASSERT_TRUE(game.Driver().pauseUpdate);
    ASSERT_TRUE(game.WaitUntil([&] { return !game.Driver().pauseUpdate; }, 60));
    EXPECT_GT(game.Match().FrameCount, 0) << "else everybody stands with his arms spread";
}

TEST(MatchScene, EachSideWearsItsClubsInkAndTheKitsGoWithTheMatch) {
    const auto gpu = rt::Gpu::Offscreen(54, 96);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    PlayedMatch game({.scene = 12, .levels = {fullSides}});
    ASSERT_TRUE(game.ReachMatch());
    // Weak pointers, so that the test itself does not keep the kits alive and hide a leak.
    std::vector<std::weak_ptr<const rt::Texture>> kits;
    const rt::Color inks[] = {game.Match().MyTeamColor, game.Match().OppoTeamColor};
    for (int team = 0; team < 2; ++team) {
        // Slot 2 is an outfield man. Slot 0 is the keeper.
        const rt::Renderer& shirt = *game.Match().GetPlayer(team, 2)->Get<PlayerRenderers>()->uniforms.at(0);
        const auto kit = shirt.materials.at(0)->values.GetTexture("_MainTex");
        kits.push_back(kit);
        const std::vector<int> texels = CountOnShirt(kit, inks);
        // A shirt must show its own club's ink more than four times as often as the other's, which
        // would fail if the two kits were swapped.
        EXPECT_GT(texels[team], 4 * texels[1 - team]) << team;
    }

    game.Match().gameView->Back2Levels(false, false);
    ASSERT_TRUE(game.WaitUntil([] { return !PZ::Match::GetMatch(); }));
    game.Step(2);
    for (const auto& kit : kits) EXPECT_TRUE(kit.expired());
}

TEST(MatchScene, AnEngineThatNeverGetsReadyEndsInAMessageAndTheWayBack) {
    PlayedMatch game({.scene = 12});
    // A copy of the working library in which two calls are replaced: starting a match does
    // nothing, and waiting for the engine returns at once.
    static EngineLibrary mute = EngineLibrary::Football();
    mute.wait_until_idle = [] {};
    mute.match_init = [](const char*, int) { return 0; };
    Common::VurireMatchAI::UseLibrary(mute);
    game.ExpectError("the match engine is not ready");
    ASSERT_TRUE(game.ReachMatch());
    // After 29 s there must be no message yet. It has to appear within the next five, and its
    // button leads back to the tour with the match gone.
    game.Wait(29);
    EXPECT_FALSE(rt::Object::FindInScenes("Win_AlertBox"));
    ASSERT_TRUE(game.WaitUntil([] { return rt::Object::FindInScenes("Win_AlertBox"); }, 5));
    game.Wait(0.5);
    game.Picture("engine_missing");
    game.Click("Win_AlertBox/Sheet/Yes");
    EXPECT_TRUE(game.WaitUntil([] { return !PZ::Match::GetMatch() && rt::Scenes::Find("LevelTour"); }));
}
