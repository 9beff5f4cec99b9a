/*
 * Runs the scrolling list of seasons, whose cards get their pictures from the shared image helper.
 * Start fills the list, scrolls to the player's season and then hooks itself to the helper's two
 * callbacks. A picture that is missing while the list moves opens a blocking window and requests
 * the seasons ahead; the helper's LoadOver closes that window. Leaving goes the other way round:
 * stop the helper, wait for its tasks, set up the match data, change the scene. The helper can
 * outlive this component, so Destroyed unhooks it and empties its cache.
 */
#include "game/rewards/journey/GloryJourney.h"

#include <algorithm>
#include <cmath>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/rewards/journey/GloryJourneyImageHelper.h"
#include "game/rewards/journey/GloryJourneyItem.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/core/Log.h"
#include "runtime/device/Input.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/LayoutParts.h"

static GloryJourneyImageHelper& JourneyPictures() {
    return GloryJourneyImageHelper::Instance();
}

void GloryJourney::Describe(rt::Fields<GloryJourney>& saved) {
    saved("backBtn", &GloryJourney::backBtn);
    saved("clearCache", &GloryJourney::clearCache);
    saved("canvasGroup", &GloryJourney::canvasGroup);
    saved("contentCanvasGroup", &GloryJourney::contentCanvasGroup);
    saved("itemOrign", &GloryJourney::itemOrign);
    saved("scrollRect", &GloryJourney::scrollRect);
}

void GloryJourney::Start() {
    maxSeason = GloryJourneyImageHelper::MaxSeasonId();
    backBtn->Clicked.Add(this, &GloryJourney::OnBack);
    clearCache->Clicked.Add(this, &GloryJourney::OnClickBg);
    clearCache->Owner().SetActive(LocalDataBase::Data().cheated());

    superScrollView = std::make_unique<ScrollCircleHelper>(
        scrollRect->Owner(), *itemOrign, [] { return std::make_unique<GloryJourneyItem>(); });
    // The list starts with one entry above the last season, the card of the legendary matches, and
    // runs down to season 1.
    for (int season = maxSeason + 1; season >= minSeason; --season) superScrollView->Add(season);
    JourneyPictures().Start();
    superScrollView->Start();
    rt::Layout::RebuildNow(scrollRect->Owner());
    const int currentSeason = std::clamp(GloryJourneyImageHelper::CurrentSeason(), minSeason, maxSeason);
    // The position runs from 1 at season 1 to 0 at the legendary card. With maxSeason 9 there are
    // ten entries and nine steps, so season 3 gives 1 - 2/9, about 0.78.
    superScrollView->ScrollTo(1 - float(currentSeason - minSeason) / float(maxSeason - minSeason + 1));

    // Hooked up after the list has started, so that misses from filling it do not reach
    // OnCacheMiss. The lambda holds this and has to be cleared in Destroyed; OnLoadOver is static
    // and may stay.
    JourneyPictures().CacheMiss = [this](int season) { OnCacheMiss(season); };
    JourneyPictures().LoadOver = OnLoadOver;
    // The assignment inside the call hides the canvas at once and also hands over 0 as the start
    // of the fade.
    rt::AnimateNumber(this, canvasGroup->alpha = 0, 1, 0.1f,
                      [this](float alpha) { canvasGroup->alpha = alpha; });
    StartCoroutine(WaitForFirstPictures());
    JourneyPictures().ClearOldVersionFile();
}

// The content stays hidden for one frame, which gives quick pictures time to arrive. The blocking
// window opens only if tasks are still running after that.
rt::Routine GloryJourney::WaitForFirstPictures() {
    if (JourneyPictures().GetCurrentTaskCount() == 0) co_return;
    contentCanvasGroup->alpha = 0;
    co_await rt::NextFrame();
    contentCanvasGroup->alpha = 1;
    if (JourneyPictures().GetCurrentTaskCount() > 0)
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_BlockLoading);
}

// Does nothing while the blocking window is open, so one burst of misses starts one batch, nor
// while the list stands still.
void GloryJourney::OnCacheMiss(int season) {
    Common::ViewManager& windows = Common::ViewManager::Instance();
    if (windows.IsWindowOpen(Common::WindowID::Win_BlockLoading)) return;
    rt::Log::Info("cache miss:{0}", season);
    const float speed = superScrollView->Speed();   // below 0: towards later seasons
    if (speed == 0) return;
    windows.OpenWindow(Common::WindowID::Win_BlockLoading);
    // The missed season itself is left out. A miss at season 5 requests 6 to 11 when scrolling to
    // later seasons and 1 to 4 when scrolling back, cut at maxSeason and minSeason. The empty
    // callback means that the pictures only fill the cache.
    const int first = std::max(speed < 0 ? season + 1 : season - cacheStep, minSeason);
    const int last = std::min(speed < 0 ? season + cacheStep : season - 1, maxSeason);
    rt::Log::Info("cache from {0}  to {1}", first, last);
    for (int ahead = first; ahead <= last; ++ahead) JourneyPictures().GetTextureBySeason(ahead, {});
}

void GloryJourney::OnLoadOver() {
    Common::ViewManager& windows = Common::ViewManager::Instance();
    // WaitForFirstPictures opens the window without asking whether it is open already, so closing
    // repeats until none is left.
    while (windows.IsWindowOpen(Common::WindowID::Win_BlockLoading))
        windows.CloseWindow(Common::WindowID::Win_BlockLoading);
}

void GloryJourney::Update() {
    // Side by side the wheel leads to later seasons. In Arabic those stand to the left.
    const bool leadsLeft = scrollRect->movesAcross && LanguageSetting::IsRightToLeft();
    // Only the sign changes and the size of the step stays, so this can run each frame and follow
    // a change of layout or language.
    scrollRect->wheelStep = std::copysign(scrollRect->wheelStep, leadsLeft ? -1.f : 1.f);
    if (canvasGroup->isInteractable && rt::Input::TakeBack()) OnBack();
}

void GloryJourney::OnBack() {
    // Update asks for the back key only while the canvas is interactable, so this also keeps the
    // key from starting Leave twice.
    canvasGroup->isInteractable = false;
    JourneyPictures().Stop();
    StartCoroutine(Leave());
}

rt::Routine GloryJourney::Leave() {
    // Rendering reads the current match data, so the data is set up anew only after the last task
    // has ended.
    co_await rt::Until([] { return JourneyPictures().GetCurrentTaskCount() == 0; });
    // The menu opens all the same.
    (void)(PZ::CurrentMode().IsLegendaryMatch
               ? PZ::GameDataEffective::SetupForLegendaryMatch(false)
               : PZ::GameDataEffective::SetupForSeason(GameProgress::Progress()));
    SceneHelper::SwitchToMainMenu();
}

void GloryJourney::OnClickBg() {
    if (!clearingTaps.IsComplete()) return;
    JourneyPictures().ClearAllCache();
    JourneyPictures().ClearFileCache();
}

void GloryJourney::Destroyed() {
    // Instance is not to be called once the helper is gone. Saving has to come before clearing,
    // which leaves nothing to write.
    if (!GloryJourneyImageHelper::Exists()) return;
    JourneyPictures().CacheMiss = nullptr;
    JourneyPictures().SaveCacheToFile();
    JourneyPictures().ClearAllCache();
}
