#include "game/ui/dialogs/Win_AlertBox.h"

#include "game/ui/Inks.h"
#include "game/ui/dialogs/WindowCloseSelf.h"
#include "runtime/core/Delegate.h"
#include "runtime/core/Log.h"
#include "runtime/ui/UiBox.h"

void Win_AlertBox::Describe(rt::Fields<Win_AlertBox>& saved) {
    saved("titleText", &Win_AlertBox::titleText);
    saved("content", &Win_AlertBox::content);
    saved("confirmBtn", &Win_AlertBox::confirmBtn);
    saved("slice", &Win_AlertBox::slice);
    saved("sign", &Win_AlertBox::sign);
}

/// Does not tell the adverts in the stadium: it may come at any time, also during a match.
void Win_AlertBox::OnOpen(const std::any& parameter) {
    const auto given = TryParameterAs<AlertBoxParameter>(parameter);
    if (!given) {
        rt::Log::Error("alert box need parameter:AlertBoxParameter");   // sic
        return CloseWithoutAnim();
    }
    if (given->Title.empty())
        HideTitle();
    else
        titleText->SetString(given->Title);
    content->SetString(given->Content, {given->ContentParam});
    if (given->isGoodNews) {
        slice->SetColor(inks::Royal.color);
        sign->SetColor(inks::Royal.shade);
    }
    Get<WindowCloseSelf>()->SetEnabled(!given->Callback);
    if (given->Callback)   // what it does takes a tap
        confirmBtn->Clicked.Add(rt::Delegate<>(this, [this, callback = given->Callback] {
            callback.IsAlive() ? callback() : Close();   // else nobody is left to close it
        }));
    else
        CloseOnClick(confirmBtn);
}

/// The words take its place, and the paper ends higher.
void Win_AlertBox::HideTitle() {
    rt::UiBox& words = rt::UiBox::Of(content->Owner());
    const float room = rt::UiBox::Of(titleText->Owner()).AnchoredPosition().y - words.AnchoredPosition().y;
    titleText->Owner().SetActive(false);
    words.SetAnchoredPosition(words.AnchoredPosition() + rt::Vec2{0, room});
    if (rt::UiBox* paper = words.ParentBox()) paper->SetHeight(paper->Size().y - room);
}

void Win_AlertBox::Update() {
    Owner().SetAsLastSibling();
}
