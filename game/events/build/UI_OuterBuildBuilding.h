#pragma once

#include "runtime/ui/UiImage.h"

/// The place of one building in the event's picture. It shows the level that stands there.
class UI_OuterBuildBuilding : public rt::Component {
public:
    static void Describe(rt::Fields<UI_OuterBuildBuilding>& saved);

    int BuildingId() const { return buildingId; }
    void Refresh();
    /// The level just bought rises in a cloud of dust. Returns the seconds that this takes.
    float PlayBuildEffect();

private:
    int buildingId = 0;
    rt::Ref<rt::UiImage> image;
};

/// Scales the island's picture, drawn for one height, to the height of its parent, and lifts it above the
/// plates.
class UI_OuterBuildSceneFit : public rt::Component {
public:
    static void Describe(rt::Fields<UI_OuterBuildSceneFit>& saved);

private:
    void LateUpdate() override;

    float designHeight = 2688;
    float lastF = -1;
};
