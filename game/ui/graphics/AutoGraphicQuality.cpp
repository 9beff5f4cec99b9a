#include "game/ui/graphics/AutoGraphicQuality.h"

#include <algorithm>
#include <optional>

#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/FastDepthOfField.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/shading/Shader.h"
#include "runtime/ui/Controls.h"

namespace Common {

namespace {

constexpr int aMinute = 30, tenMinutes = 300;   // in samples

/// When better pictures are worth a try, for a driver that tells nothing of the time it has to spare: after a
/// minute of fluent ones, and half as long again after each try that was taken back.
class QualityTrial {
public:
    /// After a fluent sample. True when it is time for one step up.
    bool IsDue() {
        if (++fluent < wait) return false;
        fluent = 0;
        isOpen = false;   // the last one has proved itself
        return true;
    }
    void Begin() { isOpen = true; }
    void Interrupt() { fluent = 0; }
    void TakeBack() {
        fluent = 0;
        if (std::exchange(isOpen, false)) wait = std::min(wait * 3 / 2, tenMinutes);
    }

private:
    int fluent = 0, wait = aMinute;   // samples
    bool isOpen = false;
};

struct DeviceQuality {
    int _curQualityIndex = 0;
    std::optional<int> DeviceQualityLevel;
    int _WindowWidth = 0, _WindowHeight = 0;   // as first seen
    int pixels = 0;                            // of a software driver, in the last match
    QualityTrial trial;                        // goes on from match to match: many are shorter than a minute
    std::unique_ptr<AutoGraphicQualityHelper> _helper = std::make_unique<EmptyAutoGraphicQualityHelper>();
};
rt::Static<DeviceQuality> deviceQuality;

/// Of `rt::Quality::Sharpness`. Enlarging costs a software driver as much as 0.65 would save.
constexpr float sharpnesses[] = {1, 0.5f};
constexpr float leastSharp = 40;   // pictures a second: a blurred world is worse than fewer of them

/// The pixels of a match that each core has to fill, where the processor draws; else none.
int PixelsOfSoftwareDriver() {
    const auto isCalled = [&driver = rt::Profile::Current().gpuName](const char* name) {
        return driver.find(name) != std::string::npos;
    };
    if (!isCalled("llvmpipe") && !isCalled("softpipe") && !isCalled("SwiftShader")) return 0;
    const rt::Screen& screen = rt::Screen::Current();
    return screen.world.width * screen.windowHeight / std::clamp(rt::Profile::Current().cores, 1, 8);
}

/// They decide, whatever else the machine has: measured for 60 pictures a second (docs/speed.md).
int MostOfSoftwareDriver() {
    const int pixels = PixelsOfSoftwareDriver();
    return pixels == 0 ? 5 : pixels <= 300'000 ? 2 : pixels <= 520'000 ? 1 : 0;
}

float FirstSharpness() {
    return sharpnesses[PixelsOfSoftwareDriver() <= 1'500'000 ? 0 : 1];
}

/// False when there is none.
bool TakeNextSharpness(bool isLess) {
    const auto now = std::ranges::find(sharpnesses, rt::Quality::Sharpness());
    if (now == (isLess ? std::end(sharpnesses) - 1 : std::begin(sharpnesses))) return false;
    rt::Quality::SetSharpness(isLess ? now[1] : now[-1]);
    return true;
}

/// Pictures a second. A display that shows no more than 50 never gets 55.
float LeastFluent() {
    constexpr float fluent = 55, shareOfDisplay = 0.9f;
    const int display = rt::Screen::DisplayRate();
    return display > 0 ? std::min(fluent, shareOfDisplay * static_cast<float>(display)) : fluent;
}

template <class Control>
Control* ControlOfPanel(const rt::Ref<rt::Object>& panel, std::string_view name) {
    const rt::Object* child = panel ? panel->Find(name) : nullptr;
    return child ? child->Get<Control>() : nullptr;
}

}   // namespace

void AutoGraphicQuality::Describe(rt::Fields<AutoGraphicQuality>& saved) {
    saved("AutomaticQuality", &AutoGraphicQuality::AutomaticQuality);
    saved("levelUI", &AutoGraphicQuality::levelUI);   // on no template
}

int AutoGraphicQuality::AndroidVersion() {
    return rt::Profile::Current().systemLevel;
}

int AutoGraphicQuality::GetProcessorFrequency() {
    return rt::Profile::Current().megahertz;
}

int AutoGraphicQuality::CurQualityIndex() {
    return deviceQuality->_curQualityIndex;
}

std::unique_ptr<AutoGraphicQualityHelper>& AutoGraphicQuality::Helper() {
    return deviceQuality->_helper;
}

int AutoGraphicQuality::EstimateQualityLevel() {
    if (LowGraphicDevice()) return 0;
    const rt::Profile& device = rt::Profile::Current();
    int &width = deviceQuality->_WindowWidth, &height = deviceQuality->_WindowHeight;
    if (width == 0 || height == 0) width = device.screenWidth, height = device.screenHeight;

    const float memory = static_cast<float>(std::min(device.memoryMB, 10240)) / 10240;
    const float frequency = static_cast<float>(std::clamp(GetProcessorFrequency(), 1400, 3500)) / 1024;
    const float has = memory * (device.cores >= 6 ? 6000.f : 3000.f) * frequency;
    const float need = static_cast<float>(width * height + 120000) * 0.00006f;
    constexpr float thresholds[_maxQualityLevel] = {20, 45, 80, 120, 200};
    int level = 0;
    while (level < _maxQualityLevel && has > need * thresholds[level]) ++level;
    level = std::min(level, MostOfSoftwareDriver());
    rt::Log::Info("resolution {0}x{1} need {2} has {3} = {4} level", width, height, need, has, level);
    return level;
}

int AutoGraphicQuality::GetDeviceQualityLevel() {
    auto& known = deviceQuality->DeviceQualityLevel;
    if (!known) known = EstimateQualityLevel();
    return *known;
}

void AutoGraphicQuality::SetQualityLevel(int level) {
    if (level >= 0 && level <= _maxQualityLevel) {
        rt::Quality::SetLevel(level);
        rt::Quality::SetOwnShadows(level >= 2 ? rt::Quality::Shadows::All : rt::Quality::Shadows::None);
    }
    SetStadiumShaderLOD(level == 0 ? 100 : -1);
}

void AutoGraphicQuality::SetStadiumShaderLOD(int shaderLOD) {
    for (const char* name : {"Pitchcraft/Stadium Diffuse", "Pitchcraft/Stadium Diffuse Detail"})
        if (const auto shader = rt::Shader::Exists(name) ? rt::Shader::Find(name) : nullptr)
            shader->maximumLod = shaderLOD;
}

void AutoGraphicQuality::OnGraphicLevelChanged(int level, bool applyExpensiveChanges) {
    rt::Log::Info("change quality {0}", level);
    deviceQuality->_curQualityIndex = level;
    SetQualityLevel(level);   // also for the same level: the last component has lifted the shaders' limit
    if (applyExpensiveChanges) {
        rt::SceneLight::Current().hasFog &= level > 2;
        if (PZ::ABTest::MasterTextureLimit() == 0)
            rt::Quality::SetTextureLimit(level == 0 || Helper()->IsLowMemoryDevice() ? 1 : 0);
    }
    FastDepthOfFieldManager::Instance().Refresh();
}

void AutoGraphicQuality::Start() {
    ConnectPanel();
    if (AutomaticQuality) {
        const int pixels = PixelsOfSoftwareDriver(), before = std::exchange(deviceQuality->pixels, pixels);
        const bool isKnown = pixels > 0 && pixels == before;   // from the match before
        OnGraphicLevelChanged(isKnown ? CurQualityIndex() : EstimateQualityLevel(), true);
        if (!isKnown) rt::Quality::SetSharpness(FirstSharpness());
        if (!LowGraphicDevice()) StartCoroutine(Adapt());
    }
    _frameTimer = Owner().GetOrAdd<MeasureFrameTime>();
}

void AutoGraphicQuality::ConnectPanel() {
    if (auto* fog = ControlOfPanel<rt::Toggle>(levelUI, "FogUI"))
        fog->Changed.Add(this, &AutoGraphicQuality::FogChosen);
    auto* graphicLevel = ControlOfPanel<rt::Dropdown>(levelUI, "GrahpicLevel");   // sic
    if (AutomaticQuality && levelUI) levelUI->SetActive(false);
    if (AutomaticQuality || !graphicLevel) return;
    levelUI->SetActive(true);
    graphicLevel->Changed.Add(this, &AutoGraphicQuality::LevelChosen);
    graphicLevel->SetIndex(CurQualityIndex());
}

void AutoGraphicQuality::FogChosen(const bool& on) {
    rt::SceneLight::Current().hasFog = on;
}

rt::Routine AutoGraphicQuality::Adapt() {
    co_await rt::RealSeconds(3);
    for (;;) {
        ConfigGraphic();
        co_await rt::RealSeconds(2);
    }
}

void AutoGraphicQuality::ConfigGraphic() {
    const auto* camera = Get<rt::Camera>();
    const bool isMeasured =
        _frameTimer && _frameTimer->IsActiveAndEnabled() && camera && camera->IsActiveAndEnabled();
    if (!AutomaticQuality || !isMeasured) return;
    const int sample = _frameTimer->FpsSampleVersion;
    if (std::exchange(seenSample, sample) == sample) return;   // nothing has been drawn since
    if (_frameTimer->FPS >= LeastFluent()) {
        lowTrendCount = 0;
        if (PixelsOfSoftwareDriver() > 0)
            TryMore();
        else if (HasTimeToSpare() && !TakeNextSharpness(false))
            TakeLevel(CurQualityIndex() + 1);
        return;
    }
    const bool isVerySlow = _frameTimer->FPS < leastSharp;
    highTrendCount = 0;
    lowTrendCount += isVerySlow ? 2 : 1;
    if (lowTrendCount > 1) deviceQuality->trial.Interrupt();   // one alone is a hitch
    if (lowTrendCount < 3) return;
    lowTrendCount = 0;
    if (TakeLevel(CurQualityIndex() - 1) || (isVerySlow && TakeNextSharpness(true)))
        deviceQuality->trial.TakeBack();
}

bool AutoGraphicQuality::HasTimeToSpare() {
    constexpr double spare = 0.0025;   // s a picture
    const double time = _frameTimer->GetRecentFrameTime();
    highTrendCount = time < spare ? highTrendCount + static_cast<int>((spare - time) / 0.00025) + 1 : 0;
    if (highTrendCount < upgradeThredhold) return false;
    highTrendCount = 0;
    upgradeThredhold = std::min(upgradeThredhold * 3 / 2, 30);
    return true;
}

/// A software driver's pictures are drawn later than they are timed. Above the estimate they are known to be
/// too slow.
void AutoGraphicQuality::TryMore() {
    if (!deviceQuality->trial.IsDue()) return;
    if (TakeNextSharpness(false) ||
        (CurQualityIndex() < EstimateQualityLevel() && TakeLevel(CurQualityIndex() + 1)))
        deviceQuality->trial.Begin();
}

bool AutoGraphicQuality::TakeLevel(int level) {
    if (level < 0 || level > _maxQualityLevel) return false;
    OnGraphicLevelChanged(level, false);
    return true;
}

}   // namespace Common
