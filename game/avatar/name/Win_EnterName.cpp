/*
 * Lets the player type, accept or swap a proposed name and stores it for one of two heroes.
 * `OnOpen` has to run before `Setup`: it reads which hero is meant and refreshes the names that
 * `GetRandomName` draws from. After that, typed text passes through `OnNameInputed`, which
 * shortens it and clears the mark of a refusal. `OnConfirm` either refuses an empty name and keeps
 * the window open, or stores it and closes.
 */
#include "game/avatar/name/Win_EnterName.h"

#include "game/avatar/name/RegisterNameHelper.h"
#include "game/foundation/data/LimitedText.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/net/save/PlayerSetting.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/WindowCloseSelf.h"
#include "game/ui/images/Themed.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiImage.h"

void Win_EnterName::Describe(rt::Fields<Win_EnterName>& saved) {
    saved("randomBtn", &Win_EnterName::randomBtn);
    saved("confirmBtn", &Win_EnterName::confirmBtn);
    saved("closeBtn", &Win_EnterName::closeBtn);
    saved("nameInput", &Win_EnterName::nameInput);
    saved("displayText", &Win_EnterName::displayText);
    saved("line", &Win_EnterName::line);
    saved("label", &Win_EnterName::label);
}

// A parameter that is no bool counts as false, so the name then goes to the hero of the career.
void Win_EnterName::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    instance = TryParameterAs<bool>(parameter).value_or(false);
    RegisterNameHelper::Refresh();
    nameInput->Changed.Add(this, &Win_EnterName::OnNameInputed);
    ui::OnClick(randomBtn, this, &Win_EnterName::OfferAnother);
    ui::OnClick(confirmBtn, this, &Win_EnterName::OnConfirm);
    CloseOnClick(closeBtn);
}

// An empty `initial` is still offered as it is; a name is drawn when there is no string at all.
// `WindowCloseSelf` is switched together with the button, so that no second way out stays open.
void Win_EnterName::Setup(const std::optional<std::string>& initial, bool withclose) {
    Offer(initial ? *initial : RegisterNameHelper::GetRandomName(instance));
    ui::Show(closeBtn, withclose);
    Get<WindowCloseSelf>()->SetEnabled(withclose);
}

void Win_EnterName::MoveToBottomAndDisableBg() {
    rt::UiBox& sheet = rt::UiBox::Of(Owner().Child(0));
    // Both anchors lie at the middle of the lower edge, so the 500 below count upwards from there,
    // whatever the height of the screen.
    sheet.SetAnchors({0.5f, 0}, {0.5f, 0});
    sheet.SetAnchoredPosition({0, 500});
    if (auto* coat = Get<BGColorSetting>()) coat->SetEnabled(false);
    Get<rt::UiImage>()->SetAlpha(0);
    Get<rt::Button>()->SetInteractable(false);
}

/// The first key replaces it.
void Win_EnterName::Offer(const std::string& name) {
    // The text goes in before it is marked, since the marking has to cover the new name.
    nameInput->SetText(name);
    rt::PointerEvents::Select(&nameInput->Owner());
    nameInput->MarkAll();
}

void Win_EnterName::OfferAnother() {
    Offer(RegisterNameHelper::GetRandomName(instance));
}

void Win_EnterName::OnNameInputed(const std::string& text) {
    // Fourteen Latin letters or seven Chinese ones fill the limit. The shortened text goes back
    // into the input first, because `displayText` is then written from it.
    nameInput->SetText(PZ::Utils::GetLimitedLengthText(text, PZ::Utils::StringCheckType::UTF8,
                                                       RegisterNameHelper::MaxNameLength));
    ui::SetWritten(displayText, nameInput->Text());
    line->SetColor(inks::Sun.color);
    label->SetString("name_on_shirt");
}

void Win_EnterName::OnCurrentWindowUpdate(float deltaTime) {
    WindowBase::OnCurrentWindowUpdate(deltaTime);
    // By then the same key has ended the writing, which a refused name takes up again
    if (rt::Input::WentDown(rt::Key::Return)) DelayClick(*confirmBtn);
}

void Win_EnterName::OnConfirm() {
    // A click may arrive after the window has closed, such as one delayed by the Return key. It
    // must not store a name again.
    if (!IsOpen()) return;
    const std::string name = nameInput->Text();
    if (rt::CleanText(name, RegisterNameHelper::MaxNameLength).empty()) {
        rt::Tweens::CompleteOf(nameInput->Owner());   // a second shake would start beside its place
        rt::ShakePosition(nameInput->Owner(), {5, 5, 0}, 0.5f);
        line->SetColor(inks::Flare.color);
        label->SetString("name_missing");
        return rt::PointerEvents::Select(&nameInput->Owner());
    }
    instance ? PZ::GameData::SetInstanceHeroName(name) : PZ::GameData::SetHeroName(name);
    if (!PlayerSetting::HeroNameInputted())
        EventLog::LogEvent("localized_name", "index", RegisterNameHelper::GetNameIndex(name, instance));
    Close();
}
