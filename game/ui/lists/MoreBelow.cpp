#include "game/ui/lists/MoreBelow.h"

#include "runtime/scene/Object.h"
#include "runtime/ui/ScrollView.h"

void MoreBelow::LateUpdate() {
    constexpr float worthIt = 40;
    const rt::ScrollView* list = Owner().GetAbove<rt::ScrollView>();
    if (!list || !list->content) return;
    const rt::UiBox& window = list->window ? *list->window : rt::UiBox::Of(list->Owner());
    const float hidden = list->content->Size().y * list->content->Place().LocalScale().y - window.Size().y;
    sign->SetActive(hidden > worthIt && list->Position().y * hidden > worthIt);
}
