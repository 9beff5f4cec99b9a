/*
 * Plays named states on numbered layers and blends from one state to the next. Play and CrossFade
 * look a state up and start a run on its layer; Advance then moves the runs, poses the object and
 * delivers the events, in that order, so event methods see the new pose. During a blend a layer
 * holds two runs, and both pass events. Layers are kept in a map by number, which is what lets
 * higher ones be applied last.
 */
#include "runtime/motion/Animator.h"

#include <utility>

#include "runtime/core/Log.h"
#include "runtime/motion/ClipPlayer.h"
#include "runtime/motion/Director.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/scene/Registry.h"

namespace rt {

void Animator::State::Describe(Fields<State>& saved) {
    saved("name", &State::name);
    saved("clip", &State::clip);
    saved("layer", &State::layer);
    saved("speed", &State::speed);
}

void Animator::Describe(Fields<Animator>& saved) {
    saved("states", &Animator::states);
    saved("speed", &Animator::speed);
    saved("firesEvents", &Animator::firesEvents);
    saved("animatesUnseen", &Animator::animatesUnseen);
    saved("movesByRoot", &Animator::movesByRoot);
}

void Animator::Enabled() {
    Animated::Enabled();
    // A layer that already exists is left alone, so enabling again goes on where it stopped.
    // States without a clip are passed over.
    for (const State& state : states)
        if (state.clip && !layers.contains(state.layer)) Begin(layers[state.layer], state, 0);
}

const Animator::State* Animator::Find(std::string_view name, int layer) const {
    for (const State& state : states)
        if (state.name == name && state.layer == layer && state.clip) return &state;
    Log::Warning("{0} has no state {1} on layer {2}", Owner().Path(), name, layer);
    return nullptr;
}

void Animator::Begin(Layer& layer, const State& state, float normalizedTime) {
    layer.state = state.name;
    layer.speed = state.speed;
    // The start is a share of the length: 0.25 of a 2 s clip begins at 0.5 s.
    layer.run = ClipRun(Owner(), state.clip, normalizedTime * state.clip->Length());
}

bool Animator::Play(std::string_view name, int layer, float normalizedTime) {
    const State* state = Find(name, layer);
    if (!state) return false;
    Layer& played = layers[layer];
    // Dropping the older run ends a blend that is still under way, so the new state shows at full
    // weight at once.
    played.before = {};
    played.fade = 0;
    Begin(played, *state, normalizedTime);
    return true;
}

bool Animator::CrossFade(std::string_view name, float share, int layer, float normalizedTime) {
    const State* state = Find(name, layer);
    if (!state) return false;
    Layer& played = layers[layer];
    if (played.run) {
        // The share becomes seconds by the length of the clip that is leaving: 0.25 of a 2 s clip
        // fades for 0.5 s.
        played.fade = share * played.run.Played().Length();
        played.faded = 0;
        played.beforeSpeed = played.speed;
        // This has to come before Begin, which overwrites `run`. A blend interrupted here loses
        // its older run.
        played.before = std::move(played.run);
    }
    Begin(played, *state, normalizedTime);
    return true;
}

Animator::Info Animator::StateOf(int layer) const {
    const auto found = layers.find(layer);
    if (found == layers.end() || !found->second.run) return {};
    const Layer& played = found->second;
    return {played.state, played.run.Played().Length(), played.run.Share(), static_cast<bool>(played.before)};
}

float Animator::ClipLength(std::string_view name) const {
    for (const State& state : states)
        if (state.clip && ClipName(*state.clip) == name) return state.clip->Length();
    return -1;
}

void Animator::Advance(float seconds) {
    passed.clear();
    Vec3 rootStep;
    for (auto& [number, layer] : layers) {
        if (!layer.run) continue;
        const float step = seconds * speed;
        // The way is read before and after the run moves, so only the difference counts as this
        // frame's step. The fading run adds nothing to it.
        const Vec3 before = movesByRoot ? layer.run.RootWay() : Vec3{};
        layer.run.Advance(step * layer.speed, passed);
        if (movesByRoot) rootStep += layer.run.RootWay() - before;
        if (!layer.before) continue;
        layer.before.Advance(step * layer.beforeSpeed, passed);
        layer.faded += step;
        // With a step of 0 or more, a fade of 0 ends right here, so Pose does not divide by it.
        if (layer.faded >= layer.fade) layer.before = {};
    }
    if (isSeen || animatesUnseen) Pose(rootStep);
    // The copy protects the loop over the events: a called method may call Advance again, which
    // clears `passed`.
    if (firesEvents) DeliverEvents(Owner(), std::vector(passed));
}

void Animator::Pose(Vec3 rootStep) {
    Transform& root = Place();
    const Vec3 position = root.LocalPosition();
    const Quat rotation = root.LocalRotation();
    for (const auto& [number, layer] : layers) {
        if (!layer.run) continue;
        if (layer.before) layer.before.Apply();
        // The old run is set in full and the new one laid over it: 0.1 s into a 0.5 s fade it
        // weighs 0.2.
        layer.run.Apply(layer.before ? layer.faded / layer.fade : 1);
    }
    if (movesByRoot) {   // the clips have put the object back to their own start
        root.SetLocalRotation(rotation);
        // The step is in the clip's own directions, so the object's rotation turns it to where the
        // object faces.
        root.SetLocalPosition(position + rotation * rootStep);
    }
}

void RegisterMotion() {
    Assets::AddLoader<Clip>([](const std::string& path) { return Clip::Read(ReadContentText(path), path); });
    Assets::AddLoader<Timeline>(
        [](const std::string& path) { return Timeline::Read(ReadContentText(path), path); });
    Register<Director>("Director");
    Register<ClipPlayer>("ClipPlayer");
    Register<Animator>("Animator");
    Register<VirtualCamera>("VirtualCamera");
    Register<CameraBrain>("CameraBrain");
}

}   // namespace rt
