#pragma once

#include "game/match/controller/RewindOffer.h"
#include "runtime/scene/Ref.h"

namespace Common {
class WindowBase;
}

namespace PZ {

class GameView;
class Match;

/// Takes a miss back: whether that is offered, what he may pay with, and the way to the lost decision.
class Rewind : public rt::Referable {
public:
    explicit Rewind(GameView& view) : view(view) {}

    void StartAttempt();
    void StartLevel() { _difficultyOffset = 0; }

    // ---- What is at stake ----

    /// Nothing yet, so a miss starts the scene again without an offer.
    bool NoRewind() const;
    static bool ShowBuffLost();
    static bool OuterBuildRewindEligible();

    // ---- The offer ----

    /// False when there is no window for it.
    bool Offer();
    /// The window counts no more: play goes on without its answer.
    void Withdraw() { awaitsRewindAnswer = false; }
    float RewindNewS() const { return offered.value; }

    static bool& HasFreeRewind();   // true; only tests switch it
    static int GetNewbieRewindCount();
    bool HasFirstKickRewind() const;

    // ---- The way back ----

    void RewindGame();

private:
    static Match& Played();
    void SellTickets();
    void OnRewindChosen();
    void OnRewindDeclined();
    void TakeMissBack();
    static void DrawNewPenalty();
    bool UseFreeRewind();
    static bool UseNewbieRewind();
    bool UseFirstKickRewind();

    GameView& view;
    RewindOffer offered;
    rt::Ref<Common::WindowBase> rewindOffer;
    bool awaitsRewindAnswer = false;   // so that only the first one counts
    int _rewindCount = 0;              // of the free ones for a first kick
    float _difficultyOffset = 0;       // taken off the engine's difficulty by rewinds in this level
};

}   // namespace PZ
