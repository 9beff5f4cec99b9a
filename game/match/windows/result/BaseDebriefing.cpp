/*
 * Holds the parts of a result window that do not depend on its look: counting the stars, measuring
 * the page at the foot, and getting out of the match. BackToMenu wraps Leave in a delegate, which
 * either goes to an interstitial advert or runs at once. Leave closes the window, returns to the
 * levels or the main menu, and ends with the OnLeft hook, where a subclass can start something
 * new.
 */
#include "game/match/windows/result/BaseDebriefing.h"

#include <utility>

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/career/SceneCode.h"
#include "game/level/SceneHelper.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/show/MatchEnding.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiPlate.h"

using PZ::ABTest;

void BaseDebriefing::GetStarCount(const PZ::GameView* gameView, int& finalStar, int& recordStar) {
    const auto [match, record] = PZ::WinSettlement::CountStars(gameView);
    finalStar = match;
    recordStar = record;
}

// The foot's top edge slants, so riseTop times half the width comes off its height. With a height
// of 600, a width of 1000, riseTop 0.1 and a screen 2000 high, that is (600 - 50) / 2000 = 0.275.
// A missing or inactive page covers nothing.
float BaseDebriefing::CoveredShare() const {
    const rt::Object* page = Owner().Find("Foot/Night");
    if (!page || !page->IsActiveInScene()) return 0;
    const rt::UiBox& foot = rt::UiBox::Of(*page->Parent());   // it may still be sliding up
    const auto corners = foot.WorldCorners();
    const float height = corners[1].y - corners[0].y, width = corners[2].x - corners[1].x;
    return (height - page->Get<rt::UiPlate>()->riseTop * width / 2) / rt::Canvas::ScreenSize().y;
}

void BaseDebriefing::BackToMenu(PZ::GameView* gameView, int, bool pvp) {
    if (std::exchange(isLeaving, true)) return;
    if (ABTest::ExtraLog()) EventLog::LogEvent("win_continue", "level", PZ::SceneCode());
    const rt::Delegate<> leave(this, [this, view = rt::Ref(gameView), pvp] { Leave(view, pvp); });
    const rt::Delegate<> banner(nullptr, [scene = PZ::SceneCode()] {
        Win_HighlightBanner::ShowBanner(rt::Format("level_end_{0}", scene));
    });
    // The order matters: the advert is requested only after both checks have passed. Once it is
    // accepted, leaving is up to the advert's callback, so this must return without calling
    // leave() too.
    if (ABTest::InterstitialOnNext() && PZ::MatchEnding::NeedShowMatchendInterstitial() &&
        AdsManager::Instance().ShowInterstitialAd("level_continue", ABTest::SimpleInterstitialFrequency(),
                                                  leave, banner))
        return SoundEffect::Instance().StopBgMusic();
    leave();
}

void BaseDebriefing::Leave(rt::Ref<PZ::GameView> gameView, bool pvp) {
    Close();
    if (!gameView) gameView = PZ::GameView::Current();
    if (gameView)
        gameView->Back2Levels(false, pvp);
    else
        SceneHelper::SwitchToMainMenu();
    OnLeft();
}
