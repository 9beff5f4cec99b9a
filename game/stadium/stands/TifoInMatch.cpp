#include "game/stadium/stands/TifoInMatch.h"

#include "game/remoteconfig/ABTest.h"
#include "runtime/draw/Renderer.h"

void TifoInMatch::Describe(rt::Fields<TifoInMatch>& saved) {
    saved("conflictObjs", &TifoInMatch::conflictObjs);
}

void TifoInMatch::Enabled() {
    const bool isUp = PZ::ABTest::TifoInMatch();
    if (auto* cloth = Get<rt::MeshRenderer>()) cloth->SetEnabled(isUp);
    for (const auto& other : conflictObjs)
        if (other) other->SetActive(!isUp);
}
