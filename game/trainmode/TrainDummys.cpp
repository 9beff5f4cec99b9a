/*
 * Finds the scene's marked objects by name on first request and remembers them until the cache is
 * cleared.
 */
#include "game/trainmode/TrainDummys.h"

#include "runtime/core/Error.h"

namespace TrainMode {

rt::Object& TrainDummys::GetDummyTransform(DummyType dummyType) {
    // Indexed by the enum's value, so the order here must match that of `DummyType`.
    static constexpr const char* names[] = {"Ball1", "Goal", "GoalNet1", "GoalNet2"};
    const std::string name = names[static_cast<int>(dummyType)];
    rt::Ref<rt::Object>& dummy = cachedDummy[dummyType];
    if (!dummy && dummyRoot) dummy = dummyRoot->FindBelow(name);
    if (!dummy) throw rt::Error("the practice has no mark " + name);
    return *dummy;
}

}   // namespace TrainMode
