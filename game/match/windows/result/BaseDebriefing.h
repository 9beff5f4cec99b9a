#pragma once

#include "game/foundation/windows/WindowBase.h"

namespace PZ {
class GameView;
}

/// What all result windows share: the count of stars, and the way out of the match.
class BaseDebriefing : public Common::WindowBase {
public:
    /// The stars of the finished match, and the best that its scene now has on record.
    static void GetStarCount(const PZ::GameView* gameView, int& finalStar, int& recordStar);

    /// Closes the window and leaves the match, behind an advert where one is due. Only the first call counts.
    void BackToMenu(PZ::GameView* gameView, int recordStar, bool pvp);

    /// Of the screen's height, by the page at its foot, in the middle of the picture.
    float CoveredShare() const;

protected:
    /// Right after the match was left.
    virtual void OnLeft() {}

private:
    void Leave(rt::Ref<PZ::GameView> gameView, bool pvp);

    bool isLeaving = false;
};
