/*
 * Searches and edits scene trees, and parses vectors, turns rectangles and compares text. The
 * searches by name end in one recursive walk that goes deep first, while GetChild takes the first
 * match from the breadth-first list of GetChilds. The two can therefore return different nodes for
 * the same predicate.
 */
#include "game/foundation/Extentions.h"

#include "game/foundation/data/Numbers.h"
#include "runtime/core/Text.h"

namespace Common::Extentions {

rt::Object* FindInChildren(rt::Object& node, std::string_view name) {
    return FindChildRecursive(node, name, false);
}

rt::Object* FindChildRecursive(rt::Object& parent, std::string_view childName, bool ignoreCase) {
    // The wanted name is lowered once before the walk; each node's name is lowered as it is met.
    const std::string wanted = ignoreCase ? rt::ToLower(childName) : std::string(childName);
    return FindChildRecursive(parent, [&](const rt::Object& node) {
        return ignoreCase ? rt::ToLower(node.Name()) == wanted : node.Name() == wanted;
    });
}

rt::Object* FindChildRecursive(rt::Object& parent, const Fits& predicate) {
    if (predicate(parent)) return &parent;
    for (rt::Object* child : parent.Children())
        if (rt::Object* found = FindChildRecursive(*child, predicate)) return found;
    return nullptr;
}

// On entry remainingCount must equal the number of empty entries, because reaching 0 is what ends
// the walk early. False means that some names were not met.
bool FindNodesByName(rt::Object& node, std::map<std::string, rt::Object*>& dictName2Node,
                     int& remainingCount) {
    const auto entry = dictName2Node.find(node.Name());
    // An entry that is already filled is neither replaced nor counted, so among nodes of the same
    // name the first one met wins.
    if (entry != dictName2Node.end() && !entry->second) {
        entry->second = &node;
        if (--remainingCount == 0) return true;
    }
    for (rt::Object* child : node.Children())
        if (FindNodesByName(*child, dictName2Node, remainingCount)) return true;
    return false;
}

std::optional<std::vector<rt::Object*>> GetChilds(rt::Object& t, const Fits& predicate) {
    if (t.ChildCount() == 0) return {};
    // The list is both queue and result: A with children B and C, and D below B, gives A, B, C, D.
    // It is walked by index because push_back may move the storage.
    std::vector<rt::Object*> all{&t};
    for (size_t next = 0; next < all.size(); ++next)
        for (rt::Object* child : all[next]->Children()) all.push_back(child);
    // Filtering waits until the walk is over, so nodes below one that does not fit are still
    // found.
    if (predicate) std::erase_if(all, [&](const rt::Object* node) { return !predicate(*node); });
    return all;
}

rt::Object* GetChild(rt::Object& t, const Fits& predicate) {
    if (!predicate) return nullptr;
    const auto fitting = GetChilds(t, predicate);
    // A node without children gives null even if it fits itself, since GetChilds then returns no
    // list.
    return fitting && !fitting->empty() ? fitting->front() : nullptr;
}

void DepthFirstTraversal(rt::Object& t, const std::function<void(rt::Object&)>& action) {
    if (!action) return;
    action(t);
    // The count is read again on each round, so children that the action appends are visited too.
    for (int child = 0; child < t.ChildCount(); ++child) DepthFirstTraversal(t.Child(child), action);
}

void HideChilds(rt::Object& t, int skipFirstN) {
    for (int child = skipFirstN; child < t.ChildCount(); ++child) t.Child(child).SetActive(false);
}

void SetLayer(rt::Object& t, int layer) {
    t.SetLayerBelow(layer);
}

void CopyLocalTransform(const rt::Transform& source, rt::Transform& destination) {
    destination.SetLocalScale(source.LocalScale());
    destination.SetLocalRotation(source.LocalRotation());
    destination.SetLocalPosition(source.LocalPosition());
}

void ResetLocalTransform(rt::Transform& t) {
    t.SetLocalPosition({});
    t.SetLocalRotation({});
    t.SetLocalScale({1, 1, 1});
}

std::optional<rt::Vec3> ToVector3(std::string_view vecStr, char spliter) {
    auto parts = rt::Split(vecStr, spliter);
    // Dropping empty pieces lets "1,,2,3" pass as three numbers, while "1,2" gives no vector.
    std::erase(parts, "");
    rt::Vec3 vector;
    const bool good = parts.size() == 3 && FloatUS::TryParse(parts[0], vector.x) &&
                      FloatUS::TryParse(parts[1], vector.y) && FloatUS::TryParse(parts[2], vector.z);
    return good ? std::optional(vector) : std::nullopt;
}

// A quarter turn swaps the extents and keeps the lower corner: {0, 0, 4, 2} turned by 90 becomes
// {2, 0, -2, 4}, which runs from 2 back to 0 in x and from 0 to 4 in y.
rt::Rect Rotation(rt::Rect rect, int rotation) {
    const auto [x, y, width, height] = rect;
    switch (rotation) {
        case 90:
            return {x + height, y, -height, width};
        case 180:
            return {x + width, y + height, -width, -height};
        case 270:
            return {x, y + width, height, -width};
        default:
            return rect;
    }
}

}   // namespace Common::Extentions

bool Common::Extensions::Contains(std::string_view source, std::string_view toCheck, Comparison comp) {
    // An empty toCheck is found in every source.
    if (comp == Comparison::Ordinal) return source.find(toCheck) != source.npos;
    return rt::ToLower(source).find(rt::ToLower(toCheck)) != std::string::npos;
}
