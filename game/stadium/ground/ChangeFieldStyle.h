#pragma once

#include <optional>

#include "runtime/scene/Component.h"

/// Gives the pitch on its object the mowing pattern and the tufts of `StadiumStatus::GrassIndex`, whenever it
/// is shown. In a ground that it does not know it leaves the pitch alone.
class ChangeFieldStyle : public rt::Component {
public:
    /// Does nothing while the grass is the same as last time.
    void Apply();

private:
    void Enabled() override { Apply(); }

    std::optional<int> grassIndex;   // last applied
};
