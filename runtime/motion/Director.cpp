/*
 * Moves a time along a timeline and writes the values sampled there into the objects bound to its
 * tracks. `Evaluate` is the centre: it builds the graph if there is none, moves the time, sets
 * nodes, then shape weights, and calls the passed markers last. The graph holds pointers into the
 * timeline's tracks and channels, so these vectors must not be resized while it is valid. Binding
 * and stopping drop it, which also gives the shapes their own weights back.
 */
#include "runtime/motion/Director.h"

#include <algorithm>
#include <cmath>

#include "runtime/draw/Camera.h"
#include "runtime/draw/Renderer.h"

namespace rt {

void Director::Describe(Fields<Director>& saved) {
    saved("timeline", &Director::timeline);
    saved("bindings", &Director::bindings);
    saved("wrap", &Director::wrap);
    saved("initialTime", &Director::initialTime);
    saved("isManual", &Director::isManual);
    saved("playsOnLoad", &Director::playsOnLoad);
}

void Director::Enabled() {
    Animated::Enabled();
    if (playsOnLoad) Play();
}

void Director::Disabled() {
    Animated::Disabled();
    Stop();
}

void Director::Play() {
    // After a pause the time is kept; a call while it plays begins anew.
    if (state != State::Paused) time = initialTime;
    state = State::Playing;
}

void Director::Pause() {
    if (state == State::Playing) state = State::Paused;
}

void Director::Stop() {
    state = State::Stopped;
    DropGraph();
}

Object* Director::Bound(int track) const {
    // The list may be shorter than the tracks. A negative place turns into a huge one by the cast
    // and gives null as well.
    return static_cast<size_t>(track) < bindings.size() ? bindings[track].Get() : nullptr;
}

void Director::Bind(int track, Object* object) {
    RT_ASSERT(track >= 0 && track < TrackCount());
    bindings.resize(TrackCount());
    bindings[track] = object;
    DropGraph();
}

std::vector<Object*> Director::BoundObjects() const {
    std::vector<Object*> all;
    for (const Ref<Object>& bound : bindings)
        if (bound && std::ranges::find(all, bound.Get()) == all.end()) all.push_back(bound.Get());
    return all;
}

// The weights go back before the lists are emptied. Without that, the next `AddShapes` would take
// a weight written by the timeline for the renderer's own.
void Director::DropGraph() {
    for (const Shaped& one : shaped)
        if (one.renderer) one.renderer->SetShapeWeight(one.shape, one.ownWeight);
    shaped.clear();
    moved.clear();
    isGraphValid = false;
}

void Director::RebuildGraph() {
    DropGraph();
    for (int place = 0; place < TrackCount(); ++place) {
        const Timeline::Track& track = TrackAt(place);
        Object* bound = Bound(place);
        if (!bound || track.isMuted) continue;
        for (const Timeline::Channel& channel : track.channels) {
            if (channel.kind == Timeline::Channel::Kind::Shape)
                AddShapes(track, channel, *bound);
            else if (Object* node = channel.node.empty() ? bound : bound->FindBelow(channel.node))
                moved.push_back({&track, &channel, node});
        }
    }
    isGraphValid = true;
}

void Director::AddShapes(const Timeline::Track& track, const Timeline::Channel& channel, Object& bound) {
    // A shape has its own index in each mesh, so it is looked up by name for each renderer. The
    // present weight is noted here, before `Evaluate` writes any.
    for (SkinnedMeshRenderer* renderer : bound.AllBelow<SkinnedMeshRenderer>(true)) {
        if (!renderer->mesh) continue;
        const auto& shapes = renderer->mesh->Data().shapes;
        const auto found = std::ranges::find(shapes, channel.node, &BlendShape::name);
        if (found == shapes.end()) continue;
        const int shape = static_cast<int>(found - shapes.begin());
        shaped.push_back({&track, &channel, renderer, shape, renderer->ShapeWeight(shape)});
    }
}

void Director::Advance(float seconds) {
    if (state != State::Playing || isManual) return;
    Evaluate(seconds);
    // Checked after the evaluation, so the last moment is still shown before the shapes get their
    // own weights back.
    if (wrap == Wrap::None && time >= Duration()) Stop();
}

void Director::Evaluate(float seconds) {
    if (!isGraphValid) RebuildGraph();
    const float before = time, duration = Duration();
    // With a duration of 10, a time of 9.9 and a step of 0.3, the new time is 0.2. The markers are
    // then called in two spans, 9.9 to 10 and 0 to 0.2.
    const bool wraps = wrap == Wrap::Loop && duration > 0 && time + seconds >= duration;
    time = wraps                  ? std::fmod(time + seconds, duration)
           : wrap == Wrap::Linger ? time + seconds
                                  : std::min(time + seconds, duration);

    // By place: what a track switches on may bind anew.
    const float shown = ShownTime();
    // The entry is copied too, since a new binding empties `moved` while `Show` is still at work
    // on it.
    for (size_t place = 0; place < moved.size(); ++place) Show(Moved(moved[place]), shown);
    for (const Shaped& one : shaped) {
        const float weight = one.track->At(*one.channel, shown)[0];
        if (one.renderer && one.renderer->ShapeWeight(one.shape) != weight)
            one.renderer->SetShapeWeight(one.shape, weight);
    }
    if (wraps) CallMarkers(before, duration);
    CallMarkers(wraps ? 0 : before, time);
}

// Beyond `middle` the time swings as a sine that starts at normal speed, so the change is not
// seen. With a duration of 10, `middle` is 9.5 and the shown time sways between 9 and 10. In a
// very short timeline it can fall below 0, which `Track::At` takes as 0.
float Director::ShownTime() const {
    constexpr float sway = 0.5f;   // s to each side
    const float middle = std::max(Duration() - sway, 0.f);
    return wrap != Wrap::Linger || time < middle ? time : middle + sway * std::sin((time - middle) / sway);
}

void Director::Show(const Moved& one, float shown) const {
    using Kind = Timeline::Channel::Kind;
    if (!one.node) return;
    const Timeline::Track& track = *one.track;
    const auto [x, y, z, w] = track.At(*one.channel, shown);
    // The offset counts for the bound object alone. Nodes below it have local values and are
    // carried along by their parent.
    const bool isBound = one.channel->node.empty();
    Transform& place = one.node->Place();
    switch (one.channel->kind) {
        case Kind::Position:
            return place.SetLocalPosition(
                isBound ? track.offsetPosition + track.offsetRotation * Vec3{x, y, z} : Vec3{x, y, z});
        case Kind::Rotation: {
            // Blending the four numbers one by one shortens the quaternion, so its length is set
            // back to 1.
            const Quat turn = Normalized(Quat{x, y, z, w});
            return place.SetLocalRotation(isBound ? track.offsetRotation * turn : turn);
        }
        case Kind::Scale:
            return place.SetLocalScale({x, y, z});
        case Kind::Active:
            return one.node->SetActive(x > 0.5f);
        case Kind::Lens:
            if (Camera* camera = one.node->Get<Camera>()) camera->fieldOfView = x;
            return;
        // Weights are written by the second loop of `Evaluate`, from `shaped`.
        case Kind::Shape:
            return;
    }
}

// Takes in `from` and leaves out `to`, so a marker on the border of two steps is called once, by
// the later one. Mutes are read here at each call, while the graph keeps those of its building.
// The markers are collected as copies first, so that a called method does not disturb the loop.
void Director::CallMarkers(float from, float to) {
    std::vector<Clip::Event> passed;
    for (int place = 0; place < TrackCount(); ++place) {
        const Timeline::Track& track = TrackAt(place);
        if (track.isMuted) continue;
        for (const Clip::Event& marker : track.markers)
            if (marker.time >= from && marker.time < to) passed.push_back(marker);
    }
    DeliverEvents(Owner(), passed);
}

}   // namespace rt
