/*
 * Shows the sheets of the service script one at a time and hands each answer back. `Ask` queues a
 * sheet, `ShowNext` opens the first when none is shown, and `OnOpen` fills it in and notes it as
 * shown. A button, the back key, a tap beside it or the end of its time leads to `Answer`, which
 * closes it, answers and goes on to the next. Strips bypass the queue: a new one replaces the
 * last.
 */
#include "game/ui/dialogs/StandInSheet.h"

#include <deque>

#include "game/foundation/windows/ViewManager.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/UiBox.h"

namespace {

struct StandInSheets {
    std::deque<rt::ServiceSheet> waiting;
    rt::Ref<StandInSheet> shown;
    std::function<std::string(std::string_view)> nameOfProduct;
};
rt::Static<StandInSheets> standInSheets;

}   // namespace

void StandInSheet::Describe(rt::Fields<StandInSheet>& saved) {
    saved("title", &StandInSheet::title);
    saved("words", &StandInSheet::words);
    saved("yes", &StandInSheet::yes);
    saved("yesWords", &StandInSheet::yesWords);
    saved("no", &StandInSheet::no);
    saved("timeBar", &StandInSheet::timeBar);
    saved("timeFill", &StandInSheet::timeFill);
}

void StandInSheet::Install() {
    rt::ServiceScript::UseSheets(Ask);
    rt::Frame::On(rt::Step::PointerEvents, [] {   // before any window can take the key
        StandInSheet* shown = Shown();
        if (shown && rt::Input::TakeBack()) shown->PutAway();
    });
}

StandInSheet* StandInSheet::Shown() {
    StandInSheet* shown = standInSheets->shown.Get();
    return shown && shown->IsOpen() ? shown : nullptr;
}

std::function<std::string(std::string_view)>& StandInSheet::NameOfProduct() {
    return standInSheets->nameOfProduct;
}

void StandInSheet::Ask(rt::ServiceSheet sheet) {
    Common::ViewManager& views = Common::ViewManager::Instance();
    if (!sheet.isStrip) {
        standInSheets->waiting.push_back(std::move(sheet));
        return ShowNext();
    }
    // The old strip goes first, so a strip without words just takes it away.
    views.CloseCover(StripId);
    if (sheet.words.empty()) return;
    if (WindowBase* strip = views.OpenCover(StripId, {}, true)) {
        strip->Owner().GetBelow<StringID>()->SetString(sheet.words);
        // Behind its siblings, while a sheet keeps itself in front of them.
        strip->Owner().SetAsFirstSibling();
    }
}

void StandInSheet::ShowNext() {
    while (!Shown() && !standInSheets->waiting.empty()) {
        const rt::ServiceSheet next = std::move(standInSheets->waiting.front());
        standInSheets->waiting.pop_front();
        // If the cover does not open, the sheet is answered at once, so that the script is not
        // left waiting: a question with no, anything else with yes. The loop then tries the next.
        if (!Common::ViewManager::Instance().OpenCover(Id, next, true)) next.answer(!next.isQuestion);
    }
}

void StandInSheet::OnOpen(const std::any& parameter) {
    sheet = ParameterAs<rt::ServiceSheet>(parameter);
    openedAt = rt::Clock::RealTime();
    standInSheets->shown = this;
    title->SetString(sheet.title.empty() ? "standin_title" : sheet.title);
    const std::string product =
        sheet.isQuestion && NameOfProduct() ? NameOfProduct()(sheet.value) : std::string();
    // The name is plain text and replaces the title set by id above. An empty name leaves that
    // title.
    if (!product.empty()) title->Get<rt::UiText>()->SetText(product);
    words->SetString(sheet.words, {sheet.value});
    yesWords->SetString(sheet.isQuestion ? "standin_confirm" : "ok");
    // A timed sheet has a bar instead of this button and ends by itself.
    ui::Show(yes, sheet.seconds <= 0);
    ui::Show(no, sheet.isQuestion);
    ui::Show(timeBar, sheet.seconds > 0);
    yes->Clicked.Add({this, [this] { Answer(true); }});
    no->Clicked.Add({this, [this] { Answer(false); }});
    Get<rt::Button>()->Clicked.Add(this, &StandInSheet::PutAway);
}

void StandInSheet::Update() {
    Owner().SetAsLastSibling();
    if (sheet.seconds <= 0) return;
    // Opened 2 seconds ago with 5 to run, the share is 0.4 and the bar is filled to 40 percent.
    const double share = (rt::Clock::RealTime() - openedAt) / sheet.seconds;
    timeFill->SetWidth(timeFill->ParentBox()->Size().x * rt::Clamp01(static_cast<float>(share)));
    if (share >= 1) Answer(true);
}

void StandInSheet::PutAway() {
    // A question is declined, a plain notice counts as accepted, and a timed sheet ignores it.
    if (sheet.seconds <= 0) Answer(!sheet.isQuestion);
}

void StandInSheet::Answer(bool isYes) {
    if (!IsOpen()) return;
    // Copied first, because `sheet` belongs to the window that is closed next.
    const auto answer = sheet.answer;
    Common::ViewManager::Instance().CloseCover(Id);
    answer(isYes);
    // If the answer has already brought up another sheet, this does nothing and the rest keep
    // waiting.
    ShowNext();
}
