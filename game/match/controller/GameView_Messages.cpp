// What the controller does with the engine's messages, at the moment when they are seen.
#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/DeveloperControls.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/EdgeMarks.h"
#include "game/match/hud/EventCoin.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/hud/LastDitchBar.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/show/MatchOpening.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/web/Lookups.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Text.h"
#include "runtime/motion/VirtualCamera.h"

namespace PZ {
namespace {

/// The second number of a message names a player, by his database id.
template <class Values>
int NamedPlayer(const google::protobuf::MessageLite* message) {
    // The cast gives null for a null message as well as for one of another type, and both end as
    // 0, like a list with fewer than two numbers. Both kinds of list pass through float, so that
    // one template serves whole numbers and fractions.
    const auto* values = dynamic_cast<const Values*>(message);
    return values && values->values_size() > 1 ? rt::ToIntClamped(static_cast<float>(values->values(1))) : 0;
}

}   // namespace

// Sends each code of the engine to its handler. Payloads are cast to the type that the code
// expects, and a message of another type is dropped without effect. Codes without a case of their
// own fall through to the comments, where OnComment ignores those for which no comment exists.
void GameView::ConsumeMessage(OpCode opCode, const google::protobuf::MessageLite* message) {
    switch (opCode) {
        case OpCode::FrameDetail:
            return lastDitch->CountFrame();
        case OpCode::ScOffside:
            return OnOffside();
        case OpCode::ScLastTouchPlayer:
            // The numbers of a touch come as IntValues, while those of a pass below come as
            // FloatValues. With the wrong type here the cast would fail and each touch would name
            // player 0.
            return OnLastTouch(NamedPlayer<EngineMessages::IntValues>(message));
        case OpCode::ScPassToOffside:   // the match engine never sends it
            return EventLog::LogEvent("pass2_offside", "sub_level", CurrentLevelId());
        case OpCode::ScPzWaitInput:
            if (const auto* input = dynamic_cast<const EngineMessages::PzInput*>(message)) OnDecision(*input);
            return;
        case OpCode::ScPzRetry:
            return OnRetryAnswered();
        case OpCode::ScPzCancelForceDesignate:
            return match->ShowHeroMark();
        case OpCode::ScPzStartLastDitch:
            return match->ballDestInput->IsHeroTime() ? void() : lastDitch->Begin();   // he aims already
        case OpCode::ScPzEndLastDitch:
            return lastDitch->End();
        case OpCode::ScPzGameOver:
            if (const auto* end = dynamic_cast<const EngineMessages::PzGameOver*>(message)) OnLevelOver(*end);
            return;
        case OpCode::ScSfxGoalScored:
            return OnGoalSeen();
        case OpCode::ScPzDumpConfig:
            if (const auto* dump = dynamic_cast<const EngineMessages::String*>(message))
                DeveloperControls::WriteDump(dump->string());
            return;
        case OpCode::ScSfxTouchGoal:   // a goal that is still closed
            return match->tools->HitClosedGoal();
        case OpCode::ScCommPass:
        case OpCode::ScCommOneTouchShot:
            return OnPass(opCode, NamedPlayer<EngineMessages::FloatValues>(message));
        case OpCode::ScCommHeaderGoal:
            // The saved count goes up before the comment is chosen, and whether or not one is then
            // shown.
            EasySave::SetInt(saveKey::heading, EasySave::GetInt(saveKey::heading, 0) + 1);
            return words->OnComment(opCode);
        case OpCode::ScCommWoodwork:
        case OpCode::ScCommDeflect:
        case OpCode::ScCommCatch:
            words->OnComment(opCode);
            // NoteStopped gets true for a deflected or caught ball and false for the woodwork.
            // When the player himself is saving penalties, the aiming input is not told at all.
            if (!GameDataEffective::Now().SavePenalty)
                match->ballDestInput->NoteStopped(opCode != OpCode::ScCommWoodwork);
            return;
        default:
            return words->OnComment(opCode);
    }
}

/// Its gate may be worth anything: a duel's comes from its server.
void GameView::OnGoalSeen() {
    // The sum is made in 64 bits and then clamped, because the addition could overflow an int.
    // With a total of 2147483000 and a score of 1000 the sum is 2147484000, and TotalScore stops
    // at 2147483647.
    TotalScore = static_cast<int>(
        std::clamp<int64_t>(int64_t{TotalScore} + match->tools->CurrentScore, INT32_MIN, INT32_MAX));
    // Team 0 is the player's own, so a goal of the opponents brings no coin. The booking below
    // happens for either side.
    if (match->LastScoreTeamId == 0) ShowEventCoin();
    settlement->Book();
}

void GameView::ShowEventCoin() {
    // Both conditions must hold: the match counts for streaks and belongs to the career. At most
    // one coin is shown, and a running building event takes precedence over the jigsaw.
    if (!RunningEvents::CountsForStreaks() || !RunningEvents::IsCareerMatch()) return;
    if (RunningEvents::IsBuilding())
        jigsawCoin->Show(EventCoin::Of::Building);
    else if (RunningEvents::JigsawWantsCoins())
        jigsawCoin->Show(EventCoin::Of::Jigsaw);
}

// A touch may change the name above the hero, collect a star, work the gate and draw the dribble,
// in that order. The stars come before the lookup of the player, so they are tried even for an id
// that the lookup does not find; gate and dribble need the found player.
void GameView::OnLastTouch(int databaseId) {
    if (ABTest::MarkMainCharacterNamePlan() == 2) {   // while he has the ball, until its kick is asked for
        // The name appears when the ball is the hero's and a name was entered. Under this plan a
        // touch by another man hides it, and so does the next decision.
        const bool isHeros = databaseId == match->HeroDatabaseId && PlayerSetting::HeroNameInputted();
        isHeros ? match->ShowHeroName() : match->HideHeroName();
    }
    // The second collection is tried only if the first took nothing, so one touch cannot take a
    // star from both. The result is needed below, where the gate is told whether this touch left
    // without a star.
    const bool tookStar = RatingStarManager::Instance().TryCollect(databaseId) || TryCollectStar(databaseId);
    const PlayerInfo* player = match->GetPlayerInfoByDatabaseId(databaseId, 0);
    if (!player) return;
    match->tools->OperateGateOf(player->PlayerId, !tookStar);

    match->ballDestInput->DrawDribble(*player);
}

// The engine waits for a choice. The comments are reset first, then the items are offered, and
// only then is it decided whether the first shot goes off by itself.
void GameView::OnDecision(const EngineMessages::PzInput& input) {
    words->OnDecision();
    if (ABTest::MarkMainCharacterNamePlan() == 2) match->HideHeroName();
    itemBoard->Show(input);
    awaitsKeeper = GameDataEffective::Now().SavePenalty;
    // In a penalty save the player is asked to say that he is ready, but not while the interface
    // is hidden, either by the game's own logic or by his setting.
    if (awaitsKeeper && _logicShowUI && !PlayerSetting::hideUI()) OfferReady();
    const PlayerInfo* hero = match->GetPlayerInfoByDatabaseId(match->HeroDatabaseId, 0);
    // A target below zero names no receiver, so together with the hero's id the question is taken
    // as a shot. For example, the hero's id with target -1 is his shot, while target 3 is a pass.
    const bool isHerosShot = hero && input.playerid() == hero->PlayerId && input.targetid() < 0;
    // The automatic shot is kept to the first playable level and needs the buff. A new item on the
    // board prevents it, because the board would be hidden before the player could look at it.
    if (isHerosShot && LevelIndex() == FirstPlayableLevelIndex() &&
        BuffManager::Instance().AutoForceShootAvailable() && !itemBoard->HasNewItem()) {
        itemBoard->Hide();
        match->ballDestInput->AutoShoot();
    }
    // Sequence 0 with player 0 is the opening decision of a level, and the hint marks are then
    // left to player 0. Levels with a penalty to save are exempt.
    if (input.sequenceid() == 0 && input.playerid() == 0 && !SavePenaltyLevel()) match->ShowHintMarkExcept(0);
}

void GameView::OnRetryAnswered() {
    ShowButtons(false);
    words->TellStarKept();
}

// The ending hears of the result first, then the controls and the settings window are cleared
// away, for a win and a loss alike. What follows the early return belongs to a win of the last
// level of the scene.
void GameView::OnLevelOver(const EngineMessages::PzGameOver& end) {
    ending->OnGameOver(end);
    HideButtons(false, false);
    itemBoard->Hide();
    marks->Hide();
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_InGameSettingSimple);
    // The index counts from zero: with five entries the last is 4, and 4 + 1 equals 5. A loss, or
    // a win with levels still to come, ends here.
    if (!end.win() || LevelIndex() + 1 != std::ssize(Entries())) return;
    // The written line is hidden when the timeline is over, not now. The entry is registered under
    // this view.
    if (MatchOpening::NeedTimeline())
        LevelTimelineLoader::Instance().OnTimeLineOver.Add({this, [this] { words->ShowPlot(false); }});
    Lookups::RequestCityInfo(false);
}

void GameView::OnOffside() {
    SoundEffect::Instance().Play(SoundID::sfx_whistle_fault);
    // The whistle is heard at each offside. The second sound is added in formal matches, except in
    // a spooky stadium.
    if (GameData::IsFormalMatch(CurrentMode().MatchSceneId) && !CurrentStadium().isSpooky)
        SoundEffect::Instance().Play(SoundID::Play_02_bigfault);
}

void GameView::OnPass(OpCode opCode, int databaseId) {
    // The points are added while the rating is available, with a mark for whether the hero was the
    // man named. Comment and carnival follow in either case and judge the pass for themselves.
    if (RatingStarManager& rating = RatingStarManager::Instance(); rating.Available())
        rating.AddScore(RatingStarManager::short_pass, false, databaseId == match->HeroDatabaseId);
    words->OnPassComment(opCode, databaseId);
    CarnivalManager::Instance().TryCollect(databaseId);
}

}   // namespace PZ
