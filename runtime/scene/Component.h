#pragma once

#include <memory>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Object.h"
#include "runtime/scene/Routine.h"

namespace rt {

/// A piece of behaviour on an object.
///
/// Subclasses override callbacks, privately, and are made by `object.Add<T>()` or by a template. A
/// constructor only sets fields: the object is known from `Created` on.
///
/// `Created` and `Enabled` run inside the call that makes an active object. `Start` comes once, before the
/// first update, so fields set right after that call arrive before it.
class Component : public Referable {
public:
    Object& Owner() const { return *owner; }
    Transform& Place() const { return owner->Place(); }
    const std::string& Name() const { return owner->Name(); }
    template <class T>
    T* Get() const {
        return owner->Get<T>();
    }

    bool IsEnabled() const { return enabledSelf; }   // its own switch
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return enabledSelf && owner && owner->IsActiveInScene(); }

    /// Runs up to the first wait within this call. Ends with this component, or when its object becomes
    /// inactive.
    RoutineHandle StartCoroutine(Routine routine);
    void StopCoroutine(const RoutineHandle& handle);
    void StopAllCoroutines();

    /// Calls a method of this component after `delay` game seconds, then every `period` (0: only once).
    /// Goes on while the object is inactive, ends with the component.
    template <class T>
    void Schedule(void (T::*method)(), float delay, float period = 0) {
        ScheduleCall(Delegate<>(static_cast<T*>(this), method), delay, period);
    }
    template <class T>
    void CancelSchedule(void (T::*method)()) {
        CancelCall(Delegate<>(static_cast<T*>(this), method));
    }
    template <class T>
    bool IsScheduled(void (T::*method)()) const {
        return HasCall(Delegate<>(static_cast<T*>(const_cast<Component*>(this)), method));
    }
    void CancelAllSchedules();

    /// Like those of an object; `DestroyNow` acts inside the call.
    void Destroy();
    void DestroyNow();
    bool IsDestroyPending() const { return destroyPending; }

    const Class& Type() const { return *type; }

    // Callbacks, in the order of a life. Override them in private; nobody but the runtime calls them.
    virtual void Created() {}   // once, when first active; all of a new tree before any `Enabled`
    virtual void Enabled() {}   // also every time it is switched on again
    virtual void Start() {}     // once, before its first update
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void Disabled() {}
    virtual void Destroyed() {}   // only if it was created

    virtual void Paused(bool /*paused*/) {}
    virtual void Focused(bool /*focused*/) {}
    virtual void Quitting() {}   // every object still exists
    virtual void Resized() {}    // its rectangle has another size
    virtual void ParentChanged() {}
    virtual void BecameVisible() {}   // seen by any camera, drawn or not
    virtual void BecameInvisible() {}
    virtual void FieldsMoved() {}   // a clip has written some of its saved fields

    ~Component() override;

protected:
    Component() = default;

private:
    friend class Object;
    friend class RoutineScheduler;
    friend class TreeBuilder;
    friend class World;

    void ScheduleCall(Delegate<> call, float delay, float period);
    void CancelCall(const Delegate<>& call);
    bool HasCall(const Delegate<>& call) const;

    Object* owner = nullptr;
    const Class* type = nullptr;
    detail::RoutineFrame* routines = nullptr;   // first of those it owns
    int updatePlaces[3] = {-1, -1, -1};         // in the lists of fixed, plain and late updates
    int startPlace = -1;                        // among those that wait for `Start`
    bool enabledSelf = true;
    bool wasCreated = false;
    bool isOn = false;   // between `Enabled` and `Disabled`
    bool wasStarted = false;
    bool destroyPending = false;
    bool destroyed = false;
    bool hasSchedules = false;
};

template <class T>
T* Object::Get() const {
    for (Component* component : components)
        if (T* found = dynamic_cast<T*>(component)) return found;
    return nullptr;
}

template <class T>
std::vector<T*> Object::All() const {
    std::vector<T*> found;
    for (Component* component : components)
        if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
    return found;
}

template <class T>
T* Object::GetAbove() const {
    for (const Object* object = this; object; object = object->parent)
        if (T* found = object->Get<T>()) return found;
    return nullptr;
}

template <class T>
T* Object::GetBelow(bool includeInactive) const {
    if (!includeInactive && !activeInScene) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const Object* child : children)
        if (T* found = child->GetBelow<T>(includeInactive)) return found;
    return nullptr;
}

template <class T>
std::vector<T*> Object::AllBelow(bool includeInactive) const {
    std::vector<T*> found;
    const auto collect = [&](const auto& self, const Object& object) -> void {
        if (!includeInactive && !object.activeInScene) return;
        for (Component* component : object.components)
            if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
        for (const Object* child : object.children) self(self, *child);
    };
    collect(collect, *this);
    return found;
}

}   // namespace rt

#include "runtime/scene/Registry.h"
