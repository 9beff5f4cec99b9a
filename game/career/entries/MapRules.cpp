/*
 * Answers the map's questions about network and asset packs, and opens the matching notices. Fetch
 * and IsDownloading both work on the current loader, and without one nothing is requested or under
 * way.
 */
#include "game/career/entries/MapRules.h"

#include <algorithm>

#include "game/foundation/data/Numbers.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

namespace PZ::MapRules {

using Common::IntUS;
using Flag = ABTest::CONFIG_NAME;

bool IsOnline() {
    return rt::Profile::NetworkNow() != rt::Profile::Network::None;
}

// Reads pairs of position and least progress: "1|5;2|10" gives 5 for position 1 and 10 for
// position 2. Items without exactly two halves are skipped, and a repeated position keeps its last
// value.
static std::map<int, int> NoInternetInformDict() {
    std::map<int, int> from;
    for (const std::string& item : rt::Split(ABTest::ReadFromPrefs(Flag::NoInternetInform), ';'))
        if (const std::vector<std::string> halves = rt::Split(item, '|'); halves.size() == 2)
            from[IntUS::Parse(halves[0])] = IntUS::Parse(halves[1]);
    return from;
}

bool TellsNoInternet(int position) {
    const std::map<int, int> from = NoInternetInformDict();
    // The order matters: `at` would throw for a position that the flag does not list.
    if (IsOnline() || !from.contains(position) || GameProgress::Progress() < from.at(position)) return false;
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_NoConnection, std::any(position));
    return true;
}

// An empty list counts as loaded.
bool AreLoaded(Packs packs) {
    return std::ranges::all_of(packs, RemoteAssetLoaderCommon::IsAssetsLoaded);
}

bool HasPacks(Packs packs, bool canFetch) {
    if (AreLoaded(packs)) return true;
    Common::ViewManager::Instance().OpenWindow(canFetch ? Common::WindowID::Win_SubpackegeTip
                                                        : Common::WindowID::Win_Subpackege);
    return false;
}

bool Fetch(Packs packs) {
    RemoteAssetLoader* loader = RemoteAssetLoaderCommon::CurrentRemoteAssetLoader();
    for (const char* pack : packs) {
        RemoteAssetLoadTask* task = nullptr;
        // IsExistTask fills in `task`, and its state is read only when a task was found. Tasks
        // that run or are done are left alone.
        if (loader && IsOnline() &&
            (!loader->IsExistTask(pack, task) || task->state == RemoteAssetLoadTask::State::failed))
            loader->Load(pack, Common::RemotePackType::on_demand);
    }
    return IsDownloading(packs);
}

void FetchCareerPacks() {
    Fetch({"stadiums", "leveltour", "gloryroom", "activity", "activityscene"});
    // Hair is fetched ahead only on devices with at least 2048 MB of memory.
    if (rt::Profile::Current().memoryMB >= 2048) Fetch({"hair"});
}

bool IsDownloading(Packs packs) {
    RemoteAssetLoader* loader = RemoteAssetLoaderCommon::CurrentRemoteAssetLoader();
    // One running pack is enough for true.
    return loader && std::ranges::any_of(packs, [loader](const char* pack) {
               RemoteAssetLoadTask* task = nullptr;
               return loader->IsExistTask(pack, task) && task->IsRunning();
           });
}

}   // namespace PZ::MapRules
