/*
 * Records a level as one run of consecutively numbered frames and cuts that run at either end: at
 * the front when there are too many marks, at the tail on a rewind. Input marks and the goal mark
 * are places in `messages`, so a cut has to shift or drop them, while touches carry frame numbers
 * and are compared with the frames that are left. SaveClip moves the run into a clip and has its
 * goal planned on another thread. ChooseClip then walks through the clips.
 */
#include "game/match/replay/ReplayManager.h"

#include <algorithm>

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"

namespace {
constexpr int framesAfterGoal =
    400;                           // until he has celebrated; the goal is told up to 0.4 s before it falls
constexpr int longestGap = 1000;   // frames; a wider one is a wrong number
constexpr int mostMarks = 6;       // what lies before the oldest is dropped at the next input
}   // namespace

void ReplayManager::Init() {
    replayClip.clear();
    // From -1 the first step of NextClipPlace leads to place 0.
    currentReplayClip = -1;
}

void ReplayManager::Reset() {
    // ClearBuffer leaves this countdown alone, so a wide gap in the middle of a level does not
    // cancel the end of an input that is still awaited.
    _remainCount = 0;
    ClearBuffer();
}

void ReplayManager::ClearBuffer() {
    messages.clear();
    touches.clear();
    lastMessagesCount.clear();
    _goalFrameMark.reset();
    _lastLogIndex = 0;
}

int ReplayManager::NumberAt(int place) const {
    return place >= 0 && place < Length() ? messages[place].Number() : -1;
}

void ReplayManager::Record(const EngineFrame& frame) {
    Append(frame);
    // The frame is appended first, so the mark lies behind it. A count of 1 marks right after the
    // next frame.
    if (_remainCount > 0 && --_remainCount == 0) Flush();
}

void ReplayManager::Append(const EngineFrame& frame) {
    const int number = frame.Number();
    // With nothing recorded, whatever number comes passes as the next one.
    const int last = messages.empty() ? number - 1 : messages.back().Number();
    if (number == last) return;
    if (number == last + 1) return messages.push_back(frame);

    // A number below the last one also gets here. It is reported but not stored, because the loop
    // below then has no round.
    ReportGap(last, number);
    // Widened to 64 bits so that the difference cannot overflow.
    if (int64_t{number} - last > longestGap) {
        ClearBuffer();
        return messages.push_back(frame);
    }
    // The last round stores the frame itself. With 10 recorded and 13 received, it is stored as
    // 11, 12 and 13.
    for (int missing = last + 1; missing <= number; ++missing) messages.push_back(frame.Renumbered(missing));
}

void ReplayManager::ReportGap(int last, int received) {
    const std::string text = rt::Format("Record idx error: {0} {1}", last, received);
    rt::Log::Error("{0}", text);
    // The event goes out once for a stretch of frames, even if a rewind leads through it again;
    // the log line above is written each time.
    if (last <= _lastLogIndex) return;
    _lastLogIndex = last;
    EventLog::LogEvent("error_info", "desc", text);
}

void ReplayManager::Flush() {
    // The mark is the place of the first frame after the input, which need not exist yet.
    lastMessagesCount.push_back(Length());
    if (std::ssize(lastMessagesCount) <= mostMarks) return;
    // A seventh mark drops what lies before the first. DropBefore shifts that mark to 0, and it is
    // then removed, so six remain.
    DropBefore(lastMessagesCount.front());
    lastMessagesCount.erase(lastMessagesCount.begin());
}

void ReplayManager::DropBefore(int place) {
    messages.erase(messages.begin(), messages.begin() + place);
    // Runs after the erasing, so NumberAt(0) is already the new first frame.
    std::erase_if(touches, [this](const Touch& touch) { return touch.frame < NumberAt(0); });
    for (int& mark : lastMessagesCount) mark -= place;
    if (_goalFrameMark) *_goalFrameMark -= place;
}

int ReplayManager::StepsBack() const {
    // At least 1 even without marks; the inner max also keeps the bounds of clamp in order.
    return std::clamp(PZ::ABTest::RewindSteps(), 1, std::max(1, static_cast<int>(lastMessagesCount.size())));
}

/// Where the input so many steps back has ended; 0 when there was none.
int ReplayManager::PlaceOfInput(int steps) const {
    const int marks = static_cast<int>(lastMessagesCount.size());
    // With marks 40, 90 and 150, one step gives 150, two give 90, and nine are held at 40.
    return marks == 0 ? 0 : lastMessagesCount[std::clamp(marks - steps, 0, marks - 1)];
}

std::vector<EngineFrame> ReplayManager::GetBuffer(int steps) const {
    return {messages.begin() + PlaceOfInput(steps), messages.end()};
}

EngineFrame ReplayManager::ClearBufferByStep(int step, int frameTick) {
    const bool hasMarks = !lastMessagesCount.empty();
    // The first place to delete. A step below 1 gives -1, which cannot be confirmed below.
    int cut = step > 0 ? PlaceOfInput(step) : -1;
    // A level lost before its first input begins anew with its first frame.
    if (cut == 0 && !hasMarks && frameTick == NumberAt(0)) cut = 1;
    // The engine's frame must lie before the first one to be deleted. If place 90 holds number
    // 1090, tick 1089 confirms the cut and 1090 does not.
    const bool isConfirmed = cut >= 0 && cut < Length() && frameTick < NumberAt(cut);
    rt::Log::Info("===[{5}]=== Cut Replay: [{0},{1}], delete idx: [{2},{3}], reserve idx: {4}", cut,
                  Length() - 1, NumberAt(cut), NumberAt(Length() - 1), frameTick,
                  isConfirmed ? "True" : "False");
    if (!isConfirmed) {
        // Where marks exist, a mismatch changes nothing. The cut by frame number is for a level
        // without marks.
        if (hasMarks) return {};
        const std::optional<int> found = FindCutWithoutMarks(step, cut, frameTick);
        if (!found) return {};
        cut = *found;
    }

    messages.erase(messages.begin() + cut, messages.end());
    // If nothing is left, NumberAt gives -1 and touches numbered from 0 up go too.
    std::erase_if(touches, [this](const Touch& touch) { return touch.frame > NumberAt(Length() - 1); });
    // The mark at the cut itself goes as well: of 40, 90 and 150, a cut at 150 leaves 40 and 90.
    std::erase_if(lastMessagesCount, [cut](int mark) { return mark >= cut; });
    // The goal may lie in the part that was cut, so it has to be marked again.
    _goalFrameMark.reset();
    return messages.empty() ? EngineFrame() : messages.back();
}

/// Right behind the frame that the engine has gone back to.
std::optional<int> ReplayManager::FindCutWithoutMarks(int step, int mark, int frameTick) const {
    const int first = NumberAt(0), last = NumberAt(Length() - 1);
    // The last frame is refused too, since nothing lies behind it to cut.
    if (messages.empty() || frameTick < first || frameTick >= last) {
        rt::Log::Error(
            "ClearBufferByStep fail: step {0}, no step mark (index {1}), frameTick {2} not usable in "
            "[{3}..{4}], client stays behind",
            step, mark, frameTick, first, last);
        return std::nullopt;
    }
    // Relies on numbers without gaps. With first 100 and tick 130 the cut is at 31, which keeps
    // places 0 to 30.
    const int cut = frameTick - first + 1;
    rt::Log::Error(
        "ClearBufferByStep fallback: step {0}, no step mark (index {1}), cut by frameTick {2} at index {3}, "
        "frames [{4}..{5}]",
        step, mark, frameTick, cut, first, last);
    return cut;
}

void ReplayManager::MarkGoalTime() {
    _goalFrameMark = Length();
}

void ReplayManager::SaveClip(std::shared_ptr<EngineMessages::MatchConfig> config, LevelView level,
                             int levelIndex, const std::optional<GoalPlan::Task>& task) {
    // Two kicks tell how it came about.
    if (lastMessagesCount.size() > 1) DropBefore(PlaceOfInput(2));
    // The marks point into `messages`, which is moved out below.
    lastMessagesCount.clear();
    // A goal at place 900 of 1500 keeps 1300 frames; without a goal mark the first 400 stay. The
    // upper bound keeps resize from adding empty frames.
    messages.resize(std::clamp(_goalFrameMark.value_or(0) + framesAfterGoal, 0, Length()));
    // The frames must be in the clip before planning starts, because the other thread reads them
    // through a span. They must not be changed or moved while it runs.
    auto clip = std::make_shared<Clip>(Clip{.config = std::move(config),
                                            .level = std::move(level),
                                            .levelIndex = levelIndex,
                                            .frames = std::exchange(messages, {})});
    if (clip->frames.empty()) return;   // its replay would end before it began, over and over
    if (task)
        clip->plan = std::async(std::launch::async, [frames = std::span(clip->frames), task = *task] {
            return GoalPlan::Make(frames, task);
        });
    // Replacing a clip may wait here: the last handle to a future from std::async blocks until its
    // task is done.
    const auto same = std::ranges::find(replayClip, levelIndex, &Clip::levelIndex);
    if (same != replayClip.end())
        *same = std::move(clip);
    else
        replayClip.push_back(std::move(clip));
}

int ReplayManager::NextClipPlace() const {
    const int count = static_cast<int>(replayClip.size());
    const bool onlyLastClip = PZ::GameData::IsTrainingStar(PZ::CurrentMode().MatchSceneId);
    // Needs at least one clip, as ChooseClip makes sure. With three clips the places run 0, 1, 2,
    // 0.
    return onlyLastClip ? count - 1 : (currentReplayClip + 1) % count;
}

int ReplayManager::CurrentReplayClip() const {
    return currentReplayClip < 0 ? -1 : replayClip[currentReplayClip]->levelIndex;
}

std::shared_ptr<const ReplayManager::Clip> ReplayManager::ChooseClip(bool restartCurrent) {
    if (replayClip.empty()) return nullptr;
    // Restarting before a clip has been chosen picks the next one instead.
    if (!restartCurrent || currentReplayClip < 0) currentReplayClip = NextClipPlace();
    return replayClip[currentReplayClip];
}
