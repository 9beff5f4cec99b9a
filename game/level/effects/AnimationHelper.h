#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/foundation/Singleton.h"
#include "runtime/motion/Animator.h"

/// A call at a moment of an animator's clip. Copies are equal: they mean the same registration.
struct AnimationEventInfo {
    using Call = std::function<void(const AnimationEventInfo&)>;

    AnimationEventInfo(rt::Animator& animator, std::string clipName, float seconds, Call callBack);
    /// At a share of the clip's length.
    AnimationEventInfo(rt::Animator& animator, float normalizedTime, std::string clipName, Call callBack);
    bool operator==(const AnimationEventInfo& other) const { return EventHash == other.EventHash; }

    int EventHash;
    rt::Ref<rt::Animator> Animator;
    std::string clipName;
    float Time;   // seconds
    Call CallBack;
};

/// Stands beside the animator for one registration. A clip is shared, so its events reach every relay; each
/// answers only its own.
class AnimationRelay : public rt::Component {
public:
    static void Describe(rt::Fields<AnimationRelay>& saved);

    void AnimationCallBack(int eventHash);

    std::optional<AnimationEventInfo> animationInfo;
    bool IsSucessCallBack = false;   // sic
};

/// Puts calls on the clips of animators while the game runs, and takes them off again.
class AnimationHelper : public Common::Singleton<AnimationHelper> {
public:
    static std::shared_ptr<rt::Clip> GetClip(const rt::Animator& animator, std::string_view clipName);
    static float GetClipLength(const rt::Animator& animator, std::string_view clipName);   // -1: no such clip

    /// Nothing when the animator lacks the clip.
    void AddAnimationEvent(AnimationEventInfo info);
    void RemoveAnimationEvent(const AnimationEventInfo& info);
    void DebugAllEventsInfo(const rt::Animator& animator) const;

private:
    friend struct AnimationEventInfo;
    struct Registration {
        rt::Ref<AnimationRelay> relay;
        std::weak_ptr<rt::Clip> clip;
        int event = 0;   // its number there
    };

    int Index = 1;                              // the last `EventHash`
    std::map<int, Registration> eventToRealy;   // sic
};
