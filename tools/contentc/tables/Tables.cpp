/*
 * Registers the jobs that produce the design tables and writes what they return below one target
 * folder. The invented world is a single job, because duels, career and commentary share one pool
 * of levels or one collection of texts. Kits, crests and squads share no such state and are jobs
 * of their own, as is each hand-written file.
 */
#include "tools/contentc/tables/Tables.h"

#include "tools/contentc/frame/Build.h"
#include "tools/contentc/levels/DuelLevels.h"
#include "tools/contentc/tables/Rounds.h"

namespace content {
namespace {

const std::string target = "Assets/GameData/excels/";

void Write(Job& job, const CsvTexts& tables) {
    for (const CsvText& table : tables) job.Write(target + table.Name(), table.Text());
}

/// Takes their levels, so that no event gets one.
CsvTexts WriteDuels(const DuelLevels& levels, LevelPool& pool) {
    CsvText handedOut("gamedata/B/levels_pvp.csv", "scene,level");
    CsvText fallback("gamedata/B/levels_pvp_fallback.csv", "tier,level");
    for (const int id : levels.handedOut) handedOut.Row(1, pool.Reserve(id, DuelLevels::File));
    for (size_t tier = 0; tier < levels.fallbackOfTier.size(); ++tier)
        for (const int id : levels.fallbackOfTier[tier])
            fallback.Row(static_cast<int>(tier) + 1, pool.Reserve(id, DuelLevels::File));
    return {handedOut, fallback};
}

void WriteWorld(Job& job) {
    const World world(job);
    LevelPool levels(job);
    Texts texts(job);
    // Duels name their levels by id, so they must reserve them before `WriteCareer` receives the
    // pool.
    Write(job, WriteDuels(DuelLevels(job), levels));
    Write(job, WriteTeams(world, texts));
    Write(job, WriteCareer(job, world, levels, texts));
    Write(job, WriteCommentary(job, texts));
    // Last, since the steps above are still adding texts.
    Write(job, {texts.Finish()});
}

}   // namespace

void DeclareTables(Build& build) {
    build.Add("world", "", WriteWorld);
    build.Add("kits", "", [](Job& job) { Write(job, WriteKits(World(job))); });
    build.Add("crests", "", DrawCrests);
    build.Add("squads", "", [](Job& job) { Write(job, WriteSquads(job)); });

    const std::string folder = "assets/tables/";
    for (const char* ending : {".csv", ".txt"})
        for (const std::string& file : build.Sources().List(folder, ending))
            build.Add(file, "", [=](Job& job) {
                job.Write(target + file.substr(folder.size()),
                          file.ends_with(".csv") ? RepeatRounds(job.Read(file)) : job.Read(file));
            });
}

}   // namespace content
