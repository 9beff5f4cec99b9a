#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Sets one of the few text sizes.
class FontSizeSelector : public rt::Component {
public:
    enum class E_FontSize { Size_30 = 30, Size_48 = 48, Size_60 = 60, Size_80 = 80, Size_120 = 120 };
    static void Describe(rt::Fields<FontSizeSelector>& saved) { saved("FontSize", &FontSizeSelector::size); }

private:
    void Created() override;
    int size = 30;   // an `E_FontSize`
};
