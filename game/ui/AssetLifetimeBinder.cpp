/*
 * Gives lent assets back through the action stored with each. The pool finds a binder by the
 * address of its asset, and Update looks from time to time for binders whose owner has gone.
 * Entries leave the map before their actions run, so an action may use the pool itself.
 */
#include "game/ui/AssetLifetimeBinder.h"

#include <utility>
#include <vector>

#include "runtime/core/Clock.h"

void AssetLifetimeBinder::Release() {
    // The lock keeps the asset alive during the action. If it has gone already, the action is not
    // called.
    if (const Asset asset = GetAssetObject()) releaseAction(asset);
    managedObject = nullptr;
    assetObject.reset();
}

void AssetLifetimeBinderPool::AddBinder(rt::Referable& owner, const Asset& asset,
                                        AssetLifetimeBinder::ReleaseAction releaseAction) {
    const auto found = binders.find(asset.get());
    // The memory of an asset that has gone may hold a new one.
    if (found != binders.end() && found->second.IsAssetAlive()) {
        found->second.ChangeManagedObject(owner);
    } else {
        binders.insert_or_assign(asset.get(), AssetLifetimeBinder(owner, asset, std::move(releaseAction)));
    }
    // May clean up at once; the new binding stays, as its owner is alive.
    Update();
}

bool AssetLifetimeBinderPool::RemoveBinder(const Asset& asset) {
    auto node = binders.extract(asset.get());
    if (!node) return false;
    node.mapped().Release();
    return true;
}

void AssetLifetimeBinderPool::ReleaseAll() {
    // The map is emptied first; what an action binds meanwhile goes into the new map and stays
    // bound.
    for (auto& [asset, binder] : std::exchange(binders, {})) binder.Release();
}

void AssetLifetimeBinderPool::Update() {
    if (autoCleanup && rt::Clock::GameTime() - lastCleanupTime > double(cleanupInterval))
        CleanupDeadBinders();
}

void AssetLifetimeBinderPool::CleanupDeadBinders() {
    // Set before the releases, so that an AddBinder from one of them does not start the next
    // cleanup. A call by hand also puts off the next automatic one.
    lastCleanupTime = rt::Clock::GameTime();
    std::vector<AssetLifetimeBinder> dead;   // taken out first: a release may bind others
    std::erase_if(binders, [&](auto& entry) {
        if (entry.second.IsManagedAlive()) return false;
        dead.push_back(std::move(entry.second));
        return true;
    });
    for (AssetLifetimeBinder& binder : dead) binder.Release();
}
