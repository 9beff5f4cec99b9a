#pragma once

#include "runtime/scene/Component.h"

/// A shirt as a prop. Once the cutscene is cast it gets a `ChangeJersy` for the kit of the hero or scorer; a
/// picture that code has put on it by then stays. The hero's follows his name.
class TimelineShirt : public rt::Component {
private:
    void LateUpdate() override;
};
