/*
 * Finds a level's hint in one of two tutorial files, chosen by an A/B flag. The set read last
 * stays in shared state, and each lookup first checks that it still matches the flag.
 */
#include "game/engine/LoadTutorial.h"

#include "game/foundation/data/FlatFile.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace {

struct Hints {
    std::shared_ptr<const PZLevel::LevelTutorial> data;
    bool through = false;   // which of the two sets it is
};
rt::Static<Hints> hints;

void LoadHints() {
    const bool through = PZ::ABTest::TutorialThrough();
    // A failed read leaves data null, so the next lookup tries the file again.
    if (hints->data && hints->through == through) return;
    *hints = {};
    try {
        hints->data = Common::Util::ReadFlatFile<PZLevel::LevelTutorial>(
            std::string("Assets/GameData/Tutorial/bytes/") +
            (through ? "tutorial_through.bytes" : "tutorial.bytes"));
        hints->through = through;
    } catch (const std::exception&) {
        rt::Log::Error("failed to load tutorial.bytes");
    }
}

}   // namespace

const PZLevel::LevelTarget* LoadTutorial::GetTutorialHint(int levelid) {
    LoadHints();
    const auto* targets = hints->data ? hints->data->Data() : nullptr;
    if (!targets) return nullptr;
    // A linear search in which the first target with the id wins.
    for (const PZLevel::LevelTarget* target : *targets)
        if (target->LevelId() == levelid) return target;
    return nullptr;
}
