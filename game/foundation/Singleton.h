#pragma once

#include <string>

#include "runtime/core/Statics.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Registry.h"

namespace Common {

/// One object of a class for the whole game, made at first use. Any thread may ask.
template <class T>
class Singleton {
public:
    static T& Instance() { return *instance; }
    static bool Exists() { return instance.Existing() != nullptr; }

protected:
    Singleton() = default;

private:
    static inline rt::Static<T> instance;
};

}   // namespace Common

/// One component of a class. The first one created in a scene counts; without any, the first use makes one on
/// an object named "[Singleton]" + class. Main thread.
///
/// A subclass that overrides `Created` calls this one's, or is known only through `Instance`.
template <class T>
class MonoSingleton : public rt::Component {
public:
    static T& Instance() {
        if (!*instance) Instantiate();
        return **instance;
    }
    static bool Exists() { return static_cast<bool>(*instance); }
    static T& Instantiate() {
        if (*instance) return **instance;
        T& made = rt::Object::Create("[Singleton]" + std::string(rt::ClassOf<T>().name)).template Add<T>();
        *instance = made;
        static_cast<MonoSingleton&>(made).Initial();
        return made;
    }

    void Created() override {
        if (!*instance) *instance = static_cast<T&>(*this);
    }
    void Quitting() override { *instance = nullptr; }

protected:
    virtual void Initial() {}

private:
    static inline rt::Static<rt::Ref<T>> instance;
};
