#pragma once

#include <future>
#include <memory>
#include <optional>
#include <vector>

#include "game/engine/EngineFrame.h"
#include "game/engine/LoadLevelData.h"
#include "game/foundation/Singleton.h"
#include "game/match/replay/GoalPlan.h"

/// Records the frames of the level that is being played, for the rewind and for the goal replays.
///
/// Marks remember where the last inputs ended: that is how far one can rewind. A won level leaves a clip, and
/// the clips last until the next match begins.
class ReplayManager : public Common::Singleton<ReplayManager> {
public:
    struct Clip {
        std::shared_ptr<EngineMessages::MatchConfig> config;
        LevelView level;
        int levelIndex = 0;   // place in the match, as the controller's lists count
        std::vector<EngineFrame> frames;
        std::shared_future<GoalPlan> plan;   // none for a lost level; last: it reads the frames
    };
    /// Of the ball.
    struct Touch {
        int frame = 0;
        int man = -1;   // as frames count men; -1: whoever had it before
    };

    /// A match begins: drops every clip.
    void Init();
    /// A level begins.
    void Reset();
    void ClearBuffer();

    // Recording. Numbers rise by exactly 1: doubles are dropped, gaps are filled with copies.
    void Record(const EngineFrame& frame);
    /// Somebody has touched the ball in the newest frame.
    void NoteTouch(int man = -1) { touches.push_back({NumberAt(Length() - 1), man}); }
    /// An input has ended here.
    void Flush();
    /// It ends when this many more frames have come; nothing below 1.
    void SetRemainCount(int count) { _remainCount = count; }

    // Rewind
    /// By how many inputs a rewind goes back now: as many as it should, but none that is no longer recorded.
    int StepsBack() const;
    /// The frames since the last input, or since an earlier one.
    std::vector<EngineFrame> GetBuffer(int steps = 1) const;
    /// Of all recorded frames.
    const std::vector<Touch>& Touches() const { return touches; }
    /// The engine has gone back `step` inputs, to the frame `frameTick`. Gives the frame that is the last one
    /// now; none when nothing was cut or nothing is left.
    EngineFrame ClearBufferByStep(int step, int frameTick);

    // Clips
    void MarkGoalTime();
    /// Keeps the recording up to shortly after the goal, and has its replay planned. `levelIndex` is the
    /// level's place in the match; a second clip for the same place replaces the first.
    void SaveClip(std::shared_ptr<EngineMessages::MatchConfig> config, LevelView level, int levelIndex,
                  const std::optional<GoalPlan::Task>& task = {});
    bool HasReplayClip() const { return !replayClip.empty(); }
    /// The next one, or the current one again. None while there is no clip.
    std::shared_ptr<const Clip> ChooseClip(bool restartCurrent);
    /// Place in the match of the level whose clip is playing; -1 before the first.
    int CurrentReplayClip() const;

private:
    int Length() const { return static_cast<int>(messages.size()); }
    int NumberAt(int place) const;
    void Append(const EngineFrame& frame);
    void ReportGap(int last, int received);
    int PlaceOfInput(int steps) const;
    void DropBefore(int place);
    std::optional<int> FindCutWithoutMarks(int step, int mark, int frameTick) const;
    int NextClipPlace() const;

    std::vector<EngineFrame> messages;
    std::vector<Touch> touches;
    std::vector<std::shared_ptr<const Clip>> replayClip;
    std::vector<int> lastMessagesCount;   // the marks: places in `messages`, the latest at the end
    std::optional<int> _goalFrameMark;
    int _lastLogIndex = 0;   // gaps up to this frame have been reported
    int _remainCount = 0;
    int currentReplayClip = -1;   // place in `replayClip`
};
