/*
 * Children are put into slots by the digit in their names, and setCurrentLevel switches on the one
 * whose slot equals the level and switches off the others. Created fills the slots before Start
 * applies a first level. After that the level comes from the controller's callback, while Dressed
 * has the same level applied again. With ManualLod no controller is asked.
 */
#include "game/avatar/model/PlayerLODMatch.h"

#include "game/avatar/model/PlayerLODController.h"
#include "game/avatar/model/PlayerRenderers.h"

int LodDigitOf(std::string_view name) {
    const size_t found = name.find("lod");
    // A name that ends in "lod" has no digit to read; "body_lod2" gives 2.
    if (found == std::string_view::npos || found + 3 >= name.size()) return -1;
    const int digit = name[found + 3] - '0';
    return digit >= 0 && digit <= 9 ? digit : -1;
}

void PlayerLODMatch::Describe(rt::Fields<PlayerLODMatch>& saved) {
    saved("ManualLod", &PlayerLODMatch::ManualLod);
    saved("ManualLodLevel", &PlayerLODMatch::ManualLodLevel);
}

void PlayerLODMatch::Created() {
    for (rt::Object* child : Owner().Children()) {
        const int digit = LodDigitOf(child->Name());
        if (digit < 0) continue;
        // Slots without a child stay null; of two children with the same digit the later one is
        // kept.
        if (digit >= std::ssize(lodObjects)) lodObjects.resize(static_cast<size_t>(digit) + 1);
        lodObjects[static_cast<size_t>(digit)] = child;
    }
}

void PlayerLODMatch::Start() {
    if (auto* model = Get<PlayerRenderers>()) model->Dressed.Add(this, &PlayerLODMatch::ApplyAgain);
    if (ManualLod) return setCurrentLevel(ManualLodLevel);
    auto& controller = Owner().GetOrAdd<PlayerLODController>();
    controller.OnSetLodLevel.Add(this, &PlayerLODMatch::setCurrentLevel);
    // A cutscene may have forced its level before he was first shown.
    setCurrentLevel(controller.CurrentLevel() < 0 ? 2 : controller.CurrentLevel());
}

void PlayerLODMatch::setCurrentLevel(const int& level) {
    currentLevel = level;
    for (size_t slot = 0; slot < lodObjects.size(); ++slot)
        if (lodObjects[slot]) lodObjects[slot]->SetActive(static_cast<int>(slot) == level);
    if (auto* model = Get<PlayerRenderers>()) model->ShowFineHair(level == PlayerLODController::Highest);
}
