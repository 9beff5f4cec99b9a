/*
 * Writes the save as JSON and reads it back, whole or in part. Both ways of loading, from a dump
 * or from a list of flags, pass through LoadDumpImplement. It notes the table plans and the
 * progress, lets the change happen, compares, and rebuilds only what differs before it saves.
 * Listeners of OnChestPlanChanged hear when the chests' tables need building again.
 */
#include "game/net/copies/SaveDumps.h"

#include <tuple>

#include "game/foundation/Guarded.h"
#include "game/gamedata/GameData.h"
#include "game/net/copies/CareerJump.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/OldSaves.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Statics.h"

using PZ::ABTest;

namespace {

rt::Static<rt::Callbacks<>> chestPlanChanged;

/// What the loaded tables were built from.
struct TablePlans {
    using Three = std::tuple<int, int, int>;

    // The initializers run when an object is made, so each TablePlans is a snapshot of the flags
    // at that moment. daily has to stay above levels, which reads it.
    decltype(ABTest::ABPlan()) plan = ABTest::ABPlan();
    int daily = ABTest::DailyChallengeVariant();
    Three levels{ABTest::LevelsVariant(), daily, ABTest::WomenInstanceSeasonPlan()};
    Three prizes{ABTest::CollectionAvatarJigsaw(), ABTest::BallTrailAvatar(),
                 ABTest::CollectionAvatarPlanB()};
};

}   // namespace

void SettleCareerAfterJump() {
    const int progress = GameProgress::Progress();
    const PZ::GameData::Scene* scene = PZ::GameData::GetSceneById(progress, {});
    // Checked before anything is set, so an unknown scene leaves season, club choice and chests as
    // they are.
    if (!scene) throw rt::Error(rt::Format("the career has no scene {0}", progress));
    const int season = scene->SeasonId;
    GameProgress::SetClubChoice(ClubChoice{0}, SeasonId{season});
    // Season 1 counts as 0, and the first match of a season takes one more off. With
    // IsFirstSeasonMatch at 1, season 3 gives 2 and season 1 gives -1; later matches give 3 and 0.
    GameProgress::SetSeasonID((season == 1 ? 0 : season) - scene->IsFirstSeasonMatch);
    if (LocalDataBase::TourChestProgress() > progress) LocalDataBase::SetTourChestProgress(progress);
}

rt::Callbacks<>& SaveDumps::OnChestPlanChanged() {
    return *chestPlanChanged;
}

std::string SaveDumps::DumpToString(DumpType type) {
    if (type == DumpType::DumpAll) return Record::ToJson(PlayerSetting::setting());
    if (type == DumpType::DumpSyncData) return Record::ToJson(PlayerSetting::setting().syncdata());
    // The flags are copied into an otherwise empty record, so the JSON holds nothing else of the
    // local save.
    Srv::LocalSave flags;
    *flags.mutable_abtest() = PlayerSetting::setting().localdata().abtest();
    return Record::ToJson(flags);
}

bool SaveDumps::LoadDump(const std::string& text, DumpType type) {
    if (type == DumpType::DumpABtest) return false;
    return LoadDumpImplement([&] {
        // Only the target of the parsing depends on the type; renaming old keys and creating
        // missing records cover the whole save in both cases.
        Record::Message* replaced = &PlayerSetting::setting();
        if (type == DumpType::DumpSyncData) replaced = PlayerSetting::setting().mutable_syncdata();
        if (!Record::FromJson(text, *replaced)) throw rt::Error("the dump cannot be read");
        OldSaves::RenameKeys(PlayerSetting::setting());
        PlayerSetting::CreateMissingRecords();
    });
}

bool SaveDumps::LoadDumpImplement(const std::function<void()>& action) {
    Common::Guarded([&] {
        // Must be taken before action, which overwrites the flags it is built from.
        const TablePlans before;
        const int progress = GameProgress::Progress();
        action();
        const TablePlans now;
        // A new plan loads all the tables, so the levels need no reload of their own.
        if (now.plan != before.plan) {
            PZ::GameData::Load(false);
        } else if (now.levels != before.levels) {
            PZ::GameData::MarkLevelsDirty();
            PZ::GameData::ReloadLevels();
            if (now.daily != before.daily) OnChestPlanChanged().Raise();
        }
        // Comes after the tables are rebuilt, because the scene is looked up in them. An exception
        // here or in action skips the saving below.
        if (GameProgress::Progress() != progress) SettleCareerAfterJump();
        if (now.prizes != before.prizes) OnChestPlanChanged().Raise();
        PlayerSetting::Save();
    });
    return true;
}

std::vector<std::pair<std::string, std::string>> SaveDumps::DumpABTest() {
    return ABTestSave::DumpABTest();
}

bool SaveDumps::LoadDumpABTest(const std::vector<std::pair<std::string, std::string>>& flags) {
    return LoadDumpImplement([&] {
        for (const auto& [key, value] : flags) ABTestSave::SetString(key, value);
    });
}

bool SaveDumps::DumpToFile() {
    return rt::Files::Write(Dumppath, DumpToString(DumpType::DumpAll));
}

bool SaveDumps::LoadDumpFile() {
    const auto text = rt::Files::Read(Dumppath);
    if (!text) throw rt::Error(rt::Format("cannot read {0}", Dumppath));
    return LoadDump(*text, DumpType::DumpAll);
}
