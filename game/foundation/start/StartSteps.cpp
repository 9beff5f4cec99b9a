/*
 * Keeps a table from step names to work, filled by Provide and read by Run, so that the lists
 * decide the order and not the moment of registration.
 */
#include "game/foundation/start/StartSteps.h"

#include <algorithm>
#include <map>
#include <string>

#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace Common {
namespace {
rt::Static<std::map<std::string, std::function<void()>, std::less<>>> provided;
}

// Providing a step twice keeps the later work.
void StartSteps::Provide(std::string_view step, std::function<void()> work) {
    const std::span<const char* const> lists[] = {Boot, Screen, Features, OtherStyle, FirstScene, Quit};
    const auto holdsIt = [&](auto list) { return std::ranges::find(list, step) != list.end(); };
    if (std::ranges::none_of(lists, holdsIt)) throw rt::Error("the start has no step " + std::string(step));
    (*provided)[std::string(step)] = std::move(work);
}

void StartSteps::Run(std::span<const char* const> steps) {
    for (const char* step : steps) {
        // Looked up only when its turn comes, so an earlier step can still provide it.
        const auto found = provided->find(std::string_view(step));
        if (found == provided->end()) throw rt::Error(std::string("nobody provides the step ") + step);
        rt::Log::Info("start: {0}", step);
        found->second();
    }
}

}   // namespace Common
