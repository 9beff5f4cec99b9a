#pragma once

#include <vector>

#include "runtime/draw/Camera.h"
#include "runtime/scene/Component.h"

/// Average of recent frame times, over buckets that are emptied in turn.
class FrameTimeCalculator {
public:
    FrameTimeCalculator(int count, int capacity) : capacity(capacity), sums(static_cast<size_t>(count)) {}

    void AddFrame(double time, int frameIndex);
    double GetAvgTime() const;   // seconds; 0.016 before the first frame

private:
    int capacity;
    std::vector<double> sums;
    int measured = 0;
};

/// Measures the frames of the camera on its object.
class MeasureFrameTime : public rt::Component {
public:
    double GetRecentFrameTime() const { return _calculateSmall.GetAvgTime(); }
    double GetAvgFrameTime() const { return _calculateLarge.GetAvgTime(); }

    float FPS = 0;
    int FpsSampleVersion = 0;      // samples taken
    float FpsSampleDuration = 0;   // seconds
    void ResetFPS();

private:
    void Created() override;
    void Enabled() override;
    void BeforeCull(rt::Camera& camera);
    void AfterRender(rt::Camera& camera);

    double _starttime = 0;
    double _lasttime = 0;
    int64_t _lastframe = 0;
    int _fpsCounter = 0;
    int _framecount = 0;
    FrameTimeCalculator _calculateSmall{6, 10};
    FrameTimeCalculator _calculateLarge{12, 20};
};
