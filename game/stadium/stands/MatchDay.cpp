/*
 * Answers questions about the coming match from the current game data, and hides or shows lists of
 * objects for a tifo or a camera. Little is stored: apart from the mark in HasLoserLeft, each call
 * reads the data anew, so an answer can change when the match does. The two ways of making room
 * share the test for a standing tifo, so that only one of them acts at a time.
 */
#include "game/stadium/stands/MatchDay.h"

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/level/SceneSetting.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/stands/Tifo.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Camera.h"

using PZ::GameDataEffective;

bool MatchDay::IsHome() {
    // Without a scene the answer is false, so callers treat the player as the guest.
    const auto& scene = GameDataEffective::Now().Scene;
    return scene && scene->IsHome;
}

bool MatchDay::IsNational() {
    const auto& scene = GameDataEffective::Now().Scene;
    return scene && PZ::GameData::IsNationalMatch(*scene);
}

std::pair<int, int> MatchDay::Kits() {
    const GameDataEffective& match = GameDataEffective::Now();
    // Clashes are settled for the pair together, so both ids should be taken from one call.
    return TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId, false);
}

bool MatchDay::CheersHero(int kind) {
    constexpr int firstScene = 23, both = 3;
    const int plan = PZ::ABTest::StadiumHeroFlag();
    // Plan 1 allows kind 1 only, plan 2 kind 2 only, and plan 3 both. A daily challenge rules it
    // out under any plan.
    return GameProgress::Progress() >= firstScene && (plan == kind || plan == both) && IsHome() &&
           !GameDataEffective::Now().DailyChallenge;
}

bool MatchDay::HasDressing() {
    return GameDataEffective::Now().StadiumData != nullptr;
}

bool MatchDay::HasLostDressing() {
    return !HasDressing() && !GameDataEffective::Now().CurrentStadiumData.empty();
}

const PZLevel::Stadium* MatchDay::Dressing(std::string_view stadium) {
    return HasDressing() ? Entry(GameDataEffective::Now().StadiumData->Stadiums(), stadium) : nullptr;
}

const PZLevel::Stadium* MatchDay::ClothDressing() {
    const std::string& stadium = SceneSetting::currentStadiumName();
    // A ground dressed as another is looked up under that other name.
    const std::string_view other = CurrentStadium().dressedAs;
    return Dressing(other.empty() ? stadium : other);
}

bool& MatchDay::HasLoserLeft() {
    static rt::Static<bool> hasLeft;
    // Callers get the mark itself and can write to it: Flag clears it when enabled and reads it in
    // each Update.
    return *hasLeft;
}

bool MatchDay::IsUnderTifo(const rt::Object& object) {
    return Tifo::Instance() && object.Place().Position().x > 55;
}

void MatchDay::MakeRoomForTifo(std::span<const rt::Ref<rt::Object>> things) {
    if (!Tifo::Instance()) return;
    // This also switches on whatever stands elsewhere, so a list must not hold things that are
    // meant to stay hidden.
    for (const auto& thing : things)
        if (thing) thing->SetActive(!IsUnderTifo(*thing));
}

void MatchDay::MakeRoomFor(const rt::Camera* camera, std::span<const rt::Ref<rt::Object>> things) {
    constexpr float room = 50;   // m
    // MakeRoomForTifo has the say while a tifo is up. Without this return the two would switch the
    // same things to and fro.
    if (Tifo::Instance()) return;
    for (const auto& thing : things)
        if (thing)
            thing->SetActive(!camera ||
                             Length(thing->Place().Position() - camera->Place().Position()) > room);
}
