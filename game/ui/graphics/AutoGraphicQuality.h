#pragma once

#include <memory>

#include "game/ui/graphics/MeasureFrameTime.h"
#include "runtime/draw/CutWatch.h"
#include "runtime/scene/Component.h"

namespace Common {

/// What the app knows of the device beyond its profile.
class AutoGraphicQualityHelper {
public:
    virtual ~AutoGraphicQualityHelper() = default;
    virtual bool IsLowMemoryDevice() const = 0;
};

class EmptyAutoGraphicQualityHelper : public AutoGraphicQualityHelper {
public:
    bool IsLowMemoryDevice() const override { return false; }
};

/// Chooses the level of `rt::Quality`, 0 to 5: first from memory, processor and screen, then every 2 s one
/// down after three slow samples, and one up when pictures take next to no time. Below level 0 the world is
/// drawn smaller and enlarged. After a while of fluent pictures one step up is tried, as far as the first
/// estimate. Each change waits for a cut, or until the world stands still. A software driver goes on in the
/// next match as the last one has ended. It belongs on the camera of the match, whose frames it measures.
class AutoGraphicQuality : public rt::Component {
public:
    static void Describe(rt::Fields<AutoGraphicQuality>& saved);

    static int EstimateQualityLevel();
    /// The estimate, made once.
    static int GetDeviceQualityLevel();
    static bool IsLowDevice() { return GetDeviceQualityLevel() < 1; }
    static bool LowGraphicDevice() { return AndroidVersion() < 28; }
    static int AndroidVersion();
    static int GetProcessorFrequency();   // MHz

    /// Outside 0 to 5 it only lifts the limit of the stadium's shaders.
    static void SetQualityLevel(int level);
    static void SetStadiumShaderLOD(int shaderLOD);
    /// As the component has last set it; the start of the game does not count.
    static int CurQualityIndex();
    static std::unique_ptr<AutoGraphicQualityHelper>& Helper();

    /// `applyExpensiveChanges`: also fog and the size of textures.
    void OnGraphicLevelChanged(int level, bool applyExpensiveChanges);

    bool AutomaticQuality = true;
    rt::Ref<rt::Object> levelUI;   // a panel for choosing by hand; may be none

private:
    enum class Change { None, More, Try, Less, Blur };

    void Start() override;
    void Update() override;
    void Destroyed() override { SetStadiumShaderLOD(-1); }
    void ConnectPanel();
    void FogChosen(const bool& on);
    void LevelChosen(const int& level) { OnGraphicLevelChanged(level, true); }
    rt::Routine Adapt();
    void ConfigGraphic();
    bool HasTimeToSpare();
    void Take(Change change);
    /// False when there is no such level.
    bool TakeLevel(int level);

    static constexpr int _maxQualityLevel = 5;
    rt::Ref<MeasureFrameTime> _frameTimer;
    rt::CutWatch cuts;
    Change next = Change::None;   // with the next cut
    int seenSample = 0;
    int highTrendCount = 0, lowTrendCount = 0, blurTrendCount = 0;
    int upgradeThredhold = 10;   // sic; grows with every step up
};

}   // namespace Common
