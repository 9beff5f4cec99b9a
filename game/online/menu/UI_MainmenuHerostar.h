#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

class UI_MenuBag;

/// How far the next star bag is. The stars of the match just won fly into it from the start button.
class UI_MainmenuHerostar : public rt::Component {
public:
    static void Describe(rt::Fields<UI_MainmenuHerostar>& saved);

    void RefreshHeroStar();

private:
    void Start() override;
    void ShowProgress();
    void FlyIn(int count);
    void OnBag();

    rt::Ref<UI_MenuBag> heroStarPanel;
    rt::Ref<rt::Slider> heroStarProgress;
    rt::Ref<rt::UiText> heroStarText;
    rt::Ref<rt::Object> heroStarIcon, flyStar, startButton;
    int progress = 0, objective = 0;   // as shown: without the stars that are in the air
};
