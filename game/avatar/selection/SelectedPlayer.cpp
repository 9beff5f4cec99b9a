#include "game/avatar/selection/SelectedPlayer.h"

#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/model/IKLookAtCamera.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Registry.h"

void SelectedPlayer::Init(rt::Object& slot, int id) {
    Id = id;
    model = MenuFigure::Create(slot);
    model->Add<CastPlaneShadow>();
    headNode = model->FindBelow("Bip01 Head");
    if (id == 1)
        model->Add<IKLookAtCamera>().actionOn = {"Choose1.pose1_loop"};   // he meets the player's eye
}

void SelectedPlayer::PlayAnimation(AnimationId animation, float share) {
    using enum AnimationId;
    const bool isChosen = animation == pose1_to_pose2 || animation == pose2_loop;
    const std::string pose = rt::Format("Choose{0}.{1}", Id, isChosen ? "pose2_loop" : "pose1_loop");
    if (animation == pose1_loop || animation == pose2_loop)
        MenuFigure::Strike(*model, pose, share);
    else
        MenuFigure::Blend(*model, pose);
}
