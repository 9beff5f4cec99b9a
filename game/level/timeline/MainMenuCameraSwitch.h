#pragma once

#include "game/level/timeline/TimelineSelectGroup.h"
#include "runtime/draw/Camera.h"

/// On the timeline of a menu: plays its opening groups once, then the small loop.
class MainMenuCameraSwitch : public rt::Component {
public:
    static void Describe(rt::Fields<MainMenuCameraSwitch>& saved);

    void Restart();
    void SwitchToSmallLoop() { Show(false); }

private:
    void Enabled() override { Restart(); }
    void Update() override;
    void Show(bool opening);

    rt::Ref<rt::Camera> shotGroupCamera, loopGroupCamera;
    rt::Ref<rt::Director> director;
    rt::Ref<TimelineSelectGroup> selectGroup;
    bool shotGroups = true;   // the opening plays
};
