/*
 * Fills small windows from the parameter they are opened with, wires their buttons and runs the
 * timing of those that close by themselves. The parameter travels as `std::any`: the alert box and
 * the no-connection notice test its type, while the message box, hint and fade cast it by value
 * and throw on any other type. Hint and fade add up time per update and close when their share
 * reaches 1; the notice leaves that to tweens and a scheduled fade. `WindowCloseSelf` is no window
 * but a component that turns background taps and the back key into a close.
 */
#include "game/ui/Dialogs.h"

#include <cmath>

#include "game/foundation/EventLog.h"
#include "game/foundation/ViewManager.h"
#include "game/foundation/WindowID.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/ClickExtension.h"
#include "game/ui/LanguageSetting.h"
#include "game/ui/SoundEffect.h"
#include "game/ui/Splash.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Input.h"
#include "runtime/tween/Tween.h"

using Common::ViewManager;
using Common::WindowBase;
using Common::WindowID;

namespace {

// A button that is not set is passed over, so a template may do without it.
void CloseOnClick(const rt::Ref<rt::Button>& button, WindowBase& window) {
    if (button) button->Clicked.Add(&window, &WindowBase::Close);
}

// Without a button, or without a `StringID` below it, the label stays as it was.
void SetLabel(const rt::Ref<rt::Button>& button, const std::string& id) {
    if (StringID* label = button ? button->Owner().GetBelow<StringID>(true) : nullptr) label->SetString(id);
}

/// Share of the time that has passed. No time at all has passed as soon as it begins.
float Share(float now, float duration) {
    // 0.5 s of 2 s gives 0.25. The test also keeps 0 / 0 out, which would be NaN and never reach
    // 1, so the window would stay.
    return duration > 0 ? rt::Clamp01(now / duration) : 1;
}

}   // namespace

// --- One button

void Win_AlertBox::Describe(rt::Fields<Win_AlertBox>& saved) {
    saved("titleText", &Win_AlertBox::titleText);
    saved("content", &Win_AlertBox::content);
    saved("confirmBtn", &Win_AlertBox::confirmBtn);
}

/// Does not tell the adverts in the stadium: it may come at any time, also during a match.
void Win_AlertBox::OnOpen(const std::any& parameter) {
    // The pointer form of the cast gives null for another type instead of throwing, so a wrong
    // parameter ends in the log line below.
    const auto* given = std::any_cast<AlertBoxParameter>(&parameter);
    if (!given) {
        rt::Log::Error("alert box need parameter:AlertBoxParameter");   // sic
        return;
    }
    if (given->Title.empty())
        HideTitle();
    else
        titleText->SetString(given->Title);
    content->SetString(given->Content, {given->ContentParam});
    if (given->Callback)
        confirmBtn->Clicked.Add(rt::Delegate<>(this, given->Callback));
    else
        CloseOnClick(confirmBtn, *this);
}

/// The words take its place, and the paper ends higher.
void Win_AlertBox::HideTitle() {
    rt::UiBox& words = rt::UiBox::Of(content->Owner());
    // Taken before the words move, since the paper must shrink by the same amount. With the title
    // at y -40 and the words at -120, room is 80: the words go up to -40 and the paper loses 80 of
    // its height.
    const float room = rt::UiBox::Of(titleText->Owner()).AnchoredPosition().y - words.AnchoredPosition().y;
    titleText->Owner().SetActive(false);
    words.SetAnchoredPosition(words.AnchoredPosition() + rt::Vec2{0, room});
    if (rt::UiBox* paper = words.ParentBox()) paper->SetHeight(paper->Size().y - room);
}

// Repeated with every update, as a sibling added later would otherwise lie on top.
void Win_AlertBox::Update() {
    Owner().SetAsLastSibling();
}

// --- Two buttons

void Win_MessageBox::Describe(rt::Fields<Win_MessageBox>& saved) {
    saved("titleText", &Win_MessageBox::titleText);
    saved("contentText", &Win_MessageBox::contentText);
    saved("confirmBtn", &Win_MessageBox::confirmBtn);
    saved("cancelBtn", &Win_MessageBox::cancelBtn);
}

void Win_MessageBox::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Throws `std::bad_any_cast` unless the caller passed exactly a `Parameter`; no button is
    // wired by then.
    const auto given = std::any_cast<Parameter>(parameter);
    titleText->SetString(given.Title);
    contentText->SetString(given.Content);
    SetLabel(confirmBtn, given.ConfirmText);
    SetLabel(cancelBtn, given.CancelText);
    confirmBtn->Clicked.Add(this, &Win_MessageBox::OnConfirm);
    cancelBtn->Clicked.Add(this, &Win_MessageBox::OnCancel);
}

void Win_MessageBox::OnConfirm() {
    // Listeners hear the answer before the window begins to close.
    OnCloseEvent.RaiseGuarded(true);
    Close();
}

void Win_MessageBox::OnCancel() {
    OnCloseEvent.RaiseGuarded(false);
    Close();
}

// Going back counts as a refusal, so listeners get false just as from the cancel button.
void Win_MessageBox::OnCurrentWindowUpdate(float) {
    if (rt::Input::TakeBack()) OnCancel();
}

// --- No connection

namespace {
struct LastShow {
    // Lets the first call through even if the clock has just begun: 0 - (-10) is 10, well over the
    // one second asked for.
    double realtime = -10;
};
rt::Static<LastShow> lastShow;
}   // namespace

void Win_NoConnection::Describe(rt::Fields<Win_NoConnection>& saved) {
    saved("text", &Win_NoConnection::text);
    saved("bg", &Win_NoConnection::bg);
    saved("icon", &Win_NoConnection::icon);
}

void Win_NoConnection::Show(std::string_view stringId, bool alwaysMatchWidth) {
    const double now = rt::Clock::RealTime();
    if (stringId.empty() || now - lastShow->realtime < 1) return;
    // Noted before the window is checked, so a call refused below also starts the second anew:
    // refused at 5.0 because one is open, the next at 5.8 is dropped too.
    lastShow->realtime = now;
    ViewManager& windows = ViewManager::Instance();
    if (!windows.Initialized() || windows.IsWindowOpen(WindowID::Win_NoConnection)) return;
    // The id must go in as a `std::string`; `OnOpen` asks for that very type and would not
    // recognise a `string_view`.
    windows.OpenWindow(WindowID::Win_NoConnection,
                       {.parameter = std::string(stringId), .alwaysMatchWidth = alwaysMatchWidth});
}

void Win_NoConnection::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto* id = std::any_cast<std::string>(&parameter);
    const auto* position = std::any_cast<int>(&parameter);
    // Without a number the code is 1, which counts only if there is no text id either.
    const int code = position ? *position : 1;

    const float rise = id ? 4 : 2;
    rt::UiBox& box = bg->Box();
    rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition,
                box.AnchoredPosition() + rt::Vec2{0, 50}, rise);
    // The fade takes 0.5 s and so ends together with the rise: it begins at 3.5 s of 4 with a text
    // id, at 1.5 s of 2 without.
    Schedule(&Win_NoConnection::FadeOut, rise - 0.5f);

    // An id replaces the words. A code other than 0 keeps the template's words and is only logged;
    // 0 brings the advert text, in a box 300 wider and 30 higher.
    if (id) {
        text->SetString(*id);
    } else if (code != 0) {
        EventLog::LogEvent("no_internet_inform_open", "position", code);
    } else {
        text->SetString("no_ads_desc");
        box.SetSizeDelta(box.SizeDelta() + rt::Vec2{300, 30});
    }
}

void Win_NoConnection::FadeOut() {
    const auto fade = [](rt::UiGraphic& graphic) {
        return rt::Animate(graphic, &rt::UiGraphic::Alpha, &rt::UiGraphic::SetAlpha, 0.f, 0.5f);
    };
    if (auto* label = text->Get<rt::UiGraphic>()) fade(*label);
    fade(*bg);
    // One of the fades is enough to close the window, as they all last equally long.
    fade(*icon).OnComplete(
        [] { ViewManager::Instance().CloseFirstTargetWindow(WindowID::Win_NoConnection, false); });
}

void Win_NoConnection::Update() {
    Owner().SetAsLastSibling();
}

// --- Texts and covers that fade

void Win_Hint::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto given = std::any_cast<Parameter>(parameter);
    text->SetText(given.text);
    duration = given.duration;
    textColor = given.color;
}

void Win_Hint::OnUpdate(float deltaTime) {
    nowTime = rt::Clamp(nowTime + deltaTime, 0, duration);
    const float share = Share(nowTime, duration);
    // The small power keeps the text readable until late: alpha is about 0.87 at half time and
    // 0.63 at nine tenths, then drops fast. The alpha of the given colour is not used.
    text->SetColor({textColor.r, textColor.g, textColor.b, std::pow(1 - share, 0.2f)});
    if (share >= 1) Close();
}

void Win_Hint::TextToCenter() {
    text->Box().SetAnchoredPosition({});
}

void Win_Hint::TextToBottom() {
    // Anchored to the middle of the lower edge first, so that the 300 below counts up from there.
    text->Box().SetAnchors({0.5f, 0}, {0.5f, 0});
    text->Box().SetAnchoredPosition({0, 300});
}

void Win_Fade::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Must be a float: 0.5 without the f is a double and throws.
    duration = std::any_cast<float>(parameter);
    image = Owner().GetBelow<rt::UiGraphic>(true);
}

void Win_Fade::OnUpdate(float deltaTime) {
    nowTime = rt::Clamp(nowTime + deltaTime, 0, duration);
    const float share = Share(nowTime, duration);
    // Falls evenly, unlike the hint: half the time leaves half the alpha. Without an image the
    // window still closes on time.
    if (image) image->SetAlpha(1 - share);
    if (share >= 1) Close();
}

// --- Between two scenes

void Win_Loading::Describe(rt::Fields<Win_Loading>& saved) {
    saved("player", &Win_Loading::player);
    saved("logo", &Win_Loading::logo);
}

void Win_Loading::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const bool isSimple = PZ::ABTest::SimpleStyle();
    rt::Object* bar = Owner().FindBelow(isSimple ? "LoadingSliderSimple" : "LoadingSlider");
    if (isSimple && player) player->SetActive(false);
    for (const rt::Ref<rt::Object>& part : {player, logo})
        if (part) Splash::Raise(part->Parent());
    slider = bar ? bar->Get<rt::Slider>() : nullptr;
    // `Update` checks the slider too, so a screen without a bar simply shows no progress.
    if (!slider) return;
    bar->SetActive(true);
    slider->SetValue(0);
    slider->SetDirection(LanguageSetting::Language() == LanguageSetting::AR
                             ? rt::Slider::Direction::RightToLeft
                             : rt::Slider::Direction::LeftToRight);
    if (!PlayerSetting::isiPad()) return;
    rt::UiBox& box = rt::UiBox::Of(*bar);
    box.SetAnchoredPosition(box.AnchoredPosition() + rt::Vec2{0, 300});
}

void Win_Loading::Update() {
    // `loadingProgress` may be set after opening; until then the bar rests at 0. Once the value is
    // reached, no new tween starts.
    if (!loadingProgress || !slider || slider->Value() == loadingProgress->GetProgress()) return;
    rt::Tweens::KillOf(*slider);   // begun anew while the value moves: the bar follows softly
    rt::Animate(*slider, &rt::Slider::Value, &rt::Slider::SetValue, loadingProgress->GetProgress(), 0.1f);
}

void Win_BlockLoading::Describe(rt::Fields<Win_BlockLoading>& saved) {
    saved("circleImage", &Win_BlockLoading::circleImage);
    saved("rotateSpeed", &Win_BlockLoading::rotateSpeed);
}

void Win_BlockLoading::OnUpdate(float) {
    // At 360 degrees a second, a frame of 1/60 s turns it by 6.
    if (circleImage) circleImage->Place().Rotate({0, 0, rotateSpeed * rt::Clock::DeltaTime()});
}

// --- Content packs

void Win_Subpackege::Describe(rt::Fields<Win_Subpackege>& saved) {
    saved("closeBtn", &Win_Subpackege::closeBtn);
    saved("confirmBtn", &Win_Subpackege::confirmBtn);
}

void Win_Subpackege::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn, *this);
    CloseOnClick(confirmBtn, *this);
}

void Win_Subpackege::OnClose() {
    WindowBase::OnClose();
    // Set after the base class has done its part, so whoever reads true knows that this is over.
    Closed = true;
}

void Win_SubpackegeTip::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn, *this);
}

// --- Leaving the game

void Win_ExitGame::Describe(rt::Fields<Win_ExitGame>& saved) {
    saved("closeBtn", &Win_ExitGame::closeBtn);
    saved("confirmBtn", &Win_ExitGame::confirmBtn);
}

void Win_ExitGame::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Here the close button means staying in the game. Both buttons must be set in the template.
    closeBtn->Clicked.Add(this, &Win_ExitGame::OnStay);
    confirmBtn->Clicked.Add(rt::Delegate<>(this, [] { rt::AppLife::Quit(); }));
}

void Win_ExitGame::OnStay() {
    SoundEffect::Instance().Play(SoundID::cancel);
    Close();
}

// --- Closing from the background

void WindowCloseSelf::Enabled() {
    window = Get<WindowBase>();
    if (auto* background = Get<rt::Button>()) background->Clicked.Add(this, &WindowCloseSelf::OnClick);
    // The blocker ends touches on the first child there, before they climb to the background
    // button. `GetOrAdd` keeps a second enabling from adding another.
    if (Owner().ChildCount() > 0) Owner().Child(0).GetOrAdd<ParentClickBlocker>();
}

void WindowCloseSelf::Disabled() {
    // Needed because `Enabled` adds the listener each time. It empties the whole list, including
    // listeners that others put on this button.
    if (auto* background = Get<rt::Button>()) background->Clicked.Clear();
}

void WindowCloseSelf::Update() {
    dt += rt::Clock::DeltaTime();
    // The back key is asked for last, so a window that is not the current one never asks for it.
    if (!window || ViewManager::Instance().CurrentWindowId() != window->WindowId || !rt::Input::TakeBack())
        return;
    // Goes through the button, so the back key is held to the same wait as a tap.
    if (auto* background = Get<rt::Button>()) background->Click();
}

void WindowCloseSelf::OnClick() {
    // A tap at 0.15 s is dropped, one at 0.25 s counts. `dt` is not set back when the component is
    // enabled again.
    if (dt < DT) return;
    // Clicking the window's own button runs whatever is wired to it, such as a sound, before the
    // window goes.
    if (closeBtn)
        closeBtn->Click();
    else
        ViewManager::Instance().CloseWindow(window.Get());
}
