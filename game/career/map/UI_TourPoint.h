#pragma once

#include <array>

#include "game/career/map/UI_TourPointFlag.h"
#include "game/ui/images/UI_Confetti.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/PointerEvents.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"

namespace PZ::GameData {
struct Scene;
}

/// One match on the career map. A tap sets it up and opens its poster, whose button starts it; a locked one
/// only shakes.
class UI_TourPoint : public rt::Component, public rt::PointerClickHandler {
public:
    enum class State {
        OpenAhead,   // beyond the career's end, and for developers
        Locked,
        Current,
        Cleared,
    };
    static void Describe(rt::Fields<UI_TourPoint>& saved);

    /// The map has one flag and one glitter for chests; they move to the point that wants them. A
    /// `buttonPlan` below 1 leaves the style to the flags.
    void RefreshScene(int sceneId, UI_TourPointFlag& flag, rt::Object& particle, int buttonPlan);
    int SceneId() const { return sceneId; }
    State Shown() const { return state; }

    // The arrival
    void SetPreActivate();
    void OnPointActivated(bool animate);
    void OnPointChest(bool popup);

    void OnLevelButtonClick();

private:
    void Created() override;
    void PointerClick(rt::PointerEvent&) override;
    void OnLevelStart();
    void ShowPlate(const PZ::GameData::Scene& scene, int buttonPlan);
    bool ShowMark(bool isCheated);
    void ShowStars();
    void ShowCupIcon(const PZ::GameData::Scene& scene);
    void TakeFlag(bool hasMark);
    void ShowParticle();
    rt::Routine ChestAnim(bool popup);

    rt::Ref<rt::Button> btn;
    rt::Ref<rt::UiPlate> plate, rim;
    rt::Ref<rt::UiImage> image;   // in place of the plate, for styles that bring a picture
    rt::Ref<rt::UiText> text;
    rt::Ref<rt::UiImage> icon;   // of the competition
    std::array<rt::Ref<rt::UiImage>, 3> stars;
    rt::Ref<rt::Object> mark;   // holds the next four
    rt::Ref<rt::UiPlate> cardBg;
    rt::Ref<rt::UiImage> chestIcon, chestIconHero, cardIcon;
    rt::Ref<UI_Confetti> starPopup;

    rt::Ref<UI_TourPointFlag> flag;
    rt::Ref<rt::Object> particle;
    int sceneId = -1;
    State state = State::Locked;
};
