#pragma once

#include "game/level/pictures/SeasonPictures.h"
#include "game/ui/lists/ScrollCircleHelper.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"

/// The career as a list of pictures, the first season at the bottom; in a wide window they stand side by
/// side. The main menu of the other style leads here.
class GloryJourney : public rt::Component {
public:
    static void Describe(rt::Fields<GloryJourney>& saved);

private:
    static constexpr int minSeason = 1;
    static constexpr int cacheStep = 6;   // seasons that are rendered ahead of a scrolling list

    void Start() override;
    void Update() override;
    void Destroyed() override;
    rt::Routine WaitForFirstPictures();
    void OnCacheMiss(int season);
    static void OnLoadOver();
    void OnBack();
    rt::Routine Leave();
    void OnClickBg();

    rt::Ref<rt::Button> backBtn, clearCache;
    rt::Ref<rt::UiGroup> canvasGroup, contentCanvasGroup;
    rt::Ref<rt::Object> itemOrign;   // sic
    rt::Ref<rt::ScrollView> scrollRect;

    int maxSeason = -1;
    std::unique_ptr<ScrollCircleHelper> superScrollView;
    QuickTaps clearingTaps;
};
