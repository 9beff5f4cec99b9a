// The bar at the foot, and the panels that slide with it.

#include <algorithm>

#include "game/foundation/log/EventLog.h"
#include "game/online/menu/UI_Start.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiText.h"

namespace {

void LogTab(UI_Start::MainMenuTab tab) {
    constexpr const char* names[] = {"ShopTab", "EnergyTab", "HomeTab", "TeamTab", "RankTab"};
    EventLog::LogEvent("button_click", "path", std::string("mainmenu.tab.") + names[tab]);
}

void PutAcross(rt::Object& object, float x) {
    rt::Tweens::KillOf(object);
    rt::UiBox& box = rt::UiBox::Of(object);
    box.SetAnchoredPosition({x, box.AnchoredPosition().y});
}

void SlideAcross(rt::Object& object, float x, float seconds) {
    rt::Tweens::KillOf(object);
    rt::UiBox& box = rt::UiBox::Of(object);
    rt::AnimateNumber(&object, box.AnchoredPosition().x, x, seconds, [&box](float now) {
        box.SetAnchoredPosition({now, box.AnchoredPosition().y});
    }).SetEase(rt::Ease::OutExpo);
}

/// So that each just leaves the sight of the other. Home alone is as wide as the window: half of both would
/// leave its edge beside the rest, where it takes touches.
float PanelDistance(const rt::Object& one, const rt::Object& other) {
    return std::max(rt::UiBox::Of(one).Size().x, rt::UiBox::Of(other).Size().x);
}

}   // namespace

void UI_Start::PrepareTabs() {
    for (const auto& toggle : bottomToggles) toggle->Changed.Add(this, &UI_Start::OnBottomToggle);
    Resized();
}

/// The others wait beside the window, however wide it becomes: their own width follows only later.
void UI_Start::Resized() {
    constexpr float outOfSight = 20000;
    for (int tab = 0; tab < Count; ++tab) PutAcross(*tabs[tab], tab == currentTab ? 0 : outOfSight);
}

void UI_Start::SwitchTab(MainMenuTab tab) {
    bottomToggles[tab]->SetOn(true);   // their group switches the other off
    LogTab(tab);
}

void UI_Start::OnBottomToggle(bool isOn) {
    if (!isOn) return;
    const MainMenuTab tab = ShowToggles();
    if (tab != currentTab) SlideTo(tab);
    currentTab = tab;
    if (lastPanel) lastPanel->GetBelow<ISwitchedPanel>(true)->OnSwitchLeave();
    ISwitchedPanel* panel = tabs[tab]->GetBelow<ISwitchedPanel>(true);
    lastPanel = panel ? tabs[tab] : nullptr;
    if (panel) panel->OnSwitchOn();
    LogTab(tab);
}

/// Gives the tab that is on.
UI_Start::MainMenuTab UI_Start::ShowToggles() {
    MainMenuTab chosen = currentTab;
    for (int tab = 0; tab < Count; ++tab) {
        const bool isOn = bottomToggles[tab]->IsOn();
        if (isOn) chosen = static_cast<MainMenuTab>(tab);
        bottomTexts[tab]->SetColor(isOn ? inks::Sun.color : inks::Chalk.color);
        rt::UiBox::Of(bottomToggles[tab]->Owner()).SetWidth(isOn ? 330 : 228);
    }
    rt::Layout::RebuildNow(*togglesLayout);
    SlideAcross(*toggleMark, bottomToggles[chosen]->Place().LocalPosition().x, 0.5f);
    return chosen;
}

void UI_Start::SlideTo(MainMenuTab tab) {
    rt::Object &leaving = *tabs[currentTab], &coming = *tabs[tab];
    const bool isRight = (tab > currentTab) != LanguageSetting::IsRightToLeft();
    const float aside = PanelDistance(leaving, coming) * (isRight ? 1.f : -1.f);
    PutAcross(coming, aside);
    SlideAcross(leaving, -aside, 0.2f);
    SlideAcross(coming, 0, 0.2f);
}
