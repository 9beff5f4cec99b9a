/*
 * Supplies the font access for rt::TextMesh, while creation and listening stay in the base class.
 * Its list is separate because the base judges all labels in a list by the first one.
 */
#include "game/ui/texts/AutoChangeFontTextMesh.h"

#include "runtime/core/Statics.h"
#include "runtime/text/TextMesh.h"

namespace {
rt::Static<std::vector<AutoChangeFont*>> nowActivedChangedMeshFonts;
}

std::vector<AutoChangeFont*>& AutoChangeFontTextMesh::Living() const {
    return *nowActivedChangedMeshFonts;
}

std::string AutoChangeFontTextMesh::CurrentFont() const {
    const auto* label = Get<rt::TextMesh>();
    return label ? label->Font() : std::string();
}

/// The letters bring their picture along: the material stays.
void AutoChangeFontTextMesh::SetFont(std::string_view font) {
    if (auto* label = Get<rt::TextMesh>()) label->SetFont(font);
}
