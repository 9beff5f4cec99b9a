#pragma once

#include <functional>

#include "game/cardcollection/views/CardCollectionSpriteCache.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// One binder on the shelf: its cover, its name, and how full it is. It changes nothing.
class UI_CardCollectionBinderItem : public rt::Component {
public:
    static void Describe(rt::Fields<UI_CardCollectionBinderItem>& saved);

    void Bind(int id, std::function<void(int binderId)> clicked = {});
    int BinderId() const { return binderId; }
    void RefreshProgress();
    void RefreshCover();
    void SetBonusChestVisible(bool isVisible);
    /// Whatever the save says: the round that is celebrated is over there.
    void SetCompletedForDisplay();

    // The celebration of a full binder moves these
    rt::Ref<rt::Slider> progressSlider;
    rt::Ref<rt::UiText> progressText;
    rt::Ref<rt::Object> completedMark, newMark, bonusChest;

private:
    void Created() override;
    void Destroyed() override { coverLease.Dispose(); }
    void OnClicked();

    rt::Ref<rt::UiImage> cover;
    rt::Ref<rt::UiText> nameText;
    rt::Ref<rt::Button> clickBtn;
    int binderId = 0;
    std::function<void(int)> onClick;
    CardCollectionSpriteLease coverLease;
};
