/*
 * Keeps a match of one level going by itself. Update cuts cutscenes short, restarts the match 1.2
 * s after its end, presses the ready button and, when a question has stood for a second, has
 * Answer send the bot's kick to the engine. Its two timers run on unscaled time and fall back to
 * zero once their condition ends. If wanted, Start adds a second camera, which LateUpdate moves
 * along with the ball.
 */
#include "tools/look/watch/Watcher.h"

#include <algorithm>

#include "game/avatar/poster/PosterCamera.h"
#include "game/engine/Connection.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/ui/Controls.h"
#include "tools/robot/Footballer.h"

using Common::Extentions::ToEngineVector;

void Watcher::Start() {
    // Read only here, so isAbove has to be set before Start runs.
    if (!isAbove) return;
    eyeAbove = rt::Object::Create("Above", Owner());
    rt::Camera& camera = eyeAbove->Add<rt::Camera>();
    camera.fieldOfView = 50;
    camera.order = 100;
    eyeAbove->Add<PosterCamera>();
}

void Watcher::Update() {
    PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->remoteMatch) return;
    if (LevelTimelineLoader::Instance().IsBusy()) LevelTimelineLoader::Instance().StopTimeLine(false);

    // Before the result, or instead of an offer.
    const bool isOver = match->remoteMatch->goalScored || match->remoteMatch->GameOverReceived();
    // The old value is kept so that the restart happens only in the frame that crosses the mark:
    // 1.19 to 1.21 restarts, 1.21 to 1.23 doesn't.
    const float overBefore =
        std::exchange(secondsOver, isOver ? secondsOver + rt::Clock::UnscaledDeltaTime() : 0);
    if (overBefore <= 1.2f && secondsOver > 1.2f) {
        Common::ViewManager::Instance().CloseAllWindow(false);
        match->gameView->RestartGame(false);
    }

    const bool isAsked = robot::Footballer::IsAsked();
    const auto& ready = match->gameView->prepareBtn;
    if (player && ready && ready->IsActiveAndEnabled() && match->FrameCount > 100) ready->Click();
    // Answer doesn't reset this timer. If the question still stood in the next frame, Update would
    // answer again.
    secondsAsked = isAsked ? secondsAsked + rt::Clock::UnscaledDeltaTime() : 0;
    if (player && secondsAsked > 1) Answer(*match);
}

void Watcher::Answer(PZ::Match& match) {
    PZ::BallDestInput& input = *match.ballDestInput;
    if (PZ::GameDataEffective::Now().SavePenalty)   // he knows where it goes
        return input.SaveTest({match.matchConfig->shootparam(0), match.matchConfig->shootparam(1), 0});
    // Needs a player, which Update has tested. Only the aim, kind and curve of the reply are sent;
    // the target goes out as -1.
    const football::Reply reply = bots::Answer(*player, robot::Footballer::SightOfMatch(), dice);
    const rt::Vec3 aim = Common::Extentions::ToSceneVector(reply.aim);
    // Points from the aim back to the camera, with length 1, turned into the engine's axes like
    // the aim it follows in the message.
    const football::Vec3 back = ToEngineVector(rt::Normalized(match.PlayCamera()->Place().Position() - aim));
    EngineMessages::PzInput kick;
    kick.set_func(reply.kind == football::Reply::Kind::Shot ? EngineMessages::SHOT
                                                            : EngineMessages::LONGPASS);
    for (const float number : {reply.aim.x, reply.aim.y, reply.aim.z, back.x, back.y, back.z})
        kick.add_vec(number);
    kick.set_angle(reply.curve);
    kick.set_playerid(input.CurrentInput->playerid());
    kick.set_targetid(-1);
    Common::Connection::Instance().WriteMessage(OpCode::CsPzInput, kick);
    // A vector times itself is its squared length: an aim 3 and 4 away along two axes gives 25.
    input.FinishInput(Dot(aim - match.GetBallPos(), aim - match.GetBallPos()));
}

/// High behind the ball, up to the goal.
void Watcher::LateUpdate() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!eyeAbove || !match) return;
    const rt::Vec3 ball = Court::ClampPointInCourt(Common::Extentions::ToXZVector(match->GetBallPos()));
    const rt::Vec3 toGoal = Court::GoalCenter + rt::Vec3{8, 0, 0} - ball, ahead = rt::Normalized(toGoal);
    // The limits keep the camera's distance, 8 + 1.2 * reach, between 27.2 and 51.2, however near
    // or far the goal is.
    const float reach = std::clamp(rt::Length(toGoal), 16.f, 36.f);
    // With `ahead` level, the view falls 1.3 for each 1 forward, about 52 degrees.
    const rt::Vec3 down = rt::Normalized(ahead - rt::Vec3{0, 1.3f, 0});
    eyeAbove->Place().SetPositionAndRotation(ball + ahead * (reach * 0.35f) - down * (8 + reach * 1.2f),
                                             rt::Quat::LookRotation(down));
}
