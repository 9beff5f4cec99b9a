#pragma once

#include <array>
#include <functional>

#include "game/avatar/selection/Candidates.h"
#include "game/avatar/selection/SelectedPlayer.h"
#include "game/avatar/selection/VertexFadeEffect.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "runtime/draw/Quality.h"
#include "runtime/ui/PointerEvents.h"

class UI_SelectRole;
namespace rt {
class Camera;
class CameraBrain;
class Shader;
class VirtualCamera;
}   // namespace rt

/// The choice of a hero: five stand on the training ground, a tap brings one near, and with his nation he
/// becomes the hero. That is the career's while it has none, else the one of the champion road.
/// Sits on the surface that takes the taps.
class SelectRole : public rt::Component, public rt::PointerDownHandler {
public:
    static void Describe(rt::Fields<SelectRole>& saved);

    /// With no camera on its way, and no group.
    bool CanSelect() const { return userCanSelect && _switchEffects.empty(); }
    void OnPointDown(const rt::PointerEvent& event);

private:
    void Start() override;
    void Update() override;
    void Destroyed() override;
    void PointerDown(rt::PointerEvent& event) override { OnPointDown(event); }

    // The stage
    void Instance_OnInitialized();
    void TidyStadium() const;
    void SpareGraphics();
    void FitCameras();
    void ApplyAllPlayerApp();
    void DressExtras();
    static PlayerKitPathInfo GetKit(bool oppo, int number);
    rt::Routine Open();

    // The choice
    SelectedPlayer* CandidateAt(rt::Vec2 pixel);
    void OfferChoice(bool offered);
    rt::Routine ZoomIn();
    rt::Routine ZoomOut(const SelectedPlayer* from);
    rt::Routine UntilCameraRests();
    void SelectRole_OnBackEvent();
    void SelectRole_OnSelectNextGroupAvatar(const std::function<void()>& callback);
    rt::Routine SwitchGroup(std::function<void()> callback);
    rt::Routine Fade(bool reverse, const SelectedPlayer* stays = nullptr);
    void SelectRole_OnConfirmEvent(const std::string& nation);

    std::vector<rt::Ref<rt::Object>> PlayerObjs;   // places, named by their numbers
    rt::Ref<rt::Object> timelineTeam1;             // its children are places where extras start
    rt::Ref<rt::VirtualCamera> focusCamera, groupAllCamera, startCamera;
    rt::Ref<rt::Camera> camera;
    rt::Ref<rt::CameraBrain> blender;
    rt::Ref<UI_SelectRole> selectRole;
    float halfWidth = 0.26f;   // what every camera must show to each side, for each metre of distance

    bool planB = true;   // the career's hero
    std::vector<AvatarMap> allCandidates;
    std::array<SelectedPlayer, Candidates::GroupSize> players;
    std::array<int, Candidates::GroupSize> playerVestColor{};
    SelectedPlayer* currentSelectPlayer = nullptr;
    int pickIndex = -1;   // the group shown
    bool userCanSelect = false;
    std::vector<VertexFadeEffect> _switchEffects;

    std::optional<rt::Quality::Shadows> savedShadows;
    int savedTextureLimit = 0;
    std::vector<std::shared_ptr<rt::Shader>> limitedShaders;
};
