#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "runtime/scene/Fields.h"

namespace rt {

/// Order numbers of components whose place among the updates matters; all others have 0.
struct UpdateOrder {
    static constexpr int ServerLink = -600;
    static constexpr int Dispatcher = -500;
    static constexpr int Timers = -400;
    static constexpr int Match = -300;
    static constexpr int AppRoot = -200;
};

/// What the runtime knows about one component class.
struct Class : FieldList {
    std::string name;   // as templates write it
    Component* (*create)() = nullptr;
    bool hasFixedUpdate = false;
    bool hasUpdate = false;
    bool hasLateUpdate = false;
    bool hasStart = false;
    bool hasParentChanged = false;

    const Method* FindMethod(std::string_view methodName) const;
};

/// With a whole number for a float and the other way round; what does not fit at all becomes the default.
void CallMethod(Component& target, const Method& method, const Value& argument);

/// Class by its registered name; null when unknown.
const Class* FindClass(std::string_view name);

namespace detail {

// An override that is private or belongs to a subclass makes the expression false or invalid.
template <class T>
constexpr bool hasFixedUpdate = !requires {
    requires std::same_as<decltype(&T::FixedUpdate), void (Component::*)()>;
};
template <class T>
constexpr bool hasUpdate = !requires {
    requires std::same_as<decltype(&T::Update), void (Component::*)()>;
};
template <class T>
constexpr bool hasLateUpdate = !requires {
    requires std::same_as<decltype(&T::LateUpdate), void (Component::*)()>;
};
template <class T>
constexpr bool hasStart = !requires {
    requires std::same_as<decltype(&T::Start), void (Component::*)()>;
};
template <class T>
constexpr bool hasParentChanged = !requires {
    requires std::same_as<decltype(&T::ParentChanged), void (Component::*)()>;
};

std::string TypeName(const std::type_info& type);   // "GoalNet", without namespaces
void RegisterClass(Class& type, std::string_view name);

/// A class without a `Describe` of its own saves what its base saves.
template <class T, class Described>
void Describe(FieldList& list, const T& sample, void (*describe)(Fields<Described>&)) {
    Fields<Described> saved(list, sample, &static_cast<const Component&>(sample));
    describe(saved);
}

template <class T>
Class MakeClass() {
    Class made;
    made.name = TypeName(typeid(T));
    made.hasFixedUpdate = hasFixedUpdate<T>;
    made.hasUpdate = hasUpdate<T>;
    made.hasLateUpdate = hasLateUpdate<T>;
    made.hasStart = hasStart<T>;
    made.hasParentChanged = hasParentChanged<T>;
    made.create = []() -> Component* { return new T; };
    if constexpr (requires { &T::Describe; }) {
        const std::unique_ptr<Component> sample(made.create());
        Describe(made, static_cast<const T&>(*sample), &T::Describe);
        PlanCopies(made);
    }
    return made;
}

template <class T>
Class& MutableClassOf() {
    static Class type = MakeClass<T>();
    return type;
}

}   // namespace detail

template <class T>
const Class& ClassOf() {
    return detail::MutableClassOf<T>();
}

/// Makes a class known to templates. One line for each component, in its folder's `Register.cpp`:
///
///     void RegisterEvents() {
///         rt::Register<CrossbarTarget>("CrossbarTarget");
///     }
template <class T>
void Register(std::string_view name) {
    detail::RegisterClass(detail::MutableClassOf<T>(), name);
}

}   // namespace rt
