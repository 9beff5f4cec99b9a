#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/ui/texts/AutoChangeFont.h"
#include "runtime/scene/Fields.h"

/// The same for labels that stand in the 3D world.
class AutoChangeFontTextMesh : public AutoChangeFont {
public:
    static void Describe(rt::Fields<AutoChangeFontTextMesh>& saved) { saved.Inherit<AutoChangeFont>(); }

    std::string CurrentFont() const override;
    void SetFont(std::string_view font) override;

private:
    std::vector<AutoChangeFont*>& Living() const override;
};
