/*
 * Keeps the tree of named nodes consistent while they are made, found, moved, switched and copied.
 * A node is listed among its parent's children, or among its scene's roots when it has no parent,
 * and `Siblings` picks that list from the two pointers. Links and active flags are brought up to
 * date first; only then is `World` asked to switch components, so callbacks meet a finished tree.
 * `World` also carries out destruction, and `TreeBuilder` makes components and copies.
 */
#include "runtime/scene/Object.h"

#include <algorithm>

#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "runtime/scene/TransformPool.h"
#include "runtime/scene/TreeBuilder.h"
#include "runtime/scene/World.h"

namespace rt {

Object::Object() : transform(&TransformPool::Take(*this)) {}

Object::~Object() {
    TransformPool::GiveBack(*transform);
}

Object& Object::Create(std::string_view name, Object* parent) {
    World& world = World::Get();
    Object& made = *new Object;
    made.name = name;
    made.id = ++world.lastId;
    made.parent = parent;
    made.asleep = parent && parent->asleep;
    made.scene = parent ? parent->scene : world.active;
    made.activeInScene = parent ? parent->activeInScene : true;
    if (parent) {
        made.layer = parent->layer;
        TransformPool::SetParent(*made.transform, parent->transform);
    }
    // Needs `parent` and `scene` set above. The size before the push is the new node's own index.
    std::vector<Object*>& siblings = made.Siblings();
    made.siblingHint = static_cast<int>(siblings.size());
    siblings.push_back(&made);
    return made;
}

std::vector<Object*>& Object::Siblings() const {
    return parent ? parent->children : scene->roots;
}

// --- Looking things up.

Object* Object::FindInScenes(std::string_view path) {
    const size_t slash = path.find('/');
    // For "a/b" this is "a", and `Find` walks the rest. The first name may match at any depth, and
    // when the rest is not found below a match, the search goes on among its children.
    const std::string_view first = path.substr(0, slash);
    const auto search = [&](const auto& self, Object& object) -> Object* {
        if (!object.activeInScene) return nullptr;
        if (object.name == first) {
            Object* found = slash == std::string_view::npos ? &object : object.Find(path.substr(slash + 1));
            if (found && found->activeInScene) return found;
        }
        for (Object* child : object.children)
            if (Object* found = self(self, *child)) return found;
        return nullptr;
    };
    Object* found = nullptr;
    World::Get().EachRoot([&](Object& root) {
        if (!found) found = search(search, root);
    });
    return found;
}

// Goes down one name at a time without turning back: with two children named "a", the path "a/b"
// is looked for only in the first.
Object* Object::Find(std::string_view path) const {
    const Object* from = this;
    while (from) {
        const size_t slash = path.find('/');
        const std::string_view part = path.substr(0, slash);
        const auto next = std::find_if(from->children.begin(), from->children.end(),
                                       [&](const Object* child) { return child->name == part; });
        if (next == from->children.end()) return nullptr;
        if (slash == std::string_view::npos) return *next;
        from = *next;
        path.remove_prefix(slash + 1);
    }
    return nullptr;
}

Object* Object::FindBelow(std::string_view wanted) const {
    for (Object* child : children) {
        if (child->name == wanted) return child;
        if (Object* found = child->FindBelow(wanted)) return found;
    }
    return nullptr;
}

std::string Object::Path() const {
    return parent ? parent->Path() + "/" + name : name;
}

// --- The tree.

Object& Object::Child(int place) const {
    if (place < 0 || place >= ChildCount())
        throw Error(Format("{0} has {1} children, not one at {2}", Path(), ChildCount(), place));
    return *children[static_cast<size_t>(place)];
}

int Object::SiblingIndex() const {
    // The hint goes stale when other nodes are added, removed or moved, so it counts only if the
    // list still has this node there. Otherwise a linear search renews it.
    const std::vector<Object*>& siblings = Siblings();
    const auto hint = static_cast<size_t>(siblingHint);
    if (hint < siblings.size() && siblings[hint] == this) return siblingHint;
    siblingHint = static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
    return siblingHint;
}

void Object::SetSiblingIndex(int wanted) {
    std::vector<Object*>& siblings = Siblings();
    const int now = SiblingIndex();
    wanted = std::clamp(wanted, 0, static_cast<int>(siblings.size()) - 1);
    if (now == wanted) return;   // a window that moves itself to the front each frame costs nothing
    const auto begin = siblings.begin();
    // Rotating shifts only the nodes between the two places and keeps their order: in A B C D,
    // moving A from 0 to 2 gives B C A D. The hints of the others are left for `SiblingIndex` to
    // renew.
    if (now < wanted)
        std::rotate(begin + now, begin + now + 1, begin + wanted + 1);
    else
        std::rotate(begin + wanted, begin + now, begin + now + 1);
    siblingHint = wanted;
}

bool Object::IsBelow(const Object& other) const {
    for (const Object* object = this; object; object = object->parent)
        if (object == &other) return true;
    return false;
}

Object& Object::Root() {
    return parent ? parent->Root() : *this;
}

// Changes only the pointers of the subtree; the lists of roots are the caller's part.
void Object::SetScene(Scene& target) {
    scene = &target;
    for (Object* child : children) child->SetScene(target);
}

void Object::SetParent(Object* target, bool keepWorld) {
    if (target == parent) return;
    if (ending) throw Error(Format("{0} is ending and cannot move", Path()));
    if (target && target->IsBelow(*this)) throw Error(Format("{0} cannot move below itself", Path()));
    World& world = World::Get();
    // World values depend on the chain of parents, so they are read before it changes.
    const Vec3 position = keepWorld ? transform->Position() : Vec3{};
    const Quat rotation = keepWorld ? transform->Rotation() : Quat{};
    const Vec3 size = keepWorld ? transform->LossyScale() : Vec3{};

    // Must run while `parent` is still the old one, or `Siblings` would give the wrong list. With
    // a null target the node joins the roots of the scene it is in.
    std::erase(Siblings(), this);
    leaves = false;
    parent = target;
    if (target && target->scene != scene) SetScene(*target->scene);
    std::vector<Object*>& siblings = Siblings();
    siblingHint = static_cast<int>(siblings.size());
    siblings.push_back(this);
    TransformPool::SetParent(*transform, target ? target->transform : nullptr);
    if (keepWorld) {
        transform->SetPositionAndRotation(position, rotation);
        const Vec3 outer = target ? target->transform->LossyScale() : Vec3{1, 1, 1};
        // Divides the world scale by the new parent's, axis by axis: 6 below a parent of 2 becomes
        // 3. Where the parent has 0, the world value is kept, as there is nothing to divide by.
        const auto part = [](float whole, float by) { return by == 0 ? whole : whole / by; };
        transform->SetLocalScale({part(size.x, outer.x), part(size.y, outer.y), part(size.z, outer.z)});
    }

    const bool active = activeSelf && !asleep && (!parent || parent->activeInScene);
    const bool changes = active != activeInScene;
    if (changes) SetActiveInScene(active);
    // A node that turns inactive is switched off before the parent notice, one that turns active
    // is switched on after it.
    if (changes && !active) world.SwitchOff(*this);
    world.TellParentChanged(*this);
    if (changes && active) world.SwitchOn(*this);
}

void Object::SetLayerBelow(int value) {
    layer = value;
    for (Object* child : children) child->SetLayerBelow(value);
}

const std::string& Object::Tag() const {
    return World::Get().tags[tag];
}

void Object::SetTag(std::string_view value) {
    auto& tags = World::Get().tags;
    auto found = std::find(tags.begin(), tags.end(), value);
    if (found == tags.end()) found = tags.insert(tags.end(), std::string(value));
    tag = static_cast<uint16_t>(found - tags.begin());
}

// --- Life.

void Object::SetActiveInScene(bool active) {
    // Sets flags only. Children whose own switch is off are passed over with all below them, so
    // they stay inactive when a parent comes on.
    activeInScene = active;
    for (Object* child : children)
        if (child->activeSelf && child->activeInScene != active) child->SetActiveInScene(active);
}

void Object::SetActive(bool wanted) {
    if (activeSelf == wanted) return;
    activeSelf = wanted;
    // Below an inactive parent only `activeSelf` changes; it takes effect once the parent comes
    // on.
    const bool active = wanted && !asleep && !ending && (!parent || parent->activeInScene);
    if (active == activeInScene) return;
    SetActiveInScene(active);
    if (active)
        World::Get().SwitchOn(*this);
    else
        World::Get().SwitchOff(*this);
}

Component& Object::AddComponent(const Class& type) {
    if (destroyed) throw Error(Format("{0} has ended and takes no {1}", name, type.name));
    Component& made = TreeBuilder::NewComponent(*this, type);
    if (activeInScene) World::Get().SwitchOn(made);
    return made;
}

void Object::Destroy() {
    World::Get().RequestDestroy(*this);
}

namespace {
// Holds a `Ref` because the object may end during the wait; the test then finds none.
Routine DestroyLater(Ref<Object> object, float seconds) {
    co_await Seconds(seconds);
    if (object) object->Destroy();
}
}   // namespace

void Object::DestroyAfter(float seconds) {
    StartRoutine(DestroyLater(*this, seconds));
}

void Object::DestroyNow() {
    World::Get().DestroyNow(*this);
}

void Object::Persist() {
    SetParent(nullptr);
    Scene& persistent = *World::Get().scenes[1];
    if (scene == &persistent) return;
    // `SetParent` has made it a root of its scene, so this is the list to leave. `SetScene`
    // overwrites the pointer to it and must come later.
    std::erase(scene->roots, this);
    SetScene(persistent);
    persistent.roots.push_back(this);
}

Object& Object::Copy(Object* target) const {
    // Without a target the copy goes to the active scene, whichever scene the original is in.
    // "Ball" becomes "Ball(Clone)".
    Scene& home = target ? *target->scene : *World::Get().active;
    Object& copy = TreeBuilder::Copy(*this, name + "(Clone)", target, home);
    TreeBuilder::Wake(copy);
    return copy;
}

}   // namespace rt
