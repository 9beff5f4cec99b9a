#pragma once

#include <string>
#include <vector>

#include "runtime/scene/Component.h"

/// A stretch of a timeline, in its own frames.
struct TimelinePart {
    std::string name;
    int startFrame = 1;
    int endFrame = 1;
};

/// Tells `CutSceneSetting`, on the same object, which parts a timeline has.
class TimelineParts : public rt::Component {
public:
    virtual std::vector<TimelinePart> GetAllParts() const = 0;
};

/// The takes of the walk-in. Its script begins each take just before these frames.
class admission_1 : public TimelineParts {   // sic
public:
    std::vector<TimelinePart> GetAllParts() const override {
        return {{"camera1", 210, 385},
                {"camera2", 454, 624},
                {"camera3", 636, 743},
                {"camera4", 749, 1038},
                {"camera5", 1057, 1271}};
    }
};
