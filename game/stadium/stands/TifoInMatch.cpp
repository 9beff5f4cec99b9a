/*
 * Shows either the cloth or the things that would hang in its place, decided anew whenever it is
 * enabled.
 */
#include "game/stadium/stands/TifoInMatch.h"

#include "game/remoteconfig/ABTest.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/draw/Renderer.h"

void TifoInMatch::Describe(rt::Fields<TifoInMatch>& saved) {
    saved("conflictObjs", &TifoInMatch::conflictObjs);
}

bool TifoInMatch::IsUp() {
    return PZ::ABTest::TifoInMatch() && MatchDay::IsHome();
}

void TifoInMatch::Enabled() {
    const bool isUp = IsUp();
    // Only the renderer is switched; the object stays active.
    if (auto* cloth = Get<rt::MeshRenderer>()) cloth->SetEnabled(isUp);
    for (const auto& other : conflictObjs)
        if (other) other->SetActive(!isUp);
}
