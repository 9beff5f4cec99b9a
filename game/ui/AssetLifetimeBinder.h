#pragma once

#include <functional>
#include <map>
#include <memory>

#include "runtime/scene/Ref.h"

/// Ties something lent, for example a render texture, to the object that asked for it. Holds neither of them.
class AssetLifetimeBinder {
public:
    using Asset = std::shared_ptr<void>;
    using ReleaseAction = std::function<void(const Asset& asset)>;

    AssetLifetimeBinder(rt::Referable& owner, const Asset& asset, ReleaseAction releaseAction)
        : managedObject(owner), assetObject(asset), releaseAction(std::move(releaseAction)) {}

    /// Gives the asset back, once.
    void Release();

    bool IsManagedAlive() const { return static_cast<bool>(managedObject); }
    bool IsAssetAlive() const { return !assetObject.expired(); }
    void ChangeManagedObject(rt::Referable& owner) { managedObject = owner; }
    rt::Referable* GetManagedObject() const { return managedObject.Get(); }
    Asset GetAssetObject() const { return assetObject.lock(); }

private:
    rt::Ref<rt::Referable> managedObject;
    std::weak_ptr<void> assetObject;
    ReleaseAction releaseAction;
};

/// Gives lent assets back some seconds after their owners have gone, so that nobody has to remember it.
/// Whoever owns the pool calls `Update` every frame. Game time, main thread.
class AssetLifetimeBinderPool {
public:
    using Asset = AssetLifetimeBinder::Asset;

    explicit AssetLifetimeBinderPool(bool autoCleanup = true, float cleanupInterval = 5)
        : autoCleanup(autoCleanup), cleanupInterval(cleanupInterval) {}

    /// An asset has one owner: binding it again only changes that, and the first action stays.
    void AddBinder(rt::Referable& owner, const Asset& asset,
                   AssetLifetimeBinder::ReleaseAction releaseAction);
    /// Releases it now; false when it was not bound.
    bool RemoveBinder(const Asset& asset);
    void ReleaseAll();
    bool HasBinder(const Asset& asset) const { return binders.contains(asset.get()); }
    int Count() const { return static_cast<int>(binders.size()); }

    void Update();
    void CleanupDeadBinders();

private:
    std::map<const void*, AssetLifetimeBinder> binders;
    bool autoCleanup;
    float cleanupInterval;
    double lastCleanupTime = 0;
};
