// Empty until the driver's wait for a decision is there.

#include "game/match/input/BallDestInput.h"

namespace PZ {
rt::Routine BallDestInput::DelayWaitInput(std::shared_ptr<const EngineMessages::PzInput>, EngineFrame) {
    co_return;
}
rt::Routine BallDestInput::ShowArrowWithDelay() {
    co_return;
}
rt::Routine BallDestInput::DelayEnableSavePenalty() {
    co_return;
}
}   // namespace PZ
