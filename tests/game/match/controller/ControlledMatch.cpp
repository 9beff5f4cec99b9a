/*
 * Drives a running match from a test on two sides at once. On the player's side it looks up
 * windows and HUD nodes in the live scene and taps them, or swipes the ball. On the engine's side
 * it hands the controller messages as if the engine had sent them, and reads back what was sent to
 * the engine. The kicks read the pending input, so a decision has to be reached before either is
 * called.
 */
#include "tests/game/match/controller/ControlledMatch.h"

#include <gtest/gtest.h>

#include "game/engine/Connection.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/ui/UiText.h"
#include "tools/robot/Footballer.h"

ControlledMatch::ControlledMatch(const DirectMatch& which, const std::string& flags) : PlayedMatch(which) {
    EXPECT_TRUE(rt::Files::Write(rt::Folders::Config() + "/remote_values.txt", flags + "\n"));
}

bool ControlledMatch::IsOpen(const char* window) {
    return Common::ViewManager::Instance().IsWindowOpen(window);
}

bool ControlledMatch::ReachWindow(const char* window, double longest) {
    if (!WaitUntil([&] { return IsOpen(window); }, longest)) return false;
    Wait(0.6);
    return true;
}

// The window is looked up once, without waiting, so it must already be open; just the node gets up
// to five seconds to show. A failed assertion leaves this function, not the calling test.
void ControlledMatch::Press(const char* window, std::string_view node) {
    const Common::WindowBase* open = Common::ViewManager::Instance().GetWindow(window);
    const rt::Object* button = open ? open->Owner().FindBelow(node) : nullptr;
    ASSERT_TRUE(button) << window << " has no " << node;
    ASSERT_TRUE(WaitUntil([&] { return button->IsActiveInScene(); }, 5)) << node << " does not show";
    Click(button->Path());
}

void ControlledMatch::PressHud(std::string_view path) {
    Click(View().Owner().Find(path)->Path());
}

bool ControlledMatch::HudShows(std::string_view path) const {
    return View().Owner().Find(path)->IsActiveInScene();
}

std::string ControlledMatch::HudSays(std::string_view path) const {
    // A hidden node gives the same empty string as a blank label, but the path itself must exist.
    return HudShows(path) ? View().Owner().Find(path)->GetBelow<rt::UiText>()->Text() : "";
}

void ControlledMatch::KickAsSuggested() {
    const EngineMessages::PzInput& question = *Match().ballDestInput->CurrentInput;
    robot::Hand hand([this] { Step(); });
    // The fourth and fifth values are offsets from the ball: with the ball at x 10, z 5 and
    // offsets 8 and -3, the aim is x 18, z 2.
    rt::Vec3 aim = Match().GetBallPos() + rt::Vec3{question.vec(3), 0, question.vec(4)};
    if (question.func() == EngineMessages::SHOT || Match().ballDestInput->AngleTest(aim)) aim = {55, 1, 0};
    EXPECT_TRUE(robot::Footballer(hand, {}, 1).Kick(aim));
    Step();
}

void ControlledMatch::KickOutOfPlay() {
    PZ::BallDestInput& input = *Match().ballDestInput;
    const rt::Vec3 ball = Match().GetBallPos();
    EngineMessages::PzInput kick;
    kick.set_func(EngineMessages::LONGPASS);
    kick.set_playerid(input.CurrentInput->playerid());
    kick.set_targetid(-1);
    // The end point keeps the ball's x and takes the z of its own side: z -3 goes to -48, while z
    // 0 goes to 48.
    for (const float value : {ball.x, ball.z < 0 ? -48.f : 48.f, 0.f, 0.f, 0.f, 1.f}) kick.add_vec(value);
    Common::Connection::Instance().WriteMessage(OpCode::CsPzInput, kick);
    input.FinishInput(1);
}

bool ControlledMatch::WinLevel() {
    View().OnQuickWin();
    return WaitUntil([&] { return Driver().GameOverReceived(); });
}

void ControlledMatch::TellGoal(bool isSeen) {
    EngineMessages::MatchScoreChanged goal;
    goal.mutable_goalinfo()->set_playerid(Match().HeroDatabaseId);
    goal.mutable_goalinfo()->set_assistid(-1);
    Tell(OpCode::MatchScoreChanged, goal.SerializeAsString());
    if (isSeen) Tell(OpCode::ScSfxGoalScored);
}

void ControlledMatch::TellLoss() {
    Tell(OpCode::ScPzGameOver, EngineMessages::PzGameOver().SerializeAsString());
}

std::vector<std::string> ControlledMatch::SentSettings(std::string_view key) {
    std::vector<std::string> values;
    for (const auto& list : SentAs<EngineMessages::StringMapList>(OpCode::CsUpdateFootballConfigList))
        for (const auto& entry : list.keyvalues())
            if (entry.key() == key) values.push_back(entry.value());
    return values;
}

std::vector<std::string> ControlledMatch::Cutscenes() {
    constexpr std::string_view start = "load timeline:";
    std::vector<std::string> names;
    for (const rt::Log::Line& line : Log().Lines())
        if (line.text.starts_with(start))
            names.push_back(line.text.substr(std::max(line.text.rfind('/') + 1, start.size())));
    return names;
}
