#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/foundation/Event.h"
#include "runtime/scene/Component.h"

namespace rt {
class Button;
}

namespace PZ {

/// The buffs that a decision offers for nothing or for a video: a stronger team, the hero's burst, a powerful
/// shot, a wider aim. A counter in the save decides when one is free.
///
/// The flag `VideoBuff` chooses the layout: 0 one power button, 1 a row of all four, 2 one at a time.
class BuffOffers : public rt::Component {
public:
    static void Describe(rt::Fields<BuffOffers>& saved);

    /// The ball takes one charge: beside a pick-up no power shot is offered.
    void Offer(bool withPickup);
    void Withdraw();
    void Hide();
    /// While an item decides the kick the power shot takes no taps.
    void LockPowerShot(bool isLocked);
    void ShowActivatedBuff(int index);
    void StartLevel();
    void ShowMinigameSkip();
    bool MinigameSkippedThisLevel = false;   // by video
    bool videoPlaying = false;

    /// `index` is a `GameData::VideoBuff`.
    void EnableBuffByIndex(int index);
    void EnableCapabilityUp();
    static void StopAll();
    /// From ball and men, who may now celebrate.
    static void TakeSignsOff();

    /// A counter of 100 or more pays for one use; every offer adds to it.
    static bool HasFreeVideoBuffCount(std::string_view saveName, int initial, int add, bool onlyAdd);

    Common::Event<> OnTeamStronger;   // than its opponents are set for
    Common::Event<> OnPowerShot;      // no item goes with it

private:
    using Buttons = std::vector<rt::Ref<rt::Button>>;   // by buff

    void Created() override;
    bool IsFree(const std::string& counter, int initial, int add, bool onlyAdd);
    void OfferPowerBuff();
    void OfferVideoBuffs();
    static void OfferVideo(rt::Button& button);
    static void SwitchBuff1(rt::Button& btn, bool enable);
    static void SetArmed(rt::Button& button, bool isArmed);
    void EnablePowerBuff();
    void SkipMinigameLevel();

    bool EnableShootBuff() const;
    bool EnableAnlgeBuff() const;   // sic
    bool EnableCapabilityBuff() const;

    rt::Ref<rt::Button> freeBuffBtn, videoBuffBtn, minigameSkipBtn;
    Buttons freeBuffBtns1, videoBuffBtns1, freeBuffBtns2, videoBuffBtns2;
    std::vector<rt::Ref<rt::Object>> activatedBuffBtns1;
    int videoBuff = 0;
    bool hasPickup = false;
    std::map<int, Buttons> armed;   // by decision of the level: after a rewind they are pressed again
    /// What was booked, by level and decision: after a rewind a question is asked again. Free until he takes
    /// it.
    std::map<std::pair<int, int>, std::map<std::string, bool>> booked;
};

}   // namespace PZ
