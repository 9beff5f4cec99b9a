/*
 * Reads one stadium's data by name and turns a failed read into null, so that callers need only
 * one test.
 */
#include "game/engine/LoadStadiumData.h"

#include "game/foundation/data/FlatFile.h"
#include "game/protocol/level_generated.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"

std::shared_ptr<const PZLevel::StadiumData> LoadStadiumData::Load(const std::string& name) {
    if (name.empty()) return nullptr;
    const std::string path = "Assets/GameData/StadiumData/bytes/" + name + ".bytes";
    try {
        // Thrown inside the try, so that a bad name ends in the same log line and null, before a
        // file is read.
        if (!rt::Files::IsSafePart(name)) throw rt::Error("no name of a stadium");
        return Common::Util::ReadFlatFile<PZLevel::StadiumData>(path);
    } catch (const std::exception&) {
        rt::Log::Error("failed to load {0}", path);
        return nullptr;
    }
}
