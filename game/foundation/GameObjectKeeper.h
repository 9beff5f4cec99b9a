#pragma once

#include "runtime/scene/Component.h"

/// Keeps its object when the scene changes. Every later one, from the same scene loaded again, removes its
/// own.
class GameObjectKeeper : public rt::Component {
private:
    void Created() override;
};
