#pragma once

#include <memory>
#include <string>
#include <vector>

#include "runtime/motion/Clip.h"
#include "runtime/scene/Component.h"

namespace rt {

/// Something that moves by itself in the animation step of the frame: clip players, animators, timelines.
class Animated : public Component {
public:
    /// Game seconds. Also called by code that wants the result now.
    virtual void Advance(float seconds) = 0;

protected:
    void Enabled() override;
    void Disabled() override;
};

/// One clip on its way on one object.
class ClipRun {
public:
    ClipRun() = default;
    ClipRun(Object& owner, std::shared_ptr<Clip> clip, float from = 0);

    explicit operator bool() const { return static_cast<bool>(clip); }
    const Clip& Played() const { return *clip; }
    const std::shared_ptr<Clip>& Shared() const { return clip; }
    float Time() const { return time; }   // goes on growing behind the end
    bool HasEnded() const { return !clip->Loops() && time >= clip->Length(); }
    /// Share of the length; whole numbers count loops.
    float Share() const { return clip->Length() > 0 ? time / clip->Length() : 1; }

    /// Moves the time and adds the events that were passed.
    void Advance(float seconds, std::vector<Clip::Event>& passed);
    /// Way of the object itself since the clip's start, added up over its loops.
    Vec3 RootWay() const;
    /// Sets all properties; a weight below 1 blends with what is there.
    void Apply(float weight = 1) const;

private:
    enum class Kind { Position, Rotation, Scale, Active, Field };
    struct Channel {
        const Clip::Track* track;
        Kind kind;
        Ref<Object> node;
        Ref<Component> component;
        const Field* field;
    };
    void Bind();

    std::shared_ptr<Clip> clip;
    Ref<Object> owner;
    std::vector<Channel> channels;
    float time = 0;
    bool hasBegun = false;   // events at the very start have been passed
};

/// Calls the events' methods on every component of the object that has them.
void DeliverEvents(const Object& object, const std::vector<Clip::Event>& events);

}   // namespace rt
