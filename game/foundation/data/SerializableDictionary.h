/*
 * Keeps a map and a pair of parallel lists in step for saving. `OnBeforeSerialize` copies the map
 * into the lists and `OnAfterDeserialize` rebuilds the map from them. Between these calls the
 * lists do not follow changes to the map.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Object.h"

namespace Common {

/// A map that can be saved as two lists. Entry i of both is one pair.
template <class K, class V>
class SerializableDictionary : public std::map<K, V> {
public:
    std::vector<K> keys;
    std::vector<V> vals;

    void OnBeforeSerialize() {
        keys.clear();
        vals.clear();
        // The map is walked in key order, so equal maps give equal lists.
        for (const auto& [key, value] : *this) {
            keys.push_back(key);
            vals.push_back(value);
        }
    }
    void OnAfterDeserialize() {
        // Cleared before the checks: a mismatch throws with the map already empty.
        this->clear();
        if (keys.size() != vals.size())
            throw rt::Error(
                rt::Format("{0} things in keys and {1} things in vals. Mismatch.", keys.size(), vals.size()));
        // `emplace` never overwrites, so a repeated key shows up as a failed insert. Pairs before
        // it stay in the map.
        for (size_t place = 0; place < keys.size(); ++place)
            if (!this->emplace(keys[place], vals[place]).second) throw rt::Error("a key occurs twice");
    }
};

using Dictionary_StrInt = SerializableDictionary<std::string, int>;
using Dictionary_IntInt = SerializableDictionary<int, int>;
using Dictionary_StrGameObject = SerializableDictionary<std::string, rt::Ref<rt::Object>>;

template <class K, class V>
struct PZKeyValuePair {
    K key;
    V value;
};

}   // namespace Common
