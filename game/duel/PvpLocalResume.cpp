/*
 * Keeps the id of the running duel in the settings and turns one left over from an earlier run
 * into a loss that can be read once. CheckOnLaunch has to come before the first MarkStarted of a
 * run, or it would take the new duel's marker for an old one.
 */
#include "game/duel/PvpLocalResume.h"

#include <string>
#include <utility>

#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

struct ResumeState {
    bool checkedOnLaunch = false;
    // The id already written in this run. MarkStarted is called again with later states of a duel,
    // and this spares the settings a write each time.
    int64_t markedMatchId = 0;
};
rt::Static<ResumeState> resumeState;

int64_t TakeNumber(const char* key) {
    int64_t number = 0;
    const bool isNumber = rt::TryParse(rt::Settings::GetString(key, "0"), number);
    // Deleted whether or not it could be read, so a damaged entry is not met again.
    rt::Settings::Delete(key);
    return isNumber ? number : 0;
}

}   // namespace

void PvpLocalResume::MarkStarted(int64_t matchId) {
    if (matchId == 0 || std::exchange(resumeState->markedMatchId, matchId) == matchId) return;
    rt::Settings::SetString(KeyStarted, std::to_string(matchId));
    rt::Settings::FlushSoon();
}

void PvpLocalResume::MarkFinished() {
    // Forgotten even when no marker is stored, so that the same id could be marked again.
    resumeState->markedMatchId = 0;
    if (!rt::Settings::Has(KeyStarted)) return;
    rt::Settings::Delete(KeyStarted);
    rt::Settings::FlushSoon();
}

void PvpLocalResume::CheckOnLaunch() {
    // The flag is raised before the marker is looked for, so a start without a marker uses up the
    // one check too.
    if (std::exchange(resumeState->checkedOnLaunch, true) || !rt::Settings::Has(KeyStarted)) return;
    const std::string match = rt::Settings::GetString(KeyStarted, "0");
    rt::Settings::SetString(KeyPendingLossMatch, match);
    rt::Settings::SetString(KeyPendingLossTime, std::to_string(NowMs()));
    MarkFinished();
    rt::Log::Warning("PvP abnormal exit detected: previous match {0} recorded as local loss", match);
}

std::optional<PvpLocalResume::Loss> PvpLocalResume::ConsumePendingLoss() {
    if (!rt::Settings::Has(KeyPendingLossMatch)) return std::nullopt;
    // Braces evaluate from left to right, and both keys are removed here even if the id turns out
    // to be 0 and none is returned.
    const Loss loss{TakeNumber(KeyPendingLossMatch), TakeNumber(KeyPendingLossTime)};
    rt::Settings::FlushSoon();
    return loss.matchId != 0 ? std::optional(loss) : std::nullopt;
}

int64_t PvpLocalResume::NowMs() {
    return rt::Clock::UtcMilliseconds();
}
