/*
 * Small helpers for screens: sprite lookup, temporary graphics settings, frame timing, a copy
 * button and flag-dependent visibility. Most stand alone, but MeasureFrameTime feeds two
 * FrameTimeCalculators from its camera's callbacks, BeforeCull starting the clock and AfterRender
 * storing the result. SetMinGraphicsLevel components share one counted record, so each Enabled
 * needs its matching Disabled.
 */
#include "game/ui/SmallServices.h"

#include <algorithm>
#include <numeric>

#include "game/foundation/ResourcesManager.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Quality.h"
#include "runtime/services/Phone.h"

std::shared_ptr<rt::Sprite> FlagHelper::GetSprite(std::string_view atlasName, std::string_view spriteName) {
    const auto atlas = Common::ResourcesManager::Instance().GetSpriteAtlas(atlasName, false);
    auto sprite = atlas ? atlas->Find(spriteName) : nullptr;
    // A missing atlas and a missing sprite end in the same warning, and the caller gets null for
    // both.
    if (!sprite) rt::Log::Warning("cant get :{0} from altas:{1}", spriteName, atlasName);   // sic
    return sprite;
}

std::shared_ptr<rt::Sprite> FlagHelper::GetGuildBadge(std::string_view name) {
    auto badge = GetSprite(guildBadgeAltasName, name);
    // If England's badge is missing too, the result is still null and a second warning is logged.
    return badge ? badge : GetSprite(guildBadgeAltasName, "England");
}

std::vector<std::shared_ptr<rt::Sprite>> FlagHelper::GetAllSprites(std::string_view atlasName) {
    std::vector<std::shared_ptr<rt::Sprite>> sprites;
    // A missing atlas gives an empty list, without a warning.
    if (const auto atlas = Common::ResourcesManager::Instance().GetSpriteAtlas(atlasName, false))
        for (const auto& [name, sprite] : atlas->Sprites()) sprites.push_back(atlas->Find(name));
    return sprites;
}

// --- Graphics of a screen

namespace {
// Shared by every SetMinGraphicsLevel. The saved values mean something only while refCount is
// above zero.
struct GraphicsGates {
    int refCount = 0;
    int level = 0, pixelLights = 0, antiAliasing = 0;   // before the first one
};
rt::Static<GraphicsGates> gates;
}   // namespace

void SetMinGraphicsLevel::Describe(rt::Fields<SetMinGraphicsLevel>& saved) {
    saved("qualityLevel", &SetMinGraphicsLevel::qualityLevel);
    saved("pixelLightCount", &SetMinGraphicsLevel::pixelLightCount);
    saved("antiAliasing", &SetMinGraphicsLevel::antiAliasing);
}

void SetMinGraphicsLevel::Enabled() {
    using rt::Quality;
    if (gates->refCount++ == 0) {
        gates->level = Quality::Level();
        gates->pixelLights = Quality::Current().pixelLights;
        gates->antiAliasing = Quality::Current().antiAliasing;
    }
    // The level goes first because setting it resets the lights and antialiasing, which would undo
    // the two raises below. Each value is only ever raised, so overlapping screens end up with the
    // highest request.
    if (Quality::Level() < qualityLevel) Quality::SetLevel(qualityLevel);   // resets the other two
    Quality::Current().pixelLights = std::max(Quality::Current().pixelLights, pixelLightCount);
    Quality::Current().antiAliasing = std::max(Quality::Current().antiAliasing, antiAliasing);
}

void SetMinGraphicsLevel::Disabled() {
    using rt::Quality;
    // While another holder remains, nothing is lowered, even if the one leaving had asked for the
    // most.
    if (--gates->refCount > 0) return;
    if (Quality::Level() != gates->level) Quality::SetLevel(gates->level);
    Quality::Current().pixelLights = gates->pixelLights;
    Quality::Current().antiAliasing = gates->antiAliasing;
}

// --- Frame times

void FrameTimeCalculator::AddFrame(double time, int frameIndex) {
    // With 6 buckets of 10 the lap is 60 frames. Frame 60 lands on place 0, empties bucket 0 and
    // takes measured from 60 to 50, then adds itself for 51. This relies on frameIndex starting at
    // 0 and rising by one each call.
    const int total = static_cast<int>(sums.size()) * capacity;
    const int place = frameIndex % total;
    double& sum = sums[static_cast<size_t>(place / capacity)];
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

// Restarts only the FPS sample; the frame time averages keep their history.
void MeasureFrameTime::ResetFPS() {
    _lasttime = rt::Clock::UnscaledTime();
    FpsSampleVersion = _fpsCounter = 0;
    FpsSampleDuration = FPS = 0;
}

void MeasureFrameTime::BeforeCull(rt::Camera&) {
    if (!IsActiveAndEnabled()) return;
    ++_fpsCounter;
    const double now = rt::Clock::UnscaledTime();
    if (const double passed = now - _lasttime; passed > 2) {
        // 150 frames over 2.5 seconds give an FPS of 60. Dividing by the real span keeps the
        // result right when the window overruns two seconds.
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

// --- Others

void CopyableInput::Describe(rt::Fields<CopyableInput>& saved) {
    saved("copyBtn", &CopyableInput::copyBtn);
    saved("currentInput", &CopyableInput::currentInput);
}

void CopyableInput::Start() {
    copyBtn->Clicked.Add(this, &CopyableInput::OnCopy);
}

void CopyableInput::OnCopy() {
    rt::Phone::SetClipboard(currentInput->Text());
}

void SimpleABtest::KeyValue::Describe(rt::Fields<KeyValue>& saved) {
    saved("Key", &KeyValue::Key);
    saved("Value", &KeyValue::Value);
}

void SimpleABtest::Describe(rt::Fields<SimpleABtest>& saved) {
    saved("id", &SimpleABtest::id);
    saved("visiableCondition", &SimpleABtest::visiableCondition);
}

void SimpleABtest::Enabled() {
    const auto& items = PZ::ABTest::abItems;
    const auto item = std::ranges::find(items, id, &PZ::ABTest::ABTestItem::name);
    if (item == items.end()) throw rt::Error(rt::Format("SimpleABtest: no flag is called {0}", id));
    // The position in abItems is used as the enum value, so that list must stay in the order of
    // CONFIG_NAME.
    const int value =
        PZ::ABTest::ReadIntFromPrefs(static_cast<PZ::ABTest::CONFIG_NAME>(item - items.begin()));
    // An entry with no values is hidden, and one without an object is skipped.
    for (const KeyValue& entry : visiableCondition)
        if (entry.Key) entry.Key->SetActive(std::ranges::find(entry.Value, value) != entry.Value.end());
}
