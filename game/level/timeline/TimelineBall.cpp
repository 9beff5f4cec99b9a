#include "game/level/timeline/TimelineBall.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/level/effects/Ball.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/RigidBody.h"
#include "runtime/scene/Template.h"

namespace {

std::shared_ptr<rt::Template> BallOfTheNextMatch() {
    const bool isPlain = PZ::ABTest::BallAvatar() || PZ::ABTest::BallTrailAvatar() < 1;
    if (PZ::ABTest::CompetitionBall())
        if (auto ball = HeroAvatarConfig::GetCompetitionBall(!isPlain)) return ball;
    const int worn = AvatarManager::Instance().GetMyBallInfo(PZ::CurrentMode().InInstance).Id;
    return Common::ResourcesManager::Instance().LoadPrefab(
        isPlain ? rt::Format("Assets/GameData/GameItem/ball{0}", worn)
                : "Assets/GameData/GameItem/ball_trail");
}

}   // namespace

void TimelineBall::Created() {
    const auto model = BallOfTheNextMatch();
    if (!model) return;
    rt::Object& ball = model->Copy(Owner());
    ball.Place().SetLocalPosition({});
    ball.SetLayerBelow(Owner().Layer());
    if (auto* body = ball.Get<rt::RigidBody>()) body->SetKinematic(true);
    for (rt::Collider* solid : ball.AllBelow<rt::Collider>()) solid->SetEnabled(false);
    if (!castsShadow)
        for (CastPlaneShadow* shadow : ball.AllBelow<CastPlaneShadow>(true)) shadow->DestroyNow();
    Ball& look = ball.GetOrAdd<Ball>();
    look.Init();
    look.EnableTrail(false, false);
}
