#pragma once

#include <functional>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/effects/GameEffectPool.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"

class StringID;
class UI_CardCollectionBinderItem;

struct CardCollectionAllCompleteParam {
    int Progress = 0;
    std::function<void()> OnFinished;   // once, however the window closes
};

/// The album: its binders, what a full one wins, and the way to the star store. Opened with the parameter
/// above, it celebrates the end of a round and takes no touches.
class Win_CardCollection : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollection>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    void PlayAllBindersComplete(CardCollectionAllCompleteParam param);

private:
    static constexpr const char* BonusHeroSprite = "bonus_hero";

    void Enabled() override;
    bool MayOpen() const;
    void BuildBinderList();
    void RefreshData();
    void RefreshBonusPreview();
    void ShowProgress(int collected, float share);
    bool TakesClicks() const;
    void OnBinderClicked(int binderId);
    void OnStoreClicked();
    void OnInfoClicked();
    rt::Routine Celebrate();
    void FinishPresentation();

    rt::Ref<rt::Button> closeBtn, storeBtn, infoBtn;
    rt::Ref<rt::Object> storeNotification, content, binderItemTemplate, progressBonusChest, inputBlocker;
    rt::Ref<rt::Slider> progressSlider;
    rt::Ref<rt::UiText> progressText, starCountText;
    rt::Ref<StringID> title;
    rt::Ref<rt::UiImage> imgBonusLeft, imgBonusCenter,
        imgBonusRight;   // a row keeps those shown in its middle
    rt::Ref<rt::ScrollView> binderScroll;
    GameEffectPool::Effect allCompleteFullEffect, allCompleteGlowEffect;
    float allCompleteOpenDelay = 0.15f, allCompleteScrollDuration = 0.55f, allCompleteScrollHold = 0.18f;
    float allCompleteProgressDuration = 0.9f, allCompleteFullHold = 0.15f;
    float allCompleteFlyDuration = 0.45f, allCompleteFlyScale = 2.5f, allCompleteEndDelay = 1.6f;

    std::vector<rt::Ref<UI_CardCollectionBinderItem>> items;
    rt::Ref<rt::Object> bonusBadgeView;
    std::optional<CardCollectionAllCompleteParam> specialParam;
    int totalCardCount = 0;
};
