#pragma once

#include <algorithm>
#include <functional>
#include <list>
#include <unordered_map>

/// Holds so many values; a new key pushes out the one that was used longest ago.
template <class Key, class Value>
class LRUCache {
public:
    using Entry = std::pair<Key, Value>;

    explicit LRUCache(int capacity) : capacity(static_cast<size_t>(std::max(capacity, 1))) {}

    /// A hit counts as a use. Good until the next change.
    const Value* TryGet(const Key& key) {
        const auto found = places.find(key);
        if (found == places.end()) return nullptr;
        entries.splice(entries.begin(), entries, found->second);
        return &found->second->second;
    }

    void Add(const Key& key, Value value) {
        Remove(key);
        if (entries.size() >= capacity) {
            const Entry oldest = std::move(entries.back());
            entries.pop_back();
            places.erase(oldest.first);
            if (OnEvict) OnEvict(oldest.first, oldest.second);
        }
        places[key] = entries.emplace(entries.begin(), key, std::move(value));
    }

    void Remove(const Key& key) {
        if (auto place = places.extract(key)) entries.erase(place.mapped());
    }

    void Clear() {
        for (const auto& [key, value] : entries)
            if (OnEvict) OnEvict(key, value);
        entries.clear();
        places.clear();
    }

    /// The latest first.
    const std::list<Entry>& Items() const { return entries; }

    /// For what is pushed out or cleared; not for what is replaced or removed.
    std::function<void(const Key&, const Value&)> OnEvict;

private:
    size_t capacity;
    std::list<Entry> entries;
    std::unordered_map<Key, typename std::list<Entry>::iterator> places;
};
