/*
 * Times the camera's work from before culling until after rendering, and apart from that samples
 * the frame rate about every two seconds. The hook before culling sets the start time that the
 * hook after rendering reads, and each result goes into a short and a long average under the same
 * frame index.
 */
#include "game/ui/graphics/MeasureFrameTime.h"

#include <numeric>
#include <utility>

#include "runtime/core/Clock.h"

void FrameTimeCalculator::AddFrame(double time, int frameIndex) {
    const int total = static_cast<int>(sums.size()) * capacity;
    const int place = frameIndex % total;
    double& sum = sums[static_cast<size_t>(place / capacity)];
    // From the second round on, a bucket is emptied when its first frame comes. With 6 buckets of
    // 10, frame 60 drops frames 0 to 9, so the average then covers 51 frames and grows back to 60.
    if (frameIndex >= total && place % capacity == 0) {
        sum = 0;
        measured -= capacity;
    }
    sum += time;
    ++measured;
}

double FrameTimeCalculator::GetAvgTime() const {
    return measured > 0 ? std::accumulate(sums.begin(), sums.end(), 0.0) / measured : 0.016;
}

void MeasureFrameTime::Created() {
    auto* camera = Get<rt::Camera>();
    if (!camera) return;
    camera->BeforeCull.Add(this, &MeasureFrameTime::BeforeCull);
    camera->AfterRender.Add(this, &MeasureFrameTime::AfterRender);
}

void MeasureFrameTime::Enabled() {
    _lasttime = rt::Clock::UnscaledTime();
}

void MeasureFrameTime::ResetFPS() {
    _lasttime = rt::Clock::UnscaledTime();
    FpsSampleVersion = _fpsCounter = 0;
    FpsSampleDuration = FPS = 0;
}

void MeasureFrameTime::BeforeCull(rt::Camera&) {
    if (!IsActiveAndEnabled()) return;
    const int64_t frame = rt::Clock::Frame();
    // A gap in the frame numbers restarts the sample, or the pause would lower the rate.
    if (std::exchange(_lastframe, frame) < frame - 1) {   // the world stood still
        _fpsCounter = 0;
        _lasttime = rt::Clock::UnscaledTime();
    }
    ++_fpsCounter;
    const double now = rt::Clock::UnscaledTime();
    if (const double passed = now - _lasttime; passed > 2) {
        // 60 frames in 2.5 s make 24.
        FPS = static_cast<float>(_fpsCounter / passed);
        FpsSampleDuration = static_cast<float>(passed);
        ++FpsSampleVersion;
        _fpsCounter = 0;
        _lasttime = now;
    }
    _starttime = rt::Clock::RealTime();
}

void MeasureFrameTime::AfterRender(rt::Camera&) {
    if (!IsActiveAndEnabled()) return;
    const double time = rt::Clock::RealTime() - _starttime;
    _calculateSmall.AddFrame(time, _framecount);
    _calculateLarge.AddFrame(time, _framecount);
    ++_framecount;
}
