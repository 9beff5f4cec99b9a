#pragma once

#include <vector>

#include "runtime/scene/Ref.h"

class AdBoardEffect;
namespace Common {
class PlayerBoneHolder;
}
namespace EngineMessages {
class MatchConfig;
}
namespace rt {
class Object;
}

/// What a match sets in the ground that it is played in, and takes from it. Each does nothing without a
/// ground.
namespace PZ::StadiumSetup {

/// A copy of the list.
std::vector<rt::Object*> Roots();

/// Tells the engine where its boards and stands are.
void Describe(EngineMessages::MatchConfig& config);
/// Shows the boards that the advertising plan wants. Gives those that celebrate goals.
std::vector<rt::Ref<AdBoardEffect>> SwitchBoards();
/// Under floodlights a man has the other shadow.
void ChooseShadow(Common::PlayerBoneHolder& man);

}   // namespace PZ::StadiumSetup
