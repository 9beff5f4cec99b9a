/*
 * Calls back at a moment of a clip by adding a numbered event to the clip and a relay component
 * beside the animator. The event carries the `EventHash`, and the relay whose info has the same
 * number makes the call. That number is also the key in `eventToRealy`, through which
 * `RemoveAnimationEvent` finds the event and the relay to take both away.
 */
#include "game/level/effects/AnimationHelper.h"

#include <algorithm>

#include "runtime/motion/ClipPlayer.h"

// Each new info draws the next number from the helper, while a copy keeps the number it was copied
// with. To remove a registration, pass the same info or a copy; one built again from the same
// arguments does not match.
AnimationEventInfo::AnimationEventInfo(rt::Animator& animator, std::string clipName, float seconds,
                                       Call callBack)
    : EventHash(++AnimationHelper::Instance().Index),
      Animator(animator),
      clipName(std::move(clipName)),
      Time(seconds),
      CallBack(std::move(callBack)) {}

AnimationEventInfo::AnimationEventInfo(rt::Animator& animator, float normalizedTime, std::string name,
                                       Call callBack)
    : AnimationEventInfo(animator, std::move(name), 0, std::move(callBack)) {
    // `clipName` is the member here, as `name` has been moved from. A share of 0.25 of a 2 s clip
    // gives 0.5 s, and a share above 1 counts as 1. Without the clip the time stays 0.
    if (const auto clip = AnimationHelper::GetClip(animator, clipName))
        Time = clip->Length() * rt::Clamp01(normalizedTime);
    else
        rt::Log::Error("{0}'animator dont have clip:{1}", animator.Name(), clipName);   // sic
}

void AnimationRelay::Describe(rt::Fields<AnimationRelay>& saved) {
    saved.Method("AnimationCallBack", &AnimationRelay::AnimationCallBack);
}

void AnimationRelay::AnimationCallBack(int eventHash) {
    if (!animationInfo || animationInfo->EventHash != eventHash || !animationInfo->CallBack) return;
    animationInfo->CallBack(*animationInfo);
    IsSucessCallBack = true;
}

std::shared_ptr<rt::Clip> AnimationHelper::GetClip(const rt::Animator& animator, std::string_view clipName) {
    // When several states have a clip of this name, the first one wins.
    for (const rt::Animator::State& state : animator.states)
        if (state.clip && rt::ClipName(*state.clip) == clipName) return state.clip;
    return nullptr;
}

float AnimationHelper::GetClipLength(const rt::Animator& animator, std::string_view clipName) {
    return animator.ClipLength(clipName);
}

void AnimationHelper::AddAnimationEvent(AnimationEventInfo info) {
    const auto clip = info.Animator ? GetClip(*info.Animator, info.clipName) : nullptr;
    if (!clip) return;
    // The same info added twice replaces its earlier registration, so a number has one event and
    // one relay at most. This comes after the search for the clip: if that fails, the earlier
    // registration stays.
    RemoveAnimationEvent(info);
    if (info.Time > clip->Length()) rt::Log::Error("call back time set error");
    // The error above only reports. A time of 3 s on a 2 s clip is still registered, at 2 s.
    info.Time = rt::Clamp(info.Time, 0, clip->Length());
    auto& relay = info.Animator->Owner().Add<AnimationRelay>();
    eventToRealy[info.EventHash] = {relay, clip,
                                    clip->AddEvent(info.Time, "AnimationCallBack", info.EventHash)};
    // Comes last because it moves `info` away, and the lines above still read its number and time.
    relay.animationInfo = std::move(info);
}

void AnimationHelper::RemoveAnimationEvent(const AnimationEventInfo& info) {
    const auto known = eventToRealy.extract(info.EventHash);
    if (!known) return;
    // The map holds neither the clip nor the relay alive, so each may be gone by now and is
    // checked by itself.
    if (const auto clip = known.mapped().clip.lock()) clip->RemoveEvent(known.mapped().event);
    if (known.mapped().relay) known.mapped().relay->Destroy();
}

void AnimationHelper::DebugAllEventsInfo(const rt::Animator& animator) const {
    const auto count = std::ranges::count_if(eventToRealy, [&](const auto& known) {
        return known.second.relay && known.second.relay->animationInfo->Animator == &animator;
    });
    rt::Log::Info("all callBack count:{0}", count);
    rt::Log::Info("all relay script cout:{0}", count);   // sic
    for (const rt::Animator::State& state : animator.states) {
        if (!state.clip || state.clip->Events().empty()) continue;
        rt::Log::Info("{0}have {1} callback", rt::ClipName(*state.clip), state.clip->Events().size());
        std::string times;
        for (const rt::Clip::Event& event : state.clip->Events()) times += rt::Format(" {0}", event.time);
        rt::Log::Info("time is:{0}", times);
    }
}
