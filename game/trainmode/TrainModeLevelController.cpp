/*
 * Runs a level of the practice: loads its scenes, collects what the ball hits, and judges each
 * round. `Begin` takes the levels and listens to the ball's contacts, and `Init` sets up the saved
 * level. `DoUpdate` waits until `IsRoundOver`, checks the tasks, then either raises `OnResult` or
 * gives the next shot. `levelInfo` stays whole while finished tasks are struck from `progress`,
 * which lasts through all rounds until the level is started again.
 */
#include "game/trainmode/TrainModeLevelController.h"

#include <algorithm>
#include <array>

#include "game/foundation/Layers.h"
#include "game/level/Court.h"
#include "game/match/driver/CrowdVoice.h"
#include "game/trainmode/Entities.h"
#include "game/trainmode/PhysicsEventListener.h"
#include "game/trainmode/TrainModeGame.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/physics/Physics.h"
#include "runtime/physics/RigidBody.h"

namespace TrainMode {

namespace {

constexpr const char* levelKey = "TrainModeLevel";
constexpr const char* sceneBasePath = "Scenes/TrainMode/Levels/";

}   // namespace

int TrainModeLevelController::GetLevel() {
    // Clamped on reading as well as on writing, so a stored number outside the range gives the
    // nearest level; without a stored one it is level 1.
    return std::clamp(rt::Settings::GetInt(levelKey, 1), 1, maxLevel);
}

void TrainModeLevelController::SetLevel(int level) {
    rt::Settings::SetInt(levelKey, std::clamp(level, 1, maxLevel));
}

const TrainModeLevelInfo& TrainModeLevelController::GetCurrentLevelInfo() const {
    const auto found = std::ranges::find(allLevelInfos, GetLevel(), &TrainModeLevelInfo::LevelId);
    // An id that is not in the list falls back to the first level, which is why `Begin` refuses an
    // empty list.
    return found == allLevelInfos.end() ? allLevelInfos.front() : *found;
}

std::vector<int> TrainModeLevelController::GetAllLevels() const {
    std::vector<int> ids;
    for (const TrainModeLevelInfo& info : allLevelInfos) ids.push_back(info.LevelId);
    return ids;
}

// The ball must exist by now, since its listener is fetched here: `TrainModeGame::Start` has to
// come first.
void TrainModeLevelController::Begin(std::vector<TrainModeLevelInfo> infos) {
    if (infos.empty()) throw rt::Error("the practice has no level");
    allLevelInfos = std::move(infos);
    // What he knocks down on the rebound is down too.
    auto& contacts = *TrainModeGame::Instance().GetBallModel().Get<PhysicsEventListener>();
    contacts.TriggerEnterEvent.Add(this, &TrainModeLevelController::Listener_TriggerEnter);
    contacts.CollisionEnterEvent.Add(this, &TrainModeLevelController::Listener_TriggerEnter);
    Init();
}

void TrainModeLevelController::Init() {
    // Two copies: hits and filled containers are erased from `progress`, while `levelInfo` keeps
    // the full list of demands.
    progress = levelInfo = GetCurrentLevelInfo();
    currentRound = 1;
    motionLessTime = 0;
    roundOver = false;
    for (const std::string& name : levelInfo.LevelScenes) {
        rt::Log::Info("train mode load  scene:{0}", name);
        scenes.push_back(rt::Scenes::Load(sceneBasePath + name, rt::Scenes::Mode::Additive));
    }
    // The scenes may still be loading at this point.
    OnInit.RaiseGuarded();
}

void TrainModeLevelController::Clean() {
    rt::Log::Info("Train mode clean......");
    // By handle, and also those still on their way: a restart loads the same names again.
    for (const auto& load : std::exchange(scenes, {}))
        load->WhenDone({nullptr, [](rt::Scene* scene) {
                            // A load that brought no scene leaves nothing to unload.
                            if (!scene) return;
                            rt::Log::Info("Train mode unload scene:{0}", scene->Name());
                            rt::Scenes::Unload(*scene);
                        }});
}

void TrainModeLevelController::GoToNextLevel() {
    // On the last level the clamp in `SetLevel` keeps the number, and the same level starts again.
    SetLevel(GetLevel() + 1);
    RestartCurrentLevel();
}

// The reset comes first, so a kick under way cannot fall into the new level. `Clean` must run
// before `Init`, which appends to `scenes`; the other way round the fresh scenes would be unloaded
// too.
void TrainModeLevelController::RestartCurrentLevel() {
    TrainModeGame::Instance().ResetBallState();
    Clean();
    Init();
}

// Scenes, `progress` and `currentRound` stay as they are. After a lost last round this therefore
// gives one more shot, and another miss raises `OnResult` again.
void TrainModeLevelController::RetryCurrentLevel() {
    TrainModeGame::Instance().ResetBallState();
    roundOver = false;
}

// Searches the scenes in the order they were loaded and takes the first match. Those without a
// result yet are passed over, so the answer can be null early in a level.
rt::Object* TrainModeLevelController::FindTarget(const std::string& name) const {
    for (const auto& load : scenes)
        if (const rt::Scene* scene = load->Result())
            for (rt::Object* root : scene->Roots())
                if (rt::Object* target = root->FindBelow(name)) return target;
    return nullptr;
}

void TrainModeLevelController::Listener_TriggerEnter(const rt::Contact& contact) {
    if (contact.other->Owner().Layer() != Common::Layers::Number(Common::Layers::Barrier)) return;
    rt::Log::Info("controller receive collide with:{0}", contact.other->Name());
    DealTask(*contact.other);
}

void TrainModeLevelController::DealTask(const rt::Collider& collider) {
    const std::string name = GetColliderRootObjName(collider);
    // Removes every entry with this name, so one hit settles them all; hitting the same object
    // again changes nothing.
    if (const size_t done = std::erase(progress.NeedHitObj, name))
        rt::Log::Info("ball hit  {0} complete task:{1}", name, done);
}

// Names the thing that was hit as the level's lists do. A collider with an `Enitity` gives its own
// name; otherwise the climb stops just below "EntityRoot", so a hit on EntityRoot/Car/Body gives
// "Car". Outside such a root the name is empty.
std::string TrainModeLevelController::GetColliderRootObjName(const rt::Collider& collider) {
    if (collider.Get<Enitity>()) return collider.Name();
    for (const rt::Object* object = &collider.Owner(); object->Parent(); object = object->Parent())
        if (object->Parent()->Name() == "EntityRoot") return object->Name();
    return {};
}

bool TrainModeLevelController::IsTaskSucess() const {
    return progress.NeedFallIntoObj.empty() && progress.NeedHitObj.empty() &&
           (!levelInfo.NeedGoal || TrainModeGame::Instance().IsBallInGoal());
}

bool TrainModeLevelController::IsBallIn(const std::string& target) const {
    const rt::Object* holder = FindTarget(target);
    const rt::Object* container = holder ? holder->FindBelow("container") : nullptr;
    const auto* box = container ? container->Get<rt::BoxCollider>() : nullptr;
    // A missing target, container or box counts as the ball not being in it.
    if (!box) return false;
    std::array<rt::Collider*, 1> ball;
    // The mask lets through the ball's layer alone, so a buffer of one is enough to tell whether
    // it is there.
    return rt::Physics::OverlapBox(box->Place().Position() + box->center, box->size / 2,
                                   box->Place().Rotation(), ball,
                                   rt::Physics::Layer(Common::Layers::Number(Common::Layers::Ball))) > 0;
}

bool TrainModeLevelController::BallInContainer() const {
    // Asks the full list and not `progress`, so a container filled in an earlier round still ends
    // this one.
    return std::ranges::any_of(levelInfo.NeedFallIntoObj,
                               [this](const std::string& name) { return IsBallIn(name); });
}

// The tests run from the plainest end to the least certain: no shot yet, goal, out of bounds, too
// slow, resting in a container.
bool TrainModeLevelController::IsRoundOver() {
    const TrainModeGame& game = TrainModeGame::Instance();
    const auto because = [](std::string_view reason) {
        rt::Log::Info("{0}", reason);
        return true;
    };
    if (!game.HaveShoot) return false;
    if (game.IsBallInGoal()) return because("ball in goal,so round over");
    const rt::Vec3 place = game.GetBallModel().Place().Position();
    if (!Court::IsPointInCourt(place) && !Court::IsPointInGoal(place)) return because("ball out round over");

    const bool isBody = game.BallControlByPhysics();
    const float speed = isBody ? Length(game.GetBallModel().Get<rt::RigidBody>()->Velocity())
                               : Length(game.GetBall().GetSpatialInfo().momentum);
    // Under the model the ball counts as slow sooner: 0.15 m/s is slow there, but not yet for the
    // physics body.
    if (speed < (isBody ? 0.1f : 0.2f)) {
        if (motionLessTime >= 1)
            return because(isBody ? "ball too slow under physics" : "ball too slow under the model");
        motionLessTime += rt::Clock::DeltaTime();
        return false;
    }
    // A body in a container need not come to rest: at 0.5 m/s inside one the round ends at once,
    // elsewhere it goes on.
    return isBody && speed < 1 && BallInContainer() && because("ball fall into container,round over");
}

void TrainModeLevelController::DoUpdate() {
    if (roundOver || !IsRoundOver()) return;
    rt::Log::Info("round over");
    // Keeps the round from being judged again in the next step; a retry or `Init` clears it.
    roundOver = true;
    // Containers are judged by where the ball is at the end of the round, unlike hits, which count
    // as they happen. This has to precede `IsTaskSucess`, which wants the list empty.
    std::erase_if(progress.NeedFallIntoObj, [this](const std::string& name) {
        const bool isIn = IsBallIn(name);
        if (isIn) rt::Log::Info("fall into:{0}", name);
        return isIn;
    });
    const bool success = IsTaskSucess(), hasMoreShots = currentRound < levelInfo.RoundCount;
    success ? PZ::CrowdVoice::Applaud()
            : SoundEffect::Instance().Play(SoundID::Play_02_miss, {.volume = 0.6f});
    // Success ends the level even with shots left. With a `RoundCount` of 3, misses in rounds 1
    // and 2 lead to another shot, and a miss in round 3 reports defeat.
    if (success || !hasMoreShots) {
        rt::Log::Info("{0}", hasMoreShots ? "You Win"
                             : success    ? "Sucess,Show Next"
                                          : "Over and fail,Restart menu");
        return OnResult.RaiseGuarded(success);
    }
    ++currentRound;
    rt::Log::Info("Remain round count:{0}", GetRemainShootTime());
    RemianShootTimeChanged.RaiseGuarded(GetRemainShootTime());
    // Puts the ball back and reopens judging, with the tasks done so far still counted.
    RetryCurrentLevel();
}

}   // namespace TrainMode
