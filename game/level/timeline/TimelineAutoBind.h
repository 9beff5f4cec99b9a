#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/level/timeline/TimeLineLoadParameter.h"
#include "runtime/motion/VirtualCamera.h"

namespace PZ {
class RunningMatch;
}

/// Roles in a cutscene; a track for one has its name.
enum class TimelineTag { hero, scorer, captain, legend, assister, hatter, end };

/// Puts the running match's own players into the cutscene on its object, in place of its placeholders, and
/// gives them back as they were.
///
/// Tracks ask for a role or for a place ("1-7", "2-1", "referee-1"). A player is bound once, roles first;
/// a track whose man is taken gets the next one who is free.
class TimelineAutoBind : public rt::Component {
public:
    /// False without a match: then the loader dresses the placeholders.
    bool Bind(const TimeLineLoadParameter& parameter);
    void UnBind();   // once for each `Bind`

    /// The match makes its men on the layer of close-ups. This leaves them to the cameras of play, so that a
    /// cutscene shows only those whom it binds.
    static void ClearTheStage();

    /// False when he is taken or no track has that name.
    bool ReplaceTrackObject(const std::string& trackName, rt::Object& player);

    using Entry = std::pair<std::string, std::string>;   // name of the tracks, and of the first one's group
    std::optional<Entry> GetTagObj(TimelineTag tag, bool prior) const;

private:
    using Cast = std::vector<std::pair<std::string, rt::Object*>>;   // by key
    struct VirtualCameraBindInfo {
        std::string NodeName;
        rt::Ref<rt::VirtualCamera> virtualCamera;
        std::string PlayerName;
    };
    struct Borrowed {
        rt::Ref<rt::Object> player;
        bool wasActive = false;
        rt::Vec3 scale;
    };

    void Destroyed() override { UnBind(); }
    Cast CastOf(const PZ::RunningMatch& match) const;
    void Scan(const Cast& cast);
    void BindRoles(const PZ::RunningMatch& match);
    void BindLegends(const PZ::RunningMatch& match);
    void BindPlaces(const Cast& cast);
    void BindTheRest(const Cast& cast);
    void PrepareForCloseUps(bool keepsHeroHeight);
    bool IsTaken(const rt::Object& player) const;

    rt::Ref<rt::Director> director;
    std::map<std::string, std::vector<int>> playerToBinds;   // tracks by name
    std::map<std::string, int> substitutes;                  // tracks of vests, by key
    std::vector<std::string> cantBindTracks;                 // names that still lack a man, as they come
    std::vector<Borrowed> usedMatchPlayer;
    std::vector<VirtualCameraBindInfo> virtualCameras;
    rt::Ref<rt::Object> tifo;
    bool unBind = true;
};
