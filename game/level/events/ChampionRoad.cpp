/*
 * Keeps the state of the champion road's chapters: which are finished or collected, what the
 * rotation offers today, and how far each run has come. It all lives in the save, under list names
 * and numbered keys. `PrepareMatch` picks the scene from the stored number of the next match. A
 * loss goes through `FailRun`, which sets the lock or spends the free reset and then puts the run
 * back to its start.
 */
#include "game/level/events/ChampionRoad.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/name/RegisterNameHelper.h"
#include "game/avatar/selection/Candidates.h"
#include "game/foundation/Deadline.h"
#include "game/foundation/GameTime.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/events/EventFlags.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Random.h"

using PZ::GameData::ChampionRoadLists;

namespace {

constexpr const char* cooldownEnd = saveKey::championRoadRefresh;
constexpr const char* freeReset = "champion_road_free";   // the day that has used it
constexpr const char* lostToday = "champion_road_lost_today";

// Place 1 of `champion_road_rotation` becomes `champion_road_rotation1`.
std::string NumberedKey(const char* name, int number) {
    return name + std::to_string(number);
}

const char* FinishedList(bool rotation) {
    return rotation ? "champion_road_finish_rotation" : "champion_road_finish";
}

const char* CollectedList(bool rotation) {
    return rotation ? "champion_road_collected_rotation" : "champion_road_collected";
}

bool IsListed(const char* list, int season) {
    return std::ranges::count(ChampionRoadLists::Get(list), season) > 0;
}

/// Nobody chooses her: one of the candidates comes to the first match, and stays.
void MeetHeroine() {
    // When this appearance is female already, neither her looks nor her name are drawn again.
    if (AvatarManager::Instance().GetMyAppearance(true).IsFemale()) return;
    const auto candidates = Candidates::ParseCadinate(true);
    if (!candidates.empty()) Candidates::Adopt(rt::Random::Shared().Pick(candidates), true);
    PZ::GameData::SetInstanceHeroName(RegisterNameHelper::GetRandomName(true));
}

}   // namespace

int ChampionRoad::MainChapterCount() {
    return static_cast<int>(TourChestManager::Instance().InstanceBonuses.size());
}

bool ChampionRoad::IsRotation(int season) {
    // With 20 main chapters, 1 to 20 are main ones; 21 belongs to the rotation, and so does 0.
    return season < 1 || season > MainChapterCount();
}

// The pointers lead into the scene table and keep its order. `PrepareMatch` takes the first one
// for the chapter's first match.
std::vector<const PZ::GameData::Scene*> ChampionRoad::ScenesOf(int season) {
    std::vector<const PZ::GameData::Scene*> scenes;
    for (const PZ::GameData::Scene& scene : PZ::GameData::GetInstanceScenes())
        if (scene.SeasonId == season) scenes.push_back(&scene);
    return scenes;
}

const PZ::GameData::Club* ChampionRoad::ClubOf(const PZ::GameData::Scene& scene, int place) {
    const PZ::GameData::Competition* competition = PZ::GameData::GetCompetitionById(scene.CompId);
    if (!competition || place < 0 || place >= std::ssize(competition->Clubs)) return nullptr;
    return PZ::GameData::GetClubById(competition->Clubs[static_cast<size_t>(place)]);
}

int ChampionRoad::GetInstanceChapterProgress() {
    // Counts the collected main chapters that are not side chapters, not those merely finished.
    // With 1, 2 and a side chapter collected the result is 3.
    return 1 +
           static_cast<int>(std::ranges::count(GetInstanceCollectedRotation(false), false, IsSideChapter));
}

bool ChampionRoad::IsSideChapter(int season) {
    // An offset of -1 marks a side chapter; one without a row in the table is not one.
    const int* offset = PZ::GameData::Features().InstanceUnlockLevel.Find(season);
    return offset && *offset == -1;
}

bool ChampionRoad::IsFinished(int season) {
    return IsListed(FinishedList(IsRotation(season)), season);
}

bool ChampionRoad::IsCollected(int season) {
    return IsListed(CollectedList(IsRotation(season)), season);
}

std::vector<int> ChampionRoad::GetInstanceFinishRotation(bool rotation) {
    return ChampionRoadLists::Get(FinishedList(rotation));
}

void ChampionRoad::SetInstanceFinishRotation(int season, bool rotation) {
    ChampionRoadLists::Add(FinishedList(rotation), season);
}

std::vector<int> ChampionRoad::GetInstanceCollectedRotation(bool rotation) {
    return ChampionRoadLists::Get(CollectedList(rotation));
}

void ChampionRoad::SetInstanceCollectedRotation(int season, bool rotation) {
    ChampionRoadLists::Add(CollectedList(rotation), season);
}

std::optional<DailyChallengeBonus> ChampionRoad::PendingReward(bool rotation) {
    const TourChestManager& chests = TourChestManager::Instance();
    // The order of the reward table decides which comes first. `Level` holds the number of the
    // chapter.
    for (const DailyChallengeBonus& reward :
         rotation ? chests.InstanceRotationBonuses : chests.InstanceBonuses)
        if (IsListed(FinishedList(rotation), reward.Level) &&
            !IsListed(CollectedList(rotation), reward.Level))
            return reward;
    return std::nullopt;
}

bool ChampionRoad::RenewOffer() {
    const auto offered =
        PZ::Utils::StringToDate(EasySave::GetString(saveKey::championRoadRotationsDate, "1970-1-1"));
    // Any other day counts as new, even an earlier one after the clock went back. A save without a
    // date starts from 1970 and is therefore new too.
    if (PZ::Utils::ToDateNumber(offered) == PZ::Utils::Today()) return false;
    // Place 0 has no entry to reset, since `IsUnlocked` lets it pass without one.
    for (const int place : {1, 2}) EasySave::SetInt(NumberedKey("champion_road_rotation", place), 0);
    EasySave::SetString(lostToday, "");
    ChampionRoadLists::SetRotations({});
    return true;
}

std::vector<int> ChampionRoad::Offer() {
    return PZ::GameData::GetInstanceRotation1(PZ::EventFlags::ChampionRoadRotationId(), false,
                                              MainChapterCount());
}

void ChampionRoad::SetInstanceRandomRotation(int season) {
    ChampionRoadLists::Add("champion_road_random_rotation", season);
}

bool ChampionRoad::IsUnlocked(int place) {
    return place == 0 || EasySave::GetInt(NumberedKey("champion_road_rotation", place), 0) == 1;
}

void ChampionRoad::Unlock(int place) {
    EasySave::SetInt(NumberedKey("champion_road_rotation", place), 1);
}

std::vector<int> ChampionRoad::BegunRotation() {
    std::vector<int> begun;
    for (const PZ::GameData::Scene& scene : PZ::GameData::GetInstanceScenes()) {
        const int season = scene.SeasonId, next = NextMatch(season);
        // Past match 1 a run counts as long as it has matches left: of three matches, 2 and 3 are
        // begun and 4 is complete. At match 1 it counts only when the chapter was lost today.
        const bool isBegun = next > 1 ? next <= std::ssize(ScenesOf(season)) : IsListed(lostToday, season);
        // A chapter comes up once for each of its scenes, hence the test for one that is listed
        // already.
        if (IsRotation(season) && isBegun && !std::ranges::count(begun, season)) begun.push_back(season);
    }
    return begun;
}

int ChampionRoad::NextMatch(int season) {
    return EasySave::GetInt(NumberedKey(saveKey::championRoadProgress, season), 1);
}

int ChampionRoad::Goals(int season) {
    return EasySave::GetInt(NumberedKey(saveKey::instanceGoals, season), 0);
}

int ChampionRoad::Assists(int season) {
    return EasySave::GetInt(NumberedKey(saveKey::instanceAssists, season), 0);
}

// Match, goals and assists belong to one run and have to go back together, or the next run would
// start with the figures of the last.
void ChampionRoad::ResetRun(int season) {
    EasySave::SetInt(NumberedKey(saveKey::championRoadProgress, season), 1);
    EasySave::SetInt(NumberedKey(saveKey::instanceGoals, season), 0);
    EasySave::SetInt(NumberedKey(saveKey::instanceAssists, season), 0);
}

int ChampionRoad::LockOfLostRun() {
    using namespace std::chrono;
    const sys_seconds now = PZ::Utils::NetworkNow();
    // A configured cooldown, in minutes, goes before the daily free reset: 30 gives 1800 seconds.
    if (const int cooling = PZ::ABTest::ChampionRoadCooling(); cooling >= 1) return cooling * 60;
    const bool hadFreeReset = EasySave::GetInt(freeReset, 0) == PZ::Utils::ToDateNumber(floor<days>(now));
    // With the free reset spent, the lock lasts until the next midnight in UTC: at 22:00 that is
    // 7200 seconds.
    return hadFreeReset ? static_cast<int>((floor<days>(now) + days(1) - now).count()) : 0;
}

void ChampionRoad::FailRun(int season) {
    const std::chrono::sys_seconds now = PZ::Utils::NetworkNow();
    // Asked before the free reset is marked as used. The other way round, the first loss of a day
    // would already lock the road until midnight.
    if (const int lock = LockOfLostRun(); lock > 0)
        EasySave::SetInt(cooldownEnd, PZ::Utils::GetUTCTimeStamp(now + std::chrono::seconds(lock)));
    else
        EasySave::SetInt(freeReset, PZ::Utils::ToDateNumber(std::chrono::floor<std::chrono::days>(now)));
    RenewOffer();   // midnight may have passed in the match
    // Has to follow `RenewOffer`, which empties this list on a new day and would drop the loss
    // just noted.
    ChampionRoadLists::Add(lostToday, season);
    ResetRun(season);
}

int ChampionRoad::Cooldown() {
    // The longest lock that a loss can set, a whole day or the configured minutes if those are
    // more. It goes along as the limit for the stored end.
    const std::chrono::seconds longest = std::max<std::chrono::seconds>(
        std::chrono::days(1), std::chrono::minutes(PZ::ABTest::ChampionRoadCooling()));
    const int now = PZ::Utils::GetUTCTimeStamp(PZ::Utils::NetworkNow());
    // An end of 0 gives minus the present time stamp, far below 0, so a match can start.
    return std::max(PZ::Utils::CredibleDeadline(EasySave::GetInt(cooldownEnd, 0), now, longest.count()), 0) -
           now;
}

bool ChampionRoad::PreparePicture(int season) {
    const auto scenes = ScenesOf(season);
    // Takes the first scene however far the run is, and leaves the cooldown and the last played
    // chapter alone.
    if (scenes.empty() || !PZ::GameDataEffective::SetupForInstance(scenes.front()->Id)) return false;
    MeetHeroine();
    return true;
}

bool ChampionRoad::PrepareMatch(int season) {
    const auto scenes = ScenesOf(season);
    const int match = NextMatch(season);
    // The range is tested first, so `front` is not reached with an empty list. The scene ids of a
    // chapter must follow each other without a gap: with a first id of 101, match 3 sets up 103.
    if (match < 1 || match > std::ssize(scenes) ||
        !PZ::GameDataEffective::SetupForInstance(scenes.front()->Id + match - 1))
        return false;
    // Written only once the setup has succeeded, so a refused match leaves the lock and the last
    // played chapter as they were.
    EasySave::SetInt(cooldownEnd, 0);
    EasySave::SetInt(saveKey::championRoadPlayedSeason, season);
    EasySave::SetInt(saveKey::lastPlayInstanceSeason, season);   // her portrait wears that kit
    MeetHeroine();
    return true;
}
