/*
 * Shares loaded sprites by key and counts the leases on each. Acquire loads or reuses an entry;
 * when its last lease is disposed, the key moves to the front of the idle list. Idle entries are
 * evicted from the back while their number or estimated bytes exceed the limits. Evicted sprites
 * are held a little longer, as the current frame may still draw them.
 */
#include "game/cardcollection/views/CardCollectionSpriteCache.h"

#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"

using SpriteCache = CardCollectionSpriteCache;

SpriteCache::State& SpriteCache::Now() {
    static rt::Static<State> state;
    return *state;
}

std::string SpriteCache::BinderPath(int eventId, int binderId) {
    return rt::Format("{0}/Event_{1}/binder_{2}.png", Root, eventId, binderId);
}

std::string SpriteCache::CardPath(int eventId, int binderId, int cardId) {
    return rt::Format("{0}/Event_{1}/card_{2}_{3}.png", Root, eventId, binderId, cardId);
}

CardCollectionSpriteLease SpriteCache::AcquireBinder(int binderId) {
    return AcquireBinder(PZ::ABTest::CardCollectionEventId(), binderId);
}

CardCollectionSpriteLease SpriteCache::AcquireBinder(int eventId, int binderId) {
    // Card id 0 in the key means the binder's cover, which is why AcquireCard refuses a card id of
    // 0.
    if (eventId > 0 && binderId > 0) return Acquire({eventId, binderId, 0}, BinderPath(eventId, binderId));
    rt::Log::Warning("{0} invalid binder key: event={1} binder={2}", CardCollectionConfig::LogTag, eventId,
                     binderId);
    return {};
}

CardCollectionSpriteLease SpriteCache::AcquireCard(int binderId, int cardId) {
    return AcquireCard(PZ::ABTest::CardCollectionEventId(), binderId, cardId);
}

CardCollectionSpriteLease SpriteCache::AcquireCard(int eventId, int binderId, int cardId) {
    if (eventId > 0 && binderId > 0 && cardId > 0)
        return Acquire({eventId, binderId, cardId}, CardPath(eventId, binderId, cardId));
    rt::Log::Warning("{0} invalid card key: event={1} binder={2} card={3}", CardCollectionConfig::LogTag,
                     eventId, binderId, cardId);
    return {};
}

CardCollectionSpriteLease SpriteCache::Acquire(Key key, const std::string& path) {
    State& state = Now();
    state.pendingEvict.clear();
    // Checked before the lookup, so even a cached sprite is not handed out while the bundle is not
    // ready.
    if (!CardCollectionManager::IsCardCollectionAssetReady()) {
        rt::Log::Warning("{0} card collection bundle not ready: {1}", CardCollectionConfig::LogTag,
                         CardCollectionManager::EventBundleName);
        return {};
    }
    if (!state.map.contains(key)) {
        const auto sprite = Common::ResourcesManager::Instance().Load<rt::Sprite>(path);
        // A failed load leaves no entry, so the next request tries again.
        if (!sprite) {
            rt::Log::Warning("{0} sprite missing: {1}", CardCollectionConfig::LogTag, path);
            return {};
        }
        state.map[key] = {sprite};
    }
    Entry& entry = state.map.at(key);
    // Only an entry that was idle is taken off the byte count. One just loaded or still in use is
    // not in the list.
    if (state.idleLru.remove(key) > 0) state.idleBytes -= EstimateBytes(*entry.Sprite);
    ++entry.RefCount;
    CardCollectionSpriteLease lease;
    lease.key = key;
    lease.sprite = entry.Sprite;
    return lease;
}

void SpriteCache::Release(Key key) {
    State& state = Now();
    const auto entry = state.map.find(key);
    if (entry == state.map.end() || --entry->second.RefCount > 0) return;
    state.idleLru.push_front(key);
    state.idleBytes += EstimateBytes(*entry->second.Sprite);
    // The sprite just released can go at once: 1024 by 1024 is estimated at 4194304 bytes, above
    // the limit of 3145728, so it is evicted after all older ones.
    PruneIdle();
}

// Four bytes for each pixel, multiplied in 64 bits. The same estimate is added on release and
// subtracted on reuse or eviction, which keeps idleBytes balanced.
int64_t SpriteCache::EstimateBytes(const rt::Sprite& sprite) {
    return static_cast<int64_t>(sprite.Area().width) * static_cast<int64_t>(sprite.Area().height) * 4;
}

void SpriteCache::PruneIdle() {
    const State& state = Now();
    while (IdleCount() > state.capacity || state.idleBytes > MaxIdleBytes) EvictOldest();
}

// Needs at least one idle entry, since back() on an empty list is undefined; the loops that call
// this make sure of it.
void SpriteCache::EvictOldest() {
    State& state = Now();
    const auto evicted = state.map.extract(state.idleLru.back());
    state.idleLru.pop_back();
    state.idleBytes -= EstimateBytes(*evicted.mapped().Sprite);
    state.pendingEvict.push_back(evicted.mapped().Sprite);
    // Only an eviction into an empty list starts the routine; later ones join the batch it will
    // clear.
    if (state.pendingEvict.size() == 1) rt::StartRoutine(EvictAtEndOfFrame());
}

rt::Routine SpriteCache::EvictAtEndOfFrame() {
    co_await rt::EndOfFrame();
    Now().pendingEvict.clear();
}

// At least one idle sprite is allowed. A lower limit takes effect at once.
void SpriteCache::SetCapacity(int count) {
    Now().capacity = std::max(1, count);
    PruneIdle();
}

// Sprites in use stay, and become idle when their last lease ends.
void SpriteCache::Clear() {
    while (IdleCount() > 0) EvictOldest();
}

// --- The lease

CardCollectionSpriteLease& CardCollectionSpriteLease::operator=(CardCollectionSpriteLease&& other) noexcept {
    Dispose();
    key = other.key;
    // Emptying the other lease keeps the count right: its destructor then releases nothing.
    sprite = std::exchange(other.sprite, {});
    boundImage = std::exchange(other.boundImage, {});
    return *this;
}

void CardCollectionSpriteLease::Bind(rt::UiImage& image) {
    if (!IsValid()) return;
    // A lease shows on one image at a time, so the former image loses the picture first.
    Unbind();
    boundImage = image;
    image.SetSprite(sprite);
}

void CardCollectionSpriteLease::Unbind() {
    // The image may have been given another sprite since, and that one must stay.
    if (boundImage && boundImage->Sprite() == sprite) boundImage->SetSprite(nullptr);
    boundImage = nullptr;
}

void CardCollectionSpriteLease::Dispose() {
    if (!IsValid()) return;
    Unbind();
    // Comes after Unbind, which compares against the sprite. An empty sprite also makes a second
    // Dispose do nothing, so each lease releases once.
    sprite.reset();
    SpriteCache::Release(key);
}
