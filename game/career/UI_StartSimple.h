#pragma once

#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"

/// The start page: the game's name, a picture and one button that leads into the game.
class UI_StartSimple : public rt::Component {
public:
    static void Describe(rt::Fields<UI_StartSimple>& saved);

    /// Handler of the start button; works once a page.
    void OnStart();
    /// Once in a run, before its first menu: settles what the last one has left, and loads the streaks.
    static void ResumeCareer();

private:
    void Created() override;
    void Start() override;
    void Update() override;

    rt::Routine PopIn();
    void ShowBackgrounds();
    void ReportAdvertLeft();
    static void PrepareRewinds();

    rt::Ref<rt::Button> startButton;
    rt::Ref<rt::UiGroup> canvasGroup;
    std::vector<rt::Ref<rt::Object>> bgs;   // the one at place i belongs to splash plan i + 1
    rt::Ref<rt::UiBox> icon;                // pops in
    rt::Ref<rt::UiBox> logo;
    bool bLoading = false;
};
