/*
 * Turns cutscene names into numbers and asset paths, and reads the tables that refer to cutscenes.
 * The name table is shared by the look-ups and filled by Initialize, which should come before
 * ReadTimelineConfigs, since that turns names into numbers while it reads. A config keeps just the
 * number, and TimelinePath goes back through the same table to get the path. GenerateTimelinePaths
 * works on its own and writes the text that Initialize later reads.
 */
#include "game/gamedata/match/Timeline.h"

#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace PZ::GameData {
namespace {

using Common::Util::TableFile;
using Common::Util::TableRow;

struct TimelineNames {
    std::map<std::string, std::string> nameToFullPath;
    std::map<std::string, int> nameToIndex;
    std::vector<std::string> indexToPath;   // index 1 is the first
};
rt::Static<TimelineNames> names;

}   // namespace

std::string TimelineConfig::TimelinePath() const {
    return TimelineConfigHelper::IndexToPath(TimelineId);
}

void TimelineConfigHelper::Initialize() {
    // Filled apart from the shared table, which is then replaced in one go after the last row.
    TimelineNames read;
    for (const TableRow row : TableFile("timelinepaths.csv")) {
        if (!read.nameToFullPath.emplace(row.Text(0), row.Text(1)).second) row.Fail(0, "stands here twice");
        read.indexToPath.push_back(row.Text(1));
        // The path is already in the list, so its size is the number: the first row gets 1 and
        // lies at element 0.
        read.nameToIndex[row.Text(0)] = static_cast<int>(read.indexToPath.size());
    }
    rt::Log::Info("timeline all path rows count:{0}", read.indexToPath.size());
    rt::Log::Info("load timeline paths:{0}", read.indexToPath.size() + 1);
    *names = std::move(read);
}

int TimelineConfigHelper::GetIndexByName(const std::string& name) {
    const auto found = names->nameToIndex.find(name);
    if (found != names->nameToIndex.end()) return found->second;
    Initialize();
    rt::Log::Error("timeline name :{0} cant find in any path", name);
    return -1;
}

std::string TimelineConfigHelper::GetFullPathByName(const std::string& name) {
    const auto found = names->nameToFullPath.find(name);
    if (found != names->nameToFullPath.end()) return found->second;
    rt::Log::Error("cant find timeline  {0} fullpath", name);
    return {};
}

std::string TimelineConfigHelper::IndexToPath(int index) {
    // Numbers run from 1 to the size, so 0 and the -1 of a missing name both end in the error
    // line.
    if (index >= 1 && index <= static_cast<int>(names->indexToPath.size()))
        return names->indexToPath[index - 1];
    rt::Log::Error("timeline id:{0} cant been find", index);
    return {};
}

std::string TimelineConfigHelper::GenerateTimelinePaths(const std::vector<std::string>& scenePaths) {
    std::string table = "name,fullPath\n";
    std::map<std::string, std::string> known;
    for (const std::string& path : scenePaths) {
        if (path.find("unused") != std::string::npos) continue;
        // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole path is the
        // name.
        const std::string name = path.substr(path.rfind('/') + 1);
        // When the name is taken, emplace leaves the old entry and points to it, so the error can
        // show both paths.
        if (const auto [first, isNew] = known.emplace(name, path); isNew)
            table += name + "," + path + "\n";
        else
            rt::Log::Error("name {0} is already exsits with path {1} | {2}", name, first->second,
                           path);   // sic
    }
    rt::Log::Info("{0}", table);
    return table;
}

std::vector<TimelineConfig> ReadTimelineConfigs(const std::string& file) {
    std::vector<TimelineConfig> configs;
    for (const TableRow row : TableFile(file)) {
        TimelineConfig& config = configs.emplace_back();
        config.SceneId = row.NeedInt(0);
        // A row with an unknown name stays in the list with -1, and its TimelinePath is then
        // empty.
        config.TimelineId = TimelineConfigHelper::GetIndexByName(row.Text(1));
        config.TimelineType = NeedEnum<TimelineType>(row, 2);
        config.TriggerType = NeedEnum<TimelineTriggerType>(row, 3);
        config.Parameter = row.Text(4);
    }
    return configs;
}

std::vector<Celebration> ReadCelebrations(const std::string& file) {
    std::vector<Celebration> celebrations;
    for (const TableRow row : TableFile(file)) {
        Celebration& celebration = celebrations.emplace_back();
        celebration.Timeline = row.Text(0);
        celebration.Type = row.Text(1);
        celebration.CelebratePos = row.NeedVec3(2);
        celebration.CameraPos = row.NeedVec3(3);
        celebration.PlayerCount = row.NeedInt(4);
        celebration.ahchorE = row.NeedVec3(5);
        celebration.NoFlip = row.NeedInt(6) == 1;
        celebration.Gender = row.NeedInt(7);
        // One cell may hold several types; their letter case must match the enum.
        for (const auto& type : row.List(8))
            celebration.NewType.push_back(NeedEnum<CelebrationNewType>(row, 8, type, LetterCase::Exact));
    }
    return celebrations;
}

}   // namespace PZ::GameData
