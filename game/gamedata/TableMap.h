#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace PZ::GameData {

/// Keys in the order in which the table first names them; several look-ups walk that order.
template <class Key, class Value>
class TableMap {
public:
    using Entry = std::pair<Key, Value>;

    /// None when there is no such key.
    const Value* Find(const Key& key) const {
        const auto found = std::find_if(entries.begin(), entries.end(),
                                        [&](const Entry& entry) { return entry.first == key; });
        return found == entries.end() ? nullptr : &found->second;
    }
    bool Has(const Key& key) const { return Find(key); }

    /// A repeated key keeps its place and takes the new value.
    void Put(const Key& key, Value value) {
        if (const Value* known = Find(key))
            const_cast<Value&>(*known) = std::move(value);
        else
            entries.emplace_back(key, std::move(value));
    }

    bool Empty() const { return entries.empty(); }
    size_t Size() const { return entries.size(); }
    const Entry& First() const { return entries.front(); }
    const Entry& Last() const { return entries.back(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    std::vector<Entry> entries;
};

}   // namespace PZ::GameData
