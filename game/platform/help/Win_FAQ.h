#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"

/// Help: topics that unfold into questions, and the answer on a second page beside them. The texts are
/// "faq_class" + topic, "faq_question" + id and "faq_answer" + id, with id = topic x 100 + n.
class Win_FAQ : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_FAQ>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    void AddTopic(int topic);
    void OpenAnswer(int id);
    void CloseAnswer();
    rt::Tween SlideTo(float x);

    rt::Ref<rt::Button> closeBtn, contactBtn, backBtn;
    rt::Ref<StringID> answerTitle, answerText;
    rt::Ref<rt::Object> tab;   // holds both pages side by side
    rt::Ref<rt::Object> content, titleOrigin, listOrigin, descContent;

    float startX = 0, pageWidth = 0;
    int currentId = 0;   // the open question; 0: none
};
