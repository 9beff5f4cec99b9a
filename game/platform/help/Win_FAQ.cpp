/*
 * Builds the help from numbered texts. OnOpen sizes the two pages, wires the buttons and calls
 * AddTopic for the topics; a toggle there unfolds a list of questions, and a click on a question
 * leads to OpenAnswer. List and answer lie side by side in tab, so OpenAnswer and CloseAnswer
 * slide it by one page width. Both also keep currentId, which the feedback mail takes along, and
 * the button given to ClickOnBack in step with the page in view.
 */
#include "game/platform/help/Win_FAQ.h"

#include "game/foundation/log/EventLog.h"
#include "game/platform/help/Links.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiBox.h"

void Win_FAQ::Describe(rt::Fields<Win_FAQ>& saved) {
    saved("closeBtn", &Win_FAQ::closeBtn);
    saved("contactBtn", &Win_FAQ::contactBtn);
    saved("backBtn", &Win_FAQ::backBtn);
    saved("answerTitle", &Win_FAQ::answerTitle);
    saved("answerText", &Win_FAQ::answerText);
    saved("tab", &Win_FAQ::tab);
    saved("content", &Win_FAQ::content);
    saved("titleOrigin", &Win_FAQ::titleOrigin);
    saved("listOrigin", &Win_FAQ::listOrigin);
    saved("descContent", &Win_FAQ::descContent);
}

void Win_FAQ::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    rt::UiBox& pages = rt::UiBox::Of(*tab->Parent());
    pageWidth = pages.Size().x;
    for (rt::Object* page : tab->Children()) rt::UiBox::Of(*page).SetWidth(pageWidth);
    // Where tab rests with the list in view. Slides reckon from here, so one that was cut short
    // adds no error to the next.
    startX = tab->Place().LocalPosition().x;
    CloseOnClick(closeBtn);
    const bool canWrite = Links::Has(Links::Place::MailBox);
    ui::Show(contactBtn, canWrite);
    if (!canWrite) pages.SetOffsets({pages.OffsetMin().x, 0}, pages.OffsetMax());   // down to the edge
    contactBtn->Clicked.Add({this, [this] { Links::WriteFeedback(currentId); }});
    backBtn->Clicked.Add(this, &Win_FAQ::CloseAnswer);
    constexpr int onMapAlone = 3;   // events, duels and cards
    // The count ends at the first topic without a text, so the numbers must run without a gap.
    // Topic 3 is left out unless SimpleStyle holds, and later ones still come.
    for (int topic = 0; StringLoader::Instance().Has(rt::Format("faq_class{0}", topic)); ++topic)
        if (topic != onMapAlone || PZ::ABTest::SimpleStyle()) AddTopic(topic);
}

void Win_FAQ::AddTopic(int topic) {
    rt::Object& title = titleOrigin->Copy(*content);
    title.SetName(rt::Format("Topic{0}", topic));
    title.SetActive(true);
    title.GetBelow<StringID>()->SetString(rt::Format("faq_class{0}", topic));

    rt::Object& list = listOrigin->Copy(*content);   // stays folded
    list.SetName(rt::Format("List{0}", topic));
    const rt::Object& questionOrigin = *list.Find("questionOrigin");
    // Topic 2 tries 201 to 299 and skips numbers without a text. Topic 0 begins at 1, so no
    // question gets the id 0 that means none.
    for (int id = topic * 100 + 1; id < (topic + 1) * 100; ++id) {
        const std::string text = rt::Format("faq_question{0}", id);
        if (!StringLoader::Instance().Has(text)) continue;
        rt::Object& row = questionOrigin.Copy(list);
        row.SetName(rt::Format("Question{0}", id));
        row.SetActive(true);
        row.GetBelow<StringID>(true)->SetString(text);
        row.Get<rt::Button>()->Clicked.Add({this, [this, id] { OpenAnswer(id); }});
    }
    title.Get<rt::Toggle>()->Changed.Add({this, [&list, arrow = title.Find("unfold/Image")](bool isOpen) {
                                              list.SetActive(isOpen);
                                              arrow->Place().SetLocalEuler({0, 0, isOpen ? -90.f : 90.f});
                                          }});
}

rt::Tween Win_FAQ::SlideTo(float x) {
    // A slide back still under way would hide descContent at its end, even after a new answer has
    // opened.
    rt::Tweens::KillOf(*tab);
    return rt::MoveTo(*tab, {x, tab->Place().LocalPosition().y, 0}, 0.2f);
}

void Win_FAQ::OpenAnswer(int id) {
    SlideTo(startX - pageWidth);
    answerTitle->SetString(rt::Format("faq_question{0}", id));
    answerText->SetString(rt::Format("faq_answer{0}", id));
    descContent->SetActive(true);
    // Comes after the texts are set and the page is active, so that the new answer is what gets
    // measured.
    rt::Layout::RebuildNow(*descContent);
    EventLog::LogEvent("faq_click", "id", id);
    currentId = id;
    ClickOnBack(backBtn);
}

void Win_FAQ::CloseAnswer() {
    SlideTo(startX).OnComplete([this] { descContent->SetActive(false); });
    currentId = 0;
    ClickOnBack(closeBtn);
}

void Win_FAQ::OnClose() {
    WindowBase::OnClose();
    Win_HighlightBanner::ShowBanner("faq_close");
}
