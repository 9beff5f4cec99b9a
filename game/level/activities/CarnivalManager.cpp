#include "game/level/activities/CarnivalManager.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/Court.h"
#include "game/level/RunningMatch.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/ClipPlayer.h"
#include "runtime/scene/Template.h"

using PZ::PlayerInfo;
using PZ::RunningMatch;

// --- The mask

void CarnivalMask::Describe(rt::Fields<CarnivalMask>& saved) {
    saved("animation", &CarnivalMask::animation);
}

void CarnivalMask::Init(rt::Vec3 localPosition, PlayerInfo* carrier) {
    position = localPosition;
    StickToPlayer = carrier;
    Restore();
}

void CarnivalMask::Restore() {
    hiding.Stop();
    Collected = false;
    animation->speed = 1;
    Place().SetLocalPosition(position);
    Owner().SetActive(true);
}

void CarnivalMask::Update() {
    const rt::Vec3 here = Place().Position();
    if (!Collected && !StickToPlayer && BallTransform &&
        Length(BallTransform->Place().Position() - here) <= reach)
        DoCollect();
    const rt::Camera* camera = rt::Camera::Main();
    if (!Collected || !camera) return;
    const rt::Vec3 target = StickToPlayer ? rt::Vec3{here.x, 10, here.z} : camera->Place().Position();
    Place().SetPosition(here + (target - here) * rt::Clamp01(rt::Clock::DeltaTime()));
}

void CarnivalMask::DoCollect() {
    Collected = true;
    animation->speed = 10;
    hiding.Stop();
    if (Owner().IsActiveInScene()) hiding = StartCoroutine(AutoHide());
}

rt::Routine CarnivalMask::AutoHide() {
    const float seconds = StickToPlayer ? 0.75f : 1.5f;
    co_await rt::Seconds(seconds);
    Owner().SetActive(false);
}

// --- Where it stands

namespace {

constexpr float maskOnGrass = 0.35f, halfPenaltyArea = 20.15f, halfPitch = 36;   // m

std::vector<rt::Object*> MenOnThePitch(const RunningMatch& match, int team) {
    std::vector<rt::Object*> men;
    for (int slot = 0; slot < RunningMatch::teamPlayerCount; ++slot)
        if (const auto* man = match.GetPlayer(team, slot); man && man->Owner().IsActive())
            men.push_back(&man->Owner());
    return men;
}

/// One of the four front men who are not far behind the ball, not on it and not the hero.
rt::Object* DrawMaskCarrier(const RunningMatch& match) {
    const auto wayTo = [](rt::Vec3 place) {
        return [place](const rt::Object* man) { return Length(man->Place().Position() - place); };
    };
    const rt::Vec3 ball = match.GetBallPos(), goal = Court::GoalCenter;
    std::vector<rt::Object*> mates = MenOnThePitch(match, 0);
    std::erase_if(mates, [&](const rt::Object* man) { return wayTo(goal)(man) > Length(ball - goal) + 10; });
    if (!mates.empty()) mates.erase(std::ranges::min_element(mates, {}, wayTo(ball)));
    std::erase_if(mates, [](const rt::Object* man) {
        const auto* info = man->GetBelow<PlayerInfo>(true);
        return !info || info->IsHero;
    });
    std::ranges::stable_sort(mates, {}, wayTo(goal));
    mates.resize(std::min<size_t>(mates.size(), 4));
    return rt::Random::Shared().Pick(mates);
}

bool HasRoomForAMask(const RunningMatch& match, EngineMessages::MatchState state) {
    using namespace EngineMessages;
    return state != Placement_FreeKick && state != Placement_Penalty && state != Placement_FreeKick_NoWall &&
           MenOnThePitch(match, 0).size() + MenOnThePitch(match, 1).size() > 7;
}

/// Ahead of the ball, or in the penalty area.
rt::Vec3 DrawMaskInField(rt::Vec3 ball, bool isCorner) {
    rt::Random& chance = rt::Random::Shared();
    if (chance.Int(0, 2) == 0 || isCorner)
        return {chance.Float(38.5f, 52.5f), maskOnGrass, chance.Float(-halfPenaltyArea, halfPenaltyArea)};
    return {chance.Float(ball.x, std::min(ball.x + 55, 55.f)), maskOnGrass,
            ball.z > 0 ? chance.Float(ball.z - halfPenaltyArea, std::min(ball.z + 10, halfPitch))
                       : chance.Float(std::max(ball.z - 10, -halfPitch), ball.z + halfPenaltyArea)};
}

}   // namespace

void CarnivalManager::GenerateForLevel(const RunningMatch& match, const EngineMessages::MatchConfig& level) {
    Clear();
    if (!Available()) return;
    if (!itemTemplate)
        itemTemplate = Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/GameItem/mask");
    if (!itemTemplate) return;
    rt::Object& object = itemTemplate->Copy(match.Root());
    object.SetLayerBelow(Common::Layers::Number(Common::Layers::GameWidget));
    mask = object.Get<CarnivalMask>();
    mask->BallTransform = match.GetBall();

    enum { InGoal, InField, OnMate, Kinds };
    rt::Random& chance = rt::Random::Shared();
    const int kind = chance.Int(0, Kinds);
    if (kind == InField && HasRoomForAMask(match, level.matchstate())) {
        const bool isCorner = level.matchstate() == EngineMessages::Placement_Cornor;
        mask->Init(DrawMaskInField(match.GetBallPos(), isCorner), nullptr);
    } else if (rt::Object* carrier = kind == OnMate ? DrawMaskCarrier(match) : nullptr) {
        object.SetParent(carrier);   // keeps its size
        object.Place().SetLocalScale(object.Place().LocalScale() * 0.7f);
        mask->Init({0, 2.5f, 0}, carrier->GetBelow<PlayerInfo>(true));
    } else {
        mask->Init({55, chance.Float(maskOnGrass, 2.4f), chance.Float(1.865f, 3.62f)}, nullptr);
    }
}

// --- Counting

bool CarnivalManager::IsMaskStickToPlayer(const PlayerInfo* player) const {
    return player && mask && !mask->Collected && mask->StickToPlayer == player;
}

void CarnivalManager::TryCollect(int databaseId) {
    const PlayerInfo* carrier = mask && !mask->Collected ? mask->StickToPlayer.Get() : nullptr;
    if (carrier && carrier->PlayerData && static_cast<int>(carrier->PlayerData->playerid()) == databaseId)
        mask->DoCollect();
}

void CarnivalManager::ApplyCollection() {
    if (mask && mask->Collected) ++CollectionCount;
}

bool CarnivalManager::CheckCollection() const {
    return CollectionCount > 0 || (mask && mask->Collected);
}

void CarnivalManager::Clear() {
    const auto old = std::exchange(mask, nullptr);
    if (!old) return;
    old->Owner().SetActive(false);
    old->Owner().Destroy();
}
