#pragma once

#include <string>

#include "runtime/scene/Component.h"

/// Switches off the camera that another scene has brought for being looked at alone.
class DisableSceneCamera : public rt::Component {
public:
    static void Describe(rt::Fields<DisableSceneCamera>& saved);

    void ActiveCamera(bool active);

private:
    void Start() override { ActiveCamera(false); }

    std::string _scenePath;   // a part of the paths that it means
};
