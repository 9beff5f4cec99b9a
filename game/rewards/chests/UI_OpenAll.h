#pragma once

#include <functional>

#include "game/rewards/chests/Card.h"
#include "runtime/scene/Routine.h"
#include "runtime/ui/Controls.h"

class StringID;

/// Bags that wait together with the one on a screen. `Claim` opens them all, and tells what they held.
struct WaitingBags {
    int Count = 0;
    std::function<std::vector<Card>()> Claim;
};

/// The button on a bag's screen that opens all the bags that wait. It is there from three on.
class UI_OpenAll : public rt::Component {
public:
    static constexpr int LeastWaiting = 3;

    static void Describe(rt::Fields<UI_OpenAll>& saved);

    void Offer(int waiting);
    void Hide() { Owner().SetActive(false); }
    rt::Button& Button() const { return *Get<rt::Button>(); }

    /// Claims them and writes the save, both at once: who ends the game later loses only the show. That is
    /// `opening`, and then a list of all that they held.
    static rt::Routine Open(WaitingBags bags, std::function<rt::Routine()> opening);

private:
    rt::Ref<StringID> words;
};
