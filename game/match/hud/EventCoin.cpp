#include "game/match/hud/EventCoin.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/match/controller/RunningEvents.h"
#include "runtime/draw/Camera.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiImage.h"

namespace PZ {

bool EventCoin::OuterBuildGoalCoinEligible() {
    return RunningEvents::CountsForStreaks() && RunningEvents::IsCareerMatch() && RunningEvents::IsBuilding();
}

void EventCoin::ShowForGoal(rt::Vec3 ball) {
    if (OuterBuildGoalCoinEligible())
        OuterBuildCoinAnim(ball);
    else if (RunningEvents::CountsForStreaks() && RunningEvents::IsCareerMatch() &&
             RunningEvents::JigsawWantsCoins())
        Rise(ball);
}

void EventCoin::OuterBuildCoinAnim(rt::Vec3 ball) {
    auto sprite = Common::ResourcesManager::Instance().GetSprite("OuterBuild", "outer_build_point_1");
    if (!sprite) return;
    Get<rt::UiImage>()->SetSprite(std::move(sprite));
    Rise(ball);
}

void EventCoin::Rise(rt::Vec3 ball) {
    const rt::Camera* camera = rt::Camera::Main();
    if (!camera) return;
    constexpr float width = 1242, aside = 100, rise = 100;
    const rt::Vec3 at = camera->WorldToPixels(ball) * (width / rt::Canvas::ScreenSize().x);
    const float x = at.x <= width / 2 ? at.x + aside : at.x - aside;
    const auto place = [this, x](float y) { rt::UiBox::Of(Owner()).SetAnchoredPosition({x, y}); };
    const auto fade = [this](float alpha) { Get<rt::UiGroup>()->alpha = alpha; };

    motion.Kill();
    Owner().SetActive(true);
    place(at.y);
    fade(0);
    motion = rt::Sequence()
                 .AppendPause(0.15f)
                 .Append(rt::AnimateNumber(this, 0, 1, 0.25f, fade))
                 .AppendPause(0.75f)
                 .Append(rt::AnimateNumber(this, at.y, at.y + rise, 0.5f, place))
                 .Join(rt::AnimateNumber(this, 1, 0, 0.5f, fade))
                 .SetTarget(*this)
                 .OnComplete([this] { Owner().SetActive(false); });
}

}   // namespace PZ
