#pragma once

#include <vector>

#include "game/gamedata/career/Club.h"
#include "game/ui/Inks.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiGraphic.h"

class UI_Crest;
class UI_KitPortrait;

/// One club's slice of the poster before a match, printed in its ink: crest, name, and a player before its
/// crowd.
class UI_ClubSide : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ClubSide>& saved);

    /// The clubs of the match that is set up, in the kits that they will wear. `hasChangedSides`: the hero
    /// stands with the others.
    static void ShowBoth(UI_ClubSide& mine, UI_ClubSide& theirs, bool hasChangedSides = false);
    /// The player's club at training.
    void ShowAlone();
    /// The hero in the kit of that club, outside a match.
    void ShowHero(const PZ::GameData::Club& club);
    /// What is printed for a club outside a match.
    static Ink InkOf(const PZ::GameData::Club& club);
    /// Of the match that is set up: the player's side, the opponent's.
    static std::pair<Ink, Ink> InksOfTheDay();
    /// A shirt that hangs before the shade of its own dark ink would be lost there.
    static bool IsLostOn(const Ink& ink, int kit);
    /// All but the player. `hangingKit`: a shirt takes his place.
    void Print(const PZ::GameData::Club& club, const Ink& ink, int hangingKit = 0);

private:
    rt::Ref<rt::UiGraphic> field, stand, lightFans, darkFans;
    std::vector<rt::Ref<rt::UiGraphic>> letters;
    rt::Ref<UI_Crest> crest;
    rt::Ref<UI_KitPortrait> portrait;
};
