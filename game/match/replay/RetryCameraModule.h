#pragma once

#include <utility>
#include <vector>

#include "runtime/draw/View.h"

/// The flight of the camera in the close-up form of the rewind: over the man who had the ball, down to where
/// play goes on, and round to the angle of the next kick. Its time runs from 0 to 1.
class RetryCameraModule {
public:
    struct Flight {
        rt::View from;
        rt::Vec3 ball;           // where play goes on
        rt::Vec3 player;         // where the man who will be on it stands now
        float finalAngle = 0;    // degrees from +x
        float finalHeight = 0;   // of the camera
    };
    struct CameraFrame {
        rt::Vec3 lookAt, position;
    };

    explicit RetryCameraModule(const Flight& flight);

    CameraFrame Sample(float time) const;
    float GetCameraTargetMoveDistance() const;

private:
    template <class Value>
    using Keys = std::vector<std::pair<float, Value>>;

    void AddCurve(float from, rt::Vec3 start, rt::Vec3 control, float to, rt::Vec3 end);

    Keys<rt::Vec3> _lookatFrames;
    Keys<float> _distanceFrames, _horizontalAngleDegFrames, _verticalAngleRadFrames;
    bool _cubicRotate = false;   // it turns back half way, so it slows down there
};
