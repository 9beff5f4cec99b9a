#pragma once

#include <array>
#include <vector>

#include "runtime/scene/Component.h"

/// Applies a level of detail to a figure of a cutscene or menu, whose uniforms, skins and shoes are direct
/// children with "lod" and a digit in their names. A figure without a level 3 has its finest at level 0.
class PlayerLODTimeline : public rt::Component {
public:
    static constexpr int DefaultLevel = 0;
    static void Describe(rt::Fields<PlayerLODTimeline>& saved);

    void setCurrentLevel(const int& level);

    bool ManualLod = false;   // then it stays at `ManualLodLevel`
    int ManualLodLevel = 0;

private:
    void Created() override;
    void Start() override;
    void ApplyAgain() { setCurrentLevel(currentLevel); }
    void ChildSwitched(const bool& enabled);
    rt::Routine ApplyInNextFrame();

    std::array<std::vector<rt::Ref<rt::Object>>, 4> lodObjects;
    rt::Ref<rt::Object> Lod0HeadNode;
    int currentLevel = DefaultLevel;
    bool isApplying = false, isWaiting = false;
};
