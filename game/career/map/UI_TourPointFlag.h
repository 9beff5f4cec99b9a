#pragma once

#include <array>
#include <memory>
#include <string>

#include "game/ui/images/UI_Confetti.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// A picture that waves from a leaning pole at its left.
class UI_WavingCloth : public rt::UiRawImage {
protected:
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;
};

/// The one flag of the career map. It stands on the point of the next match and flies the colours of the side
/// that the hero plays it for.
class UI_TourPointFlag : public rt::Component {
public:
    static void Describe(rt::Fields<UI_TourPointFlag>& saved);

    /// Draws the picture anew only when the side or its colours have changed.
    void ShowSideOf(int sceneId);
    struct Stand {
        rt::Vec2 foot;   // of the pole's outer edge, from the point's middle
        bool fliesLeft;
    };
    /// On the point's upper edge, or beside it.
    static const std::array<Stand, 4> stands;
    /// By pole and cloth, from the point's middle.
    static std::array<rt::Rect, 2> CoveredAt(const Stand& stand);
    void StandAt(const Stand& stand);
    /// It shoots up, and the number is stamped.
    void Raise();
    void Hide();

    rt::Ref<rt::Object> flag;   // pole and cloth
    rt::Ref<rt::UiText> textCurrent;
    rt::Ref<UI_Confetti> fxCurrent;

private:
    rt::Ref<UI_WavingCloth> cloth;
    std::string CurrentFlag;   // what the picture shows
    float side = 1;            // -1: it flies to the left
};
