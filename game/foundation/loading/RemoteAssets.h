#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "game/foundation/Singleton.h"
#include "game/foundation/loading/ResLoader.h"
#include "runtime/assets/Packs.h"
#include "runtime/scene/Routine.h"

/// Packs of assets that are fetched when a screen first wants them. A pack's name is its bundle's.
enum class RemotePackName {
    stadiums,
    leveltour,
    gloryroomscene,
    activity,
    gloryroom,
    activityscene,
    hair,
    card_collection_event,
    card_collection,
    count
};

/// One pack on its way to the game.
class RemoteAssetLoadTask {
public:
    enum class State { none, downloading, downloaded, failed, loading, loaded };

    /// On its way: a screen shows its loading mark. A finished or failed one is not.
    bool IsRunning() const {
        return state == State::downloading || state == State::downloaded || state == State::loading;
    }

    std::shared_ptr<rt::Bundle> bundle;   // once loaded
    State state = State::none;
    int failedCount = 0;     // in this run
    int startProgress = 0;   // the player's, when the download began
    std::string Name;

protected:
    // Both only for the first download on this device
    static void LogDownloadStart(std::string_view packName);
    static void LogDownloadFinish(std::string_view packName, int startProgress);
};

class RemoteAssetLoader : public Common::RemoteAssetBundleLoader {
public:
    /// Without starting anything.
    virtual bool IsExistTask(std::string_view name, RemoteAssetLoadTask*& task) = 0;
};

/// Fetches packs through the delivery service and loads the bundle inside. Screens poll; nothing waits for a
/// callback. A pack has three attempts in a run.
class PlayAssetDeliverLoader : public RemoteAssetLoader, public Common::Singleton<PlayAssetDeliverLoader> {
public:
    class LoadTask : public RemoteAssetLoadTask {
    public:
        void Load(std::string_view bundleName);
        void Cancel();
        float Progress() const;

    private:
        rt::Routine Download();
        rt::Routine LoadBundle();
        void Fail();

        rt::RoutineHandle co;
        std::shared_ptr<rt::PackRequest> request;
        std::shared_ptr<rt::PackBundle> assetBundleCreateRequest;   // of the last attempt
    };

    bool IsExistTask(std::string_view name, RemoteAssetLoadTask*& task) override;
    /// Starts, retries or gives what is there; none while it is on its way.
    std::shared_ptr<rt::Bundle> Load(std::string_view name, Common::RemotePackType type) override;
    /// Asked for in this run, or loaded on this device before.
    bool isExist(std::string_view name) override;

private:
    std::map<std::string, LoadTask, std::less<>> _tasks;
};

class RemoteAssetLoaderCommon {
public:
    static RemoteAssetLoader* CurrentRemoteAssetLoader();
    /// A pack of an earlier run is loaded again by the first question. `Common::Util::IsAssetsReady` only
    /// reads its mark.
    static bool IsAssetsLoaded(std::string_view name);
};
