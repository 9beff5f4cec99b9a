// What the stars are, and how they are counted.

#include "game/match/stars/HeroStarManager.h"

#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/foundation/AppState.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/activities/Activities.h"
#include "game/match/stars/StarPlan.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/ThemeManager.h"
#include "runtime/scene/Template.h"

using PZ::ABTest;

// The order of the paths is fixed by the indices in TemplateFor, and there must be one for each
// slot of `starTemplate`.
void HeroStarManager::Init() {
    constexpr const char* paths[] = {
        "GameItem/herostar",
        "GameItem/herostar_player",
        "GameItem/HeroCoin",
        "GameItemActivity/coin_worldcup",
        "GameItemActivity/challenge_coin5",
        "GameItemActivity/challenge_coin4",
        "GameItemActivity/challenge_coin3",
        "GameItemActivity/challenge_coin6",
    };
    for (size_t slot = 0; slot < starTemplate.size(); ++slot)
        starTemplate[slot] =
            Common::ResourcesManager::Instance().LoadPrefab(std::string("Assets/GameData/") + paths[slot]);
    if (!ABTest::SimpleStyle()) LoadLocalPlan();
}

// Outside a daily challenge only a star above a man has a look of its own. Within one the mode
// does not matter: the first theme that applies, in the order tested, picks the coin, and slot 3
// serves when none does. The result is null if that template did not load.
const rt::Template* HeroStarManager::TemplateFor(GenerateMode mode) const {
    if (!PZ::CurrentMode().DailyChallenge) return starTemplate[mode == GenerateMode::Player ? 1 : 0].get();
    const ThemeManager& theme = ThemeManager::Instance();
    return starTemplate[theme.ChallengeCollection5()   ? 4
                        : theme.ChallengeCollection4() ? 5
                        : theme.ChallengeCollection3() ? 6
                        : theme.ChallengeCollection6() ? 7
                                                       : 3]
        .get();
}

// Two steps: the first test rules out whole kinds of match, and the second then needs just one
// reason to have stars. Counting and saving ask this too, so a change here also affects the
// player's total.
bool HeroStarManager::Available() const {
    const PZ::MatchMode& match = PZ::CurrentMode();
    if (!PZ::AppState::EnableHeroStar || ABTest::RatingStarRule() || match.InInstance || match.InPvP)
        return false;
    return PZ::GameData::IsFormalMatch(match.MatchSceneId) ||
           PZ::GameData::IsTrainingStar(match.MatchSceneId) || match.IsLegendaryMatch || ABTest::NewbieStar();
}

void HeroStarManager::Clear() {
    const auto takeAway = [](rt::Object& object) {
        object.SetActive(false);   // or the next level's ball could still take it in this frame
        object.Destroy();
    };
    // The slot is emptied before its object goes, so queries made after this find no star of the
    // old level.
    for (rt::Ref<HeroStar>& slot : star)
        if (const auto old = std::exchange(slot, nullptr)) takeAway(old->Owner());
    for (const auto& old : std::exchange(_extraStars, {}))
        if (old) takeAway(old->Owner());
    if (bonusStar) takeAway(*bonusStar);
    BonusStarGenerated = false;

    firstKick.Stop();
    spinning.Stop();
    for (const auto& marker : std::exchange(minigameMarkers, {}))
        if (marker) takeAway(*marker);
}

void HeroStarManager::ClearGeneration() {
    StarPlan{}.Save();
}

int HeroStarManager::GeneratedStarCount() const {
    return Available() ? (star[LevelStar] ? 1 : 0) + (star[ExtraStar] ? 1 : 0) : 0;
}

bool HeroStarManager::IsStarWithIndexGenerated(int index) const {
    return std::ranges::any_of(star, [&](const auto& one) { return one && one->Index == index; });
}

bool HeroStarManager::IsStarStickToPlayer(const PZ::PlayerInfo* player) const {
    return player && std::ranges::any_of(star, [&](const auto& one) {
               return one && !one->Collected && one->StickToPlayer == player;
           });
}

std::vector<rt::Vec3> HeroStarManager::FreeStars() const {
    std::vector<rt::Vec3> places;
    const auto add = [&](const rt::Ref<HeroStar>& one) {
        // Inactive ones are left out as well, such as a coin that an earlier attempt has already
        // taken.
        if (one && !one->Collected && one->Owner().IsActive() && !one->StickToPlayer && !one->StickToBall)
            places.push_back(one->Middle());
    };
    std::ranges::for_each(star, add);
    std::ranges::for_each(_extraStars, add);
    return places;
}

bool HeroStarManager::TryCollect(int databaseId, int& index) {
    index = -1;
    if (!Available()) return false;
    bool tookAny = false;
    for (const rt::Ref<HeroStar>& one : star) {
        // What was taken now or in an earlier attempt cannot be taken again.
        if (!one || one->Collected || one->DefaultCollected) continue;
        const auto* carrier = one->StickToPlayer ? one->StickToPlayer->PlayerData.get() : nullptr;
        const bool isHis = carrier && static_cast<int>(carrier->playerid()) == databaseId;
        // A man takes just the stars that stick to him. The kick, with -1, takes the one that
        // sticks to the ball.
        if (!isHis && !(databaseId == -1 && one->StickToBall)) continue;
        // The buff's star is inactive until now, and DoCollect starts its hiding routine only on
        // an active object.
        one->Owner().SetActive(true);
        one->DoCollect();
        // If one call takes several stars, the caller gets the index of the last.
        index = one->Index;
        tookAny = true;
    }
    return tookAny;
}

void HeroStarManager::CountStar() {
    ++CollectionCount;
    for (Activity* tournament : Activities::Tournaments()) tournament->ApplyCollection();
}

void HeroStarManager::ApplyCollection() {
    const auto isNew = [](const rt::Ref<HeroStar>& one) {
        // The flag is set only if the star is collected, so one still on the pitch can be counted
        // by a later call.
        return one && one->Collected && !std::exchange(one->IsCounted, true);
    };
    for (const rt::Ref<HeroStar>& one : star)
        if (isNew(one)) CountStar();
    if (star[BuffStar] && star[BuffStar]->Collected) ExtraStarEverCollected = true;
    // Table stars raise the match's count directly, without the tournaments' ApplyCollection that
    // CountStar calls.
    CollectionCount += static_cast<int>(std::ranges::count_if(_extraStars, isNew));
}

int HeroStarManager::LeftCount() const {
    // An index above 0 leaves out the buff's star, which has -1.
    return static_cast<int>(std::ranges::count_if(
        star, [](const auto& one) { return one && !one->Collected && one->Index > 0; }));
}

bool HeroStarManager::GivesCompletionStar() const {
    const PZ::MatchMode& match = PZ::CurrentMode();
    if (ABTest::NewStarRule() || match.DailyChallenge) return false;
    // The newbie rule replaces the usual one only outside formal matches.
    const bool isNewbie = ABTest::NewbieStar() && !PZ::GameData::IsFormalMatch(match.MatchSceneId);
    const ABTest::SimpleStar rule = isNewbie ? ABTest::NewbieStarRule() : ABTest::SimpleStarRule();
    return rule == ABTest::SimpleStar::Three || rule == ABTest::SimpleStar::SingleOnComplete;
}

void HeroStarManager::SaveCollection() {
    if (!Available()) return;
    // `savedCount` is empty until the first save, so the star for finishing is added once. It must
    // come before the exchange below, or this save would miss it.
    if (!savedCount && GivesCompletionStar()) CountStar();
    // Only the difference goes into the total. With 3 stars and a total of 10, the first save
    // writes 10 + 3 - 0 = 13. If a fourth is counted later, the next save writes 13 + 4 - 3 = 14,
    // and a repeated call without new stars changes nothing.
    const int before = std::exchange(savedCount, CollectionCount).value_or(0);
    SyncIntData::SetInt(Srv::hero_star_collection, GetTotalCollection() + CollectionCount - before);
    for (Activity* tournament : Activities::Tournaments())
        if (tournament->Available()) tournament->SaveCollection();
}

void HeroStarManager::ClearCollection() {
    CollectionCount = starCount = 0;
    // Without this the next match would subtract the stars of the last one and get no star for
    // finishing.
    savedCount.reset();
    ExtraStarEverCollected = false;
    generateIndex = 1;
}

bool HeroStarManager::CheckCollection() const {
    return CollectionCount > 0 || TookInLevel();
}

bool HeroStarManager::TookInLevel() const {
    return std::ranges::any_of(star, [](const auto& one) { return one && one->Collected; });
}

void HeroStarManager::RecordHeroStar(std::vector<bool>& record) const {
    // The slot order is also the order in which Placing creates the stars, and a later attempt of
    // a daily challenge reads the record back in that order. Empty slots add no entry.
    for (const rt::Ref<HeroStar>& one : star)
        if (one) record.push_back(one->Collected || one->DefaultCollected);
}

int HeroStarManager::GetTotalCollection() {
    return SyncIntData::GetInt(Srv::hero_star_collection);
}
