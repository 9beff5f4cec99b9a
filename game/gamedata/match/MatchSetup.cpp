/*
 * Builds the context of the next match out of the one before. Each public function works on its
 * own copy of the context, so a set-up that throws `Missing` hands nothing half-made back, though
 * what it has written to the save stays there. The mode flags come first, because the scene and
 * competition look-ups take the context as their mode. Then come the scene, the competition, both
 * clubs and last the kits, which are worked out from the clubs and from who plays at home. Scenes
 * are copied into the context and may be changed there; clubs and competitions are kept as
 * pointers to the records that were looked up.
 */
#include "game/gamedata/match/MatchSetup.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/link/PlayerCenter.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace PZ::MatchSetup {
namespace {

using namespace GameData;

/// Two clubs for matches that belong to no career.
constexpr const char* HomeClubId = "Club_EnglishA_HarwickTown";
constexpr const char* AwayClubId = "Club_EnglishA_RavenseyCity";

/// The record, or the end of the set-up.
template <class Record, class... Ids>
const Record& Need(const Record* record, std::string_view what, const Ids&... ids) {
    // Hands back the very record it was given and no copy, so callers may keep its address in the
    // context. The text is put together only on failure.
    if (!record) throw Missing(rt::Format(what, ids...));
    return *record;
}

/// No mode at all: a match of the career. `RealPvP` stays: the duel clears it itself.
void ClearModes(MatchMode& mode) {
    // The context extends MatchMode, so only that part of it is touched here. `MatchSceneId` stays
    // as well; the caller sets it.
    mode.IsLegendaryMatch = mode.DailyChallenge = mode.DailyTraining = mode.InInstance = false;
    mode.JigsawActivity = mode.InPvP = mode.Minigame = false;
    mode.PvPMode = 0;
}

/// Kits of both sides; who plays away wears the away kit.
void DressTeams(GameDataEffective& context, bool isHome) {
    const int away = GameDataEffective::AVATAR_INTERVAL;
    context.MyTeamAvatarId = context.MyClub->AvatarId + (isHome ? 0 : away);
    context.OppoTeamAvatarId = context.OppoClub->AvatarId + (isHome ? away : 0);
}

/// Each of two players in every other duel, and always against the computer.
bool IsHostOf(const Srv::PvpMatchFound& duel) {
    // A uid that is no number means the computer, and then the player is the host.
    int opponent = 0;
    if (!rt::TryParse(duel.opponent().uid(), opponent)) return true;
    // Both games work this out alone and must come to opposite answers. With players 5 and 9 in
    // duel 4, player 5 gets true == true and is host, player 9 gets false == true and is not. In
    // duel 7 the right side is false, so player 9 is host.
    return (PlayerCenter::MyPlayerId() < opponent) == (duel.match_id() % 2 == 0);
}

/// Both games find the same two kits, for they ask for the same host. Without a duel he only looks for one.
void DressDuellists(GameDataEffective& context, int opponents, const Srv::PvpMatchFound* found) {
    const int own = context.MyClub->AvatarId;
    int &mine = context.MyTeamAvatarId, &theirs = context.OppoTeamAvatarId;
    // The hook takes the host's kit first and returns the host's choice first. The guest therefore
    // passes the opponent's kit in front and unpacks the result the other way round, so that both
    // games make the same call.
    const auto& choose = ContextCalls().kitsOfDuel;
    if (!found || !choose)
        std::tie(mine, theirs) = std::pair(own, opponents + GameDataEffective::AVATAR_INTERVAL);
    else if (IsHostOf(*found))
        std::tie(mine, theirs) = choose(own, opponents);
    else
        std::tie(theirs, mine) = choose(opponents, own);
}

// A place outside the list, or any place in an empty one, becomes an empty id instead of a read
// past the end. If the look-up finds no club for it, the error names the competition and the
// place.
const Club& ClubOf(const Competition& competition, int place) {
    const int last = static_cast<int>(competition.Clubs.size()) - 1;
    const std::string id = place >= 0 && place <= last ? competition.Clubs[place] : std::string();
    return Need(GetClubById(id), "competition {0} has no club at place {1}", competition.Id, place);
}

// The team comes from the nationality in the player's settings, so a nation without a team ends
// the set-up.
const Club& OwnNation() {
    const std::string nation = PlayerSetting::Nationality();
    return Need(GetNationalTeam(nation, false), "no team for nation {0}", nation);
}

const Competition& CompetitionOf(const Scene& scene) {
    return Need(GetCompetitionById(scene.CompId), "scene {0} has no competition '{1}'", scene.Id,
                scene.CompId);
}

/// Clubs of a daily challenge or a minigame, which offer several pairs.
void ChooseEventClubs(GameDataEffective& context, bool reverse) {
    // The scene must be in the context already, with `IsHome` set, for the kits at the end follow
    // it.
    const Scene& scene = *context.Scene;
    const Competition& competition = CompetitionOf(scene);
    // `reverse` lets the player take the other club of the pair. Place -1 stands for his national
    // team on either side; other places count within the competition.
    auto [own, other] = GetDailyChallengeClubId(scene);
    if (reverse) std::swap(own, other);
    const auto clubAt = [&](int place) { return place == -1 ? &OwnNation() : &ClubOf(competition, place); };
    context.Competition = &competition;
    context.MyClub = clubAt(own);
    context.OppoClub = clubAt(other);
    // Happens when both places lead to the same club, for example twice to the national team. The
    // last club of the competition then steps in as opponent.
    if (context.OppoClub == context.MyClub)
        context.OppoClub = &ClubOf(competition, static_cast<int>(competition.Clubs.size()) - 1);
    DressTeams(context, scene.IsHome);
}

/// A scene that stands in no table.
Scene MadeScene(int id, std::vector<int> levels) {
    // Fields not named here keep their defaults, `CompId` among them, which is why UseFixedClubs
    // looks the competition up by the scene and not by that id.
    Scene scene;
    scene.Id = id;
    scene.SeasonId = 1;
    scene.Levels = std::move(levels);
    scene.IsHome = true;
    scene.ClubOrderId = 1;
    scene.Steps = 5;
    scene.StarScore = {5, 10, 15};
    return scene;
}

// Needs the scene and the mode flags in place, since the competition is looked up with both. A
// missing club ends the set-up; a missing competition is kept as null.
void UseFixedClubs(GameDataEffective& context) {
    context.Competition = GetCompetitionByScene(*context.Scene, context);
    context.MyClub = &Need(GetClubById(HomeClubId), "no club {0}", HomeClubId);
    context.OppoClub = &Need(GetClubById(AwayClubId), "no club {0}", AwayClubId);
    DressTeams(context, true);
}

/// A copy of the list with random entries taken out until `count` remain, one at least.
std::vector<int> Draw(std::vector<int> levels, int count) {
    // Six levels with a count of 2 take four rounds. A count of 0 or less works like 1, and an
    // empty list comes back empty. What remains keeps its order; where an id stands twice, the
    // first of them goes.
    while (static_cast<int>(levels.size()) > std::max(count, 1)) {
        const int removed = rt::Random::Shared().Pick(levels);
        levels.erase(std::find(levels.begin(), levels.end(), removed));
    }
    return levels;
}

int DailySceneOfToday() {
    // Once today's challenge is done, the next scene is shown: progress 4 gives 5. With
    // DailyChallengePK on, it stays at 4. The result may lie behind the last scene, so
    // ForDailyChallenge clamps it.
    const bool isDone = EasySave::GetInt(saveKey::lastDailyChallengeFinishDate, 0) == Utils::Today();
    return ABTest::DailyChallengeProgress() + (isDone && !ABTest::DailyChallengePK() ? 1 : 0);
}

// Writes the form that StoredLegendaryLevels splits again: 12 and 7 become "12,7".
std::string Joined(const std::vector<int>& ids) {
    std::string text;
    for (int id : ids) text += (text.empty() ? "" : ",") + std::to_string(id);
    return text;
}

/// No course between cones: a legend is a match.
bool IsLegendaryLevel(const Level& level) {
    // The default MatchMode asks for the career, whatever mode is being set up at the moment.
    // Without the tutorial hook no level is refused on its account.
    return level.Id > 0 && level.SceneId <= ABTest::MaxSceneId() &&
           IsFormalMatch(level.SceneId, MatchMode()) &&
           !(ContextCalls().hasTutorialHint && ContextCalls().hasTutorialHint(level.Id));
}

/// Empty when nothing is stored, or when an update has dropped a part of it.
std::vector<int> StoredLegendaryLevels() {
    // The stored scene must still be in the list of scenes, or its levels are of no use.
    if (std::ranges::count(GetScenes(), LocalDataBase::LegendaryMatchSceneId(), &Scene::Id) == 0) return {};
    std::vector<int> levels;
    for (const auto& text : rt::Split(LocalDataBase::LegendaryMatchLevelIds(), ',')) {
        const int id = Common::IntUS::Parse(text);
        // One level that is gone or no longer fits discards the whole list, so that
        // LegendaryLevels draws a complete new set instead of playing a shorter match.
        if (std::ranges::none_of(
                GetLevels(), [id](const Level& level) { return level.Id == id && IsLegendaryLevel(level); }))
            return {};
        levels.push_back(id);
    }
    return levels;
}

/// Scene and levels of a legendary match: drawn once, then kept in the save.
std::vector<int> LegendaryLevels(GameDataEffective& context, size_t count, bool forceGenerate) {
    // A stored draw is used as it stands, so opening the same match again shows the same scene and
    // levels. `count` matters only for a new draw.
    if (const auto stored = StoredLegendaryLevels(); !forceGenerate && !stored.empty()) {
        context.MatchSceneId = LocalDataBase::LegendaryMatchSceneId();
        return stored;
    }
    // Picks one of the last scenes from number 10 on. With 60 as the last scene the range is 51,
    // so the result lies between 10 and 60. With 5 as the last one the range is 1, and 10 is cut
    // down to 5.
    const int last = ABTest::MaxSceneId();
    const int range = std::max(last - 9, 1);
    const int draw = static_cast<int>(rt::Random::Shared().Float() * 10000);
    context.MatchSceneId = std::min(10 + draw % range, std::max(last, 1));
    // Moves on to the next formal match, but stops at the last scene even if that is none.
    while (context.MatchSceneId < last && !IsFormalMatch(context.MatchSceneId, MatchMode()))
        ++context.MatchSceneId;   // no final in vests on the training ground

    std::vector<int> candidates;
    for (const Level& level : GetLevels())
        if (IsLegendaryLevel(level)) candidates.push_back(level.Id);
    std::vector<int> levels;
    // Each level drawn leaves the candidates, so none comes twice. If they run out, the match has
    // fewer levels than asked for.
    while (levels.size() < count && !candidates.empty()) {
        const int place = rt::Random::Shared().Int(0, static_cast<int>(candidates.size()));
        levels.push_back(candidates[place]);
        candidates.erase(candidates.begin() + place);
    }
    // Scene and levels are saved together, because the next call without `forceGenerate` reads
    // both back.
    LocalDataBase::SetLegendaryMatchSceneId(context.MatchSceneId);
    LocalDataBase::SetLegendaryMatchLevelIds(Joined(levels));
    return levels;
}

/// The tournament has no more matches for the player: the next one waits for his choice of a club.
GameDataEffective EndLegendaryTournament(GameDataEffective context, bool isOver) {
    context.IsLegendaryMatch = false;
    // A finished tournament moves on to the next season. The index goes to -1 because
    // ForLegendaryMatch adds one before it reads it when a new match is forced, which makes the
    // first match number 0.
    if (isOver) {
        LocalDataBase::SetLegendarySeasonId(NextLegendarySeasonId(LocalDataBase::LegendarySeasonId()));
        LocalDataBase::SetLegendaryMatchIndex(-1);
    }
    // Cleared in both cases. Until a club is stored again, ForLegendaryMatch ends here each time,
    // but a season that exists is not skipped while the index is within the final.
    LocalDataBase::SetLegendaryMatchClubId("");
    return context;
}

}   // namespace

GameDataEffective ForSeason(GameDataEffective context, int sceneId) {
    rt::Log::Info("SetupForSeason: {0}", sceneId);
    ClearModes(context);
    // Behind the last scene the career goes on with random old ones: if 80 is the last, scene 81
    // becomes one from 1 to 80. The upper bound is not drawn, hence the + 1. SimpleStyle keeps the
    // number asked for.
    if (ABTest::MaxSceneId() < sceneId && !ABTest::SimpleStyle())
        sceneId = rt::Random::Shared().Int(1, ABTest::MaxSceneId() + 1);
    context.MatchSceneId = sceneId;

    const Season* season = GetSeasonByProgress(sceneId, context);
    // Only for seasons that the save has reached, and before the scene and its clubs are looked
    // up.
    if (season && GameProgress::SeasonID() >= season->Id) FixOrderIdBySeason(season->Id);
    context.Scene = Need(GetSceneById(sceneId, context), "no scene {0}", sceneId);
    context.Competition =
        &Need(GetCompetitionByScene(*context.Scene, context), "scene {0} has no competition", sceneId);

    // A star training shows the teams of the match that it prepares.
    const Scene& next = Need(GetNextNonTrainingScene(sceneId, context), "no match after scene {0}", sceneId);
    context.MyClub = &Need(GetMyClubByScene(next, context), "scene {0} has no own club", next.Id);
    // If even the next scene is no formal match, the player's own club stands on both sides.
    context.OppoClub = IsFormalMatch(next) ? &Need(GetOppoClubByScene(next, false, context),
                                                   "scene {0} has no opponent", next.Id)
                                           : context.MyClub;
    DressTeams(context, next.IsHome);
    // Must follow DressTeams, whose kits it replaces. It asks about the scene itself and not about
    // `next`, so the formal match keeps the kits of its clubs.
    if (!ABTest::TrainingVestAvailable() && IsTraining(sceneId, context)) {
        context.MyTeamAvatarId = 9999;
        context.OppoTeamAvatarId = 9999 + GameDataEffective::AVATAR_INTERVAL;
    }
    return context;
}

GameDataEffective ForDailyChallenge(GameDataEffective context, bool reverse, int progress, bool enter) {
    ClearModes(context);
    context.DailyChallenge = true;
    const auto& scenes = GetDailyScenes();
    if (scenes.empty()) throw Missing("no daily scenes");
    const int last = static_cast<int>(scenes.size()) - 1;

    // -1 asks for the scene of today; other values are taken as they are and clamped to the list.
    if (progress == -1) progress = DailySceneOfToday();
    context.DailyChallengeProgress = std::clamp(progress, 0, last);
    // A copy, so that the changes below do not reach the table. `reverse` also moves the player to
    // the away side.
    Scene scene = scenes[context.DailyChallengeProgress];
    scene.IsHome = !reverse;
    context.MatchSceneId = scene.Id;
    rt::Log::Info("SetupForDailyChallenge: {0}", scene.Id);

    // Levels and scores may come from another scene, while the id, the clubs and the shown
    // progress stay with the first.
    if (const int actual = ABTest::DailyChallengeActuallyProgress(); actual != -1) {
        const Scene& played = scenes[std::clamp(actual, 0, last)];
        scene.Levels = played.Levels;
        scene.MyScore = played.MyScore;
        scene.OppoScore = played.OppoScore;
    }
    // Replaces the levels chosen above. It runs only when the match is entered, so that merely
    // looking at the challenge does not use up a set. The counter in the save goes round: with 30
    // scenes, 29 is followed by 0. Both scores start at zero, as the stored ones belong to other
    // levels.
    if (ABTest::DailyChallengeLevelorder() == 2 && enter) {
        const int drawn = std::clamp(EasySave::GetInt("daily_challenge_scene_idx", 0), 0, last);
        scene.Levels = Draw(scenes[drawn].Levels, ABTest::DailyChallengePKLevel());
        scene.MyScore = scene.OppoScore = 0;
        EasySave::SetInt("daily_challenge_scene_idx", drawn == last ? 0 : drawn + 1);
    }
    // ChooseEventClubs reads the scene from the context, so it has to be there first.
    context.Scene = std::move(scene);
    ChooseEventClubs(context, reverse);
    return context;
}

GameDataEffective ForMinigame(GameDataEffective context, int progress) {
    ClearModes(context);
    context.Minigame = true;
    context.MinigameQuit = context.MinigameJustFinished = false;
    const auto& scenes = GetMinigameScenes();
    if (scenes.empty()) throw Missing("no minigame scenes");
    // Progress behind the last scene repeats the last one, and a negative one gives the first.
    context.MinigameProgress = std::clamp(progress, 0, static_cast<int>(scenes.size()) - 1);
    context.Scene = scenes[context.MinigameProgress];
    // The player always has the home side here: the clubs are not swapped, and the kits follow
    // this flag.
    context.Scene->IsHome = true;
    context.MatchSceneId = context.Scene->Id;
    rt::Log::Info("SetupForMinigame: {0}", context.MatchSceneId);
    ChooseEventClubs(context, false);
    return context;
}

// Both clubs are named by their place in the competition of the scene, so the player plays for a
// given club and not for his own.
GameDataEffective ForInstance(GameDataEffective context, int sceneId) {
    context.IsLegendaryMatch = context.DailyChallenge = context.JigsawActivity = false;
    context.InPvP = context.Minigame = false;
    // Set before the look-up below, which searches the tables of the mode it is given.
    context.InInstance = true;
    context.PvPMode = 0;
    context.Scene = Need(GetSceneById(sceneId, context), "no champion road scene {0}", sceneId);
    const Scene& scene = *context.Scene;
    context.MatchSceneId = scene.Id;
    context.Competition = &CompetitionOf(scene);
    context.MyClub = &ClubOf(*context.Competition, scene.MyClubOrderId);
    context.OppoClub = &ClubOf(*context.Competition, scene.ClubOrderId);
    DressTeams(context, scene.IsHome);
    rt::Log::Info("SetupForInstance: {0}", scene.Id);
    return context;
}

GameDataEffective ForRealPvP(GameDataEffective context, const Srv::PvpMatchFound* found, int timeLimit) {
    context.RealPvP = context.InPvP = true;
    context.IsLegendaryMatch = context.DailyChallenge = context.InInstance = false;
    context.JigsawActivity = context.Minigame = false;
    context.PvPMode = 1;
    // Without a found duel the context is still filled, for the screen that looks for an opponent:
    // duel 0, the default name and the player's own nation.
    context.DuelId = found ? found->match_id() : 0;

    // Without a timed scene an empty one stands in, so the code below can rely on there being a
    // scene.
    const Scene* timed = GetPvPTimeScene();
    context.Scene = timed ? *timed : Scene();
    context.Scene->Levels.clear();   // the server names them one by one
    context.MatchSceneId = context.Scene->Id;

    const Srv::PvpPlayerBrief* opponent = found && found->has_opponent() ? &found->opponent() : nullptr;
    const Srv::ProfilePicInfo* profile = opponent && opponent->has_profile() ? &opponent->profile() : nullptr;
    std::string nation = PlayerSetting::Nationality();
    const Club* theirTeam = nullptr;
    ProfilePicInfo portrait = context.InvalidProfilePicInfo;
    // Stays empty without a profile, without the hook, or when the hook cannot convert the
    // profile. The portrait is then the invalid one.
    const auto converted =
        profile && ContextCalls().toLocalProfile ? ContextCalls().toLocalProfile(*profile) : std::nullopt;
    if (converted) {
        portrait = *converted;
        if (portrait.NationNumber < 1) portrait.NationNumber = -1;
        // The nation comes from the national team in the portrait, or else from the club in the
        // profile. If neither is known, it stays the player's own.
        if (const Club* team = GetNationalTeamByAvatarId(portrait.NationClub, false))
            nation = team->Nation;
        else if (const Club* club = GetClubById(profile->clubid()))
            nation = club->Nation;
        theirTeam = GetNationalTeam(nation, false);
        if (portrait.NationClub > 0) {
            portrait.ClubChoice = portrait.NationClub;
        } else {
            // A portrait without a national team gets the kit of the nation found above, or the
            // default kit. If that is not above 0 either, the portrait stays as converted.
            const int kit = theirTeam ? theirTeam->AvatarId : GameDataEffective::DefaultTeamAvatarId();
            if (kit > 0) portrait.ClubChoice = portrait.NationClub = kit;
        }
    } else if (profile) {
        rt::Log::Warning("RealPvP: opponent profile invalid, show gray avatar");
    }

    context.PvPAIName = opponent && !opponent->name().empty() ? opponent->name() : DefaultName;
    context.PvPAIProfilePicInfo = portrait;
    context.PvPAICountry = nation;
    context.PvPAILv = opponent ? opponent->tier_id() : 1;
    context.PvPLevelConfig = context.PvPAILevelConfig = context.PvPAIResult = context.PvPAITimer = {};
    context.PvPAISteps = 0;
    // A moment on the real-time clock and not a span: 90 seconds at clock 1000 give 1090. A
    // negative limit counts as 0, which means at once.
    context.PvPTimeLimit = static_cast<float>(rt::Clock::RealTime() + std::max(0, timeLimit));

    // Levels and counters of the duel before must go, or this one would begin with them.
    context.RealPvPLevelQueue.clear();
    context.RealPvPLevelTargets.clear();
    context.RealPvPRequestedIndex = context.RealPvPConsumedIndex = 0;
    if (ContextCalls().forgetDuelLevels) ContextCalls().forgetDuelLevels();

    context.Competition = GetCompetitionById(context.Scene->CompId);
    context.MyClub = &OwnNation();
    context.OppoClub = theirTeam ? theirTeam : context.MyClub;
    // The kit is read from the profile as the server sent it, so it counts even when the
    // conversion failed. Otherwise the opponent's team gives it.
    const Club* worn = profile ? GetNationalTeamByAvatarId(profile->nationclub(), false) : nullptr;
    DressDuellists(context, (worn ? worn : context.OppoClub)->AvatarId, found);
    // Only DressDuellists settles the kit, so the portrait takes it over afterwards and matches
    // the player on the pitch.
    if (converted) context.PvPAIProfilePicInfo.ClubChoice = context.OppoTeamAvatarId;
    return context;
}

GameDataEffective ForPvPMode(GameDataEffective context, int mode, int level) {
    context.RealPvP = context.IsLegendaryMatch = context.DailyChallenge = context.InInstance = false;
    context.JigsawActivity = context.InPvP = context.Minigame = false;
    context.PvPMode = mode;
    context.MatchSceneId = 10;
    std::vector<int> levels;
    // Levels come only with mode 1 and a timed scene that has some; otherwise the scene is made
    // without levels.
    if (const Scene* timed = GetPvPTimeScene(); mode == 1 && timed && !timed->Levels.empty()) {
        levels = timed->Levels;
        // Starts the round at the given level and puts the skipped ones at the end. Of five
        // levels, level 3 starts at index 2 and plays 3, 4, 5, 1, 2; level 7 starts at index 1.
        // Level 0 would give -1 and is lifted to 0.
        const int start = std::max((level - 1) % static_cast<int>(levels.size()), 0);
        std::rotate(levels.begin(), levels.begin() + start, levels.end());
    }
    context.Scene = MadeScene(10, std::move(levels));
    UseFixedClubs(context);
    return context;
}

GameDataEffective ForSelectLevel(GameDataEffective context, int levelId, int sceneId) {
    context.MatchSceneId = sceneId;
    context.Scene = MadeScene(sceneId, {levelId});
    // Has to come before UseFixedClubs, whose competition look-up reads the modes.
    ClearModes(context);
    UseFixedClubs(context);
    return context;
}

GameDataEffective ForLegendaryMatch(GameDataEffective context, bool forceGenerate) {
    constexpr int final = LegendarySchedule::Final;
    // Steps on to the next match of the tournament and drops the old draw. The index is read again
    // below, after this step.
    if (forceGenerate) {
        LocalDataBase::SetLegendaryMatchIndex(LocalDataBase::LegendaryMatchIndex() + 1);
        LocalDataBase::SetLegendaryMatchSceneId(0);
        LocalDataBase::SetLegendaryMatchLevelIds("");
    }
    const int seasonId = LocalDataBase::LegendarySeasonId(), index = LocalDataBase::LegendaryMatchIndex();
    rt::Log::Info("SetupForLegendaryMatch: {0}, {1}, {2}", forceGenerate, seasonId, index);
    const std::string clubId = LocalDataBase::LegendaryMatchClubId();
    const LegendarySeason* season = GetLegendarySeasonById(seasonId);
    const LegendaryCompetition* competition =
        season ? GetLegendaryCompetition(season->CompId, clubId) : nullptr;
    // Without a season, or behind the final, the tournament is over. With only the club missing,
    // or no competition for it, the season stays and a club has to be chosen.
    if (!competition || clubId.empty() || index > final)
        return EndLegendaryTournament(context, !season || index > final);
    if (index < 0 || index >= static_cast<int>(competition->Schedules.size()))
        throw Missing(rt::Format("legendary season {0} has no match {1} for {2}", seasonId, index, clubId));

    const LegendaryScene& schedule = competition->Schedules[index];
    // Kept now, because LegendaryLevels writes the new scene number into the context.
    const int sceneBefore = context.Scene ? context.Scene->Id : 0;
    context.IsLegendaryMatch = true;
    // One level for each entry in the times of the schedule.
    const auto levels = LegendaryLevels(context, schedule.Times.size(), forceGenerate);
    // The same match is set up already, so its clubs, kits and scores stay untouched.
    if (context.MatchSceneId == sceneBefore && context.Scene->Levels == levels) return context;

    // The scene drawn is one of the career, but the context is marked as legendary by now. The
    // look-up therefore gets a plain mode.
    MatchMode career;
    const Scene& played =
        Need(GetSceneById(context.MatchSceneId, career), "no scene {0}", context.MatchSceneId);
    // Built up afresh, so that only these four values of the career scene carry over. Scores come
    // from the schedule, and matches 0, 2, 4 are played at home.
    Scene scene;
    scene.Id = played.Id;
    scene.MatchType = played.MatchType;
    scene.SeasonId = played.SeasonId;
    scene.ClubOrderId = played.ClubOrderId;
    scene.IsHome = index % 2 == 0;
    scene.Levels = levels;
    scene.MyScore = schedule.MyScore;
    scene.OppoScore = schedule.OppoScore;
    scene.Captain = true;
    // Without the hook the total counts as 0.
    const int total = ContextCalls().legendaryTotalScore ? ContextCalls().legendaryTotalScore() : 0;
    scene.Steps = total >= ABTest::LegendaryMatchDifficultyNormal() ? -1 : 0;
    context.Scene = std::move(scene);

    context.Competition = GetCompetitionByScene(*context.Scene, context);
    context.MyClub = &Need(GetClubById(clubId), "no club {0}", clubId);
    context.OppoClub = &Need(GetOppoClubByLegendaryMatch(seasonId, index, *context.MyClub),
                             "legendary season {0}, match {1} has no opponent", seasonId, index);
    DressTeams(context, context.Scene->IsHome);
    return context;
}

}   // namespace PZ::MatchSetup
