#pragma once

#include <memory>
#include <mutex>
#include <vector>

namespace Common {

/// What a pool tells the objects it keeps.
struct IRecycleable {   // sic
    virtual ~IRecycleable() = default;
    virtual void OnCreateFromPool() {}   // once in an object's life
    virtual void OnReleaseToPool() {}    // every time it goes back
};

/// Keeps objects for the next use, oldest first. Any thread may take and return.
/// An object comes as a handle that returns it, so none can go back twice.
template <class T>
class ObjectPool {
public:
    struct Return {
        ObjectPool* pool = nullptr;
        void operator()(T* object) const { pool->Release(object); }
    };
    using Handle = std::unique_ptr<T, Return>;

    ObjectPool() = default;
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;
    ~ObjectPool() { SetCapacity(0); }

    /// The shared pool of T. Never destroyed: other threads may return objects until the very end.
    static ObjectPool& Instance() {
        static ObjectPool& shared = *new ObjectPool;
        return shared;
    }

    Handle GetFromPool() {
        T* object = Take();
        return Handle(object ? object : Create(), Return{this});
    }

    /// Idle objects.
    int Capacity() const {
        const std::lock_guard guard(lock);
        return static_cast<int>(count);
    }
    void SetCapacity(int capacity) {
        while (Capacity() > capacity) delete Take();
        while (Capacity() < capacity) Keep(Create());
    }

private:
    static T* Create() {
        T* object = new T;
        object->OnCreateFromPool();
        return object;
    }
    void Release(T* object) {
        object->OnReleaseToPool();
        Keep(object);
    }
    T* Take() {
        const std::lock_guard guard(lock);
        if (count == 0) return nullptr;
        T* object = idle[first];
        first = (first + 1) % idle.size();
        --count;
        return object;
    }
    void Keep(T* object) {
        const std::lock_guard guard(lock);
        if (count == idle.size()) Grow();
        idle[(first + count++) % idle.size()] = object;
    }
    void Grow() {
        std::vector<T*> larger(idle.empty() ? 16 : idle.size() * 2);
        for (size_t i = 0; i < count; ++i) larger[i] = idle[(first + i) % idle.size()];
        idle = std::move(larger);
        first = 0;
    }

    mutable std::mutex lock;
    std::vector<T*> idle;   // a ring: `count` of them, from `first` on
    size_t first = 0;
    size_t count = 0;
};

}   // namespace Common
