/*
 * Fills content with one cell for each badge that FlagHelper returns and reports the picked one by
 * name. A tap goes to OnClickFlg, which raises OnSelectFlag and then closes the window.
 */
#include "game/online/guilds/finding/Win_SelectGuildFlag.h"

#include "game/ui/pictures/FlagHelper.h"
#include "runtime/ui/UiImage.h"

void Win_SelectGuildFlag::Describe(rt::Fields<Win_SelectGuildFlag>& saved) {
    saved("orign", &Win_SelectGuildFlag::orign);
    saved("content", &Win_SelectGuildFlag::content);
    saved("CloseBtn", &Win_SelectGuildFlag::CloseBtn);
}

void Win_SelectGuildFlag::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(CloseBtn);
    for (const auto& badge : FlagHelper::GetAllBadges()) {
        rt::Object& cell = orign->Copy(*content);
        cell.SetName(badge->Name());
        cell.SetActive(true);
        cell.GetBelow<rt::UiImage>()->SetSprite(badge);
        // The lambda holds its own copy of the name, as it runs after this loop has ended.
        cell.Get<rt::Button>()->Clicked.Add({this, [this, name = cell.Name()] { OnClickFlg(name); }});
    }
}

void Win_SelectGuildFlag::OnClickFlg(const std::string& name) {
    OnSelectFlag.RaiseGuarded(name);
    Close();
}
