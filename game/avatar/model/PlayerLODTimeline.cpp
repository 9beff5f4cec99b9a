/*
 * Pieces are gathered by level in Created, and setCurrentLevel later switches them so that one
 * level shows. A new level comes from the controller, unless ManualLod is set; dressing, and
 * pieces switched from outside, lead to the same level being applied again. Since applying
 * switches pieces too, isApplying keeps it from answering itself, and isWaiting folds several
 * switches into one repair in the next frame.
 */
#include "game/avatar/model/PlayerLODTimeline.h"

#include "game/avatar/model/PlayerLODController.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/ui/controls/DetectEnableEvent.h"

void PlayerLODTimeline::Describe(rt::Fields<PlayerLODTimeline>& saved) {
    saved("ManualLod", &PlayerLODTimeline::ManualLod);
    saved("ManualLodLevel", &PlayerLODTimeline::ManualLodLevel);
}

void PlayerLODTimeline::Created() {
    Lod0HeadNode = Owner().Find("player_head_lod0");
    for (rt::Object* child : Owner().Children()) {
        const auto has = [child](std::string_view part) {
            return child->Name().find(part) != std::string::npos;
        };
        // Children with a higher digit or other names stay out of lodObjects, so their active
        // state is left alone; the head node is handled on its own.
        const int digit = LodDigitOf(child->Name());
        if (digit >= 0 && digit <= PlayerLODController::Highest &&
            (has("uniform") || has("skin") || has("shoes")))
            lodObjects[static_cast<size_t>(digit)].emplace_back(child);
    }
    if (auto* model = Get<PlayerRenderers>()) model->Dressed.Add(this, &PlayerLODTimeline::ApplyAgain);
}

void PlayerLODTimeline::Start() {
    setCurrentLevel(ManualLod ? ManualLodLevel : DefaultLevel);
    if (!ManualLod)
        Owner().GetOrAdd<PlayerLODController>().OnSetLodLevel.Add(this, &PlayerLODTimeline::setCurrentLevel);
    for (const auto& level : lodObjects)
        for (const auto& child : level)
            if (child)
                child->GetOrAdd<DetectEnableEvent>().EnableChanged.Add(this,
                                                                       &PlayerLODTimeline::ChildSwitched);
}

void PlayerLODTimeline::setCurrentLevel(const int& level) {
    currentLevel = level;
    // Level 3 falls back to 0 where no piece was gathered for it, and then the fine hair goes with
    // level 0; otherwise it goes with level 3 alone.
    const int finest = lodObjects[PlayerLODController::Highest].empty() ? 0 : PlayerLODController::Highest;
    const int shown = level == PlayerLODController::Highest ? finest : level;
    isApplying = true;
    for (size_t slot = 0; slot < lodObjects.size(); ++slot)
        for (const auto& child : lodObjects[slot]) {
            if (!child) continue;
            const auto* renderer =
                child->Get<rt::Renderer>();   // dressing has switched off what he does not wear
            child->SetActive(static_cast<int>(slot) == shown && (!renderer || renderer->IsEnabled()));
        }
    if (Lod0HeadNode) Lod0HeadNode->SetActive(shown == 0);
    if (auto* model = Get<PlayerRenderers>()) model->ShowFineHair(shown == finest);
    isApplying = false;
}

/// A track of a cutscene may switch on all levels at once.
void PlayerLODTimeline::ChildSwitched(const bool&) {
    if (!isApplying && !isWaiting && IsActiveAndEnabled()) StartCoroutine(ApplyInNextFrame());
}

rt::Routine PlayerLODTimeline::ApplyInNextFrame() {
    // The assignment yields a reference to isWaiting, which the destructor clears when the
    // routine's frame is destroyed; otherwise ChildSwitched would start no further routine.
    struct Waiting {   // also when the routine ends with a hidden figure
        bool& flag;
        ~Waiting() { flag = false; }
    } const waiting{isWaiting = true};
    co_await rt::NextFrame();
    ApplyAgain();
}
