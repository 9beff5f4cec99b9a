#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Layers.h"
#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneSetting.h"
#include "game/level/timeline/CutSceneSetting.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/level/timeline/TimelineAutoBind.h"
#include "game/level/timeline/TimelineParts.h"
#include "game/match/show/MatchCutscene.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "tests/game/match/PlayedMatch.h"

namespace {

std::vector<std::string> CutscenesLoaded(TestGame& game) {
    constexpr std::string_view start = "load timeline:";
    std::vector<std::string> names;
    for (const rt::Log::Line& line : game.Log().Lines())
        if (line.text.starts_with(start)) names.push_back(line.text.substr(start.size()));
    return names;
}

/// A director with a placeholder on each of these tracks, in a scene of that name.
rt::Director& CutsceneWithTracks(const std::vector<std::string>& names,
                                 const std::string& scene = "offside") {
    const auto load = rt::Scenes::LoadNow(LevelTimeLineConfig::FullPath(scene), rt::Scenes::Mode::Additive);
    rt::Frame::Run(0);
    rt::Director& director = *load->Result()->FindRoot("Timeline")->Get<rt::Director>();
    director.timeline = std::make_shared<rt::Timeline>();
    for (const std::string& name : names) director.timeline->tracks.push_back({.name = name, .stream = name});
    for (int track = 0; track < director.TrackCount(); ++track)
        director.Bind(track, &rt::Object::Create("placeholder", director.Owner()));
    return director;
}

/// What they wear, in the order of their renderers.
std::vector<const rt::Texture*> ShirtsOf(const PZ::Match& match) {
    std::vector<const rt::Texture*> shirts;
    for (const rt::Renderer* part : match.Owner().AllBelow<rt::Renderer>(true))
        if (part->Name().starts_with("uniform"))
            shirts.push_back(part->materials[0]->values.GetTexture("_MainTex").get());
    return shirts;
}

}   // namespace

TEST(MatchCutscenes, ACupFinalOpensWithItsChainWhetherWatchedOrTappedAway) {
    const std::vector<std::string> whole{"cup_enter_field_open_scene", "cup_enter_field_walk", "admission_1",
                                         "choose_side", "admission_2"};
    std::vector<std::string> second = whole;
    std::erase(second, "choose_side");
    const struct {
        const char* what;
        int memory, lastChoice;
        bool taps;
        std::vector<std::string> played;
    } cases[] = {{"watched", 2048, 1, false, whole},
                 {"tapped", 2048, 1, true, whole},
                 {"the season's second", 2048, 3, true, second},
                 {"a small phone", 1536, 1, false, {}}};
    for (const auto& [what, memory, lastChoice, taps, played] : cases) {
        SCOPED_TRACE(what);
        PlayedMatch game({.scene = 60, .levels = {11000}});
        rt::Profile::Current().memoryMB = memory;
        ASSERT_TRUE(game.WaitUntil([] { return rt::Scenes::Find("Start"); }));
        SceneSetting::StadiumOverride() = "s1_new";
        EasySave::SetInt("is_club_captain_s3", 1);
        EasySave::SetInt("last_choose_side_season", lastChoice);
        ASSERT_TRUE(game.ReachMatch());
        for (int turn = 0; turn < 60 && (game.Driver().pauseUpdate || game.Match().FrameCount < 2); ++turn) {
            game.Wait(0.3);
            if (taps) game.Tap({540, 900});
        }
        EXPECT_EQ(CutscenesLoaded(game), played);
        EXPECT_FALSE(game.Driver().pauseUpdate);
    }
}

TEST(MatchCutscenes, TheHostsWalkOnTheLeftAsInTheTitles) {
    for (const auto& [scene, isHome] : {std::pair(9, true), {10, false}}) {
        PlayedMatch game({.scene = scene});
        ASSERT_TRUE(game.WaitUntil([&] { return !CutscenesLoaded(game).empty(); }));
        game.Wait(0.1);
        const rt::Director& director = *LevelTimelineLoader::Instance().CurrentDirector();
        director.Get<CutSceneSetting>()->SetParts({"camera1"});   // the take that shows both columns
        game.Wait(0.5);
        float places[2] = {}, men[2] = {};   // across the picture
        for (int track = 0; track < director.TrackCount(); ++track) {
            const std::string& name = director.TrackAt(track).name;
            const rt::Object* man = director.Bound(track);
            if (!man || !(name == "hero" || name.starts_with("1-") || name.starts_with("2-"))) continue;
            const rt::Vec3 seen = rt::Camera::Main()->WorldToViewport(man->Place().Position());
            if (seen.z < 0 || seen.x < 0 || seen.x > 1) continue;
            places[name.starts_with('2')] += seen.x;
            ++men[name.starts_with('2')];
        }
        ASSERT_TRUE(men[0] > 0 && men[1] > 0);
        EXPECT_EQ(places[0] / men[0] < places[1] / men[1], isHome);
    }
}

TEST(MatchCutscenes, KickOffsTakeTurnsAndEachHasTheBallOnItsSpot) {
    std::set<std::string> shown;
    for (int turn = 0; turn < 4; ++turn) {
        PlayedMatch game({.scene = 9});
        ASSERT_TRUE(game.WaitUntil([] { return rt::Scenes::Find("Start"); }));
        EasySave::SetInt("kickoff_tl_index", turn);
        ASSERT_TRUE(
            game.WaitUntil([&] { return CutscenesLoaded(game).size() == 2; }, 30));   // after the walk-in
        game.Wait(0.2);
        shown.insert(CutscenesLoaded(game).back());
        const rt::Object& ball = *game.Match().GetBall();
        EXPECT_EQ(ball.Parent()->Name(), "ball_anchor") << CutscenesLoaded(game).back();
        EXPECT_LT(rt::Length(ball.Place().Position()), 0.2f) << CutscenesLoaded(game).back();
        EXPECT_EQ(EasySave::GetInt("kickoff_tl_index", 0), (turn + 1) % 4);
    }
    EXPECT_EQ(shown.size(), 4);
}

TEST(MatchCutscenes, EveryOneThatShipsEndsAndGivesThePlayersBack) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    const int closeUps = Common::Layers::Number(Common::Layers::HighPolyPlayer);
    const auto shirts = ShirtsOf(game.Match());
    for (const auto& row : Common::Util::ReadCsv("timelinepaths.csv", true)) {
        SCOPED_TRACE(row[0]);
        int ends = 0;
        loader.OnTimeLineOver.Add({nullptr, [&] { ++ends; }});
        loader.LoadMatchTimeline({row[1]});
        game.Step();
        const rt::Director& director = *loader.CurrentDirector();
        for (int track = 0; track < director.TrackCount(); ++track) {
            const rt::Timeline::Track& moved = director.TrackAt(track);
            const rt::Object* bound = director.Bound(track);
            if (const rt::Object* shadow = bound ? bound->Find("shadow") : nullptr) {
                EXPECT_EQ(shadow->Layer(), bound->Find("lod3/uniform_lod3")->Layer()) << moved.name;
            }
            for (const rt::Timeline::Channel& channel : moved.channels)
                if (channel.node.starts_with("Bip01")) {
                    ASSERT_TRUE(director.Bound(track)->FindBelow(channel.node))
                        << moved.name << " has no body";
                }
        }
        for (const rt::Renderer* part : game.Match().Owner().AllBelow<rt::Renderer>(true))
            if (const std::string path = part->Owner().Path(); path.find("/hero") != std::string::npos) {
                ASSERT_NE(part->Owner().Layer(), 0) << path << " would hang over his head";
                ASSERT_NE(part->Owner().Layer(), closeUps) << path;
            }
        for (int turn = 0; turn < 24 && ends == 0; ++turn) game.Step(1, 2);   // those in two halves are long
        game.Step(3);   // it goes, and gives back what it has borrowed
        EXPECT_EQ(ends, 1);
        EXPECT_FALSE(rt::Scenes::Find(row[0]));
        EXPECT_EQ(ShirtsOf(game.Match()), shirts);
        for (const rt::Renderer* part : game.Match().Owner().AllBelow<rt::Renderer>(true))
            ASSERT_NE(part->Owner().Layer(), closeUps) << part->Owner().Path();
    }
}

TEST(MatchCutscenes, APlayerIsBoundOnceAndRolesComeFirst) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    PZ::Match& match = game.Match();
    const auto man = [&](int team, int number) { return &match.GetPlayer(team, number - 1)->Owner(); };
    rt::Object& hero = *man(0, 5);
    match.heroBoneHolder = match.GetPlayer(0, 4);
    match.LastScorePlayerId = match.GetPlayerInfo(0, 4)->PlayerData->playerid();
    hero.Place().SetLocalScale({1.1f, 1.1f, 1});

    rt::Director& director = CutsceneWithTracks({"scorer", "hero", "1-5"});
    TimelineAutoBind& binding = *director.Get<TimelineAutoBind>();
    ASSERT_TRUE(binding.Bind({}));
    EXPECT_EQ(director.BoundObjects(), (std::vector{&hero, man(0, 2), man(0, 3)}));
    EXPECT_EQ(game.Log().Count("timeline destroy old  placeholder"), 3);
    EXPECT_EQ(hero.Place().LocalScale().y, 1);
    binding.UnBind();
    EXPECT_EQ(hero.Place().LocalScale().y, 1.1f);
    hero.Place().SetLocalScale({0.9f, 0.9f, 1});
    binding.UnBind();
    EXPECT_EQ(hero.Place().LocalScale().y, 0.9f);

    ASSERT_TRUE(binding.Bind({}));   // played again, it must not take the match's men for placeholders
    game.Step();
    EXPECT_EQ(game.Log().Count("timeline destroy old  playerSkin"), 0);
    binding.UnBind();

    PZ::GameDataEffective::Now().SavePenalty = true;   // the others take the penalty
    rt::Director& penalty = CutsceneWithTracks({"1-1", "2-1", "1-12", "hero"}, "penalty_kick");
    penalty.Get<TimelineAutoBind>()->Bind({});
    EXPECT_EQ(penalty.BoundObjects(),
              (std::vector{man(1, 1), man(0, 1), &match.GetSubstitute(0)->Owner(), man(1, 10)}));
}

TEST(MatchCutscenes, ThoseThatAlwaysPlayFitIntoTheWaitingTimeAndOthersOnlyPlayWhileItLasts) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    const auto start = [&](const std::string& path) -> const rt::Director& {
        loader.LoadMatchTimeline({path});
        game.Step();
        return *loader.CurrentDirector();
    };
    float walkIn = 0;
    const rt::Director& takes = start(LevelTimeLineConfig::FullPath("admission_1"));
    for (const TimelinePart& part : takes.Get<TimelineParts>()->GetAllParts())
        walkIn = std::max(walkIn, float(part.endFrame - part.startFrame) / takes.timeline->frameRate);
    using Cutscene = PZ::MatchCutscene;
    const float toss = start(LevelTimeLineConfig::GetChooseSideTimeline()).Duration();
    const float kickOff = start(LevelTimeLineConfig::GetKickOffTimeline()).Duration();
    EXPECT_LE(walkIn + toss + kickOff + Cutscene::longestCelebration, Cutscene::mostWaiting);
    for (const auto& row : Common::Util::ReadCsv("timelinepaths.csv", true)) {
        const bool isCelebration = row[1].find("/celebration/") != std::string::npos;
        if (!isCelebration && row[1].find("/match/") == std::string::npos) continue;
        EXPECT_LE(start(row[1]).Duration(),
                  0.02f + (isCelebration ? Cutscene::longestCelebration : Cutscene::longestSetPiece))
            << row[0];
    }

    Cutscene::ForgetWaiting();
    int played = 0;
    for (; played < 9 && Cutscene::HasTimeFor(Cutscene::longestSetPiece); ++played) {
        Cutscene{.path = LevelTimeLineConfig::FullPath("var"), .over = {nullptr, [] {}}}.Play();
        game.Step(40, 0.1);
    }
    EXPECT_EQ(played, 3);
}
