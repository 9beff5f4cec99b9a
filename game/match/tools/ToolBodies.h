#pragma once

namespace rt {
class Object;
}
namespace EngineMessages {
class TrainingTool;
}

namespace PZ {

/// Tells the engine the body of a prop by the colliders of its model. One on the root alone is the tool's own
/// shape. Else those below the root are its parts; the ones called "Goal" are where the ball has to go.
void DescribeToolBody(const rt::Object& model, EngineMessages::TrainingTool& tool);

}   // namespace PZ
