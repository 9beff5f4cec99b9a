/*
 * Holds the one context of the match that is set up or played, and answers questions that depend
 * on it. Each setup hands the present context to a MatchSetup builder and puts the result in its
 * place if the builder succeeds; most then set the theme and load the stadium. The other methods
 * work on that context: winning streaks, which are also written to the save, clubs and kits, texts
 * with placeholders, and the queue of levels in a real duel. Work done elsewhere is reached
 * through the hooks in ContextCalls.
 */
#include "game/gamedata/GameDataEffective.h"

#include <algorithm>

#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/MatchSetup.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/ThemeManager.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

using namespace GameData;

rt::Static<GameDataEffective> now;
// Hooks set from outside. Each is tested before its call; without it there is no stadium, no used
// step, and -1 as shirt number.
rt::Static<MatchContextCalls> calls;
rt::Static<rt::Callbacks<std::string>> setupFailed;

/// Replaces the context by what `prepare` makes of it, or leaves it alone.
template <class Prepare>
bool Setup(Prepare prepare) {
    // The builder gets the old context as const and returns a new one, so the assignment happens
    // after all its work is done. Exceptions other than Missing pass through to the caller, with
    // the context unchanged as well.
    try {
        *now = prepare(*now);
        return true;
    } catch (const MatchSetup::Missing& missing) {
        rt::Log::Error("No match: {0}", missing.what());
        setupFailed->RaiseGuarded(missing.what());
        return false;
    }
}

// For setups that also choose the look of the interface.
template <class Prepare>
bool SetupThemed(ThemeManager::Theme theme, Prepare prepare) {
    // A failed setup must leave the theme as it is, since the old context stays in force.
    if (!Setup(prepare)) return false;
    ThemeManager::Instance().SetEffectiveTheme(theme);
    // Must follow Setup, because the stadium's name comes from the new scene.
    now->SetupStadiumData();
    return true;
}

bool HasRole() {
    return SyncIntData::GetInt(Srv::IntUsage::select_role) != 0;
}

// Streaks of 0 and 1 give 0, a streak of 2 gives 1, and from 3 on it stays at 2.
int MultiplierOf(int streak) {
    return std::clamp(streak - 1, 0, 2);
}

/// Club matches of a season, earliest first.
std::vector<const GameData::Scene*> ClubMatches(int seasonId) {
    auto scenes = GetScenesBySeason(seasonId);
    std::erase_if(scenes, [](const GameData::Scene* scene) { return IsNationalMatch(*scene); });
    return scenes;
}

// Gives the player's kit first, then the opponent's. A club's away kit is its avatar id plus the
// interval. With avatar ids 5 and 9, a home match gives 5 and 9 plus the interval, an away match 5
// plus the interval and 9. A missing scene, club or opponent gives two zeros.
std::pair<int, int> KitsOf(const GameData::Scene* scene, const Club* club) {
    const Club* oppo = scene ? GetOppoClubByScene(*scene, false) : nullptr;
    if (!club || !oppo) return {};
    const int away = GameDataEffective::AVATAR_INTERVAL;
    return {club->AvatarId + (scene->IsHome ? 0 : away), oppo->AvatarId + (scene->IsHome ? away : 0)};
}

}   // namespace

// The default mode of the look-ups in GameData, which therefore follow whatever match was set up
// last.
const MatchMode& CurrentMode() {
    return *now;
}
MatchContextCalls& ContextCalls() {
    return *calls;
}
GameDataEffective& GameDataEffective::Now() {
    return *now;
}
rt::Callbacks<std::string>& GameDataEffective::SetupFailed() {
    return *setupFailed;
}

bool GameDataEffective::SetupForSeason(int sceneId) {
    return SetupThemed(ThemeManager::Theme::Common, [=](const GameDataEffective& before) {
        return MatchSetup::ForSeason(before, sceneId);
    });
}

bool GameDataEffective::SetupForDailyChallenge(bool reverse, int progress, bool enter) {
    return SetupThemed(ABTest::DailyChallengeUIPlan(), [=](const GameDataEffective& before) {
        return MatchSetup::ForDailyChallenge(before, reverse, progress, enter);
    });
}

bool GameDataEffective::SetupForMinigame(int progress) {
    return SetupThemed(ABTest::DailyChallengeUIPlan(), [=](const GameDataEffective& before) {
        return MatchSetup::ForMinigame(before, progress);
    });
}

// Goes through plain Setup, so neither the theme nor the stadium is touched after the context has
// changed.
bool GameDataEffective::SetupForInstance(int sceneId) {
    return Setup([=](const GameDataEffective& before) { return MatchSetup::ForInstance(before, sceneId); });
}

// The pointer is captured as it is. That is enough because Setup runs the builder before it
// returns.
bool GameDataEffective::SetupForRealPvP(const Srv::PvpMatchFound* found, int timeLimit) {
    return Setup(
        [=](const GameDataEffective& before) { return MatchSetup::ForRealPvP(before, found, timeLimit); });
}

bool GameDataEffective::SetupForPvPMode(int mode, int level) {
    return SetupThemed(ThemeManager::Theme::Common, [=](const GameDataEffective& before) {
        return MatchSetup::ForPvPMode(before, mode, level);
    });
}

bool GameDataEffective::SetupForSelectLevel(int levelId, int sceneId) {
    return SetupThemed(ThemeManager::Theme::Common, [=](const GameDataEffective& before) {
        return MatchSetup::ForSelectLevel(before, levelId, sceneId);
    });
}

bool GameDataEffective::SetupForLegendaryMatch(bool forceGenerate) {
    if (!Setup([=](const GameDataEffective& context) {
            return MatchSetup::ForLegendaryMatch(context, forceGenerate);
        }))
        return false;
    // The builder may succeed without a legendary match in the result. The stadium then stays as
    // it is, and the call still counts as done.
    if (now->IsLegendaryMatch) now->SetupStadiumData();
    return true;
}

void GameDataEffective::ChooseLegendaryMatchClub(int index) {
    const LegendarySeason* season = GetLegendarySeasonById(LocalDataBase::LegendarySeasonId());
    // A season offers four clubs, so the index runs from 0 to 3. Anything else is logged and the
    // earlier choice stays.
    if (season && index >= 0 && index < 4)
        LocalDataBase::SetLegendaryMatchClubId(season->ClubChoices[index]);
    else
        rt::Log::Error("Legendary season {0} offers no club {1}", LocalDataBase::LegendarySeasonId(), index);
}

void GameDataEffective::SetupStadiumData() {
    const std::string name = Scene ? Scene->Stadium : "";
    // Setups in the same stadium keep the data that is already loaded.
    if (name == CurrentStadiumData) return;
    // The name is noted even if the load gives nothing, so the same stadium is not asked for again
    // until the name changes or ClearStadiumData runs.
    CurrentStadiumData = name;
    StadiumData = name.empty() || !calls->loadStadium ? nullptr : calls->loadStadium(name);
}

void GameDataEffective::ClearStadiumData() {
    // The name has to go together with the data, or the next setup in this stadium would take it
    // for loaded.
    CurrentStadiumData.clear();
    StadiumData.reset();
}

// Stores the answer at this moment. It does not follow later changes to the mode until it is
// called again.
void GameDataEffective::SnapshotMatchMode() {
    IsMainLineMatch = PvPMode == 0 && !DailyLevels() && !DailyTraining && !IsLegendaryMatch;
}

bool GameDataEffective::PKMode() const {
    return DailyChallenge && ABTest::DailyChallengePK();
}

// Ranks 2 and 3 name the side that wins, so they are translated by where the player stands: 3
// gives 0 at home and 1 away, 2 gives 1 at home and 0 away. Other ranks pass unchanged, and
// without a scene the result is 0.
int GameDataEffective::SeasonRank() const {
    if (!Scene) return 0;
    constexpr int awaySideWins = 3, homeSideWins = 2;
    if (Scene->SeasonRank == awaySideWins) return Scene->IsHome ? 0 : 1;
    if (Scene->SeasonRank == homeSideWins) return Scene->IsHome ? 1 : 0;
    return Scene->SeasonRank;
}

int GameDataEffective::WinningStreakCount() const {
    return winningStreakCount;
}
// Change the streak through this setter: the getter reads the field, and the save is written
// nowhere else here.
void GameDataEffective::SetWinningStreakCount(int count) {
    winningStreakCount = count;
    EasySave::SetInt(saveKey::winningStreak, count);
}

int GameDataEffective::SeasonWinningStreakCount() const {
    return seasonWinningStreakCount;
}
void GameDataEffective::SetSeasonWinningStreakCount(int count) {
    seasonWinningStreakCount = count;
    EasySave::SetInt(saveKey::seasonWinningStreak, count);
    // The best streak just grows. Setting the streak back to 0 leaves it alone.
    if (count > EasySave::GetInt(saveKey::seasonWinningStreakMax, 0))
        EasySave::SetInt(saveKey::seasonWinningStreakMax, count);
}

int GameDataEffective::WinningStreakMulitpleIndex() const {
    return MultiplierOf(winningStreakCount);
}
// The index after one more win: a streak of 1 has index 0 now and 1 next, a streak of 3 has 2 for
// both.
int GameDataEffective::WinningStreakMulitpleNextIndex() const {
    return MultiplierOf(winningStreakCount + 1);
}

// Both sides draw on one total. With 30 steps, 12 used and 10 taken by the machine, 8 remain; an
// overdrawn total gives 0.
int GameDataEffective::PvPRemainSteps() const {
    const int used = calls->usedSteps ? calls->usedSteps() : 0;
    return std::max(PvPTotalSteps - used - PvPAIRealtimeSteps, 0);
}

const Club* GameDataEffective::GetMyClub() const {
    // Tested first, so that daily levels and legendary matches keep the club already set, whatever
    // their scene says.
    if (DailyLevels() || IsLegendaryMatch || !Scene) return MyClub;
    // False asks for the men's team. Recruit scenes, tested next, are played with the youth side
    // instead of the player's club.
    if (IsNationalMatch(*Scene, *this)) return GetNationalTeam(PlayerSetting::Nationality(), false);
    return IsRecruit(Scene->Id, *this) ? GetYonthTeam() : MyClub;
}

int GameDataEffective::GetMyCoatNumber() const {
    // A real duel counts as a national match for the shirt number, even without a scene.
    const bool isNational = RealPvP || (Scene && IsNationalMatch(*Scene, *this));
    return WornNumber(isNational);
}
int GameDataEffective::WornNumber(bool inNationalTeam) {
    return calls->wornNumber ? calls->wornNumber(inNationalTeam) : -1;
}

// The avatar id of the men's national team, or 0 if no team is found.
int GameDataEffective::DefaultTeamAvatarId() {
    const Club* team = GetNationalTeam(PlayerSetting::Nationality(), false);
    return team ? team->AvatarId : 0;
}

bool GameDataEffective::IsFirstInstance() const {
    return InInstance && Scene && Scene->IdInSeason == 1;
}

bool GameDataEffective::IsLastInstance() const {
    if (!InInstance || !Scene) return false;
    const auto& scenes = GetInstanceScenes();
    // Used as an index, the id points at the following scene: scene 7 lies at index 6, so index 7
    // holds scene 8. This needs the table to be in id order without gaps.
    const size_t next = Scene->Id;   // ids count from 1
    // The last scene of the table also ends its chapter. That test comes first and keeps the index
    // in range.
    return next >= scenes.size() || scenes[next].SeasonId != Scene->SeasonId;
}

bool GameDataEffective::IsNoviceScene() const {
    return !DailyLevels() && Scene && Scene->Id == 1 && !HasRole();
}

// Minigames skip it for everyone, career scenes 1 and 2 just for a player without a role.
bool GameDataEffective::NoviceSkipAdmission() const {
    return Minigame || (!HasRole() && Scene && Scene->Id < 3);
}

/// "the rookie" is no name: it gets its capital from the sentence.
static std::string WithCapital(const std::string& words) {
    const std::string first = rt::CutText(words, 1);
    // Continues after the size of the cut piece, not after one byte, since a letter in UTF-8 can
    // take several.
    return rt::ToUpper(first) + words.substr(first.size());
}

std::string GameDataEffective::FormatStringById(const std::string& strId,
                                                std::span<const int> numbers) const {
    const auto nameOf = [](const Club* club) { return club ? GetString(club->NameStr) : std::string(); };
    const auto nationOf = [](const Club* club) { return club ? GetNationName(club->Nation) : std::string(); };
    // With a women's club on the champion road the separate heroine's name is used, and the empty
    // name of the career hero does not matter.
    const bool isHeroine = InInstance && MyClub && MyClub->IsWomens();
    const bool isUnnamed = !isHeroine && PlayerSetting::HeroName().empty();
    const std::string hero = isHeroine   ? InstanceHeroName()
                             : isUnnamed ? GetString("Hero_Unnamed")
                                         : HeroName();
    std::map<std::string, std::string> values{{"{h}", hero},
                                              {"{you}", isUnnamed ? GetString("Hero_Called") : hero},
                                              {"{mt}", nameOf(MyClub)},
                                              {"{ot}", nameOf(OppoClub)},
                                              {"{mn}", nationOf(MyClub)},
                                              {"{on}", nationOf(OppoClub)}};
    // The first number fills {0}, the second {1}, and so on.
    for (size_t place = 0; place < numbers.size(); ++place)
        values["{" + std::to_string(place) + "}"] = std::to_string(numbers[place]);

    // In one pass: a name may look like a placeholder.
    std::string text = GetString(strId);
    for (size_t at = 0; (at = text.find('{', at)) != text.npos;) {
        // Without a closing brace, find gives npos, and the unsigned sum wraps round to zero or a
        // huge length. Either way the piece matches no placeholder.
        const auto value = values.find(text.substr(at, text.find('}', at) + 1 - at));
        if (value == values.end()) {
            // An unknown placeholder stays in the text. Moving on by one character instead of past
            // the brace still finds the inner one in "{x{h}".
            ++at;
            continue;
        }
        // Looks two characters back, past a single space: in "Done. {h}" the brace is at 6 and the
        // full stop at 4. Below 2 there is no room for an earlier sentence.
        const bool beginsSentence =
            at < 2 || std::string_view(".!?").find(text[at - 2]) != std::string_view::npos;
        const std::string words =
            isUnnamed && beginsSentence && value->first == "{h}" ? WithCapital(value->second) : value->second;
        text.replace(at, value->first.size(), words);
        at += words.size();
    }
    return text;
}

const Club* GameDataEffective::GetSeasonClub(int seasonId, bool oldSave) {
    return GameData::GetSeasonClub(seasonId, oldSave);
}

std::pair<int, int> GameDataEffective::GetSeasonLastLevelAvatarIds(int seasonId) {
    rt::Log::Info("GetSeasonLastLevelAvatarIds: {0}, {1}", seasonId, GameProgress::GetClubChoice(seasonId));
    // The list is in playing order, so its last entry is the season's final club match. A season
    // without club matches gives two zeros.
    const auto matches = ClubMatches(seasonId);
    return KitsOf(matches.empty() ? nullptr : matches.back(), GetSeasonClub(seasonId, false));
}

std::pair<int, int> GameDataEffective::GetSeasonLastHomeAvatarIds(int seasonId, const Club*& club) {
    rt::Log::Info("GetSeasonLastHomeAvatarIds: {0}, {1}", seasonId, GameProgress::GetClubChoice(seasonId));
    auto matches = ClubMatches(seasonId);
    std::erase_if(matches, [](const GameData::Scene* scene) { return !scene->IsHome; });
    // Set even if the season has no home match and the kits come back as zeros.
    club = GetSeasonClub(seasonId, false);
    return KitsOf(matches.empty() ? nullptr : matches.back(), club);
}

void GameDataEffective::EnqueueRealPvPLevel(const Srv::PvpLevelInfo* level) {
    if (!level) return;
    const auto& target = level->target();
    // A level without a target gets type NONE. Any target type other than MULTIPLY is treated as
    // ADD. Reading an unset target is allowed in protobuf and gives default values.
    const int type = !level->has_target()                           ? Srv::PVP_PROP_NONE
                     : target.prop_type() == Srv::PVP_PROP_MULTIPLY ? Srv::PVP_PROP_MULTIPLY
                                                                    : Srv::PVP_PROP_ADD;
    EnqueueRealPvPLevel(
        DuelLevel{level->index(), level->level_id(), type, target.position(), target.value()});
}

void GameDataEffective::EnqueueRealPvPLevel(const DuelLevel& level) {
    const bool isQueued = std::any_of(RealPvPLevelQueue.begin(), RealPvPLevelQueue.end(),
                                      [&](const DuelLevel& queued) { return queued.index == level.index; });
    // The same level may be announced more than once. With a consumed index of 3, levels 0 to 2
    // are dropped, as is any index still waiting in the queue.
    if (level.index < RealPvPConsumedIndex || isQueued) return;
    RealPvPLevelQueue.push_back(level);
    // Kept by level id and not removed when the level leaves the queue. A later level with the
    // same id replaces the entry.
    RealPvPLevelTargets[level.levelId] = level;
}

// Hands out levels in order of arrival, not sorted by index. If 4 arrives before 3, taking 4 moves
// the consumed index to 5, and 3 is then skipped.
std::optional<DuelLevel> GameDataEffective::TryDequeueRealPvPLevel() {
    while (!RealPvPLevelQueue.empty()) {
        const DuelLevel level = RealPvPLevelQueue.front();
        RealPvPLevelQueue.pop_front();
        if (level.index < RealPvPConsumedIndex) continue;   // arrived too late
        // Holds the lowest index that may still be played, one past the level handed out.
        RealPvPConsumedIndex = level.index + 1;
        return level;
    }
    return {};
}

void GameDataEffective::MarkRealPvPLevelConsumed(int index) {
    // Does not go back: after level 5 the value is 6, and marking level 2 leaves it there. Queued
    // levels below it are thrown out by the next TryDequeueRealPvPLevel.
    RealPvPConsumedIndex = std::max(RealPvPConsumedIndex, index + 1);
}

}   // namespace PZ
