/*
 * Dresses two sides and three officials from fixed tables and small sums on team and shirt number,
 * with nothing random, so the same match configuration gives the same men. `AddWatchTeams` asks
 * `Man` for each player, and `WatchKit` reads the same table of kits, so both agree on what a side
 * wears.
 */
#include "tools/look/scenes/WatchTeams.h"

#include "game/protocol/game.pb.h"

namespace {

Kit OneInk(const Ink& ink, const Ink& number) {
    return {.shirt = ink,
            .second = ink,
            .shortsHem = inks::Night,
            .sock = ink,
            .cuff = inks::Night,
            .number = number};
}

const Kit kits[2] = {
    {.pattern = KitPattern::Slash},
    {.shirt = inks::Sky,
     .second = inks::Plum,
     .pattern = KitPattern::Hoops,
     .trim = inks::Plum,
     .shorts = inks::Plum,
     .shortsHem = inks::Sky,
     .sock = inks::Sky,
     .cuff = inks::Night,
     .number = inks::Chalk},
};
const Kit keepers[2] = {OneInk(inks::Violet, inks::Chalk), OneInk(inks::Orange, inks::Night)};

// `team` indexes the tables and must be 0 or 1. Number 1 is the keeper. Number 4 is 1.86 tall, as
// 20 % 7 is 6; number 7 is 1.74, as 35 % 7 is 0. Number 2 of team 0 gets skin 2, so black hair,
// and hair form 3.
FigureLook Man(int team, int number) {
    const bool isKeeper = number == 1;
    FigureLook look{.kit = isKeeper ? keepers[team] : kits[team], .number = number};
    look.longSleeves = look.gloves = isKeeper;
    look.height = isKeeper ? 1.88f : 1.74f + 0.02f * static_cast<float>(number * 5 % 7);
    const int skin = (number * 7 + team) % 4;
    look.face.skin = inks::Skins[skin];
    look.face.hair = static_cast<HairForm>(1 + (number + team * 3) % 4);
    look.face.hairInk = skin > 1 ? inks::BlackHair : inks::BrownHair;
    return look;
}

}   // namespace

void AddWatchTeams(Figures& figures, const EngineMessages::MatchConfig& config) {
    // Numbers start at 1, so each side begins with its keeper.
    for (int team = 0; team < config.team_data_size(); ++team)
        for (int number = 1; number <= config.team_data(team).players_size(); ++number)
            figures.Add(Man(team, number));
    for (int official = 0; official < 3; ++official) figures.Add({.kit = OneInk(inks::Night, inks::Chalk)});
}

const Kit& WatchKit(int team) {
    return kits[team];
}

StadiumLook WatchStadium() {
    StadiumLook look = StadiumLook::For(inks::Flare);
    look.boards = {{"Northline", inks::Flare.color},
                   {"Bramble", inks::Chalk.color},
                   {"Kelvanto", inks::Flare.color},
                   {"Twillock Tea", inks::Chalk.color}};
    return look;
}
