/*
 * Runs a loop of shots driven by the match itself. Start lays out the targets, Update shoots at
 * the current one whenever the input waits for a shot, and ReceiveMessage stores the outcome,
 * moves on and has the step retried, which leads back to Update. The index of the current target
 * links the three, and the panel draws the results by the same numbering.
 */
#include "game/devtools/checker/BallDestAutoInput.h"

#include <utility>

#include "game/engine/Connection.h"
#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/net/link/MessagePool.h"
#include "runtime/core/Log.h"
#include "runtime/ui/Panels.h"

namespace {

// Sorts messages into scored, failed and 0 for those that do not decide a shot. An own goal counts
// as scored, and the end of the game as failed.
int ResultOf(OpCode op) {
    using enum OpCode;
    for (const OpCode goal : {ScCommNormalGoal, ScCommLongGoal, ScCommHeaderGoal, ScCommOwnGoal})
        if (op == goal) return 1;
    for (const OpCode miss :
         {ScCommInterfere, ScCommWoodwork, ScCommMissNear, ScCommMissFar, ScCommDeflect, ScCommCatch,
          ScCommOverSideline, ScCommClearance, ScCommInterception, ScPzGameOver})
        if (op == miss) return -1;
    return 0;
}

}   // namespace

void BallDestAutoInput::Start() {
    Common::Connection::Instance().AddListener({this, &BallDestAutoInput::ReceiveMessage});
    // Point number row * columns + column, which Draw relies on. Row 0 lies on the grass and row
    // 10 at the full goal height; column 0 gives -1 times the half width and column 19 gives 2 *
    // 19 / 19 - 1 = +1 times.
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            targetPoints.push_back(
                {Court::pitchHalfW, Court::goalHeight * static_cast<float>(row) / (rows - 1),
                 Court::goalHalfWidth * (2 * static_cast<float>(column) / (columns - 1) - 1)});
    rets.resize(targetPoints.size());
    rt::Panels::Drawing().Add(this, &BallDestAutoInput::Draw);
}

void BallDestAutoInput::Destroyed() {
    // At shutdown the connection may already be gone, and then there is nothing to leave.
    if (Common::Connection::Exists())
        Common::Connection::Instance().RemoveListener({this, &BallDestAutoInput::ReceiveMessage});
}

void BallDestAutoInput::Update() {
    PZ::BallDestInput& destInput = *Get<PZ::BallDestInput>();
    if (!working || !destInput.Waitinput ||
        destInput.InputStep() != PZ::BallDestInput::INPUT_STATE::WAITING_INPUT)
        return;
    // Set before the shot, so that a result would count even if it came during the call.
    isInFlight = true;
    destInput.HitTest(true, targetPoints.at(static_cast<size_t>(hitIndex)), {});
}

void BallDestAutoInput::ReceiveMessage(const Common::GameMessage& message) {
    const OpCode op{message.OpCode};
    if (!working || op == OpCode::FrameDetail || op == OpCode::ScCineSelectAnim) return;
    rt::Log::Info("recv {0}", EnumText(op));
    const int result = ResultOf(op);
    // The order matters: an undecided message returns before the exchange and leaves the shot in
    // flight, while the first decisive one clears the flag and shuts out those that follow it.
    if (result == 0 || !std::exchange(isInFlight, false)) return;
    rets[static_cast<size_t>(hitIndex)] = result;
    if (autoIncrement && hitIndex + 1 == std::ssize(rets)) {
        working = false;
        return;
    }
    // Adds 1 or 0. Without autoIncrement the same point is shot at again and its result
    // overwritten.
    hitIndex += autoIncrement;
    PZ::GameView::Current()->RetryStep(true);
}

void BallDestAutoInput::Draw() {
    rt::Panels::Window("Automatic shooter", panel, [this] {
        static constexpr const char* signs[] = {"× ", "– ", "+ "};
        rt::Panels::Toggle("Shoot", working);
        // Rows are stored from the grass upwards, so they are printed from the last to the first.
        // Adding 1 turns a result of -1, 0 or 1 into an index from 0 to 2 into the signs.
        for (int row = rows - 1; row >= 0; --row) {
            std::string marks;
            for (int column = columns - 1; column >= 0; --column)   // as the shooter sees the goal
                marks += signs[rets[static_cast<size_t>(row * columns + column)] + 1];
            rt::Panels::Text(marks);
        }
    });
}
