#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// Shows one of a match player's children "lod0" to "lod3", and the hair that goes with it.
class PlayerLODMatch : public rt::Component {
public:
    static void Describe(rt::Fields<PlayerLODMatch>& saved);

    void setCurrentLevel(const int& level);
    /// By their digit.
    const std::vector<rt::Ref<rt::Object>>& LodObjects() const { return lodObjects; }

    bool ManualLod = false;   // then it stays at `ManualLodLevel`
    int ManualLodLevel = 0;

private:
    void Created() override;
    void Start() override;
    void ApplyAgain() { setCurrentLevel(currentLevel); }

    std::vector<rt::Ref<rt::Object>> lodObjects;
    int currentLevel = 2;
};

/// The digit behind the first "lod" of a name; -1 without one.
int LodDigitOf(std::string_view name);
