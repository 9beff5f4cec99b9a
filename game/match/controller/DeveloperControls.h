#pragma once

#include <string_view>

#include "runtime/scene/Component.h"

namespace rt {
class TextField;
class UiText;
}   // namespace rt

namespace PZ {

class GameView;

/// What a developer's save sees in a match: buttons to restart, replay, retry, win and dump a level, and an
/// overlay with level, difficulty and the engine's match. For everybody else it stays hidden and does
/// nothing.
class DeveloperControls : public rt::Component {
public:
    void Show(bool isCutscene);
    void Hide();

    void SetupDebugLevelUI();
    void Refresh();
    void ShowTick();
    void ShowDifficultyLevel(int level);
    void DebugCelebrationTimeline(std::string_view timeline);

    /// The engine's answer to the dump button, into the player's folder.
    static void WriteDump(std::string_view config);

private:
    void Created() override;
    void CreateOverlay();
    GameView& View() const;

    rt::Ref<rt::UiText> _levelName, _tick, _matchIdText;   // none before the overlay is first shown
    rt::Ref<rt::TextField> _diffAdjust;
    float difficulty = 0;
    bool isWritingField = false;
};

}   // namespace PZ
