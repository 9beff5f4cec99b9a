/*
 * Downloads asset packs, one task per pack, and opens the bundle in each.
 * PlayAssetDeliverLoader::Load finds or creates the task; its coroutine Download fetches the pack
 * and then hands over to LoadBundle, and both report through state, bundle and failedCount, which
 * callers read again on later calls. RemoteAssetLoaderCommon::IsAssetsLoaded sits on top and opens
 * packs that this device had before. Tasks are not removed from the map, so the pointers given out
 * and the task behind a running coroutine stay valid.
 */
#include "game/foundation/loading/RemoteAssets.h"

#include <iterator>

#include "game/foundation/DeviceUtil.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/AssetBundleLoader.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/device/Profile.h"

namespace {

constexpr double longestWaitForWifi = 30;   // s, real time
constexpr int mostFailures = 2;             // so a pack has three attempts

std::string PackOf(std::string_view name) {
    return Common::AssetBundleLoader::StripEnding(name);
}

/// As the analytics number packs; an unknown one is `count`.
int64_t NumberOf(std::string_view pack) {
    // The place in this list is the number sent, so the order must follow RemotePackName: "hair"
    // gives 6, an unlisted name 9.
    constexpr std::string_view names[] = {
        "stadiums",      "leveltour", "gloryroomscene",        "activity",       "gloryroom",
        "activityscene", "hair",      "card_collection_event", "card_collection"};
    // Compares the counts alone; two swapped names would pass and be reported under each other's
    // number.
    static_assert(std::size(names) == size_t(RemotePackName::count));
    return std::find(std::begin(names), std::end(names), pack) - std::begin(names);
}

}   // namespace

void RemoteAssetLoadTask::LogDownloadStart(std::string_view packName) {
    if (Common::Util::IsAssetsReady(packName)) return;
    EventLog::LogEvent("subpackage_download_start2",
                       {{"name", NumberOf(packName)}, {"progress", GameProgress::Progress()}});
}

void RemoteAssetLoadTask::LogDownloadFinish(std::string_view packName, int startProgress) {
    if (Common::Util::IsAssetsReady(packName)) return;
    EventLog::LogEvent("subpackage_download_finish2", {{"name", NumberOf(packName)},
                                                       {"progress0", startProgress},
                                                       {"progress1", GameProgress::Progress()}});
}

void PlayAssetDeliverLoader::LoadTask::Load(std::string_view bundleName) {
    Name = PackOf(bundleName);
    rt::Log::Info("[PAD] load {0} Name = {1}", bundleName, Name);
    // Failure counts of 0, 1 and 2 let an attempt start, 3 does not. A coroutine that is still
    // held is not doubled.
    if (!co && failedCount <= mostFailures) co = Common::MonoHelper::StartCoroutine(Download());
}

// Ends in the failed state without counting a failure, so a cancelled attempt does not use up one
// of the three.
void PlayAssetDeliverLoader::LoadTask::Cancel() {
    if (request) request->Cancel();
    request.reset();
    state = State::failed;
    Common::MonoHelper::StopCoroutine(co);
}

float PlayAssetDeliverLoader::LoadTask::Progress() const {
    // The download fills the bar up to 0.95 and opening the bundle does the rest: a download at
    // 0.97 shows 0.95, and so does a bundle at 0.4.
    if (assetBundleCreateRequest) return std::max(assetBundleCreateRequest->Progress(), 0.95f);
    return request ? std::min(request->Progress(), 0.95f) : 0;
}

void PlayAssetDeliverLoader::LoadTask::Fail() {
    state = State::failed;
    ++failedCount;
    request.reset();
}

rt::Routine PlayAssetDeliverLoader::LoadTask::Download() {
    state = State::downloading;
    request = rt::Packs::Fetch(Name);
    rt::Log::Info("[PAD] download {0}", Name);
    startProgress = GameProgress::Progress();
    LogDownloadStart(Name);

    while (!request->IsDone()) {
        if (request->State() == rt::PackRequest::Status::WaitingForWifi) {
            const std::shared_ptr<bool> answered = rt::Packs::ConfirmMobileData();
            // The coroutine keeps the shared answer alive while it waits, so the condition can do
            // with the plain pointer.
            const bool* isAnswered = answered.get();
            co_await rt::Until([isAnswered] { return *isAnswered; });
            // The 30 seconds start after the player's answer, so time spent on the question does
            // not count: answered at 100, the wait ends at 130.
            const double end = rt::Clock::RealTime() + longestWaitForWifi;
            co_await rt::Until([this, end] {
                return request->State() != rt::PackRequest::Status::WaitingForWifi ||
                       rt::Clock::RealTime() > end;
            });
            if (rt::Clock::RealTime() > end) {
                rt::Log::Info("[PAD] download failed: {0} error={1}", Name, request->Error());
                request->Cancel();
                Fail();
                co_return;
            }
        }
        co_await rt::NextFrame();
    }
    if (request->Error() != 0) {
        rt::Log::Info("[PAD] download failed: {0} error={1}", Name, request->Error());
        co_await rt::NextFrame();
        Fail();
        co_return;
    }
    // Has to come before LoadBundle sets the pack's mark, since a pack that counts as ready is not
    // logged.
    LogDownloadFinish(Name, startProgress);
    rt::Log::Info("[PAD] download succeed {0} error={1}", Name, request->Error());
    state = State::downloaded;
    co_await LoadBundle();
}

rt::Routine PlayAssetDeliverLoader::LoadTask::LoadBundle() {
    state = State::loading;
    assetBundleCreateRequest = request->LoadBundle();
    co_await rt::Until([this] { return assetBundleCreateRequest->IsDone(); });
    bundle = assetBundleCreateRequest->Result();
    rt::Log::Info("[PAD] loaded: {0} === {1}", Name, bundle != nullptr);
    if (!bundle) {
        rt::Log::Error("[PAD] load bundle failed: {0}", Name);
        Fail();
        co_return;
    }
    EasySave::SetInt(Name, 1);
    state = State::loaded;
    request.reset();
}

bool PlayAssetDeliverLoader::IsExistTask(std::string_view name, RemoteAssetLoadTask*& task) {
    const auto found = _tasks.find(name);
    task = found == _tasks.end() ? nullptr : &found->second;
    return task;
}

std::shared_ptr<rt::Bundle> PlayAssetDeliverLoader::Load(std::string_view name, Common::RemotePackType) {
    const std::string pack = PackOf(name);
    // A first request creates the task and starts it, so even a pack that is already on the device
    // gives none this time.
    const auto [place, isNew] = _tasks.try_emplace(pack);
    LoadTask& task = place->second;
    if (isNew) {
        rt::Log::Info("[PAD] Load name={0} none", pack);
        task.Load(pack);
        return nullptr;
    }
    rt::Log::Info("[PAD] Load name={0} taskState={1} bundle={2}", pack, task.state, task.bundle != nullptr);
    if (task.IsRunning()) return nullptr;
    if (task.state == RemoteAssetLoadTask::State::loaded && task.bundle) return task.bundle;
    // A failed task gets its next attempt here; LoadTask::Load refuses once three failures are
    // counted.
    task.Load(pack);
    return nullptr;
}

bool PlayAssetDeliverLoader::isExist(std::string_view name) {
    const std::string pack = PackOf(name);
    const bool hasTask = _tasks.contains(pack), downloaded = Common::Util::IsAssetsReady(pack);
    rt::Log::Info("[PAD] isExist name={0}, hasTask={1}, downloaded={2}", pack, hasTask, downloaded);
    return hasTask || downloaded;
}

RemoteAssetLoader* RemoteAssetLoaderCommon::CurrentRemoteAssetLoader() {
    return &PlayAssetDeliverLoader::Instance();
}

bool RemoteAssetLoaderCommon::IsAssetsLoaded(std::string_view name) {
    const std::string pack = PackOf(name);
    // A pack without a mark is not fetched from here; its download has to be started through Load.
    if (!Common::Util::IsAssetsReady(pack)) return false;
    RemoteAssetLoader* loader = CurrentRemoteAssetLoader();
    if (!loader) {
        rt::Log::Error("[RemoteAsset] no remote asset loader for pack {0} on {1}", pack,
                       rt::Profile::Current().platform);
        return false;
    }
    RemoteAssetLoadTask* task = nullptr;
    // An existing task answers as it stands, so a failed one gives false and is not retried here.
    if (loader->IsExistTask(pack, task))
        return task->state == RemoteAssetLoadTask::State::loaded && task->bundle;
    loader->Load(pack, Common::RemotePackType::on_demand);
    return false;
}
