#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "game/ui/AssetLifetimeBinder.h"
#include "runtime/draw/RenderTarget.h"

namespace Common {

/// Lends targets and takes them back for the next who needs that shape. One that was lent to an owner comes
/// back by itself some seconds after he has gone. A lent target holds anything: clear it. Nobody may show its
/// picture after it has come back. One that nobody wants for 3 s is freed.
class AutoRecycleRenderTexturePool {
public:
    using Target = std::shared_ptr<rt::RenderTarget>;

    explicit AutoRecycleRenderTexturePool(int maxPoolSizePerDescriptor = 10, bool autoCleanup = true,
                                          float cleanupInterval = 5);
    AutoRecycleRenderTexturePool(const AutoRecycleRenderTexturePool&) = delete;

    Target GetRenderTexture(const rt::TargetShape& descriptor, rt::Referable& managedObject);
    /// In colours of 32 bits, without depth.
    Target GetRenderTexture(int width, int height, rt::Referable& managedObject) {
        return GetRenderTexture({width, height, {.depth = false}}, managedObject);
    }
    /// The caller releases it.
    Target GetRenderTextureManual(const rt::TargetShape& descriptor);
    /// Of any kind, also none.
    void Release(const Target& renderTexture);
    /// Takes back what has an owner and frees all.
    void ReleaseAll();

    /// Every frame, by somebody who uses the pool.
    void Update();
    void CleanupDeadBinders() { assetLifetimeBinderPool.CleanupDeadBinders(); }

    bool HasBinder(const Target& renderTexture) const {
        return assetLifetimeBinderPool.HasBinder(renderTexture);
    }
    int BinderCount() const { return assetLifetimeBinderPool.Count(); }
    // Of those that wait in the pool.
    int TotalRenderTextureCount() const;
    int DescriptorTypeCount() const { return static_cast<int>(pool.size()); }
    int GetPoolSize(const rt::TargetShape& descriptor) const;
    std::string GetPoolStatusInfo() const;

    /// What comes back beyond it is freed.
    int MaxPoolSizePerDescriptor() const { return maxPoolSizePerDescriptor; }
    void SetMaxPoolSizePerDescriptor(int most);

private:
    struct Waiting {
        Target target;
        double since;   // game time
    };

    void ReleaseInternal(Target renderTexture);

    AssetLifetimeBinderPool assetLifetimeBinderPool;
    std::set<Target> bound;                                // the binders hold nothing
    std::map<rt::TargetShape, std::deque<Waiting>> pool;   // oldest first
    int maxPoolSizePerDescriptor = 1;
};

/// The pool of the whole game.
class CommonAutoRecycleRenderTexturePool {
public:
    static AutoRecycleRenderTexturePool& Instance();
};

}   // namespace Common
