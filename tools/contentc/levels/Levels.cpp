/*
 * Turns JSON sources into FlatBuffers and tests the result. Levels and cutscenes are joined into
 * one blob with a CSV index of offset and length, while dressing, map and tutorials get one file
 * for each source. `DeclareLevels` registers the build steps; `CheckLevels` later works from the
 * built files alone, cutting each level out of the blob by its index row. The ids it gathers on
 * the way are then used to test the hints of the tutorials.
 */
#include "tools/contentc/levels/Levels.h"

#include <flatbuffers/idl.h>

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "game/protocol/level_generated.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/frame/Check.h"
#include "tools/contentc/levels/DuelLevels.h"
#include "tools/contentc/levels/LevelList.h"
#include "tools/contentc/levels/Situation.h"

namespace content {

namespace {

using nlohmann::json;

constexpr const char* sources = "assets/situations/";
constexpr const char* target = "Assets/GameData/LevelsFlatbuffer/";

// Parse errors of the library name no file, so they are thrown again as a `DataError` that does.
json ReadSource(Job& job, const std::string& file) {
    try {
        return json::parse(job.Read(file));
    } catch (const json::exception& error) {
        throw rt::DataError(file, error.what());
    }
}

/// Who has no place of his own in the formation keeps the one where he starts.
void FillFormation(json& situation) {
    // Runs before the variant is made, so that the copied place is mirrored and moved together
    // with the start.
    for (const char* team : {"Team1Players", "Team2Players"})
        for (json& player : situation[team])
            if (!player.contains("FormationPosition") && player.contains("StartPosition"))
                player["FormationPosition"] = player["StartPosition"];
}

/// Makes buffers of "level.fbs" from sources in its field names.
class BufferWriter {
public:
    // The schema is parsed once and stays in the parser, which then reads any number of sources by
    // its types.
    explicit BufferWriter(Job& job) {
        if (!parser.Parse(job.Read("game/protocol/level.fbs").c_str()))
            throw rt::DataError("level.fbs", parser.error_);
    }

    std::string Write(const std::string& file, const char* root, const json& content) {
        // The root type decides how the JSON that follows is read, so it has to be set before each
        // parse.
        parser.SetRootType(root);
        if (!parser.Parse(content.dump(1).c_str())) throw rt::DataError(file, parser.error_);
        // Copied with its length, because the buffer is binary and may hold zero bytes, and
        // because it lies in the parser's own builder, which the next `Write` uses again.
        return {reinterpret_cast<const char*>(parser.builder_.GetBufferPointer()), parser.builder_.GetSize()};
    }

private:
    flatbuffers::Parser parser;
};

/// Makes the buffers of all levels.
class LevelWriter {
public:
    explicit LevelWriter(Job& job)
        : buffers(job), base(ReadSource(job, std::string(sources) + "base.json")) {}

    struct Written {
        std::string buffer, text;
    };
    // A level goes through base, formation and variant in this order. A cutscene, known by an id
    // below 1, skips all three, so its variant has no effect on the content.
    Written Write(Job& job, int id, const std::string& situation, const std::string& variant) {
        const std::string file = sources + situation + ".json";
        json level = ReadSource(job, file);
        // Taken out before the merge, so it reaches neither the buffer nor the text.
        level.erase("about");
        const bool isCutscene = id < 1;
        if (!isCutscene) {
            // The situation is laid over a copy of the base. `merge_patch` joins objects field by
            // field, replaces arrays whole and removes a field that the patch sets to null: a
            // situation with its own Team1Players keeps no player of the base's list.
            json whole = base;
            whole.merge_patch(level);
            level = std::move(whole);
            FillFormation(level);
            // Asked after the merge, since the state may come from the base. The set grows with
            // each call and is complete only when all levels are written.
            if (level.value("MatchState", "Playing") != "Playing") setPieces.insert(situation);
            // Catches wrong variant words as well as JSON fields of the wrong type, and adds the
            // file to both.
            try {
                MakeVariant(level, variant);
            } catch (const std::exception& error) {
                throw rt::DataError(file, error.what());
            }
        }
        return {buffers.Write(file, isCutscene ? "PZLevel.CineData" : "PZLevel.LevelData", level),
                level.dump(1)};
    }

    std::set<std::string> setPieces;   // among the situations written so far

private:
    BufferWriter buffers;
    json base;
};

// Blob and header grow row by row in the order of the list, and are written only after the whole
// list has passed its checks.
void WriteLevels(Job& job) {
    LevelWriter writer(job);
    std::string blob, header = "id,offset,length\n";
    std::map<std::string, std::pair<size_t, LevelWriter::Written>>
        known;   // the same variant twice needs one buffer only
    const std::vector<ListedLevel> list = ReadLevelList(job);
    const DuelLevels duels(job);
    const std::vector<int> ofDuels = duels.All();
    for (const ListedLevel& listed : list) {
        // The suffix keeps a cutscene apart from a level with the same situation and variant,
        // because the two have different root types and only one is merged with the base.
        const std::string key = listed.situation + "," + listed.variant + (listed.id < 1 ? ",cutscene" : "");
        if (!known.contains(key)) {
            // The size of the blob before the buffer is added is the buffer's offset. If the first
            // takes 1200 bytes, its row says 0,1200 and the next new one starts at 1200; a later
            // row with the first one's key says 0,1200 again.
            known[key] = {blob.size(), writer.Write(job, listed.id, listed.situation, listed.variant)};
            blob += known[key].second.buffer;
        }
        const auto& [offset, level] = known[key];
        header += rt::Format("{0},{1},{2}\n", listed.id, offset, level.buffer.size());
        // Cutscenes need only their row in the header: the duel rules and the authoring copies are
        // for playable levels.
        if (listed.id < 1) continue;
        // Checked for each id, even when the buffer is shared, so that the error names the level
        // concerned.
        if (std::ranges::count(ofDuels, listed.id)) duels.Check(listed.id, json::parse(level.text));
        // For the data checks only: no bundle takes these.
        job.Write(rt::Format("authoring/{0}Level{1}.bytes", target, listed.id), level.buffer);
        job.Write(rt::Format("authoring/levels/Level{0}.json", listed.id), level.text);
    }
    // Has to come after the loop, which fills `setPieces`. One repetition is enough to fail the
    // job, and only the first is reported.
    if (const auto repeated = Repetitions(list, writer.setPieces); !repeated.empty())
        throw rt::DataError(ListedLevel::File, repeated.front());
    job.Write(std::string(target) + "LevelContent.bytes", blob);
    job.Write(std::string(target) + "LevelHeader.csv", header);
}

/// One file for each source of a folder.
void WriteEach(Job& job, const std::string& folder, const char* root, const std::string& into) {
    // One writer serves the whole folder, so the schema is read once.
    BufferWriter buffers(job);
    for (const std::string& file : job.List(folder, ".json")) {
        // Cuts off folder and suffix: in "assets/map/one.json" the folder takes 11 characters and
        // the last dot is at 14, which leaves "one".
        const std::string name = file.substr(folder.size(), file.rfind('.') - folder.size());
        job.Write(into + name + ".bytes", buffers.Write(file, root, ReadSource(job, file)));
    }
}

// Gives the first fault found, or an empty string. It follows the offsets in the buffer, so the
// buffer must have passed the verifier before.
std::string FaultOf(const PZLevel::LevelData& level) {
    if (!level.BallPosition()) return "no BallPosition";
    // A penalty is one to save when the ball lies on the side of negative x.
    const bool playerSaves =
        level.MatchState() == PZLevel::MatchStateEnum::PlacementPenalty && level.BallPosition()->X() < 0;
    if (playerSaves && !level.CineCameraPos()) return "a penalty to save needs CineCameraPos";
    int count = 0;
    for (const auto* team : {level.Team1Players(), level.Team2Players()}) {
        // Also makes sure that both teams exist, on which the lines after the loop rely.
        if (!team || team->size() == 0 || team->size() > 11) return "a side needs 1 to 11 players";
        for (const auto* player : *team)
            if (!player->StartPosition() || !player->FormationPosition()) return "a player without a place";
        count += static_cast<int>(team->size());
    }
    const int own = static_cast<int>(level.Team1Players()->size());
    // An index into side 1 that leaves out place 0: with 11 players it runs from 1 to 10.
    if (level.HeroId() <= 0 || level.HeroId() >= own) return "HeroId is no field player of side 1";
    for (const int team : {level.Team1DatabaseId(), level.Team2DatabaseId()})
        if (team < 1 || team > 11) return "team ids run from 1 to 11";
    return count > 22 ? "too many players" : "";
}

/// A hint for a level that is not there teaches nobody.
void CheckHints(Check& check, const std::set<int>& levels) {
    for (const char* name : {"tutorial", "tutorial_through"}) {
        const std::string file = rt::Format("Assets/GameData/Tutorial/bytes/{0}.bytes", name);
        // A tutorial file that was not built is passed over, not reported.
        if (!check.Exists(file)) continue;
        const std::string content = check.Read(file);
        const std::vector<uint8_t> bytes(content.begin(), content.end());
        if (!flatbuffers::Verifier(bytes.data(), bytes.size())
                 .VerifyBuffer<PZLevel::LevelTutorial>(nullptr)) {
            check.Fail(file, 0, "", "damaged");
            continue;
        }
        const auto* hints = flatbuffers::GetRoot<PZLevel::LevelTutorial>(bytes.data())->Data();
        constexpr int slide = 3;   // lies beside the ball
        // A table without a list of hints has nothing to test. Rows are reported from 1.
        for (flatbuffers::uoffset_t row = 0; hints && row < hints->size(); ++row) {
            const PZLevel::LevelTarget& hint = *hints->Get(row);
            if (!levels.contains(hint.LevelId()) || (!hint.Target() && hint.Type() != slide))
                check.Fail(file, row + 1, "LevelId", "no such level, or no target");
        }
    }
}

}   // namespace

// Three of the four steps share `WriteEach` and differ only in folder and root type; levels need
// their own step for the blob and the index.
void DeclareLevels(Build& build) {
    build.Add("levels", "", WriteLevels);
    build.Add("dressing", "", [](Job& job) {
        WriteEach(job, "assets/dressing/", "PZLevel.StadiumData", "Assets/GameData/StadiumData/bytes/");
    });
    build.Add("map", "", [](Job& job) {
        WriteEach(job, "assets/map/", "PZLevel.TourPitchData", "Assets/GameData/TourPitchData/bytes/");
    });
    build.Add("tutorials", "", [](Job& job) {
        WriteEach(job, "assets/tutorials/", "PZLevel.LevelTutorial", "Assets/GameData/Tutorial/bytes/");
    });
}

void CheckLevels(Check& check) {
    const std::string file = std::string(target) + "LevelHeader.csv";
    const std::string blob = check.Read(std::string(target) + "LevelContent.bytes");
    const std::vector<std::string> lines = rt::Split(check.Read(file), '\n');
    std::set<int> ids;
    // Rows count from 1 as in an editor, and row 1 holds the column names.
    for (size_t row = 2; row <= lines.size(); ++row) {
        const std::vector<std::string> cells = rt::Split(lines[row - 1], ',');
        // Passes over lines without the three columns, such as a blank one at the end.
        if (cells.size() < 3) continue;
        const int id = rt::ToInt(cells[0]);
        // Noted before the level is tested, so that a damaged level does not also make its hints
        // fail.
        ids.insert(id);
        const size_t offset = static_cast<size_t>(rt::ToInt(cells[1]));
        const size_t length = static_cast<size_t>(rt::ToInt(cells[2]));
        // In a blob of 1000 bytes, offset 900 with length 200 ends at 1100 and is refused before
        // any byte is copied.
        if (offset + length > blob.size()) {
            check.Fail(file, row, "length", "outside of the levels");
            continue;
        }
        // A copy of its own starts at an aligned address, wherever the level lies in the blob.
        const std::vector<uint8_t> bytes(blob.begin() + static_cast<std::ptrdiff_t>(offset),
                                         blob.begin() + static_cast<std::ptrdiff_t>(offset + length));
        flatbuffers::Verifier verifier(bytes.data(), bytes.size());
        if (id < 1) {
            if (!verifier.VerifyBuffer<PZLevel::CineData>(nullptr)) check.Fail(file, row, "id", "damaged");
            continue;
        }
        // `FaultOf` is called only once the verifier has accepted the buffer; otherwise its reads
        // could leave the bytes.
        const std::string fault = verifier.VerifyBuffer<PZLevel::LevelData>(nullptr)
                                      ? FaultOf(*flatbuffers::GetRoot<PZLevel::LevelData>(bytes.data()))
                                      : "damaged";
        if (!fault.empty()) check.Fail(file, row, "id", fault);
    }
    CheckHints(check, ids);
}

}   // namespace content
