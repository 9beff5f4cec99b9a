/*
 * Keeps levels and cutscenes in one blob with an index by id, and hands out single ones as views.
 * InitFlatBuffCache reads the three files and passes them to Fill, which checks each slice and
 * replaces the shared store only when the whole index is parsed. LoadLevel then copies a slice
 * into a LevelView, whose Level and Cine choose the type by the id. The store must be filled
 * before LoadLevel, which otherwise finds no id.
 */
#include "game/engine/LoadLevelData.h"

#include <algorithm>

#include "game/foundation/data/Csv.h"
#include "game/foundation/data/Numbers.h"
#include "game/protocol/level_generated.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

constexpr std::string_view folder = "Assets/GameData/LevelsFlatbuffer/";

template <class Root>
bool IsWhole(const uint8_t* bytes, size_t length) {
    return flatbuffers::Verifier(bytes, length).VerifyBuffer<Root>(nullptr);
}

/// Why a level cannot be used, or empty. Asked once, when the levels load: behind it buffers are trusted.
std::string FaultOf(int id, const uint8_t* bytes, size_t length) {
    if (id < 1) {
        if (!IsWhole<PZLevel::CineData>(bytes, length)) return "damaged";
        const auto* cine = flatbuffers::GetRoot<PZLevel::CineData>(bytes);
        return cine->BallPosition() && cine->CineCameraPos() ? "" : "without BallPosition or CineCameraPos";
    }
    if (!IsWhole<PZLevel::LevelData>(bytes, length)) return "damaged";
    return flatbuffers::GetRoot<PZLevel::LevelData>(bytes)->BallPosition() ? "" : "without BallPosition";
}

}   // namespace

LoadLevelData::Store LoadLevelData::store;

const PZLevel::LevelData* LevelView::Level() const {
    // The pointer leads into the view's buffer and is valid only while some copy of the view
    // lives.
    return bytes && id >= 1 ? flatbuffers::GetRoot<PZLevel::LevelData>(bytes->data()) : nullptr;
}

const PZLevel::CineData* LevelView::Cine() const {
    return bytes && id < 1 ? flatbuffers::GetRoot<PZLevel::CineData>(bytes->data()) : nullptr;
}

void LoadLevelData::InitFlatBuffCache() {
    // Fill sets inited in its last steps, so a load that threw is tried again on the next call.
    if (store.inited) return;
    const std::string blob = Common::Util::ReadBytes(std::string(folder) + "LevelContent.bytes");
    Fill({blob.begin(), blob.end()}, Common::Util::ReadText(folder, "LevelHeader.csv"),
         Common::Util::ReadText(folder, "anims.txt"));
}

void LoadLevelData::Fill(std::vector<uint8_t> blob, std::string_view header, std::string_view anims) {
    Store filled;
    filled.blob = std::move(blob);
    for (std::string& name : rt::Split(anims, '\n')) filled.anims.push_back(rt::Replace(name, "\r", ""));

    size_t number = 1;
    for (const auto& row : Common::Util::ConvertStringToLLS(header, true)) {
        // Counted before the row is checked, so the first row is reported as 2.
        ++number;
        int id = 0, offset = 0, length = 0;
        if (row.size() < 3 || !Common::IntUS::TryParse(row[0], id) ||
            !Common::IntUS::TryParse(row[1], offset) || !Common::IntUS::TryParse(row[2], length))
            throw rt::DataError("LevelHeader.csv", number, "id, offset, length");
        // The sign is tested before the casts, which would turn a negative offset into a huge one.
        // Offset 100 with length 50 needs a blob of at least 150 bytes.
        const bool isInside =
            offset >= 0 && length > 0 && size_t(offset) + size_t(length) <= filled.blob.size();
        const std::string fault = isInside ? FaultOf(id, filled.blob.data() + offset, size_t(length))
                                           : "outside of LevelContent.bytes";
        if (!fault.empty()) rt::Log::Error("level {0} cannot be used: {1}", id, fault);
        // For a repeated id the last row's slice wins, while the id keeps its first position in
        // the order.
        if (!filled.header.contains(id)) filled.order.push_back(id);
        // The fault is stored with the slice, so that LoadLevel can name the reason when it
        // refuses the id.
        filled.header[id] = {size_t(offset), size_t(length), fault};
    }
    filled.inited = true;
    rt::Statics::AtEnd(Clear);
    store = std::move(filled);
}

LevelView LoadLevelData::LoadLevel(int levelId) {
    rt::Log::Info("LoadLevel {0}", levelId);
    const auto slice = store.header.find(levelId);
    if (slice == store.header.end()) throw rt::Error(rt::Format("there is no level {0}", levelId));
    if (!slice->second.fault.empty())
        throw rt::Error(rt::Format("level {0} cannot be used: {1}", levelId, slice->second.fault));
    const auto begin = store.blob.begin() + static_cast<std::ptrdiff_t>(slice->second.offset);
    // A copy of its own, so that the level lies at an address that all its fields agree with.
    return {levelId, std::make_shared<const std::vector<uint8_t>>(
                         begin, begin + static_cast<std::ptrdiff_t>(slice->second.length))};
}

std::string LoadLevelData::GetLevelPathByID(int levelId) {
    // Id 12 gives Level12.bytes in the folder and id 0 gives Cine0.bytes. The store is not asked
    // whether the id exists.
    return rt::Format("{0}{1}{2}.bytes", folder, levelId < 1 ? "Cine" : "Level", levelId);
}

std::vector<int> LoadLevelData::GetLevelIDInBuff() {
    return store.order;
}
