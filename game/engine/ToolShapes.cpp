/*
 * Gives each training tool of a known type one box as its body; another type is logged and its
 * tool stays without. Shapes are appended, so a second call on the same configuration would double
 * them.
 */
#include "game/engine/ToolShapes.h"

#include <iterator>

#include "game/protocol/game.pb.h"
#include "runtime/core/Log.h"

namespace {

struct Box {
    float width, height, depth;   // m, along x, y and z of the model; it stands on the grass
};
// The index is the tool's type, so the order must stay.
constexpr Box bodies[] = {{0.3f, 0.45f, 0.3f}, {0.5f, 1.8f, 0.25f}, {1.8f, 1.2f, 0.08f}, {1.2f, 0.5f, 0.08f}};

}   // namespace

void AddToolShapes(EngineMessages::MatchConfig& config) {
    for (EngineMessages::TrainingTool& tool : *config.mutable_tools()) {
        if (tool.type() < 0 || tool.type() >= static_cast<int>(std::size(bodies))) {
            rt::Log::Error("there is no training tool {0}", tool.type());
            continue;
        }
        const Box& body = bodies[tool.type()];
        EngineMessages::CollisoinShape& shape = *tool.add_shapes();
        shape.set_type(EngineMessages::Box);
        for (const float edge : {body.width, body.height, body.depth}) shape.add_parameters(edge);
        // The second number raises the box's middle by half its height: 0.9 for the mannequin of
        // 1.8 m.
        for (const float number : {0.0f, body.height / 2, 0.0f, 0.0f, 0.0f, 0.0f, 1.0f})
            shape.add_trans(number);
    }
}
