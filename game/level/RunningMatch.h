#pragma once

#include <array>
#include <vector>

#include "runtime/math/Vec.h"
#include "runtime/scene/Ref.h"

namespace rt {
class Camera;
class Object;
}   // namespace rt
namespace Common {
class PlayerBoneHolder;
}

namespace PZ {

class PlayerInfo;

/// The match as cutscenes, grounds and player models see it: its cast and its cameras. `PZ::Match` is the
/// only one; this is the part of it that the folders below `match/` may know.
class RunningMatch {
public:
    /// None while no match scene is loaded.
    static RunningMatch* Current() { return current; }

    static constexpr int teamCount = 2;   // 0 is the player's side and attacks x = 55
    static constexpr int teamPlayerCount = 11;
    static constexpr int teamSubstituteCount = 3;
    static constexpr int officialCount = 3;   // the referee, then the linesmen

    /// Parent of the ball and of all men.
    virtual rt::Object& Root() const = 0;
    virtual rt::Object* GetBall() const = 0;
    virtual rt::Vec3 GetBallPos() const = 0;

    // Every slot has its model, also one that the level leaves empty and hides. None outside the range.
    virtual Common::PlayerBoneHolder* GetPlayer(int team, int slot) const = 0;
    virtual Common::PlayerBoneHolder* GetSubstitute(int index) const = 0;
    virtual Common::PlayerBoneHolder* GetOfficial(int index) const = 0;

    // None when nobody fits.
    virtual Common::PlayerBoneHolder* GetPlayerById(int playerId) const = 0;
    /// Everybody by one number, from -officialCount: the officials, then the players by their `PlayerId`.
    Common::PlayerBoneHolder* GetMan(int number) const {
        return number < 0 ? GetOfficial(number + officialCount) : GetPlayerById(number);
    }
    virtual PlayerInfo* GetPlayerInfoByDatabaseId(int databaseId, int teamId) const = 0;
    virtual rt::Object* GetNearestPlayerToBall(int teamId) const = 0;
    virtual PlayerInfo* LastScorePlayerInfo() const = 0;
    virtual PlayerInfo* LastAssistPlayerInfo() const = 0;
    virtual PlayerInfo* HatterPlayerInfo() const = 0;

    /// Everybody's bones go back to the rest pose: after a cutscene has moved them.
    virtual void ResetPlayersRotation() = 0;

    /// The camera of live play, also while it is switched off.
    virtual rt::Camera* PlayCamera() const = 0;
    /// False while a celebration, cutscene or replay has the picture.
    virtual bool IsPlayCameraFollowing() const = 0;
    /// 0 at the nearest zoom, 1 at the farthest.
    virtual float PlayCameraHeight() const = 0;
    /// The camera that films a cinematic level; none at other times.
    virtual rt::Camera* CineCamera() const = 0;
    /// The sector is shown and the hero is on the ball.
    virtual bool IsHeroAiming() const = 0;

    // Roles in the running level.
    rt::Ref<Common::PlayerBoneHolder> heroBoneHolder;
    rt::Ref<PlayerInfo> heroInfo;
    int CaptainId = 0;                                   // a `PlayerId` of side 0
    std::array<std::vector<int>, teamCount> LegendIds;   // `PlayerId`s, by side

protected:
    ~RunningMatch() {
        if (current == this) current = nullptr;
    }

    static inline RunningMatch* current = nullptr;
};

}   // namespace PZ
