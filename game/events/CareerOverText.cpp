/*
 * Swaps a label's text for the saved string id when the scene starts, if progress has passed the
 * last scene.
 */
#include "game/events/CareerOverText.h"

#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"

void CareerOverText::Describe(rt::Fields<CareerOverText>& saved) {
    saved("text", &CareerOverText::text);
}

bool CareerOverText::IsCareerOver() {
    // Strictly greater: with a last scene of 100, progress 100 still has a match to play and 101
    // is over.
    return GameProgress::RawProgress() > PZ::ABTest::MaxSceneId();
}

void CareerOverText::Start() {
    if (IsCareerOver()) Get<StringID>()->SetString(text);
}
