#pragma once

#include <set>
#include <string>

#include "runtime/motion/Animator.h"

/// Turns a figure's head towards the main camera while its animator plays one of some clips.
class IKLookAtCamera : public rt::Component {
public:
    rt::Vec3 offset;   // from the camera to where he looks
    std::set<std::string> actionOn;

private:
    void Start() override;
    void LateUpdate() override;
    bool PlaysAction() const;

    rt::Ref<rt::Animator> ani;
    rt::Ref<rt::Object> head;
    bool isTurned = false;
};
