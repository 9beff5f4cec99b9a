/*
 * Reads the camera's step tables and constants into two sets, and answers look-ups from the set
 * that suits the match. `InitCameraAutoLength` fills both sets, and each getter picks its set
 * anew, so a change of match needs no reload. The texts of a duel's camera plan are separate: they
 * are read at the first question and again when the plan's number changes.
 */
#include "game/gamedata/match/CameraTables.h"

#include "game/foundation/data/Numbers.h"
#include "game/foundation/data/TableRow.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/TableMap.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

struct CameraSet {
    TableMap<float, float> CameraH2;
    TableMap<float, std::pair<float, float>> CameraHeightLimit;
    float CameraStartHM = 0, CYM = 0;
    int GKM = 0;
};

struct CameraTables {
    CameraSet normal, second;
    bool needsReload = false;
    std::optional<int> pvpCameraPlanCachedPlan;
    std::map<std::string, std::string, std::less<>> pvpCameraPlanOverrides;
};
rt::Static<CameraTables> cameraTables;

/// Each family of columns ends where its cells do. Heights before a pass or a shot count no more: the camera
/// weighs how a decision is seen.
CameraSet ReadCameraSet(int plan) {
    // Plan -1 means the general table, and so does a plan whose file does not ship.
    const std::string planned = Common::Util::FileName("camara_auto_length{0}.csv", plan);   // sic
    const bool isPlanned = plan != -1 && Common::Util::IsCsvExist(planned);
    CameraSet set;
    for (const auto row : Common::Util::TableFile(isPlanned ? planned : "camara_auto_length.csv")) {
        const auto has = [&](int column) { return !row.Text(column).empty(); };
        // A step can have only one value, so a key that stands twice is reported instead of
        // letting one row win unnoticed.
        const auto put = [&](auto& steps, int column, auto value) {
            if (steps.Has(row.NeedFloat(column))) row.Fail(column, "stands here twice");
            steps.Put(row.NeedFloat(column), value);
        };
        // The families share rows but not length: an empty key cell skips this family only, and
        // the others in the row are still read.
        if (has(4)) put(set.CameraH2, 4, row.NeedFloat(5));
        if (has(7)) put(set.CameraHeightLimit, 7, std::pair(row.NeedFloat(8), row.NeedFloat(9)));
        // Heights are shares of the way between the two distances, so that way must not be empty
        // or reversed.
        if (has(7) && row.NeedFloat(8) >= row.NeedFloat(9)) row.Fail(9, "must be above the nearest distance");
        // These three are single values, not steps: the last filled cell of the column wins, and a
        // column without any leaves 0.
        if (has(10)) set.CameraStartHM = row.NeedFloat(10);
        if (has(11)) set.GKM = row.NeedInt(11);
        if (has(12)) set.CYM = row.NeedFloat(12);
    }
    return set;
}

const CameraSet& CameraSetOfMatch() {
    const bool isSecond = GameDataEffective::Now().ScoreMode && ABTest::DailyChallengeCamera() == 1;
    return isSecond ? cameraTables->second : cameraTables->normal;
}

// Walks all steps and keeps the last that fits, which needs them in ascending order. With keys 0,
// 100 and 400, an argument of 250 gives the value of 100, and -1 gives an empty value.
template <class Value>
Value StepAt(const TableMap<float, Value>& steps, float argument) {
    Value found{};
    for (const auto& [key, value] : steps)
        if (key <= argument) found = value;
    return found;
}

}   // namespace

void InitCameraAutoLength() {
    // Both files are read before either set is replaced. If one cannot be read, the old sets stay
    // together and the wish for a reload stands.
    CameraSet normal = ReadCameraSet(ABTest::CameraAutoModifiedPlan());
    cameraTables->second = ReadCameraSet(4);
    cameraTables->normal = std::move(normal);
    cameraTables->needsReload = false;
}

// Given by reference so that others can raise it; `InitCameraAutoLength` lowers it.
bool& ReloadCameraAutoLength() {
    return cameraTables->needsReload;
}

float GetCameraH2(float len) {
    return StepAt(CameraSetOfMatch().CameraH2, len);
}
std::pair<float, float> GetCameraHeightLimit(float fov) {
    return StepAt(CameraSetOfMatch().CameraHeightLimit, fov);
}
float CameraStartHMAct() {
    return CameraSetOfMatch().CameraStartHM;
}
int GKMAct() {
    return CameraSetOfMatch().GKM;
}
float CYMAct() {
    return CameraSetOfMatch().CYM;
}

std::optional<std::string> GetPvpCameraPlanOverride(std::string_view switchKey) {
    // The remembered plan starts without a value, so the first call reads the table whatever the
    // plan's number is.
    if (const int plan = ABTest::PvpCameraPlan(); cameraTables->pvpCameraPlanCachedPlan != plan) {
        cameraTables->pvpCameraPlanCachedPlan = plan;
        cameraTables->pvpCameraPlanOverrides = LoadPvpCameraPlanRow(plan);
    }
    const auto& overrides = cameraTables->pvpCameraPlanOverrides;
    // The table's names were turned to lower case and the key is not, so callers have to pass it
    // in lower case.
    const auto found = overrides.find(switchKey);
    return found == overrides.end() ? std::nullopt : std::optional(found->second);
}

std::map<std::string, std::string, std::less<>> LoadPvpCameraPlanRow(int plan) {
    constexpr const char* file = "pvp_camera_plan.csv";
    std::map<std::string, std::string, std::less<>> overrides;
    if (!Common::Util::IsCsvExist(file)) return overrides;
    const auto table = Common::Util::ReadCsvTable(file);
    for (const auto& row : table.Rows) {
        // Rows whose first cell is no number are passed over. The first row of the plan ends the
        // search, so a second one with the same number has no effect.
        if (int number = 0; row.empty() || !Common::IntUS::TryParse(row[0], number) || number != plan)
            continue;
        // Rows may be shorter or longer than the header; cells without a column name are ignored.
        // An empty cell gives no override, so the flag keeps its own value.
        for (size_t column = 1; column < std::min(row.size(), table.Header.size()); ++column) {
            const std::string name = rt::ToLower(rt::Trim(table.Header[column]));
            if (!name.empty() && !row[column].empty()) overrides[name] = row[column];
        }
        break;
    }
    return overrides;
}

}   // namespace PZ::GameData
