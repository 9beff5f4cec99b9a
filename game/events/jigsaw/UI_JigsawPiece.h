#pragma once

#include "game/events/ladder/UI_LadderBar.h"
#include "runtime/ui/UiImage.h"

/// One place of the jigsaw: the prize that lies in it while it is empty, and the piece that fills it.
class UI_JigsawPiece : public rt::Component {
public:
    enum class State { Waiting, Collecting, Placed };
    static void Describe(rt::Fields<UI_JigsawPiece>& saved);

    /// `coins`: what this piece alone costs. `fadesIn`: a bag that has just become the next one gets its ink
    /// slowly.
    void Show(const DailyChallengeBonus& step, int coins, State state, bool fadesIn);
    /// The piece rises above its neighbours and sits down in its place.
    rt::Routine FlyIn(rt::Ref<rt::Object> above);

    rt::Ref<rt::Button> bonus;
    rt::Ref<UI_LadderBar> progress;

private:
    rt::Ref<rt::UiImage> slot;    // the hole in the board
    rt::Ref<rt::UiImage> prize;   // a bag that is not the next one is an outline
    rt::Ref<rt::UiImage> inked;   // the bag over that outline
    rt::Ref<rt::UiText> needed;   // coins
    rt::Ref<rt::Object> puzzle, mask, shadow;
};
