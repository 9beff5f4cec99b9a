/*
 * Runs a rewind from the question to the replayed decision. Offer picks and opens a window and
 * raises awaitsRewindAnswer; the chosen or declined callback lowers it, and TakeMissBack then puts
 * the match back, books the free rewinds and counts the use. The difficulty taken off grows with
 * each rewind until StartLevel clears it, while the free first-kick rewinds are counted per
 * attempt.
 */
#include "game/match/controller/Rewind.h"

#include <algorithm>

#include "game/engine/Connection.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/effects/SkillManager.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/road/Win_Instance2ndConfirm.h"
#include "game/match/scene/Match.h"
#include "game/match/windows/rewind/RewindWithMedal.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/store/Win_Store.h"
#include "runtime/core/Statics.h"

namespace PZ {

Match& Rewind::Played() {
    return *Match::GetMatch();
}

// Also drops an answer still awaited from the attempt before. The difficulty offset is left alone,
// because it belongs to the level and not to the attempt.
void Rewind::StartAttempt() {
    awaitsRewindAnswer = false;
    _rewindCount = 0;
}

// ---- What is at stake ----

bool Rewind::NoRewind() const {
    const auto& context = GameDataEffective::Now();
    // Any one of these is reason enough for an offer, however early the miss came.
    if (OuterBuildRewindEligible() || SeasonAwardManager::CanPreserveFirstClear() || ShowBuffLost() ||
        context.InPvP)
        return false;
    // Without a current input both checks are skipped and the level alone decides.
    if (const auto& input = Played().ballDestInput->CurrentInput) {
        if (input->sequenceid() > 1) return false;
        // In an instance only the first one can pass, and only with id 0. Elsewhere id 1 passes as
        // well, and 2 does not.
        if (context.InInstance && !(context.IsFirstInstance() && input->sequenceid() == 0)) return false;
    }
    return MatchLevels::LevelIndex() == MatchLevels::FirstPlayableLevelIndex();
}

bool Rewind::OuterBuildRewindEligible() {
    return RunningEvents::AtStake().building;
}

bool Rewind::ShowBuffLost() {
    const Match* match = Match::GetMatch();
    // AtStake asks this too, so a missing match is answered with false and not dereferenced as in
    // Played().
    if (!match || ABTest::VideoBuff() == 0) return false;
    const BallDestInput& input = *match->ballDestInput;
    return input.AngleExpansion || BallDestInput::EnableCapabilityUp() ||
           input.BuffType == BallCharge::PowerByVideo;
}

// ---- The offer ----

bool Rewind::Offer() {
    // Kept as a member because RewindNewS reads its value after this call.
    offered = RewindOffer::GetRewindDialog(Played());
    auto* window = Common::ViewManager::Instance().OpenWindow<Win_UseEnergy>(offered.window);
    // Leaves before the flag is raised, so no answer is awaited from a window that did not open.
    if (!window) return false;
    rewindOffer = window;
    // Raised before InitWindow hands out the callbacks, since both ignore an answer while it is
    // down.
    awaitsRewindAnswer = true;
    if (GameDataEffective::Now().SavePenalty) Played().ballDestInput->ResetInputStep();
    window->InitWindow(offered.isFree, {this, &Rewind::OnRewindDeclined},
                       {this, [this](Win_UseEnergy::RewindType) { OnRewindChosen(); }}, offered.type);
    // Only a window that carries this component can report too few tickets.
    if (auto* ticket = window->Get<RewindWithMedal>()) ticket->MedalNotEnough.Add(this, &Rewind::SellTickets);
    return true;
}

/// The offer waits while he is in the store.
void Rewind::SellTickets() {
    auto* store = Common::ViewManager::Instance().OpenWindow<Win_Store>(Common::WindowID::Win_InGameStore,
                                                                        {.parameter = false});
    if (!store) return;
    store->CloseOnSuccess = true;
    // Not every offer has a countdown, so it is checked here and again when the store closes.
    const rt::Ref<RestartCountdown> countdown = rewindOffer->Get<RestartCountdown>();
    if (countdown) countdown->Pause();
    store->OnWindowClose.Add({this, [this, countdown] {
                                  // With enough tickets now, the retry button is pressed for him.
                                  // Otherwise the countdown runs on, and the offer still waits for
                                  // its answer.
                                  if (rewindOffer && RewindWithMedal::RewindMedalEnough())
                                      rewindOffer->Get<RewindWithMedal>()->OnRetryButton();
                                  else if (countdown)
                                      countdown->Resume();
                                  // Refreshed in either case, after the button has had its effect.
                                  view.ShowTicketCount();
                              }});
}

void Rewind::OnRewindChosen() {
    // The exchange reads and lowers the flag in one step, so a second answer, or one after
    // Withdraw, does nothing.
    if (std::exchange(awaitsRewindAnswer, false)) TakeMissBack();
}

/// Also when the window has gone without an answer.
void Rewind::OnRewindDeclined() {
    if (!std::exchange(awaitsRewindAnswer, false)) return;
    // Should closing report a decline as well, it is ignored, because the flag is already down.
    if (rewindOffer && rewindOffer->IsOpen()) rewindOffer->Close();
    if (!CurrentMode().InInstance) return view.LoseSomethingAndRetry();
    // The last question calls TakeMissBack directly: the flag is spent by now, and OnRewindChosen
    // would do nothing.
    const rt::Delegate<> rewind(this, &Rewind::TakeMissBack);
    if (auto* lastQuestion = Common::ViewManager::Instance().OpenWindow<Win_Instance2ndConfirm>(
            Common::WindowID::Win_Instance2ndConfirm, {.parameter = rewind}))
        lastQuestion->OnExitGame = {&view, &GameView::ExitGame};
    else
        view.ExitGame();
}

void Rewind::TakeMissBack() {
    RewindGame();
    // The rewind has already happened, so the result is not asked for; the call is made for what
    // it books.
    UseFreeRewind();
    if (GameDataEffective::Now().SavePenalty) DrawNewPenalty();
    view.UncountStep();
    EasySave::SetInt(saveKey::rewindCount, EasySave::GetInt(saveKey::rewindCount, 0) + 1);
}

void Rewind::DrawNewPenalty() {
    const auto shot = GameData::GetPenaltyLevelConfig(MatchLevels::CurrentLevelId());
    EngineMessages::FloatValues values;
    // The values carry no names in the message, so their order is the agreement with the engine:
    // aim x, aim y, curve, power.
    for (const float value : {shot.aim.x, shot.aim.y, shot.curve, shot.power}) values.add_values(value);
    Common::Connection::Instance().WriteMessage(OpCode::CsUpdateShootParams, values);
}

// ---- What pays for it ----

bool& Rewind::HasFreeRewind() {
    struct Rule {
        bool isFree = true;
    };
    static rt::Static<Rule> rule;
    return rule->isFree;
}

bool Rewind::UseFreeRewind() {
    if (CurrentMode().DailyChallenge || CurrentMode().InInstance) return true;   // today's are for the career
    // Keys go first and alone: with 2 keys, 1 is written back and the other free rewinds stay
    // untouched.
    if (const int keys = SyncIntData::GetInt(Srv::key_count); keys >= 1) {
        SyncIntData::SetInt(Srv::key_count, keys - 1);
        return true;
    }
    // Called ahead of the `||`, which would otherwise skip it whenever a first-kick rewind was
    // available.
    const bool usedNewbie = UseNewbieRewind();
    return UseFirstKickRewind() || usedNewbie;   // one rewind may spend both
}

int Rewind::GetNewbieRewindCount() {
    // -1 marks a count that was never filled. It is then taken from the configuration and saved,
    // and from there on the saved number counts.
    if (SyncIntData::GetInt(Srv::free_rewind_newbie) == -1)
        SyncIntData::SetInt(Srv::free_rewind_newbie,
                            ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::FreeRewindNewbie));
    return SyncIntData::GetInt(Srv::free_rewind_newbie);
}

bool Rewind::UseNewbieRewind() {
    const int left = GetNewbieRewindCount();
    if (left >= 1) SyncIntData::SetInt(Srv::free_rewind_newbie, left - 1);
    return left >= 1;
}

bool Rewind::HasFirstKickRewind() const {
    // With an allowance of 1 the first rewind of an attempt passes (0 < 1) and the second does not
    // (1 < 1).
    return _rewindCount < ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::FreeRewindFirstKick);
}

bool Rewind::UseFirstKickRewind() {
    if (!HasFirstKickRewind()) return false;
    ++_rewindCount;
    return true;
}

// ---- The way back ----

void Rewind::RewindGame() {
    rt::Log::Info("[_Running] RewindGame => Resume");
    Match& match = Played();
    match.ballDestInput->TakeBackLastInput();
    match.TakeOverBallWithPhysics(false);
    match.picture.SwitchToPzCamera();
    match.Resume();
    match.OnMatchRetry();
    view.HideButtons(false, false);
    SkillManager::Instance().EndAllEffects();

    // The same number of steps serves the animation and the input, so that both arrive at the same
    // moment.
    const int steps = ReplayManager::Instance().StepsBack();
    std::vector<EngineFrame> frames = ReplayManager::Instance().GetBuffer(steps);
    // The animation gets the frames in the opposite order to the buffer's.
    std::ranges::reverse(frames);
    match.remoteMatch->DoRetryAnimation(std::move(frames));
    match.ballDestInput->FrameAgain(steps);

    const PZLevel::LevelData* level = MatchLevels::PlayableLevel();
    // Without a level the rewind itself stands; only the difficulty is left as it was.
    if (!level) return;
    // At least a tenth of the difficulty remains. At 0.5 the limit is 0.45, so with a drop of 0.2
    // the offset goes 0.2, 0.4, 0.45 and the engine is sent 0.3, 0.1, 0.05. At -0.5 the limit is
    // 0, and -0.5 is sent unchanged.
    const float most = std::max(level->Difficulty() * 0.9f, 0.f);   // easy levels lie below 0
    _difficultyOffset = std::min(_difficultyOffset + ABTest::DifficultyDrop(), most);
    EngineMessages::FloatValues difficulty;
    difficulty.add_values(level->Difficulty() - _difficultyOffset);
    Common::Connection::Instance().WriteMessage(OpCode::CsSetupDifficulty, difficulty);
}

}   // namespace PZ
