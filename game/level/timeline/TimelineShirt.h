#pragma once

#include "runtime/scene/Component.h"

/// A shirt as a prop: shows the back of the one that the cutscene's hero or scorer wears, unless code has put
/// a picture on it by then.
class TimelineShirt : public rt::Component {
private:
    void LateUpdate() override;
};
