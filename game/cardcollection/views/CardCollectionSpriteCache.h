#pragma once

#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/scene/Routine.h"
#include "runtime/ui/UiImage.h"

class CardCollectionSpriteLease;

/// The pictures of cards and binders, loaded once for all who show them. One in use is never unloaded; of the
/// others the latest stay for the next screen.
class CardCollectionSpriteCache {
public:
    static constexpr int DefaultCapacity = 24;
    static constexpr int64_t MaxIdleBytes = 3 << 20;   // the covers of an album
    static constexpr const char* Root = "Assets/UI/CardCollection/SpritesEvent";

    struct Key {
        int eventId = 0, binderId = 0;
        int cardId = 0;   // 0: the binder's cover
        auto operator<=>(const Key&) const = default;
    };

    static std::string BinderPath(int eventId, int binderId);
    static std::string CardPath(int eventId, int binderId, int cardId);
    /// What cannot be had is logged, and its lease shows nothing.
    static CardCollectionSpriteLease AcquireBinder(int eventId, int binderId);
    static CardCollectionSpriteLease AcquireCard(int eventId, int binderId, int cardId);
    // Of the running event
    static CardCollectionSpriteLease AcquireBinder(int binderId);
    static CardCollectionSpriteLease AcquireCard(int binderId, int cardId);

    static void SetCapacity(int count);   // of idle ones
    static void Clear();

    static int CachedCount() { return static_cast<int>(Now().map.size()); }
    static int IdleCount() { return static_cast<int>(Now().idleLru.size()); }
    static int InUseCount() { return CachedCount() - IdleCount(); }

private:
    friend class CardCollectionSpriteLease;
    struct Entry {
        std::shared_ptr<rt::Sprite> Sprite;
        int RefCount = 0;
    };
    struct State {
        int capacity = DefaultCapacity;
        int64_t idleBytes = 0;
        std::map<Key, Entry> map;
        std::list<Key> idleLru;                                  // the latest first
        std::vector<std::shared_ptr<rt::Sprite>> pendingEvict;   // this frame may still draw them
    };

    static State& Now();
    static CardCollectionSpriteLease Acquire(Key key, const std::string& path);
    static void Release(Key key);
    static int64_t EstimateBytes(const rt::Sprite& sprite);
    static void PruneIdle();
    static void EvictOldest();
    static rt::Routine EvictAtEndOfFrame();
};

/// The right to show one of those pictures. Its end takes the picture off its image and gives it back.
class CardCollectionSpriteLease {
public:
    CardCollectionSpriteLease() = default;
    CardCollectionSpriteLease(CardCollectionSpriteLease&& other) noexcept { *this = std::move(other); }
    CardCollectionSpriteLease& operator=(CardCollectionSpriteLease&& other) noexcept;
    ~CardCollectionSpriteLease() { Dispose(); }

    bool IsValid() const { return sprite != nullptr; }
    const std::shared_ptr<rt::Sprite>& Sprite() const { return sprite; }
    void Bind(rt::UiImage& image);
    void Dispose();

private:
    friend class CardCollectionSpriteCache;
    void Unbind();

    CardCollectionSpriteCache::Key key;
    std::shared_ptr<rt::Sprite> sprite;
    rt::Ref<rt::UiImage> boundImage;
};
