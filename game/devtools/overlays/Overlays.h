#pragma once

#include <deque>
#include <string>

#include "runtime/ui/UiText.h"

// Read-outs for developers. Each writes into the label on its own object.

/// The frame rate, over every scene. It is made when the developer mode is first on, and hides with all below
/// it while that is off.
class GlobalFPS : public rt::Component {
public:
    static void Show();

private:
    void Start() override;
    void Update() override;
    void Measure();

    int64_t lastFrame = 0;
    double lastTime = 0;
};

namespace PZ {

/// Frame rate and quality, over a longer time.
class FpsDisplay : public rt::Component {
public:
    static void Describe(rt::Fields<FpsDisplay>& saved);

private:
    void Update() override;

    float fpsMeasuringDelta = 2;   // seconds
    float timePassed = 0;
    int m_FrameCount = 0;
};

/// The teams of the running match and their strength.
class DisplayFPS : public rt::Component {
private:
    void Start() override { Schedule(&DisplayFPS::Refresh, 1, 1); }
    void Refresh();
};

}   // namespace PZ

class CpuInfo : public rt::Component {
public:
    static int GetFrequency(int index);   // MHz; 0 past the last core

private:
    void Update() override;
};

/// The last ten lines that it was given.
class DisplayDebugInfo : public rt::Component {
public:
    void AddDebugInfo(std::string text);
    void ClearInfo() { lines.clear(); }

private:
    std::deque<std::string> lines;
};

// Marks by which a developer finds a label in a dump of the scene.
class DebugMessage : public rt::Component {};
class MatchDebugInfo : public rt::Component {};

/// Logs how long after a start things happen.
class TimeRecorder {
public:
    static void StartRecord();
    static void Record(std::string_view text);
};

/// Shows a tip while the pointer is over the collider beside it.
class PlayerDebugInfoProp : public rt::Component {
public:
    static void Describe(rt::Fields<PlayerDebugInfoProp>& saved);

    rt::Ref<rt::Object> Hint;   // with a label called "Text" below it
    std::string Text;

private:
    void Update() override;
};
