/*
 * Starts Firebase, fetches the remote flag values and passes them to the store behind ABTest.
 * CheckAndFixFirebaseDependencies leads to OnFirebaseInitialed, ABTest::Init, FireBaseAbTest::Init
 * and at last Finish, which takes the values or falls back on the defaults and tells
 * AfterRemoteFill how it went. Answers of the service are handed to the main thread before they
 * touch the shared fillState.
 */
#include "game/remoteconfig/RemoteFill.h"

#include <algorithm>
#include <memory>

#include "game/foundation/MonoHelper.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/ABTestSave.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/services/RemoteConfig.h"

namespace PZ {

namespace {

struct FillState {
    bool FirebaseCheckAndFixStarted = false;
    bool hasFetched = false;
    // What was last passed on to the store; FollowTheMonth compares with it.
    rt::RemoteConfig::Values taken;
    std::unique_ptr<IABTestImpl> abTestImpl;
};
rt::Static<FillState> fillState;

void GiveUp() {
    ABTest::UsingDefaults();
    ABTest::SetReady();
}

void TakeValues() {
    rt::Log::Info("Remote data loaded and ready (last fetch time {0}).",
                  rt::FormatDate("yyyy-MM-dd HH:mm:ss", rt::RemoteConfig::FetchTime() / 1000));
    fillState->taken = rt::RemoteConfig::CurrentValues();
    for (const auto& [key, value] : fillState->taken) {
        rt::Log::Info("Firebase RemoteConfig Fetched {0}: {1}", key, value);
        ABTest::SetRemoteValue(key, value);
    }
    ABTest::UsingDefaults();
    ABTest::ParseOnNewValue();
    ABTest::SetReady();
}

void Finish(const rt::ServiceAnswer& answer) {
    if (answer.result == "cancelled") {
        rt::Log::Warning("Firebase RemoteConfig FetchAsync Failed.");
        GiveUp();
        return AfterRemoteFill(1);
    }
    rt::Log::Info("Firebase RemoteConfig FetchAsync Completed.");
    if (answer.result == "success") {
        TakeValues();
        // Set before AfterRemoteFill, so that whatever it starts finds HasFetchedInThisRun true.
        fillState->hasFetched = true;
        return AfterRemoteFill(0);
    }
    if (answer.result == "pending") {
        rt::Log::Info("Latest Fetch call still pending.");
        return AfterRemoteFill(2);
    }
    // The reason changes the log alone: throttled, error or another failure ends with the defaults
    // and state 1.
    const std::string reason = answer.Text("reason");
    if (reason == "throttled") rt::Log::Info("Fetch throttled until {0}", answer.Text("until"));
    if (reason == "error") rt::Log::Info("Fetch failed for unknown reason");
    GiveUp();
    AfterRemoteFill(1);
}

void OnFirebaseInitialed(const rt::ServiceAnswer& answer) {
    if (answer.result != "available") {
        rt::Log::Error("Could not resolve all Firebase dependencies: {0}", answer.result);
        return GiveUp();
    }
    rt::Log::Info("All firebase dependencies are resolved");
    EventLog::SetReady();
    EventLog::FlushProperty();
    ABTest::Init();
}

}   // namespace

bool HasFetchedInThisRun() {
    return fillState->hasFetched;
}

// Key and value are compared as a pair, so a changed value counts as new: with a=1, b=2 taken and
// a=1, b=3 current, b alone is set. A key that has disappeared is not touched. Until values have
// been taken once, whatever is current goes through.
void FollowTheMonth() {
    auto values = rt::RemoteConfig::CurrentValues();
    for (const auto& value : values)
        if (std::ranges::count(fillState->taken, value) == 0)
            ABTest::SetRemoteValue(value.first, value.second);
    fillState->taken = std::move(values);
}

void CheckAndFixFirebaseDependencies() {
    // The exchange sets the flag and returns its old value, so the first call passes. Nothing here
    // resets it: a start that failed is not tried again in this run.
    if (std::exchange(fillState->FirebaseCheckAndFixStarted, true)) return;
    rt::Log::Info("=============== Firebase  init ============");
    Common::MonoHelper::Instance();   // takes the answers to the main thread
    rt::RemoteConfig::Bootstrap([](const rt::ServiceAnswer& answer) {
        // The answer is copied into the task, which may run after the callback has returned.
        Common::MonoHelper::AddTaskToMainThread([answer] { OnFirebaseInitialed(answer); });
    });
}

void ABTest::Init() {
    fillState->abTestImpl = std::make_unique<FireBaseAbTest>();
    fillState->abTestImpl->Init();
}

// Writes through ABTestSave and parses once, after the last value. Without values it changes
// nothing and returns false.
bool ABTest::Refresh2RemoteConfig() {
    const auto values = rt::RemoteConfig::CurrentValues();
    for (const auto& [key, value] : values) {
        rt::Log::Info("Firebase RemoteConfig Refreshed {0}: {1}", key, value);
        ABTestSave::SetString(key, value);
    }
    if (!values.empty()) ParseOnNewValue();
    return !values.empty();
}

void FireBaseAbTest::Init() {
    rt::Log::Info("RemoteConfig configured and ready!");
    rt::RemoteConfig::Fetch([](const rt::ServiceAnswer& answer) {
        Common::MonoHelper::AddTaskToMainThread([answer] { Finish(answer); });
    });
}

void EditorAbTest::Init() {
    ABTest::UsingDefaults();
    ABTest::SetReady();
    ABTest::ParseOnNewValue();
}

}   // namespace PZ
