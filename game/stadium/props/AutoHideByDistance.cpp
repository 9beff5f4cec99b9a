/*
 * While enabled, it listens to `FilmingCameraNeedsRoom` and decides anew for each prop whenever
 * that calls with a camera. A prop is shown only if it is far enough from the camera and no box of
 * its name was hit by the ray towards the player.
 */
#include "game/stadium/props/AutoHideByDistance.h"

#include <algorithm>

#include "game/level/RunningMatch.h"
#include "game/stadium/FilmingCamera.h"
#include "game/stadium/props/SimpleBounds.h"

void AutoHideByDistance::Describe(rt::Fields<AutoHideByDistance>& saved) {
    saved("minDistanceSquare", &AutoHideByDistance::minDistanceSquare);
    saved("minDistanceSquareInCelebration", &AutoHideByDistance::minDistanceSquareInCelebration);
    saved("objs", &AutoHideByDistance::objs);
}

void AutoHideByDistance::Enabled() {
    FilmingCameraNeedsRoom().Add(this, &AutoHideByDistance::MakeRoomFor);
    ShowAll();
}

void AutoHideByDistance::Disabled() {
    FilmingCameraNeedsRoom().Remove(this, &AutoHideByDistance::MakeRoomFor);
}

void AutoHideByDistance::ShowAll() {
    for (const auto& prop : objs)
        if (prop) prop->SetActive(true);
}

void AutoHideByDistance::MakeRoomFor(const rt::Camera* camera) {
    if (!camera) return ShowAll();
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    const rt::Object* player = match->GetNearestPlayerToBall(0);
    // Without a player there is no ray to cast, so the props stay as they were.
    if (!player) return;

    const rt::Vec3 eye = camera->Place().Position(), way = player->Place().Position() - eye;
    std::vector<SimpleRaycastHit> hitStadiumsInfo(objs.size());
    // The list is first sized as room for the hits, then cut to the number reported, so that no
    // blank entry with a null `bounds` is read below.
    hitStadiumsInfo.resize(SimpleBounds::Raycast({eye, Normalized(way)}, hitStadiumsInfo));
    // Both limits are squares, which saves a root: the defaults 900 and 169 mean 30 and 13 units.
    const auto limit = static_cast<float>(match->IsPlayCameraFollowing() ? minDistanceSquare
                                                                         : minDistanceSquareInCelebration);
    for (const auto& prop : objs) {
        if (!prop) continue;
        const bool isInTheWay = std::ranges::any_of(
            hitStadiumsInfo, [&](const SimpleRaycastHit& hit) { return hit.bounds->Name() == prop->Name(); });
        const rt::Vec3 apart = prop->Place().Position() - eye;
        // With a limit of 900, a prop 25 away (625) is hidden and one 31 away (961) is shown
        // unless it is in the way. At exactly 900 a prop that is not in the way keeps its state.
        if (isInTheWay || Dot(apart, apart) != limit)
            prop->SetActive(!isInTheWay && Dot(apart, apart) > limit);
    }
}
