/*
 * Checks the level tables against the files they refer to and against each other. CheckLevels
 * looks for absent, unpacked and repeated levels and for level files without a hero, all in one
 * section. CheckScores calls CheckScore for each level table and gets one section apiece, which is
 * empty if nothing was found. Findings are collected and the check goes on; unreadable data throws
 * and ends it.
 */
#include "game/devtools/checker/CheckToolsUtil.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/devtools/checker/CheckTables.h"
#include "game/engine/LoadLevelData.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using namespace checker;

namespace {

/// 0 when it names none.
int HeroIdOf(const std::string& json) {
    // The first line with the key decides. Turning commas into colons frees the number from the
    // comma behind it: "HeroId":12, splits into the key, 12 and an empty rest, and cell 1 is the
    // number.
    for (const std::string& line : rt::Split(json, '\n'))
        if (Has(line, "HeroId")) return Strict(Cell(rt::Split(rt::Replace(line, ",", ":"), ':'), 1));
    return 0;
}

void CheckHeroes(Section& report) {
    const std::string folder = rt::Settings::GetString("LevelDirectory");
    // An unset folder and an empty one end in the same error, as neither leaves any level to
    // check.
    const auto files = folder.empty() ? std::vector<std::string>() : rt::Files::List(folder);
    if (files.empty()) throw rt::Error("the setting LevelDirectory names no folder of levels");
    for (const std::string& file : files) {
        // These three levels may do without a hero.
        const bool needsNone = file.ends_with("Level854.json") || file.ends_with("Level855.json") ||
                               file.ends_with("Level856.json");
        // A file that cannot be read counts as empty text, which gives hero 0 and so lands in the
        // report.
        if (file.ends_with(".json") && HeroIdOf(rt::Files::Read(file).value_or("")) == 0 && !needsNone)
            report.Add("HeroId is 0 in {0}\n", file.substr(folder.size()));
    }
}

std::set<int> PenaltyLevels() {
    const auto rows = RowsOf("penalty_level_config.csv");
    if (rows.empty()) throw rt::Error("penalty_level_config.csv is empty");
    std::set<int> ids;
    for (size_t row = 1; row < rows.size(); ++row) ids.insert(Strict(Cell(rows[row], 0)));
    return ids;
}

}   // namespace

std::string CheckToolsUtil::Run(const Check& check) {
    std::string text;
    // Empty sections add nothing to the text, so "ok" means that no section had a finding.
    for (const std::string& section : check.run()) text += section;
    return text.empty() ? std::string(check.name) + " ok" : text;
}

CheckToolsUtil::Report CheckToolsUtil::CheckLevels() {
    const auto tables = ListTables(planFolder, "levels", {"-1"});
    // Gathered once for all tables, as each level must have its entry in the packed data besides
    // its own file.
    std::set<int> inBlob;
    for (const Row& row :
         Common::Util::ReadCsv("Assets/GameData/LevelsFlatbuffer/", "LevelHeader.csv", true, true))
        inBlob.insert(Strict(Cell(row, 0)));
    rt::Log::Info("start checking Levels...");
    Section report;
    for (const std::string& table : tables) {
        std::set<int> seen;
        for (const Row& row : RowsOf(table)) {
            // A row too short to hold an id is treated like id 0 and skipped; an id that is
            // present but not a number throws.
            const int id = row.size() < 2 ? 0 : Strict(row[1]);
            if (id <= 0) continue;
            if (!IsOnDisk(LoadLevelData::GetLevelPathByID(id)))
                report.Add("missing level {0} in {1}\n", id, FileNameOf(table));
            if (!inBlob.contains(id)) report.Add("missing bytes {0} in {1}\n", id, FileNameOf(table));
            // The set starts afresh with each table, so a level may appear in several tables but
            // only once in each. The ids 31001 to 31007 may repeat. The insertion stands first in
            // the condition so that it happens for every id.
            if (!seen.insert(id).second && (id < 31001 || id > 31007))
                report.Add("duplicate level {0} in {1}\n", id, FileNameOf(table));
        }
    }
    CheckHeroes(report);
    const Report sections{report.Finish()};
    rt::Log::Info("finish checking!");
    return sections;
}

CheckToolsUtil::Report CheckToolsUtil::CheckScores() {
    Report sections;
    for (const std::string& table : ListTables(planFolder, "levels", {"-1", "pvp"}))
        sections.push_back(CheckScore(VariantOf(table, "levels")));
    rt::Log::Info("finish scores checking!");
    return sections;
}

std::string CheckToolsUtil::CheckScore(const std::string& variant) {
    const std::string levels = planFolder + "levels" + variant + ".csv";
    std::string scenes = planFolder + "scenes" + variant + ".csv";
    // A variant without scenes of its own borrows a shared table: 8 takes scenes.csv, 7 takes
    // scenes0.csv.
    if (!Common::Util::IsCsvExist(scenes))
        scenes = planFolder + (rt::ToInt(variant) > 7 ? "scenes.csv" : "scenes0.csv");
    const std::set<int> penalties = PenaltyLevels();

    Section report;
    std::map<int, int> targets;
    for (const Row& row : RowsOf(scenes)) {
        int scene = 0, target = 0;
        // The target is in column 11, or in column 12 for the variant "2022", whose rows have one
        // column more.
        if (!rt::TryParse(Cell(row, 0), scene) || !rt::TryParse(Cell(row, 11 + ShiftOf(variant)), target))
            report.Add("{0} int.Parse failed in {1}\n", row[0], scenes);
        targets[scene] = target;
    }
    // What the next row is compared with. Scene 0 means that no row has been read yet, so the
    // first row is compared with nothing.
    struct Played {
        int scene = 0, level = 0, time = 0, score = 0;
    } before;
    for (const Row& row : RowsOf(levels)) {
        // Starts from the previous score because a row whose scene fails to parse does not get as
        // far as reading its own.
        Played now{.score = before.score};
        if (!rt::TryParse(Cell(row, 0), now.scene) || !rt::TryParse(Cell(row, 3), now.score))
            report.Add("{0} int.Parse failed in {1}\n", row[0], levels);
        // A score of 3 with 4 penalties counts as 7, so the total still rises while the goals
        // stand still. Negative values add nothing, and the column may be absent.
        if (row.size() > 6) now.score += std::max(Strict(row[6]), 0);   // in a shoot-out the penalties rise
        // The previous row's level decides, since the rise being checked is the one that level
        // leads to.
        const bool mustRise = !penalties.contains(before.level);
        if (now.scene == before.scene) {
            // An equal score is an error too: 2 after 2 is reported, unless the previous row's
            // time is -1.
            if (mustRise && now.score <= before.score && before.time != -1)
                report.Add("score wrong in {0}-{1} {2}\n", row[0], Cell(row, 1), levels);
        } else if (before.scene != 0) {
            // Reached when the scene changes, so the rows of a scene must stand together. The test
            // comes before the lookup below, which would otherwise insert a target of 0 for a
            // scene that is not there.
            if (!targets.contains(before.scene))
                throw rt::Error(rt::Format("{0} lacks scene {1}", scenes, before.scene));
            // The finished scene's target must lie above its last score: with a last score of 3, a
            // target of 3 is reported and 4 passes.
            if (mustRise && targets[before.scene] <= before.score)
                report.Add("score wrong in {0} {1}, {2}\n", before.scene, scenes, levels);
        }
        now.level = Strict(Cell(row, 1));
        now.time = Strict(Cell(row, 2));
        // Replaced last, as the comparisons above still need the former row.
        before = now;
    }
    return report.Finish();
}
