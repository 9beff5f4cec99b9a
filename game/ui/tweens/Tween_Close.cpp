/*
 * Moves a window's content away as the window closes. `Created` finds the window in the parent,
 * hands itself to it and prepares an invisible mask; enabling then counts the motion, shows the
 * mask and starts `DelayClose`. The count is shared by all instances and falls when the component
 * is destroyed, not when its tween ends.
 */
#include "game/ui/tweens/Tween_Close.h"

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/controls/ParentClickBlocker.h"
#include "runtime/core/Statics.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiImage.h"

namespace {
rt::Static<int> closingMotions;
}

int Tween_Close::ActiveRef() {
    return *closingMotions;
}

void Tween_Close::Created() {
    rt::Object* parent = Owner().Parent();
    auto* window = parent ? parent->Get<Common::WindowBase>() : nullptr;
    // Without a window there is nothing to close, and no mask is made.
    if (!window) return Destroy();
    window->TweenClose = this;
    SetEnabled(false);

    rt::Object& mask = rt::Object::Create("CloseMask", *parent);
    mask.SetActive(false);
    mask.Add<rt::UiBox>().Fill();
    mask.Add<rt::UiImage>().SetColor({1, 1, 1, 0});
    mask.Add<ParentClickBlocker>();   // or a second tap would reach the background, and cancel
    closeMask = mask;
    parentBg = parent->Get<rt::UiGraphic>();
}

void Tween_Close::Enabled() {
    if (!closeMask) return;   // has no window
    ++*closingMotions;
    // Lets `Destroyed` take back only what was counted; a window that goes without this motion
    // must not lower the count.
    isCounted = true;
    closeMask->SetActive(true);
    StartCoroutine(DelayClose());
}

void Tween_Close::Destroyed() {
    if (isCounted) --*closingMotions;
}

void Tween_Close::FadeBackground() {
    if (parentBg) rt::Animate(*parentBg, &rt::UiGraphic::Alpha, &rt::UiGraphic::SetAlpha, 0.f, DT);
}

rt::Routine Tween_Close::DelayClose() {
    co_await rt::NextFrame();
    const rt::Vec3 place = Place().LocalPosition();
    if (slides) {
        const float height = rt::UiBox::Of(Owner()).Size().y;
        rt::MoveTo(Owner(), place - rt::Vec3{0, height, 0}, DT).SetEase(rt::Ease::InQuad);
        // A sheet leaves by its own height, and its background does not fade.
        co_return;
    }
    // Down by about a third of the screen: 340 at a height of 1000. `InBack` first draws back a
    // little before it goes.
    const rt::Vec3 below{place.x, place.y - 0.34f * rt::Canvas::ScreenSize().y, place.z};
    rt::MoveTo(Owner(), below, DT).SetEase(rt::Ease::InBack);
    rt::ScaleTo(Owner(), 0, DT).SetEase(rt::Ease::InBack);
    FadeBackground();
}
