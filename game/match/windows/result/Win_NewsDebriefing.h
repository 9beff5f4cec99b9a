/*
 * Declares a result window that keeps two things between opening and leaving: the game view and
 * the record star count. OnOpen sets both, and OnContinue passes them to BackToMenu of the base
 * class.
 */
#pragma once

#include <vector>

#include "game/match/windows/result/BaseDebriefing.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// The result as the next morning's paper. Its parameter is the `PZ::GameView*`.
class Win_NewsDebriefing : public BaseDebriefing {
public:
    static void Describe(rt::Fields<Win_NewsDebriefing>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    void ShowStars(int count);
    void OnContinue();

    rt::Ref<rt::UiText> Content, Time;
    std::vector<rt::Ref<rt::Object>> Stars;
    rt::Ref<rt::UiImage> buffIcon, extraStar;
    rt::Ref<StringID> buffCombo;
    rt::Ref<rt::Button> Continue;

    rt::Ref<PZ::GameView> gameView;
    int recordStar = 0;
};
