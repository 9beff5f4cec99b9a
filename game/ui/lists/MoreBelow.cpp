/*
 * Compares, late in the frame, what the list still hides below its window with a threshold, and
 * shows or hides the sign by it. A click animates the list's position downwards, 0 being the
 * bottom.
 */
#include "game/ui/lists/MoreBelow.h"

#include <algorithm>

#include "runtime/tween/Tween.h"

void MoreBelow::Describe(rt::Fields<MoreBelow>& saved) {
    saved("sign", &MoreBelow::sign);
    saved("list", &MoreBelow::list);
    saved("worthIt", &MoreBelow::worthIt);
}

void MoreBelow::Created() {
    if (!list) list = Owner().GetAbove<rt::ScrollView>();
    sign->Clicked.Add(this, &MoreBelow::ReadOn);
}

float MoreBelow::Room() const {
    return (list->window ? *list->window : rt::UiBox::Of(list->Owner())).Size().y;
}

float MoreBelow::Hidden() const {
    return list->content->Size().y * list->content->Place().LocalScale().y - Room();
}

void MoreBelow::LateUpdate() {
    const float hidden = list && list->IsActiveAndEnabled() && list->content ? Hidden() : 0;
    sign->Owner().SetActive(hidden > worthIt && list->Position().y * hidden > worthIt);
}

void MoreBelow::ReadOn() {
    constexpr float share = 0.8f, seconds = 0.3f;   // what he has read last stays in sight
    const rt::Vec2 now = list->Position();
    rt::Tweens::KillOf(*list);
    // The step is a share of the window turned into a share of the hidden length: with a window of
    // 500 and 1000 hidden, 0.8 * 500 / 1000 takes the position from 1 to 0.6.
    rt::Animate(*list, &rt::ScrollView::Position, &rt::ScrollView::SetPosition,
                rt::Vec2{now.x, std::max(0.f, now.y - share * Room() / Hidden())}, seconds);
}
