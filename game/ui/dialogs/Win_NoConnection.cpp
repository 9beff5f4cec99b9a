/*
 * Shows a short notice that drifts upwards, fades and closes itself. `Show` limits how often it
 * comes and passes a string id; `OnOpen` also takes a number. The parameter decides text, sign and
 * time, and `OnOpen` schedules `FadeOut`, whose last tween closes the window.
 */
#include "game/ui/dialogs/Win_NoConnection.h"

#include <string>

#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/link/ServerTrouble.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiBox.h"

namespace {
struct LastShow {
    // Far enough back that the first notice passes even when the clock stands at 0.
    double realtime = -10;
};
rt::Static<LastShow> lastShow;
}   // namespace

void Win_NoConnection::Describe(rt::Fields<Win_NoConnection>& saved) {
    saved("text", &Win_NoConnection::text);
    saved("bg", &Win_NoConnection::bg);
    saved("icon", &Win_NoConnection::icon);
    saved("opponentIcon", &Win_NoConnection::opponentIcon);
}

void Win_NoConnection::Show(std::string_view stringId, bool alwaysMatchWidth) {
    const double now = rt::Clock::RealTime();
    if (stringId.empty() || now - lastShow->realtime < 1) return;
    // Noted before the checks below, so a call that opens nothing also holds back the next ones
    // for a second.
    lastShow->realtime = now;
    Common::ViewManager& windows = Common::ViewManager::Instance();
    if (!windows.Initialized() || windows.IsWindowOpen(Common::WindowID::Win_NoConnection)) return;
    windows.OpenWindow(Common::WindowID::Win_NoConnection,
                       {.parameter = std::string(stringId), .alwaysMatchWidth = alwaysMatchWidth});
}

void Win_NoConnection::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto id = TryParameterAs<std::string>(parameter);
    // With neither text nor number it counts as 1: the window keeps the text it has and the event
    // is logged.
    const int code = TryParameterAs<int>(parameter).value_or(1);
    const auto trouble = id == "warning_can_not_connect" ? ServerTrouble::Now() : std::nullopt;

    // Seconds of the way up: 8 when the server is named, 4 for other texts, 2 for a number.
    const float rise = trouble ? 8 : id ? 4 : 2;   // it tells what to do, in twenty words
    rt::UiBox& box = bg->Box();
    rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition,
                box.AnchoredPosition() + rt::Vec2{0, 50}, rise);
    // The fade takes half a second, so both end together: for a text of 4 seconds it begins at
    // 3.5.
    Schedule(&Win_NoConnection::FadeOut, rise - 0.5f);

    if (id) {
        trouble ? text->SetString(trouble->id, {trouble->place}) : text->SetString(*id);
        ShowSign(*id == "oppo_left" ? opponentIcon : icon);
    } else if (code != 0) {
        EventLog::LogEvent("no_internet_inform_open", "position", code);
    } else {
        // The box grows by 300 by 30 for this text.
        text->SetString("no_ads_desc");
        box.SetSizeDelta(box.SizeDelta() + rt::Vec2{300, 30});
    }
}

/// An opponent who leaves has not taken the network with him.
void Win_NoConnection::ShowSign(const rt::Ref<rt::UiGraphic>& sign) {
    ui::Show(icon, icon == sign);
    ui::Show(opponentIcon, opponentIcon == sign);
    // From here on `icon` is the sign on show. `FadeOut` fades that one, and its end closes the
    // window.
    icon = sign;
}

void Win_NoConnection::FadeOut() {
    const auto fade = [](rt::UiGraphic& graphic) {
        return rt::Animate(graphic, &rt::UiGraphic::Alpha, &rt::UiGraphic::SetAlpha, 0.f, 0.5f);
    };
    if (auto* label = text->Get<rt::UiGraphic>()) fade(*label);
    fade(*bg);
    // Only this tween closes the window; the others just run beside it for the same time.
    fade(*icon).OnComplete([] {
        Common::ViewManager::Instance().CloseFirstTargetWindow(Common::WindowID::Win_NoConnection, false);
    });
}

void Win_NoConnection::Update() {
    // Keeps it in front of windows that are opened later under the same parent.
    Owner().SetAsLastSibling();
}
