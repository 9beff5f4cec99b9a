#pragma once

#include "game/events/EventScreen.h"

/// A picture under thirty tiles. Each won minigame match takes one away, the first time this window opens
/// after it; the last one brings a chest, once in a career.
class Win_Minigame : public EventScreen {
public:
    static constexpr int GRID_WIDTH = 5, GRID_HEIGHT = 6, GRID_COUNT = GRID_WIDTH * GRID_HEIGHT;

    static void Describe(rt::Fields<Win_Minigame>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    bool IsDone() const override;
    void OnOver() override;
    rt::Object& AddCell(int index);
    void ShowCells(int won);
    void HideReward();
    void CheckMinigameReward();
    void StartMinigame();

    rt::Ref<rt::Button> playBtn;
    rt::Ref<StringID> strLevel, prize;
    rt::Ref<rt::UiText> txtProgress;
    rt::Ref<rt::Slider> sliderProgress;
    rt::Ref<rt::Object> gridRoot, cellTemplate, allDone;
    rt::Ref<rt::UiImage> reward;
};

/// Announces a new term of the minigame. With the parameter false its button only closes it.
class Win_NewMinigame : public EventScreen {
public:
    static void Describe(rt::Fields<Win_NewMinigame>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> playBtn;
};
