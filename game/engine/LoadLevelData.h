#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/engine/ConfigText.h"

namespace PZLevel {
struct CineData;
struct LevelData;
}   // namespace PZLevel
namespace EngineMessages {
class MatchConfig;
class TeamData;
}   // namespace EngineMessages

/// One level, read in place from a buffer of its own, which lives as long as any copy of this.
/// It is either a playable level or a cutscene: ask which.
class LevelView {
public:
    LevelView() = default;
    LevelView(int id, std::shared_ptr<const std::vector<uint8_t>> bytes) : id(id), bytes(std::move(bytes)) {}

    int Id() const { return id; }
    const PZLevel::LevelData* Level() const;   // none for a cutscene
    const PZLevel::CineData* Cine() const;     // none for a playable level
    explicit operator bool() const { return bytes != nullptr; }

private:
    int id = 0;
    std::shared_ptr<const std::vector<uint8_t>> bytes;
};

/// All levels and cutscenes of the game, and the way from one of them to the engine's configuration.
/// Ids from 1 on are playable levels, the others cutscenes.
class LoadLevelData {
public:
    /// Reads blob, index and clip names once. Throws `rt::DataError`; the store then stays empty.
    /// A level that is broken is logged by id and left out; the others load.
    static void InitFlatBuffCache();
    /// Throws `rt::Error` for an id that is not there.
    static LevelView LoadLevel(int levelId);
    static std::string GetLevelPathByID(int levelId);
    static std::vector<int> GetLevelIDInBuff();   // in the order of the index
    static const std::vector<std::string>& Anims() { return store.anims; }

    /// `extraProperty` is added to every property of the opponents. Throws `rt::DataError` for a level that
    /// lacks what it needs. The caller sets `mode` and puts `ReadConfig` before the text.
    static EngineMessages::MatchConfig LevelConfig2MatchConfig(const PZLevel::LevelData& level,
                                                               float extraProperty, AiVersion asked,
                                                               bool needOfficial, int levelId,
                                                               const MatchSettings& settings);
    static EngineMessages::MatchConfig CineConfig2MatchConfig(const PZLevel::CineData& cine);
    /// The first players of a roster team, by their places in its formation.
    static EngineMessages::TeamData GetTeamData(int teamId, int playerCount);
    static std::string ReadConfig(const EngineMessages::MatchConfig& config, bool cheated);

    /// The seam for tests and tools: the files' content in place of the files.
    static void Fill(std::vector<uint8_t> blob, std::string_view header, std::string_view anims);
    static void Clear() { store = {}; }

private:
    struct Slice {
        size_t offset = 0;
        size_t length = 0;
        std::string fault;   // empty: none
    };
    struct Store {
        bool inited = false;
        std::vector<uint8_t> blob;
        std::vector<std::string> anims;
        std::vector<int> order;
        std::map<int, Slice> header;
    };
    static Store store;
};
