#pragma once

#include <functional>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/effects/GameEffectPool.h"

class UI_CardCollectionBinderItem;

struct CardCollectionBinderCompleteParam {
    int BinderId = 0;
    std::function<void()> OnFinished;   // once, however the window closes
};

/// A binder's bar fills and lets its chest go. The window then stays, until the chest's screen is there.
class Win_CardCollectionBinderComplete : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollectionBinderComplete>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    rt::Routine Play();
    void ShowComplete();
    void ReportEnd();

    rt::Ref<UI_CardCollectionBinderItem> binder;
    rt::Ref<rt::Object> behindBinder;   // sparks there leave its name free
    rt::Ref<rt::Object> anchorChest;
    GameEffectPool::Effect flash, glow;
    float openDelay = 0.1f, progressDuration = 0.7f, completeDelay = 0.1f;
    float chestFlyDuration = 0.45f, chestFlyScale = 2, autoCloseDelay = 1.6f;

    CardCollectionBinderCompleteParam param;
};
