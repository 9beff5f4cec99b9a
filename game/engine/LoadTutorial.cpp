#include "game/engine/LoadTutorial.h"

#include <vector>

#include "game/foundation/data/Csv.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace {

/// Reads a file and looks at it once; behind this its content is trusted.
template <class Root>
std::shared_ptr<const Root> LoadRoot(const std::string& path) {
    const std::string content = Common::Util::ReadBytes(path);
    const auto bytes = std::make_shared<const std::vector<uint8_t>>(content.begin(), content.end());
    if (!flatbuffers::Verifier(bytes->data(), bytes->size()).VerifyBuffer<Root>(nullptr))
        throw rt::DataError(path, "damaged");
    return {bytes, flatbuffers::GetRoot<Root>(bytes->data())};
}

struct Hints {
    std::shared_ptr<const PZLevel::LevelTutorial> data;
    bool through = false;   // which of the two sets it is
};
rt::Static<Hints> hints;

void LoadHints() {
    const bool through = PZ::ABTest::TutorialThrough();
    if (hints->data && hints->through == through) return;
    *hints = {};
    try {
        hints->data =
            LoadRoot<PZLevel::LevelTutorial>(std::string("Assets/GameData/Tutorial/bytes/") +
                                             (through ? "tutorial_through.bytes" : "tutorial.bytes"));
        hints->through = through;
    } catch (const std::exception&) {
        rt::Log::Error("failed to load tutorial.bytes");
    }
}

}   // namespace

std::shared_ptr<const PZLevel::StadiumData> LoadStadiumData::Load(const std::string& name) {
    if (name.empty()) return nullptr;
    const std::string path = "Assets/GameData/StadiumData/bytes/" + name + ".bytes";
    try {
        if (!rt::Files::IsSafePart(name)) throw rt::Error("no name of a stadium");
        return LoadRoot<PZLevel::StadiumData>(path);
    } catch (const std::exception&) {
        rt::Log::Error("failed to load {0}", path);
        return nullptr;
    }
}

const PZLevel::LevelTarget* LoadTutorial::GetTutorialHint(int levelid) {
    LoadHints();
    const auto* targets = hints->data ? hints->data->Data() : nullptr;
    if (!targets) return nullptr;
    for (const PZLevel::LevelTarget* target : *targets)
        if (target->LevelId() == levelid) return target;
    return nullptr;
}
