/*
 * Answers what the rest of a match asks about the men on the pitch, puts them into a pose, and
 * passes on the state of the cameras. A man is found by team and slot: his bones lie in _players
 * and his data in _playerInfos at the same place, and a slot that nobody fills has bones but no
 * data. Code that has got an info may therefore use _players directly. The questions about sector
 * and collision concern team 0 alone, the hero's side.
 */
#include <algorithm>
#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerDebugInfo2.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/match/cameras/CineCameraGroup.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/draw/Camera.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Template.h"

using Common::PlayerBoneHolder;

namespace PZ {

namespace {

/// A bone of the skin, and the node of the reference skeleton that tells how it lies at rest.
constexpr std::pair<const char*, const char*> restNodes[] = {
    {"Bip01", "Bip01"},
    {"Bip01 Pelvis", "body"},
    {"Bip01 L Thigh", "left_thigh"},
    {"Bip01 R Thigh", "right_thigh"},
    {"Bip01 Spine", "middle"},
    {"Bip01 L Calf", "left_knee"},
    {"Bip01 L Foot", "left_ankle"},
    {"Bip01 R Calf", "right_knee"},
    {"Bip01 R Foot", "right_ankle"},
    {"Bip01 Neck", "neck"},
    {"Bip01 Head", "Bip01 Head"},
    {"Bip01 L Clavicle", "Bip01 L Clavicle"},
    {"Bip01 L UpperArm", "left_shoulder"},
    {"Bip01 L Forearm", "left_elbow"},
    {"Bip01 R Clavicle", "Bip01 R Clavicle"},
    {"Bip01 R UpperArm", "right_shoulder"},
    {"Bip01 R Forearm", "right_elbow"},
    {"Bip01 L Hand", "left_hand"},
    {"Bip01 R Hand", "right_hand"},
};

// The range is tested before the list is read, so -1 or an index past the end gives null, as does
// an entry that holds nothing.
template <class List>
auto* EntryOrNone(const List& list, int index) {
    return index >= 0 && index < std::ssize(list) ? list[index].Get() : nullptr;
}

}   // namespace

// ---- Who is who ----

PlayerBoneHolder* Match::GetPlayer(int team, int slot) const {
    return team >= 0 && team < teamCount ? EntryOrNone(_players[team], slot) : nullptr;
}

PlayerBoneHolder* Match::GetSubstitute(int index) const {
    return EntryOrNone(_substitutes, index);
}

PlayerBoneHolder* Match::GetOfficial(int index) const {
    return EntryOrNone(_officials, index);
}

PlayerInfo* Match::GetPlayerInfo(int team, int slot) const {
    return team >= 0 && team < teamCount ? EntryOrNone(_playerInfos[team], slot) : nullptr;
}

// PlayerId counts on from team 0 to team 1: with eleven men on each side, 14 is slot 3 of team 1.
// Substitutes are not searched.
PlayerBoneHolder* Match::GetPlayerById(int playerId) const {
    for (int team = 0; team < teamCount; ++team)
        for (int slot = 0; slot < teamPlayerCount; ++slot)
            if (const PlayerInfo* info = GetPlayerInfo(team, slot); info && info->PlayerId == playerId)
                return GetPlayer(team, slot);
    return nullptr;
}

// Looks for the id in the player's record, which is not the PlayerId counted for this match. A
// team out of range gives null through GetPlayerInfo().
PlayerInfo* Match::GetPlayerInfoByDatabaseId(int databaseId, int teamId) const {
    for (int slot = 0; slot < teamPlayerCount; ++slot)
        if (PlayerInfo* info = GetPlayerInfo(teamId, slot);
            info && info->PlayerData->playerid() == databaseId)
            return info;
    return nullptr;
}

PlayerInfo* Match::LastScorePlayerInfo() const {
    return GetPlayerInfoByDatabaseId(LastScorePlayerId, LastScoreTeamId);
}

PlayerInfo* Match::LastAssistPlayerInfo() const {
    return GetPlayerInfoByDatabaseId(LastAssistPlayerId, LastScoreTeamId);
}

PlayerInfo* Match::HatterPlayerInfo() const {
    return GetPlayerInfoByDatabaseId(HatterPlayerId, LastScoreTeamId);
}

rt::Object* Match::GetNearestPlayerToBall(int teamId) const {
    return GetNearestPlayerToPosition(teamId, GetBallPos());
}

rt::Object* Match::GetNearestPlayerToPosition(int teamId, rt::Vec3 position) const {
    rt::Object* nearest = nullptr;
    float least = 20000;   // m², longer than the pitch's diagonal
    for (int slot = 0; slot < teamPlayerCount; ++slot) {
        const PlayerBoneHolder* man = GetPlayer(teamId, slot);
        if (!man || !man->Owner().IsActive()) continue;
        const rt::Vec3 way = man->Place().Position() - position;
        // Squared lengths order the men just as lengths do. Of two who are equally near, the lower
        // slot wins.
        if (Dot(way, way) >= least) continue;
        least = Dot(way, way);
        nearest = &man->Owner();
    }
    return nearest;
}

void Match::ShowAverageProperty(int team, int slot, float average) {
    if (PlayerInfo* man = GetPlayerInfo(team, slot))
        man->Owner().GetOrAdd<PlayerDebugInfo2>().SetProperty(average);
}

// Falls back on the label of the same team's slot 0, then on 11. The value is cut, not rounded:
// 7.86 gives 78.
int Match::GetPlayerProperty(int team, int slot) const {
    for (const PlayerBoneHolder* man : {GetPlayer(team, slot), GetPlayer(team, 0)})
        if (const auto* label = man ? man->Get<PlayerDebugInfo2>() : nullptr)
            return static_cast<int>(label->Property * 10);
    return 11;
}

// ---- Who can be played to ----

bool Match::CheckPlayerOffside(int id) const {
    const auto& input = ballDestInput->CurrentInput;
    return input && std::ranges::count(input->offsideplayers(), id) > 0;
}

bool Match::IsInSector(int slot) const {
    // The info is asked for first: it proves that the slot is in range and filled, so
    // _players[0][slot] can be used.
    return GetPlayerInfo(0, slot) && !ballDestInput->AngleTest(_players[0][slot]->Place().Position());
}

// Men who are offside count here, unlike in GetCantSeeButInAnglePlayers().
int Match::GetInAnglePlayers(bool& isHeroIn) const {
    int count = 0;
    isHeroIn = false;
    for (int slot = 0; slot < teamPlayerCount; ++slot) {
        if (!IsInSector(slot)) continue;
        ++count;
        isHeroIn |= _playerInfos[0][slot] == heroInfo;
    }
    return count;
}

// Needs the play camera to exist. Of the mates who are in the sector and onside, those on the
// screen are only counted; the others are listed by side, the nearest to the edge first.
Match::UnseenMates Match::GetCantSeeButInAnglePlayers(int& canSeeCount) const {
    const rt::View view = PlayCamera()->Seen();
    const auto across = [&](const rt::Object* man) { return view.ToViewport(man->Place().Position()).x; };
    UnseenMates unseen;
    canSeeCount = 0;
    for (int slot = 0; slot < teamPlayerCount; ++slot) {
        // The slot can stand for the id here, since PlaceTeams() numbers team 0 from 0 in the
        // order of slots.
        if (!IsInSector(slot) || CheckPlayerOffside(slot)) continue;
        rt::Object& man = _players[0][slot]->Owner();
        const rt::Vec3 seen = view.ToViewport(man.Place().Position());
        if (seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1)
            ++canSeeCount;
        else if (_playerInfos[0][slot] != heroInfo || !ABTest::MarkMainCharacterScreen())
            (seen.x < 0 ? unseen.left : unseen.right).push_back(&man);
    }
    const auto beyondEdge = [&](const rt::Object* man) {
        // How far he lies outside, in widths of the picture: x 1.3 gives 0.3, and x -0.2 gives
        // 0.2.
        const float x = across(man);
        return x > 1 ? x - 1 : std::abs(x);
    };
    std::ranges::sort(unseen.left, {}, beyondEdge);
    std::ranges::sort(unseen.right, {}, beyondEdge);
    return unseen;
}

// Works on team 0 only. An id that none of them has, such as -1, switches all their boxes on.
void Match::EnablePlayerCollision(int exceptId) {
    for (const auto& info : _playerInfos[0])
        if (auto* box = info ? info->Get<rt::BoxCollider>() : nullptr)
            box->SetEnabled(info->PlayerId != exceptId);
}

// ---- Poses ----

void Match::ShowAllPlayers() {
    for (const auto& team : _players)
        for (const auto& man : team)
            if (man) man->Owner().SetActive(true);
}

// Half a turn negates both axes of the ground and leaves the height: {10, 5, 0} of team 1 becomes
// {-10, -5, 0} before the change to scene axes. A record with fewer than three numbers gives the
// default vector.
rt::Vec3 Match::StartPosition(const EngineMessages::PlayerData& player, int team) {
    const auto& start = player.start_position();
    if (start.size() < 3) return {};
    const float side = team == 0 ? 1 : -1;   // the engine has side 1 turned half a turn
    return Common::Extentions::ToSceneVector({side * start[0], side * start[1], start[2]});
}

// A frame that was already shown wins; only without one do the men take their starting places.
// InitMatch() clears shownFrame, so a new level starts from those places.
void Match::ResetPlayersPose() {
    if (shownFrame) return UpdateFrame(EngineFrame(shownFrame));   // the engine may be halted at it
    for (int team = 0; team < teamCount; ++team) {
        for (int slot = 0; slot < teamPlayerCount; ++slot) {
            const PlayerInfo* info = GetPlayerInfo(team, slot);
            if (!info) continue;
            PlayerBoneHolder& man = *_players[team][slot];
            man.ApplyPositionOffset(StartPosition(*info->PlayerData, team), 1);
            man.ApplyRotationOffset(Common::BoneName::body, rt::Quat::Euler(0, info->PlayerData->angle(), 0));
            for (int bone = 2; bone < static_cast<int>(Common::BoneName::count); ++bone)
                man.ApplyRotationOffset(static_cast<Common::BoneName>(bone), rt::Quat());
        }
    }
}

// Copies local turn and position from the template's node to the bone in the same row of
// restNodes. A node or bone that is not found is passed over, and substitutes are left as they
// are.
void Match::ResetPlayersRotation() {
    for (const auto& [boneName, nodeName] : restNodes) {
        const rt::Object* node = _skinTemplate->Tree().FindBelow(nodeName);
        if (!node) continue;
        const auto rest = [&, name = boneName](const rt::Ref<PlayerBoneHolder>& man) {
            const rt::Object* bone = man ? man->Owner().FindBelow(name) : nullptr;
            if (!bone) return;
            bone->Place().SetLocalRotation(node->Place().LocalRotation());
            bone->Place().SetLocalPosition(node->Place().LocalPosition());
        };
        for (const auto& team : _players) std::ranges::for_each(team, rest);
        std::ranges::for_each(_officials, rest);
    }
}

// ---- What the folders below ask about the cameras ----

rt::Camera* Match::PlayCamera() const {
    const PitchcraftCamera* camera = PitchcraftCamera::Instance();
    return camera ? camera->ControlCamera.Get() : nullptr;
}

bool Match::IsPlayCameraFollowing() const {
    const PitchcraftCamera* camera = PitchcraftCamera::Instance();
    return camera && camera->IsEnabled();
}

float Match::PlayCameraHeight() const {
    const PitchcraftCamera* camera = PitchcraftCamera::Instance();
    return camera ? camera->GetNormalizedHeight() : 0;
}

rt::Camera* Match::CineCamera() const {
    return cineCameraGroup ? cineCameraGroup->selectCamera.Get() : nullptr;
}

// The input is compared with PlayerId, the number within this match, and not with the database id.
// Without an input or a hero the answer is false.
bool Match::IsHeroAiming() const {
    const auto& input = ballDestInput->CurrentInput;
    return ballDestInput->IsHeroTime() && input && heroInfo && input->playerid() == heroInfo->PlayerId;
}

}   // namespace PZ
