/*
 * Drives the enabled animated components once in each animation step and plays single clips onto
 * an object and its parts. A ClipRun resolves the clip's tracks to nodes and fields when it is
 * built; after that Advance only moves the time and collects events, and Apply writes the values
 * for that time. The two are separate so that a caller can let time pass without touching the
 * pose. Collected events reach the components only through DeliverEvents, which the caller runs
 * afterwards.
 */
#include "runtime/motion/Animated.h"

#include <algorithm>
#include <cmath>

#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Registry.h"

namespace rt {

namespace {

/// Everything that is animated, in the order of enabling.
struct Stage {
    Stage() {
        // The callback keeps `this`, so the Stage has to stay at its address once it is built.
        Frame::On(Step::Animation, [this] { Advance(); });
    }
    void Advance() {
        // Empty entries go here, before the loop, because removing them during it would shift the
        // places of those still to come.
        std::erase_if(all, [](const auto& animated) { return !animated; });
        // The end is fixed beforehand: a component enabled by another's Advance is appended and
        // waits for the next frame. Places are used instead of iterators because that append may
        // move the vector's memory.
        for (size_t place = 0, end = all.size(); place < end; ++place) {
            Animated* animated = all[place].Get();
            if (!animated || !animated->IsActiveAndEnabled()) continue;
            try {
                // A failure is logged for this component alone, and the others still get their
                // turn.
                animated->Advance(Clock::DeltaTime());
            } catch (const std::exception& error) {
                Log::Error("{0} on {1}: {2}", animated->Type().name, animated->Owner().Path(), error.what());
            }
        }
    }
    std::vector<Ref<Animated>> all;
};
Static<Stage> stage;

}   // namespace

void Animated::Enabled() {
    stage->all.emplace_back(*this);
}

void Animated::Disabled() {
    // The entry is emptied, not erased, since this may run from inside the loop of Stage::Advance.
    // Enabling again appends a new entry, so the component then moves after those already there.
    for (auto& known : stage->all)
        if (known == this) known = nullptr;
}

// A start at 0 leaves hasBegun false, so the first Advance also passes events at time 0. A start
// further in counts events at or before it as gone.
ClipRun::ClipRun(Object& owner, std::shared_ptr<Clip> played, float from)
    : clip(std::move(played)), owner(owner), time(from), hasBegun(from > 0) {
    Bind();
}

void ClipRun::Bind() {
    for (const Clip::Track& track : clip->Tracks()) {
        Object* node = track.node.empty() ? owner.Get() : owner->Find(track.node);
        if (!node) continue;   // one clip may serve figures that differ in parts
        // Field is the assumption until one of the four fixed names matches. The channel points at
        // a track inside the clip, which the run keeps alive by sharing it.
        Channel channel{&track, Kind::Field, *node, nullptr, nullptr};
        if (track.property == "position")
            channel.kind = Kind::Position;
        else if (track.property == "rotation")
            channel.kind = Kind::Rotation;
        else if (track.property == "scale")
            channel.kind = Kind::Scale;
        else if (track.property == "active")
            channel.kind = Kind::Active;
        if (channel.kind == Kind::Field) {
            // The text before the first dot names the component's type and the rest its field:
            // "Lamp.range" looks for a field "range" on a "Lamp". Without a dot no field can
            // match, and the warning below follows.
            const size_t dot = track.property.find('.');
            for (Component* component : node->Components()) {
                const Class& type = component->Type();
                if (type.name != track.property.substr(0, dot)) continue;
                for (const Field& field : type.fields)
                    if (dot != std::string::npos && field.name == track.property.substr(dot + 1))
                        channel.field = &field;
                channel.component = component;
            }
            if (!channel.field) {
                Log::Warning("{0}: {1} has no {2}", clip->Path(), node->Path(), track.property);
                continue;
            }
        }
        channels.push_back(channel);
    }
}

void ClipRun::Advance(float seconds, std::vector<Clip::Event>& passed) {
    const float before = time;
    const float length = clip->Length();
    time += seconds;
    const bool fromStart = !std::exchange(hasBegun, true);
    // Leaving only after time and hasBegun are set keeps an event that is added to the clip later
    // from being taken for one at the start.
    if (clip->Events().empty()) return;
    // A long frame may pass several rounds.
    const int firstRound = clip->Loops() ? static_cast<int>(before / length) : 0;
    // Dividing by the length relies on looping clips being longer than 0, which Clip::Read sees
    // to.
    const int lastRound = clip->Loops() ? static_cast<int>(time / length) : 0;
    // With length 2, an event at 0.5 and a step from 1.8 to 4.6, rounds 0 to 2 give the moments
    // 0.5, 2.5 and 4.5, and the last two are passed.
    for (int round = firstRound; round <= lastRound; ++round)
        for (const Clip::Event& event : clip->Events()) {
            // An event written behind the clip's end is pulled back to the end, so that it can
            // still be reached.
            const float moment = float(round) * length + std::min(event.time, length);
            const bool isFirst = fromStart && moment <= before;
            // The step excludes its beginning and includes its end, so a moment on the border of
            // two steps is passed once. A copy is stored, which later changes to the clip's events
            // do not touch.
            if (isFirst || (moment > before && moment <= time)) passed.push_back(event);
        }
}

Vec3 ClipRun::RootWay() const {
    for (const Clip::Track& track : clip->Tracks()) {
        if (!track.node.empty() || track.property != "position") continue;
        const auto at = [&](float moment) {
            const auto value = track.At(moment);
            return Vec3{value[0], value[1], value[2]};
        };
        if (!clip->Loops()) return at(time) - at(0);
        const float rounds = std::floor(time / clip->Length());
        // With length 2, 3 m per round and time 5, two full rounds give 6 m, and the way from 0 to
        // second 1 is added.
        return (at(clip->Length()) - at(0)) * rounds + at(time - rounds * clip->Length()) - at(0);
    }
    return {};
}

void ClipRun::Apply(float weight) const {
    // A looping clip at exactly its length shows its start again, while one that does not loop
    // holds its end.
    const float moment = clip->Loops() ? std::fmod(time, clip->Length()) : std::min(time, clip->Length());
    for (const Channel& channel : channels) {
        if (!channel.node) continue;
        const auto value = channel.track->At(moment);
        const Vec3 three{value[0], value[1], value[2]};
        Transform& place = channel.node->Place();
        switch (channel.kind) {
            case Kind::Position:
                place.SetLocalPosition(Lerp(place.LocalPosition(), three, weight));
                break;
            case Kind::Scale:
                place.SetLocalScale(Lerp(place.LocalScale(), three, weight));
                break;
            case Kind::Rotation: {
                const bool isQuat = channel.track->Width() == 4;
                // Four numbers are a quaternion, normalised because blending keys part by part
                // shortens it; fewer are Euler degrees.
                const Quat turn =
                    isQuat ? Normalized(Quat{value[0], value[1], value[2], value[3]}) : Quat::Euler(three);
                place.SetLocalRotation(weight >= 1 ? turn : Slerp(place.LocalRotation(), turn, weight));
                break;
            }
            case Kind::Active:
                // On and off cannot be blended, so the clip decides only above half weight.
                if (weight > 0.5f) channel.node->SetActive(value[0] > 0.5f);
                break;
            case Kind::Field: {
                Component* component = channel.component.Get();
                if (!component) break;
                char* field = reinterpret_cast<char*>(component) + channel.field->offset;
                const ValueType& type = *channel.field->type;
                if (type.kind == ValueType::Kind::Float) {
                    type.setFloat(field, Lerp(float(type.getFloat(field)), value[0], weight));
                } else if (type.kind == ValueType::Kind::Floats) {
                    auto* numbers = reinterpret_cast<float*>(field);
                    // Surplus numbers in the track are ignored, and parts of the field that the
                    // track lacks keep their value.
                    const int count = std::min<int>(type.count, channel.track->Width());
                    for (int part = 0; part < count; ++part)
                        numbers[part] = Lerp(numbers[part], value[size_t(part)], weight);
                } else if (type.setInteger && weight > 0.5f) {
                    type.setInteger(field, std::lround(value[0]));
                }
                // The value was written straight into the component's memory, so this call is what
                // tells the component.
                component->FieldsMoved();
                break;
            }
        }
    }
}

void DeliverEvents(const Object& object, const std::vector<Clip::Event>& events) {
    if (events.empty()) return;
    // A called method may end the object, so this reference is asked again before each event and
    // each receiver.
    const Ref<Object> living = const_cast<Object&>(object);
    for (const Clip::Event& event : events) {
        if (!living) return;
        bool isHeard = false;
        // The list is copied because a called method may add or remove components while the loop
        // runs.
        const std::vector<Component*> receivers(object.Components().begin(), object.Components().end());
        for (Component* receiver : receivers) {   // memory of ended ones lasts until the end of the frame
            const Method* method = receiver->Type().FindMethod(event.method);
            if (!method || !living) continue;
            // Set before the call, so a method that throws is logged as an error but not also
            // reported as missing.
            isHeard = true;
            try {
                CallMethod(*receiver, *method, event.argument);
            } catch (const std::exception& error) {
                Log::Error("{0} on {1}: {2}", event.method, object.Path(), error.what());
            }
        }
        if (!isHeard)
            Log::Warning("nobody on {0} has a method {1} for the clip's event", object.Path(), event.method);
    }
}

}   // namespace rt
