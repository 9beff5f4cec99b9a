#pragma once

#include <string>

#include "runtime/core/Statics.h"
#include "runtime/scene/Component.h"

/// What has been called, in order: "created A, enabled A".
class CallTrace {
public:
    static void Add(std::string_view what, std::string_view who) {
        if (!text->empty()) *text += ", ";
        text->append(what).append(" ").append(who);
    }
    /// Since the last call.
    static std::string Take() { return std::exchange(*text, {}); }

private:
    static inline rt::Static<std::string> text;   // each test game begins with an empty one
};

/// Tells every callback of its life. `inCreated` and its like let a test interfere.
class Tracer : public rt::Component {
public:
    static void Describe(rt::Fields<Tracer>& saved) {
        saved("who", &Tracer::who);
        saved("partner", &Tracer::partner);
    }

    std::string who;
    rt::Ref<Tracer> partner;
    std::function<void(Tracer&)> inCreated, inEnabled, inUpdate, inDestroyed;

    std::string Who() const { return who.empty() ? Name() : who; }

private:
    void Tell(const char* what) { CallTrace::Add(what, Who()); }
    static void Run(Tracer& self, const std::function<void(Tracer&)>& action) {
        if (action) action(self);
    }

    void Created() override {
        Tell("created");
        Run(*this, inCreated);
    }
    void Enabled() override {
        Tell("enabled");
        Run(*this, inEnabled);
    }
    void Start() override { Tell("start"); }
    void Disabled() override { Tell("disabled"); }
    void Destroyed() override {
        Tell("destroyed");
        Run(*this, inDestroyed);
    }
};
