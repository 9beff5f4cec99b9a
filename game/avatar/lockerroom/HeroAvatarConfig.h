#pragma once

#include <map>
#include <memory>
#include <span>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Template.h"

struct BaseInfo;
struct HairInfo;
namespace PZ::GameData {
struct Club;
}
namespace rt {
class Camera;
class Collider;
struct Touch;
}   // namespace rt

/// Dresses a model as the hero: his own look, name and number in the kit of his team.
///
/// As a component it shows him in a scene, with his ball beside him, and a drag turns him. In the locker room
/// `LockerScreen` changes his look through it.
class HeroAvatarConfig : public rt::Component {
public:
    static void Describe(rt::Fields<HeroAvatarConfig>& saved);

    // For any model

    /// -1 for kit or number takes that of the next match.
    static void ApplyToHero(rt::Object& player, bool inMatch, int heroReplacedCoatAvatarId,
                            int heroReplacedCoatNumber, bool withGlove, bool useMatchCompression);
    /// The match that is set up is one of the champion road: there its heroine takes his place.
    static bool PlaysHeroine();
    static std::string PlayingHeroName();
    /// Gives the first team-mate who wears the hero's number the lowest free one.
    static void FixCoatNumberUnique(std::span<rt::Object* const> players, int coatNumber, bool inMatch,
                                    bool useMatchCompression);
    /// The template of the ball for the next match.
    static std::shared_ptr<rt::Template> GetCompetitionBall(bool noDefault = false);
    /// A candidate's look, with the glasses and gloves of the hero whom he would replace.
    static PlayerAppearancePathInfo ConvertAvatarDataToInfo(std::map<int, int> data, bool instance);

    // Its own model

    void Init(rt::Object& p, bool inMatch, bool withGlove, bool useMatchCompression);
    void DeSerilize(bool inMatch, bool withGlove, bool useMatchCompression);   // sic
    void Changekit();                                                          // sic
    void RefreshPlayer(bool inMatch = false, bool withGlove = true, bool useMatchCompression = false);
    /// For developers: the locker room shows the hair of a match.
    static bool& LowpolyHair();
    /// For developers: in that club's plain kit.
    void RefreshPlayerByClub(const PZ::GameData::Club& club);
    void RefreshBall();

    // Each saves a choice and shows it. What does not go with his hair is refused.

    void OnChangeItem(const BaseInfo& item, bool instance);
    /// In the colours that this cut was last worn with, or else in its first.
    void OnChangeHair(const HairInfo& hairInfo, bool instance);
    void OnChangeHairColor(int colorIndex, int specColorIndex, bool instance);
    void OnChangeBeard(int id, bool instance);
    void OnChangeBeardColor(int colorIndex, int color1Index, int color2Index, bool instance);
    void OnChangeGlasses(int id, bool instance);
    void OnChangeSleeveType(SleeveType sleeveType, bool instance);

    rt::Ref<rt::Object> player;   // without a body it gets one
    bool femaleHero = false;      // the hero of the champion road
    int replaceCoatAvatarId = -1, replaceCoatNumber = -1;

private:
    void Created() override;
    void Enabled() override;
    void Start() override;
    void Update() override;
    static std::shared_ptr<rt::Template> LoadBall(
        std::string_view ending);   // the plain one for a missing one
    bool IsInLockerRoom() const;
    void PrepareMatchContext();
    void SpinBallAt(rt::Vec2 pixel);

    rt::Ref<rt::Collider> ballAnchor;
    rt::Ref<rt::Camera> mainCamera;

    PlayerKitPathInfo currentKitInfo;
    rt::Ref<rt::Object> ball;
    rt::Quat playerRotation;   // as the scene has him
    bool isInScene = false;    // `ApplyToHero` uses one that is not
    bool init = false;
    bool startOnUI = false;
};
