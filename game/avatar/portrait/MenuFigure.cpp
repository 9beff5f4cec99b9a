/*
 * Builds the model of a player, dresses him and puts him into poses by name. `Create` comes first,
 * because it adds the animator that `Strike` and `Blend` use without a check. Both get their state
 * from `StateForPose`, which loads a clip at its first use and keeps it in that man's animator.
 */
#include "game/avatar/portrait/MenuFigure.h"

#include <algorithm>

#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/model/PlayerLODTimeline.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Error.h"
#include "runtime/motion/Animator.h"
#include "runtime/scene/Template.h"

/// Gives him the state when he has not got it yet.
static std::string StateForPose(rt::Animator& animator, std::string_view pose) {
    // The pose "stand" becomes the state "Base Layer.stand", with the clip "stand.clip". When the
    // clip cannot be loaded, the name is returned all the same, without a state behind it.
    const std::string state = rt::Format("Base Layer.{0}", pose);
    if (std::ranges::count(animator.states, state, &rt::Animator::State::name) > 0) return state;
    if (auto clip = Common::ResourcesManager::Instance().Load<rt::Clip>(
            rt::Format("Assets/GameData/Player/Poses/{0}.clip", pose)))
        animator.states.push_back({state, std::move(clip)});
    return state;
}

rt::Object& MenuFigure::Create(rt::Object& parent) {
    const auto model =
        Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/Player/player_timeline");
    if (!model) throw rt::Error("the players' model is missing");
    rt::Object& man = model->Copy(parent);
    man.SetName("player_new");
    man.SetLayerBelow(parent.Layer());
    man.Get<PlayerLODTimeline>()->ManualLod = true;
    man.Add<rt::Animator>();
    return man;
}

void MenuFigure::Dress(rt::Object& man, const PlayerKitPathInfo& kit, const PlayerAppearancePathInfo& look) {
    PlayerAppearanceTool::GetPlayerRenders(man).female = look.IsFemale();
    PlayerAppearanceTool::ApplyAllInfo(man, kit, look, false, {}, true, false);
}

void MenuFigure::Strike(rt::Object& man, std::string_view pose, float share) {
    rt::Animator& animator = *man.Get<rt::Animator>();
    // Advancing by 0 puts the pose on the body without letting time pass. `PortraitStudio` needs
    // that, as it draws him within the same call.
    if (animator.Play(StateForPose(animator, pose), 0, share)) animator.Advance(0);
}

void MenuFigure::Blend(rt::Object& man, std::string_view pose) {
    constexpr float seconds = 0.3f;
    rt::Animator& animator = *man.Get<rt::Animator>();
    // The fade is given as a share of the clip's length: 0.3 s of a 1.2 s clip is 0.25. A clip
    // shorter than 0.3 s, even one of length 0, gives 1.
    animator.CrossFade(StateForPose(animator, pose), seconds / std::max(animator.StateOf().length, seconds));
}
