#pragma once

#include <string_view>

#include "runtime/core/Delegate.h"

namespace PZ {

/// A source of flag values. It fills the store some time after `Init`, on the main thread.
class IABTestImpl {
public:
    virtual ~IABTestImpl() = default;
    virtual void Init() = 0;
};

/// The service that serves each player the values of his groups.
class FireBaseAbTest : public IABTestImpl {
public:
    void Init() override;
};

/// The defaults alone, at once.
class EditorAbTest : public IABTestImpl {
public:
    void Init() override;
};

/// The game server. Not in use; it needs the key that the server knows, as the setting "config_encrypt_key".
class ServerAbtest : public IABTestImpl {
public:
    void Init() override;
};

/// For whoever has changed a flag behind the store's back: builds anew what stands on it.
void RunEffectsOf(std::string_view key);

/// Starts the service and then the flags. Once per run; later calls do nothing.
void CheckAndFixFirebaseDependencies();
/// The service has answered with values since the game was started.
bool HasFetchedInThisRun();
/// Some values name the month's events. A game that is left open takes over those of the next month.
void FollowTheMonth();

/// Everything that waits for the flags: consent, attribution, adverts, size of pictures.
/// `state`: 0 filled, 1 failed, 2 pending.
void AfterRemoteFill(int state);
/// Raised by it. Consent begins here, and all that waits for consent.
rt::Callbacks<>& OnRemoteFillOver();

}   // namespace PZ
