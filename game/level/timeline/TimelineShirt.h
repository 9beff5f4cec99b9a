#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Ref.h"

namespace rt {
class Renderer;
class Texture;
}   // namespace rt

/// A shirt as a prop. Once the cutscene is cast it gets a `ChangeJersy` for the kit of the hero or scorer; a
/// picture that code has put on it by then stays. The hero's follows his name.
class TimelineShirt : public rt::Component {
public:
    static void Describe(rt::Fields<TimelineShirt>& saved);

private:
    void LateUpdate() override;
    void Destroyed() override;
    void TakeOff(rt::Object& lead);

    bool isTakenOff = false;   // from the man himself, who stands there in his undershirt
    std::vector<std::pair<rt::Ref<rt::Renderer>, std::shared_ptr<const rt::Texture>>> worn;
};
