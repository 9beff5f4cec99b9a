#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Asset.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/Sprite.h"
#include "runtime/ui/TextField.h"

/// Sprites of nations and guilds.
class FlagHelper {
public:
    static constexpr const char* nationAltasName = "NationIcons";      // sic
    static constexpr const char* guildBadgeAltasName = "GuildBadge";   // sic

    static std::shared_ptr<rt::Sprite> GetNationSprite(std::string_view name) {
        return GetSprite(nationAltasName, name);
    }
    /// Unknown ones get England's.
    static std::shared_ptr<rt::Sprite> GetGuildBadge(std::string_view name);
    static std::shared_ptr<rt::Sprite> GetSprite(std::string_view atlasName, std::string_view spriteName);
    static std::vector<std::shared_ptr<rt::Sprite>> GetAllSprites(std::string_view atlasName);
    static std::vector<std::shared_ptr<rt::Sprite>> GetAllBadges() {
        return GetAllSprites(guildBadgeAltasName);
    }
};

/// Raises the graphics of a screen that needs it. The last one to go puts back what was before the first.
class SetMinGraphicsLevel : public rt::Component {
public:
    static void Describe(rt::Fields<SetMinGraphicsLevel>& saved);

private:
    void Enabled() override;
    void Disabled() override;

    int qualityLevel = 0;
    int pixelLightCount = 1;
    int antiAliasing = 2;
};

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
    int _fpsCounter = 0;
    int _framecount = 0;
    FrameTimeCalculator _calculateSmall{6, 10};
    FrameTimeCalculator _calculateLarge{12, 20};
};

/// A text field whose text can be copied.
class CopyableInput : public rt::Component {
public:
    static void Describe(rt::Fields<CopyableInput>& saved);

    void SetText(std::string_view text) { currentInput->SetText(text); }
    void AddOnEndEdit(rt::Delegate<std::string> listener) { currentInput->Ended.Add(std::move(listener)); }
    void OnCopy();

private:
    void Start() override;

    rt::Ref<rt::Button> copyBtn;
    rt::Ref<rt::TextField> currentInput;
};

/// Shows objects by the value of a remote flag.
class SimpleABtest : public rt::Component {
public:
    struct KeyValue {
        rt::Ref<rt::Object> Key;
        std::vector<int> Value;   // shown for these
        static void Describe(rt::Fields<KeyValue>& saved);
    };
    static void Describe(rt::Fields<SimpleABtest>& saved);

private:
    void Enabled() override;

    std::string id;                            // name in `PZ::ABTest::CONFIG_NAME`
    std::vector<KeyValue> visiableCondition;   // sic
};

/// Written by the build; the developer tools show it.
struct VersionInfo : rt::Asset {
    std::string info;
};
