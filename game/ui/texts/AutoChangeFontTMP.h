#pragma once

#include <string>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// The same for rich labels, once: they keep their font until they are made again.
class AutoChangeFontTMP : public rt::Component {
public:
    static void Describe(rt::Fields<AutoChangeFontTMP>& saved);

    std::string CurrentFont() const;
    void InitFont();

private:
    void Created() override { InitFont(); }

    std::string needMaterial;   // part of the name of the wanted look
    bool Listen = false;        // without effect
};
