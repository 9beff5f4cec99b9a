/*
 * Keeps returned render targets by shape, so that the next request can reuse one. GetRenderTexture
 * lends to an owner: bound keeps the target alive, and a binder calls ReleaseInternal when the
 * loan ends. GetRenderTextureManual leaves the return to the caller's Release. ReleaseInternal
 * queues the target in pool with its time. Update has to run regularly, as it drives the binders
 * and frees what has waited too long.
 */
#include "game/ui/graphics/AutoRecycleRenderTexturePool.h"

#include <algorithm>

#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"
#include "runtime/core/Statics.h"

namespace Common {

using PooledTarget = AutoRecycleRenderTexturePool::Target;

static constexpr double longestWait = 3;   // s; portraits and banners are made in rows

AutoRecycleRenderTexturePool::AutoRecycleRenderTexturePool(int maxPoolSizePerDescriptor, bool autoCleanup,
                                                           float cleanupInterval)
    : assetLifetimeBinderPool(autoCleanup, cleanupInterval) {
    SetMaxPoolSizePerDescriptor(maxPoolSizePerDescriptor);
}

void AutoRecycleRenderTexturePool::SetMaxPoolSizePerDescriptor(int most) {
    maxPoolSizePerDescriptor = std::max(most, 1);
}

PooledTarget AutoRecycleRenderTexturePool::GetRenderTextureManual(const rt::TargetShape& descriptor) {
    if (GetPoolSize(descriptor) > 0) {
        const Target oldest = pool[descriptor].front().target;
        // Taken out before the check: one that has lost its storage is dropped, and a new one is
        // made even if others still wait.
        pool[descriptor].pop_front();
        if (oldest->IsCreated()) return oldest;
    }
    const auto made = std::make_shared<rt::RenderTarget>(descriptor);
    made->TryCreate();
    return made;
}

PooledTarget AutoRecycleRenderTexturePool::GetRenderTexture(const rt::TargetShape& descriptor,
                                                            rt::Referable& managedObject) {
    const Target target = GetRenderTextureManual(descriptor);
    bound.insert(target);
    assetLifetimeBinderPool.AddBinder(managedObject, target, [this](const AssetLifetimeBinder::Asset& asset) {
        ReleaseInternal(std::static_pointer_cast<rt::RenderTarget>(asset));
    });
    return target;
}

void AutoRecycleRenderTexturePool::Release(const Target& renderTexture) {
    if (renderTexture && !assetLifetimeBinderPool.RemoveBinder(renderTexture)) ReleaseInternal(renderTexture);
}

// Taking the pointer by value keeps the target alive after its entry in bound has gone.
void AutoRecycleRenderTexturePool::ReleaseInternal(Target renderTexture) {
    bound.erase(renderTexture);
    if (!renderTexture->IsCreated()) return;
    auto& waiting = pool[renderTexture->Shape()];
    // A second release of the same target must not queue it twice, or two borrowers would get it
    // at once.
    if (std::ranges::count(waiting, renderTexture, &Waiting::target) > 0) return;
    if (std::ssize(waiting) >= maxPoolSizePerDescriptor) return renderTexture->Release();
    renderTexture->Discard();
    waiting.push_back({std::move(renderTexture), rt::Clock::GameTime()});
}

void AutoRecycleRenderTexturePool::Update() {
    assetLifetimeBinderPool.Update();
    const double oldest = rt::Clock::GameTime() - longestWait;
    // New entries go to the back, so the front is the oldest and the loop can stop at the first
    // young one: at time 10 the limit is 7, and of 6.5, 7.2 and 9 only 6.5 is freed.
    for (auto& [shape, waiting] : pool)
        for (; !waiting.empty() && waiting.front().since < oldest; waiting.pop_front())
            waiting.front().target->Release();
    std::erase_if(pool, [](const auto& entry) { return entry.second.empty(); });
}

void AutoRecycleRenderTexturePool::ReleaseAll() {
    // This comes first, so that targets handed back by the binders land in pool before it is freed
    // and emptied.
    assetLifetimeBinderPool.ReleaseAll();
    for (const auto& [shape, waiting] : pool)
        for (const Waiting& entry : waiting) entry.target->Release();
    pool.clear();
}

int AutoRecycleRenderTexturePool::GetPoolSize(const rt::TargetShape& descriptor) const {
    const auto found = pool.find(descriptor);
    return found == pool.end() ? 0 : static_cast<int>(found->second.size());
}

int AutoRecycleRenderTexturePool::TotalRenderTextureCount() const {
    size_t count = 0;
    for (const auto& [shape, waiting] : pool) count += waiting.size();
    return static_cast<int>(count);
}

std::string AutoRecycleRenderTexturePool::GetPoolStatusInfo() const {
    std::string info = rt::Format(
        "RenderTexture池状态:\n总RenderTexture数量: {0}\n绑定器数量: {1}\n描述符种类: "
        "{2}\n每种类型最大池大小: {3}\n\n",
        TotalRenderTextureCount(), BinderCount(), DescriptorTypeCount(), maxPoolSizePerDescriptor);
    for (const auto& [shape, waiting] : pool)
        info += rt::Format("[{0}x{1}, {2}, {3}bit]: {4}个\n", shape.width, shape.height,
                           rt::StorageFacts::Of(static_cast<rt::Storage>(shape.options.format)).name,
                           shape.options.depth ? 24 : 0, waiting.size());
    return info;
}

AutoRecycleRenderTexturePool& CommonAutoRecycleRenderTexturePool::Instance() {
    // The static holder gets a type and no arguments here, so the limit of 12 sits in this
    // constructor.
    struct SharedPool : AutoRecycleRenderTexturePool {
        SharedPool() : AutoRecycleRenderTexturePool(12) {}
    };
    static rt::Static<SharedPool> instance;
    return *instance;
}

}   // namespace Common
