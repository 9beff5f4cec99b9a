/*
 * Writes a record for a lost level with the commentator's words and the lesson, and later tells
 * how many losses came with a lesson, over all and for each cause. Writing and reading meet in
 * OneWord: it turns an empty text into a dash, and Tell takes the dash for no lesson.
 */
#include "tools/robot/measures/Lessons.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"

namespace robot {
namespace {

struct Lost {
    static constexpr const char* kind = "lost";
    static auto Fields(auto& one) {
        return std::tie(one.scene, one.level, one.decision, one.words, one.lesson);
    }

    int scene = 0, level = 0, decision = 0;
    std::string words;   // the commentator's
    std::string lesson;
};

// Blanks and line breaks become underscores, so "too late" is noted as too_late. The dash for an
// empty text must stay the same as the one that `teaches` compares with.
std::string OneWord(const std::string& text) {
    return text.empty() ? "-" : rt::Replace(rt::Replace(text, " ", "_"), "\n", "_");
}

}   // namespace

void Lessons::NoteLoss() {
    const PZ::Match& match = *PZ::Match::GetMatch();
    const PZ::BallDestInput& input = *match.ballDestInput;
    // Levels in which a penalty is to be saved, and losses without a current input, leave no
    // record and so don't enter the shares.
    if (PZ::MatchLevels::SavePenaltyLevel() || !input.CurrentInput) return;
    const PZ::Miss& miss = match.remoteMatch->miss;
    notes.Add(Lost{GameProgress::Progress(), PZ::MatchLevels::CurrentLevelId(), input.InputSequenceId(),
                   OneWord(miss.words), OneWord(miss.lesson)});
}

void Lessons::Tell(const std::string& file, Figures& figures) {
    const auto all = Notes::Read<Lost>(file);
    const auto teaches = [](const Lost& one) { return one.lesson != "-"; };
    figures.Share("a loss: he is told what helps", all, teaches);
    std::set<std::string> causes;
    // The set keeps each cause once, in alphabetical order, so ten losses with the same words give
    // one figure and not ten of the same name.
    for (const Lost& one : all) causes.insert(one.words);
    for (const std::string& cause : causes)
        figures.Share(
            "a loss: the same after " + cause, all, [&](const Lost& one) { return one.words == cause; },
            teaches);
}

}   // namespace robot
