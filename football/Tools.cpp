#include "football/Tools.h"

#include "football/Setup.h"
#include "football/State.h"

namespace football {

void PlaceTools(State& state, const Setup& setup) {
    state.tools = {};
    state.tools.count = std::min<int>(setup.tools.size(), MaxTools);
    for (int i = 0; i < state.tools.count; ++i) {
        const ToolSetup& tool = setup.tools[i];
        state.tools.all[i].position = tool.position;
        state.tools.all[i].rotation = {tool.rotation[0], tool.rotation[1], tool.rotation[2],
                                       tool.rotation[3]};
    }
}

void MoveTools(State&, const Setup&, Vec3) {}

}   // namespace football
