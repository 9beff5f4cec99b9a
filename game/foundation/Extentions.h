#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "football/world/Ball.h"
#include "runtime/core/Random.h"
#include "runtime/math/Quat.h"
#include "runtime/scene/Object.h"

/// Small operations on vectors, scene trees and lists.   sic
///
/// The match engine's axes differ from the scene's: its height is z, the scene's is y, and it is
/// right-handed. Only this file turns one into the other.
namespace Common::Extentions {

constexpr rt::Vec3 ToSceneVector(football::Vec3 v) {
    return {v.x, v.z, v.y};
}
constexpr football::Vec3 ToEngineVector(rt::Vec3 v) {
    return {v.x, v.z, v.y};
}
constexpr rt::Vec3 ToXZVector(rt::Vec3 v) {
    return {v.x, 0, v.z};
}
constexpr rt::Quat ToSceneQuaternion(football::Quat q) {
    return {-q.x, -q.z, -q.y, q.w};
}
constexpr football::Quat ToEngineQuaternion(rt::Quat q) {
    return {-q.x, -q.z, -q.y, q.w};
}
/// For rotations within a player's skeleton; no inverse of the others.
constexpr rt::Quat ToSceneLocalQuaternion(football::Quat q) {
    return {q.x, -q.z, q.y, q.w};
}

// The scene tree. "Depth first" visits a node before what is below it; the node itself counts.

using Fits = std::function<bool(const rt::Object&)>;

rt::Object* FindInChildren(rt::Object& node, std::string_view name);
rt::Object* FindChildRecursive(rt::Object& parent, std::string_view childName, bool ignoreCase);
rt::Object* FindChildRecursive(rt::Object& parent, const Fits& predicate);
/// Fills the empty entries whose names it meets. True as soon as `remainingCount` has come down to 0.
bool FindNodesByName(rt::Object& node, std::map<std::string, rt::Object*>& dictName2Node,
                     int& remainingCount);
/// Breadth first; none when there are no children.
std::optional<std::vector<rt::Object*>> GetChilds(rt::Object& t, const Fits& predicate = {});
rt::Object* GetChild(rt::Object& t, const Fits& predicate);
void DepthFirstTraversal(rt::Object& t, const std::function<void(rt::Object&)>& action);
void HideChilds(rt::Object& t, int skipFirstN = 0);
void SetLayer(rt::Object& t, int layer);
void CopyLocalTransform(const rt::Transform& source, rt::Transform& destination);
void ResetLocalTransform(rt::Transform& t);

template <class T>
T& AddComponentNotExist(rt::Object& obj) {
    return obj.GetOrAdd<T>();
}
/// False when it was there already.
template <class T>
bool CheckAddComponentExist(rt::Object& obj) {
    if (obj.Get<T>()) return false;
    obj.Add<T>();
    return true;
}

/// "1,2,3"; empty pieces do not count.
std::optional<rt::Vec3> ToVector3(std::string_view vecStr, char spliter);
/// Turned by quarters over the same area, with negative sizes. Other angles change nothing.
rt::Rect Rotation(rt::Rect rect, int rotation);

// Lists. Chance comes from the shared generator.

/// The empty value for an empty list.
template <class List>
auto RandomGet(const List& list) {
    return rt::Random::Shared().Pick(list);
}
template <class List>
auto RandomGet(const List& list, rt::Random& RandomCreator) {
    return RandomCreator.Pick(list);
}

template <class T>
void ShuffleInPlace(std::vector<T>& list) {
    const int count = static_cast<int>(list.size());
    for (T& entry : list) std::swap(entry, list[rt::Random::Shared().Int(0, count)]);
}
template <class T>
std::vector<T> Shuffle(std::vector<T> list) {
    ShuffleInPlace(list);
    return list;
}
/// Entries stay on even or odd places, as they were. Needs an even count for that.
template <class T>
void ShuffleByParityRange(std::vector<T>& list, int start, int count) {
    for (int place = start; place < start + count; ++place) {
        int other = rt::Random::Shared().Int(start, start + count);
        if ((other - place) % 2 != 0) other = other + 1 == start + count ? start : other + 1;
        std::swap(list[place], list[other]);
    }
}
template <class T>
void ShuffleByParity(std::vector<T>& list) {
    ShuffleByParityRange(list, 0, static_cast<int>(list.size()));
}

}   // namespace Common::Extentions

namespace Common::Extensions {

enum class Comparison { Ordinal, OrdinalIgnoreCase };
bool Contains(std::string_view source, std::string_view toCheck, Comparison comp);

}   // namespace Common::Extensions
