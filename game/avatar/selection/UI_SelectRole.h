#pragma once

#include <functional>
#include <string>

#include "game/avatar/selection/Candidates.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

namespace rt {
class Button;
class ScrollView;
class Toggle;
class UiText;
}   // namespace rt

/// The nations, below the candidate who was tapped. Its object is that panel; the tip and the button for the
/// next group lie beside it and show while it is hidden. It only reports: `SelectRole` acts.
class UI_SelectRole : public rt::Component {
public:
    static void Describe(rt::Fields<UI_SelectRole>& saved);

    void Init();
    void ShowSelectFlagPanel();
    void DisableFlagPanel() { Owner().SetActive(false); }
    void ShowTipText() { tipBg->SetActive(true); }
    void HideTipText() { tipBg->SetActive(false); }
    /// The champion road has only one group.
    void ActiveSwitchPlayerBtn(bool active);
    void Back();

    rt::Callbacks<> OnBackEvent;
    rt::Callbacks<std::string> OnConfirmEvent;   // the nation; raised once
    /// The button rests until the listener has called back.
    rt::Callbacks<std::function<void()>> OnSelectNextGroupAvatar;

private:
    void Update() override;
    void Resized() override;
    void InitFlagPanel();
    void AddNation(const std::string& nation, rt::Object& group);
    void OnConfirm();
    void SelectNextGroupAvatar();
    int KindOfSelection() const;

    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::Object> flagOrigin, tipBg;
    rt::Ref<rt::UiText> title;
    rt::Ref<rt::Button> backBtn, confirmBtn, selectNextGroupAvatas;   // sic

    Candidates::Nations nations;
    std::vector<rt::Ref<rt::Toggle>> allNations;
    std::string currentSelection;
    int selectIndex = 0;
    bool planB = true;   // the career's hero
};
