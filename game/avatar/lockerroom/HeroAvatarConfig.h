#pragma once

#include <memory>
#include <span>

#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Template.h"

/// Dresses a model as the hero: his own look, name and number in the kit of his team. As a component it does
/// so for `player` in its first frame.
class HeroAvatarConfig : public rt::Component {
public:
    static void Describe(rt::Fields<HeroAvatarConfig>& saved);

    /// -1 for kit or number takes that of the next match.
    static void ApplyToHero(rt::Object& player, bool inMatch, int heroReplacedCoatAvatarId,
                            int heroReplacedCoatNumber, bool withGlove, bool useMatchCompression);
    /// Gives the first team-mate who wears the hero's number the lowest free one.
    static void FixCoatNumberUnique(std::span<rt::Object* const> players, int coatNumber, bool inMatch,
                                    bool useMatchCompression);
    /// The template of the ball for the next match.
    static std::shared_ptr<rt::Template> GetCompetitionBall(bool noDefault = false);

    void Init(rt::Object& p, bool inMatch, bool withGlove, bool useMatchCompression);
    void DeSerilize(bool inMatch, bool withGlove, bool useMatchCompression);   // sic
    void Changekit();                                                          // sic
    void RefreshPlayer(bool inMatch, bool withGlove, bool useMatchCompression);

    rt::Ref<rt::Object> player;
    bool femaleHero = false;   // the hero of the champion road
    int replaceCoatAvatarId = -1, replaceCoatNumber = -1;

private:
    void Start() override;

    PlayerKitPathInfo currentKitInfo;
    bool init = false;
};
