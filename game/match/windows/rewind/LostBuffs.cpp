/*
 * Sets the sentence by a test flag and the three signs by what the match's input holds.
 */
#include "game/match/windows/rewind/LostBuffs.h"

#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"

void ShowLostBuffs(const rt::Ref<rt::Object>& buffLostText) {
    if (!buffLostText) return;
    buffLostText->SetActive(PZ::ABTest::NoticeText() == 0);
    const PZ::Match* match = PZ::Match::GetMatch();
    const PZ::BallDestInput* input = match ? match->ballDestInput.Get() : nullptr;
    const rt::Object& signs = buffLostText->Parent()->Child(0);
    // Without a match or its input the first two signs go off. The third asks a static method and
    // does not depend on either.
    signs.Child(0).SetActive(input && input->BuffType == PZ::BallCharge::PowerByVideo);
    signs.Child(1).SetActive(input && input->AngleExpansion);
    signs.Child(2).SetActive(PZ::BallDestInput::EnableCapabilityUp());
}
