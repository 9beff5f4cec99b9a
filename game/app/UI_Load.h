#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiImage.h"

namespace rt {
class SpriteAtlas;
}

/// The loading screen: makes the game ready, step by step, and opens its first scene.
class UI_Load : public rt::Component {
public:
    static void Describe(rt::Fields<UI_Load>& saved);

    using AtlasCallback = std::function<void(const std::shared_ptr<rt::SpriteAtlas>&)>;
    /// At once, or when the atlas's pack has arrived.
    static void TryLoadAtlas(const std::string& tag, AtlasCallback callback);
    static void AddPendingAtlasRequest(const std::string& tag, AtlasCallback callback);

private:
    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

    void ChooseSplash();
    void ResourcesReady(const bool& hasWorked);
    void StartInit();
    bool WaitsForLeague();
    bool IsTellingOfDamage();
    void OpenFirstScene();
    rt::Routine ShowLoading();
    void TurnRings(int step);
    static void AtlasRequested(const std::string& tag, AtlasCallback callback);
    static void PreloadLater();
    static rt::Routine PreloadLevelTour();
    static rt::Routine RetryPendingAtlasRequests();

    rt::Ref<rt::Object> _logo;
    rt::Ref<rt::Object> _loading;
    rt::Ref<rt::UiImage> _loading128, _loading256;   // inner and outer ring
    std::vector<rt::Ref<rt::Object>> splashes;

    bool resMangerInit = false;   // sic
    bool notchInited = false;
    bool afterPolicy = false;    // the first scene opens
    rt::Tween s;                 // of the rings
    float waitedForLeague = 0;   // s
    rt::Ref<Common::WindowBase> damageNotice;
};
