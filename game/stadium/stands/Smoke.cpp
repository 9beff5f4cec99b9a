/*
 * Switches on the smoke that the match's dressing lists for this ground and colours it. Enabled
 * keeps the chosen children in `smokes`, the only ones that Update and MakeRoomFor later show or
 * hide. Colours come from the dressing, where two marker values are replaced by a colour of the
 * side they stand for.
 */
#include "game/stadium/stands/Smoke.h"

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/level/SceneSetting.h"
#include "game/protocol/level_generated.h"
#include "game/stadium/FilmingCamera.h"
#include "game/stadium/stands/MatchDay.h"
#include "game/stadium/stands/TifoInMatch.h"
#include "game/ui/Inks.h"
#include "runtime/core/Random.h"
#include "runtime/effects/ParticleSystem.h"

/// Of the two that a side is known by. Dark smoke would look like a hole in the stand.
static rt::Color SmokeOf(int kit) {
    constexpr float darkest = 0.05f;
    const auto [first, second] = TeamAvatarHelper::GetTeamFlagColor(kit);
    const rt::Color drawn = rt::Random::ForLooks().Int(0, 2) == 0 ? first : second;
    // If the drawn colour is too dark the brighter of the two is taken, even when that one is dark
    // as well.
    return inks::Luminance(drawn) > darkest ? drawn : std::max(first, second, [](rt::Color a, rt::Color b) {
        return inks::Luminance(a) < inks::Luminance(b);
    });
}

/// Pure blue stands for the hosts, pure red for the guests.
static rt::Color SmokeColor(const PZLevel::Smoke& entry) {
    const auto part = [parts = entry.Color()](uint32_t place) {
        // Parts that are not given count as 0, so an entry without a colour yields 0, 0, 0 and is
        // used as written.
        return parts && place < parts->size() ? parts->Get(place) : 0;
    };
    const rt::Color written{part(0), part(1), part(2)};
    const bool isHosts = written == rt::Color{0, 0, 1};
    if (!isHosts && written != rt::Color{1, 0, 0}) return written;
    const auto [myKit, oppoKit] = MatchDay::Kits();
    // My kit is taken when both are true or both false: hosts' smoke at home, or guests' smoke
    // away.
    return SmokeOf(isHosts == MatchDay::IsHome() ? myKit : oppoKit);
}

void Smoke::Enabled() {
    FilmingCameraNeedsRoom().Add(this, &Smoke::MakeRoomFor);
    smokes.clear();
    const PZLevel::Stadium* stadium = MatchDay::Dressing(SceneSetting::currentStadiumName());
    // A dressing that does not list this ground leaves the children as they are. With no dressing
    // at all the loop runs, finds no entries and hides them.
    if (!stadium && MatchDay::HasDressing()) return;
    for (rt::Object* child : Owner().Children()) {
        constexpr int besideTifo = 3;
        const bool givesWay = child->SiblingIndex() == besideTifo && TifoInMatch::IsUp();
        const PZLevel::Smoke* entry = stadium ? MatchDay::Entry(stadium->Smokes(), child->Name()) : nullptr;
        child->SetActive(!givesWay && entry && entry->Active());
        // Past this line `entry` is not null, which the colour below relies on.
        if (!child->IsActive()) continue;
        if (auto* particles = child->GetBelow<rt::ParticleSystem>(true))
            particles->startColor = SmokeColor(*entry);
        smokes.push_back(child);
    }
}

void Smoke::Disabled() {
    FilmingCameraNeedsRoom().Remove(this, &Smoke::MakeRoomFor);
}

void Smoke::Update() {
    MatchDay::MakeRoomForTifo(smokes);
}

void Smoke::MakeRoomFor(const rt::Camera* camera) {
    MatchDay::MakeRoomFor(camera, smokes);
}
