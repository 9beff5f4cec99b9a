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
    if (Collected)
        Place().SetPosition(here + rt::Vec3{0, 10 - here.y, 0} * rt::Clamp01(rt::Clock::DeltaTime()));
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

constexpr float maskOnGrass = 0.35f;   // m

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

/// Where an attack goes: on the way from the ball to the goal, and from a corner in front of it.
rt::Vec3 DrawMaskInField(rt::Vec3 ball, bool isCorner) {
    constexpr float nearest = 38.5f, farthest = 51, aside = 9.16f;   // of the goal area
    rt::Random& chance = rt::Random::Shared();
    const float x =
        isCorner || ball.x >= nearest ? chance.Float(nearest, farthest) : chance.Float(ball.x + 5, farthest);
    const float way = isCorner ? 1 : rt::Clamp01((x - ball.x) / (Court::GoalCenter.x - ball.x));
    const float z = rt::Lerp(ball.z, 0, way) + chance.Float(-5, 5);
    return {x, maskOnGrass, x > nearest ? rt::Clamp(z, -aside, aside) : z};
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

/// A goal is celebrated without the one that was left.
void CarnivalManager::HideLeftOne() {
    if (mask && !mask->Collected) mask->Owner().SetActive(false);
}

void CarnivalManager::Clear() {
    const auto old = std::exchange(mask, nullptr);
    if (!old) return;
    old->Owner().SetActive(false);
    old->Owner().Destroy();
}
