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
#include "runtime/draw/StillWorld.h"
#include "runtime/draw/shading/Shader.h"
#include "runtime/ui/Controls.h"

namespace Common {

namespace {

constexpr int shortWait = 10, longWait = 300;   // in samples: 20 s and ten minutes

/// When better pictures are worth a try. Few drivers tell of the time that they have to spare, and what has
/// made them slow may be over: so it is tried, after a while of fluent pictures, and more seldom where it was
/// in vain.
class QualityTrial {
public:
    /// After a fluent sample. True when it is time for one step up.
    bool IsDue() {
        if (++fluent < wait) return false;
        fluent = 0;
        if (std::exchange(isOpen, false)) wait = std::max(wait / 2, shortWait);   // the last one was right
        return true;
    }
    void Begin() { isOpen = true; }
    /// After a slow one. Play has some at any time: a window opens, the next level is set up.
    void Doubt() { fluent = std::max(fluent - 2, 0); }
    void TakeBack() {
        fluent = 0;
        if (std::exchange(isOpen, false)) wait = std::min(wait * 2, longWait);
    }

private:
    int fluent = 0, wait = shortWait;   // samples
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
    const bool isBlurred = rt::Quality::Sharpness() < 1, isVerySlow = _frameTimer->FPS < leastSharp;
    // Whoever has so many sees better with fewer sharp ones.
    const float enough = isBlurred ? std::min(LeastFluent(), 1.1f * leastSharp) : LeastFluent();
    if (_frameTimer->FPS >= enough) {
        lowTrendCount = blurTrendCount = 0;
        if (next == Change::Less || next == Change::Blur) next = Change::None;
        if (deviceQuality->trial.IsDue())
            next = Change::Try;
        else if (PixelsOfSoftwareDriver() == 0 && HasTimeToSpare())
            next = Change::More;
        return;
    }
    if (next == Change::Try || next == Change::More) next = Change::None;
    highTrendCount = 0;
    deviceQuality->trial.Doubt();
    blurTrendCount = isVerySlow ? blurTrendCount + 1 : 0;
    if (++lowTrendCount >= 3 && CurQualityIndex() > 0)
        next = Change::Less;
    else if (blurTrendCount >= 5)
        next = Change::Blur;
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

/// A change in the middle of a shot would be seen.
void AutoGraphicQuality::Update() {
    const auto* camera = Get<rt::Camera>();
    const bool isUnseen = (camera && cuts.IsCut(camera->Seen())) || rt::StillWorld::Any();
    if (isUnseen) Take(std::exchange(next, Change::None));
}

void AutoGraphicQuality::Take(Change change) {
    const int level = CurQualityIndex();
    if (change == Change::More && !TakeNextSharpness(false)) TakeLevel(level + 1);
    // Above the estimate pictures are known to be too slow.
    if (change == Change::Try &&
        (TakeNextSharpness(false) || (level < EstimateQualityLevel() && TakeLevel(level + 1))))
        deviceQuality->trial.Begin();
    if (change == Change::Less ? TakeLevel(level - 1) : change == Change::Blur && TakeNextSharpness(true)) {
        lowTrendCount = blurTrendCount = 0;
        deviceQuality->trial.TakeBack();
    }
}

bool AutoGraphicQuality::TakeLevel(int level) {
    if (level < 0 || level > _maxQualityLevel) return false;
    OnGraphicLevelChanged(level, false);
    return true;
}

}   // namespace Common
