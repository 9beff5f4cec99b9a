#pragma once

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
    /// At which upper corner of the point.
    void StandAtLeft(bool isLeft);
    /// It shoots up, and the number is stamped.
    void Raise();
    void Hide();

    rt::Ref<rt::Object> flag;   // pole and cloth
    rt::Ref<rt::UiText> textCurrent;
    rt::Ref<UI_Confetti> fxCurrent;

private:
    rt::Ref<UI_WavingCloth> cloth;
    std::string CurrentFlag;   // what the picture shows
};
