#pragma once

#include <map>
#include <string>
#include <vector>

#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiText.h"

namespace Common {
class GameMessage;
}
namespace EngineMessages {
class MatchConfig;
class PzInput;
}   // namespace EngineMessages

/// Runs the levels through the match engine, without a scene, and reports those that never ask for a
/// decision. One step of ten engine frames in each frame. One run at a time.
class LevelChecker : public rt::Component {
public:
    static void Describe(rt::Fields<LevelChecker>& saved);

    void StartCheck() { Begin(false, false); }
    /// Plays five levels through, and tells how fast the engine was.
    void StartProfile() { Begin(true, false); }
    /// Also writes each first decision into the player's folder, to compare two engines.
    void StartDump() { Begin(false, true); }

    static std::vector<int> GetAllLevels();   // that can be played
    bool IsRunning() const { return isRunning; }
    const std::string& Output() const { return output; }   // of all runs

    int every = 1;   // above 1: a sample, each so many-th level

private:
    struct Speed {
        float fps = 0;
        int recordFrame = 0;
    };

    void Start() override;
    void Destroyed() override;
    void Begin(bool isProfile, bool isDump);
    rt::Routine CheckLevels();
    rt::Routine CheckLevel(int id);
    EngineMessages::MatchConfig GetMatchConfig(int id) const;
    void ReceiveMessage(const Common::GameMessage& message);
    void OnDecision(const EngineMessages::PzInput& asked);
    void ReportSpeeds();
    void Tell(const std::string& line);

    rt::Ref<rt::Button> checkBtn, profileBtn, dumpBtn;
    rt::Ref<rt::UiText> displayText, currentTestText;
    rt::Ref<rt::UiBox> slider;   // its filled part
    rt::Ref<rt::TextField> aiVersion;
    int autoPlayCount = 0;

    bool isRunning = false, profile = false, dumpLevelsInfo = false;
    bool hasFailures = false;
    std::string output, levelsInfo;
    std::map<int, Speed> fpses;

    int currLevel = 0;
    bool finished = false, haveInput = false;
    int updateFrameCount = 0;
};
