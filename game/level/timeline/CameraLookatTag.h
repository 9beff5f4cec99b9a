#pragma once

#include <string>

#include "runtime/scene/Component.h"

/// On a virtual camera of a cutscene: whom it looks at once the match's players are bound.
class CameraLookatTag : public rt::Component {
public:
    static void Describe(rt::Fields<CameraLookatTag>& saved) {
        saved("lookatObj", &CameraLookatTag::lookatObj);
        saved("lookatBone", &CameraLookatTag::lookatBone);
    }

    std::string lookatObj;    // name of a track
    std::string lookatBone;   // of a node below its man
};
