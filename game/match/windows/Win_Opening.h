#pragma once

#include <chrono>
#include <string>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// The captions of the walk-in: competition, date and the story of the day. It begins as a dark cover and
/// lives until kick-off. Its parameter is the cutscene's `CutSceneSetting*`, or nothing.
class Win_Opening : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Opening>& saved);

    void OnOpen(const std::any& parameter) override;
    /// Competition and date stay for the opening shots only.
    void OnPartStart(const std::string& part);

private:
    void Update() override;
    void ShowCompetition(const std::string& name, std::chrono::year_month_day date);
    void ShowStory();

    rt::Ref<rt::UiText> league, time, opening;   // each on a plate of its own
    rt::Ref<rt::UiImage> image;
    int frameIndex = 0;
    float alpha = 1;
    float fadeTime = 0.4f;   // seconds
};
