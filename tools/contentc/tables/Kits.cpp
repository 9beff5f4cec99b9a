/*
 * Writes an avatar table for each kit of each team, and three more for training vests. `KitFile`
 * asks `PeopleOf` for sixteen persons, then joins each one it needs with the clothes of the kit
 * through `AddPlayer` or `AddOfficial`, and both end in `AddRow`. Persons follow from the team
 * alone and clothes from kit and place, which is what keeps a man's face the same in all files of
 * his team. Chance comes from a generator seeded with the team's index, so the order of the draws
 * is part of the result.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "game/ui/Inks.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Image.h"
#include "tools/contentc/tables/Tables.h"

namespace content {
namespace {

// Ids below this count as home kits, and `KitFile` gives officials to those alone. A team's
// `KitId` therefore has to stay below it.
constexpr int away = 10000;          // from the id of a home kit to the away kit's, and on to the third
// It is also the legend's index among the people: eleven players and three officials come before
// him. Away files leave the officials out, so there his row moves up but he stays the same person.
constexpr size_t firstLegend = 14;   // row of a home kit

const char* const header =
    "label,coat,shorts,socks,number,skin,shoe,glove,glasses,hair,hairColour,faces,body,head,"
    "sleeves,flag,logo,shoulderLogo,sockLogo,shortsLogo,chestLogo,beardColour";

// Weighted mean of "r,g,b" on a scale of 0 to 255, rounded down. "255,0,0" gives 299 * 255 / 1000
// = 76, which counts as dark and gets a white number.
int Brightness(const std::string& rgb) {
    const auto parts = rt::Split(rgb, ',');
    return (299 * rt::ToInt(parts[0]) + 587 * rt::ToInt(parts[1]) + 114 * rt::ToInt(parts[2])) / 1000;
}

// Straight distance in RGB, from 0 to about 441 between black and white.
float ColourDistance(const std::string& a, const std::string& b) {
    const auto first = rt::Split(a, ','), second = rt::Split(b, ',');
    float sum = 0;
    for (int i = 0; i < 3; ++i)
        sum += std::pow(static_cast<float>(rt::ToInt(first[i]) - rt::ToInt(second[i])), 2.f);
    return std::sqrt(sum);
}

/// Shirts with a busy pattern carry outlined numbers.
std::string NumberColour(const Kit& kit) {
    if (kit.isBusy) return "black_outline";
    return Brightness(kit.first) > 140 ? "black" : "white";
}

std::string Rgb(const Ink& ink) {
    const rt::Color8 color = ink.color;
    return rt::Format("{0},{1},{2}", int{color.r}, int{color.g}, int{color.b});
}

/// A keeper wears what his team cannot be mistaken for, in an ink that few clubs have.
std::string KeeperColour(const Team& team, const Kit& kit) {
    const std::string choices[] = {Rgb(inks::Violet), Rgb(inks::Orange), Rgb(inks::Rose), Rgb(inks::Teal)};
    // Each choice is judged by its smallest distance, and the largest of these wins; on a tie the
    // earlier choice does. The home shirt counts even when the kit is another one. The second ink
    // weighs less: at a distance of 60 it counts as 100.
    return *std::ranges::max_element(choices, {}, [&](const std::string& colour) {
        return std::min({ColourDistance(colour, kit.first), ColourDistance(colour, team.home.first),
                         ColourDistance(colour, kit.second) + 40});
    });
}

/// Who stands in a row of a team's file: the same man at home and away, unlike those beside him.
struct Person {
    std::string skin, faces, hair, shoe, body, head, beardColour;
    int hairColour = 0;
    bool wearsSleeves = false;
};

/// The players of a nation look mostly alike, never all.
std::vector<std::string> SkinsOf(const World& world, const Team& team) {
    // This also serves a team whose nation is not found, and a nation whose skin is none of those
    // below.
    std::string own = "south";
    for (const Nation& nation : world.nations)
        if (nation.id == team.nation) own = nation.skin;
    const std::string north = "northeuropean", south = "southeuropean", metis = "metis", african = "african",
                      asian = "asian";
    // `PeopleOf` walks such a list in steps of five. With six entries that reaches each one within
    // six places; a length divisible by five would give the whole team the first entry.
    if (own == "north") return {north, north, north, south, african, metis};
    if (own == "asian") return {asian, asian, asian, asian, asian, metis};
    if (own == "african") return {african, metis, south, metis, african, north};
    if (own == "metis") return {metis, metis, metis, south, metis, african};
    return {south, south, south, north, african, metis};
}

// Gives "name,number" pairs joined by "|", such as "JawSize,20|Cheeks_negative,31" and so on. Just
// one name of a pair is taken, so a head never has both a measure and its negative.
std::string HeadShape(rt::Random& dice) {
    constexpr std::array<std::array<const char*, 2>, 6> measures{{{"JawSize", "JawSize_negative"},
                                                                  {"Cheeks", "Cheeks_negative"},
                                                                  {"NoseLength", "NoseXpos"},
                                                                  {"EyesSize", "EyesForm"},
                                                                  {"MouthSize", "MouthSize_negative"},
                                                                  {"EyesXPos", "Forehead"}}};
    std::string shape;
    for (const auto& pair : measures) {
        const char* name = dice.Pick(pair);
        shape += rt::Format("{0}{1},{2}", shape.empty() ? "" : "|", name, dice.Int(5, 55));
    }
    return shape;
}

// Runs anew for each file and must give the same sixteen people each time. A draw added, removed
// or moved changes everything drawn after it, and so the looks of existing teams.
std::vector<Person> PeopleOf(const World& world, const Team& team) {
    std::vector<std::string> cuts{"short", "crop",    "side",   "curly", "buzz",   "waves", "spikes", "bald",
                                  "afro",  "flattop", "mullet", "short", "mohawk", "buzz",  "bun",    "crop"};
    if (team.isWomens) cuts = {"horsetail", "long", "bun", "bob", "curly"};
    const std::vector<std::string> skins = SkinsOf(world, team);
    constexpr std::array beards{"stubble", "short", "goatee", "moustache", "chinstrap", "sideburns"};
    constexpr std::array shoes{"night", "night",  "chalk", "chalk", "flare",
                               "sky",   "orange", "rose",  "royal", "stone"};
    constexpr std::array bodies{"Normal", "Normal", "Strong", "Thin"};
    const Ink hairInks[] = {inks::BlackHair, inks::BrownHair, inks::BlondHair, inks::RedHair, inks::GreyHair};

    rt::Random dice(static_cast<uint64_t>(team.index));
    // It shifts both haircuts and faces, so that teams do not all begin with the same ones.
    const auto firstCut = static_cast<size_t>(dice.Int(0, 16));
    std::vector<Person> people;
    for (size_t place = 0; place < 16; ++place) {
        Person& person = people.emplace_back();
        const std::string& skin = skins[place * 5 % skins.size()];
        person.skin = "skin_" + skin;
        // Three shares no factor with 16 or 5, the lengths of the two lists, so no entry returns
        // before all have been used. From a first cut of 2 the places take the entries 2, 5 and 8:
        // side, waves, afro. A list with a length divisible by three would lose that.
        person.hair = "hair_" + cuts[(firstCut + place * 3) % cuts.size()];
        // An index into `hairInks`. Skins other than the two European ones get 0, black, and use
        // no draw.
        person.hairColour = skin == "northeuropean"   ? dice.Pick(std::array{1, 1, 2, 2, 3})
                            : skin == "southeuropean" ? dice.Int(0, 2)
                                                      : 0;
        // Grey, and set before the beard is coloured, so the beard turns grey too. The draw above
        // has already happened, so the later ones are not disturbed.
        if (place == firstLegend) person.hairColour = 4;   // he has been there a while
        // The first face has no suffix and the others count from 2: a first cut of 5 at place 2
        // gives 7 % 4 = 3, hence "_4".
        const size_t face = (firstCut + place) % (team.isWomens ? 2 : 4);
        person.faces = rt::Format("face/skin_{0}{1}{2}", team.isWomens ? "female_" : "", skin,
                                  face ? rt::Format("_{0}", face + 1) : "");
        // The draw stands first, so it is used up for bald men as well, who get a beard whatever
        // it says.
        if (!team.isWomens && (dice.Int(0, 3) == 0 || person.hair == "hair_bald")) {
            // The comma within the cell is intended; `CsvText::Add` puts quotes around it.
            person.faces += rt::Format(",beard/beard_{0}", dice.Pick(beards));
            person.beardColour = Rgb(hairInks[person.hairColour]);
        }
        person.shoe = rt::Format("shoe_{0}", dice.Pick(shoes));
        person.body = dice.Pick(bodies);
        person.head = HeadShape(dice);
        person.wearsSleeves = dice.Int(0, 8) == 0;
    }
    return people;
}

/// The cells that differ between players, keepers and officials.
struct Outfit {
    // What stays empty here leaves an empty cell, as for the number, glove, flag and crest of an
    // official.
    std::string label, coat, shorts, socks, number, glove, flag, crest;
    bool wearsSleeves = false;
};

// The cells must keep the order of `header`, as nothing checks them against it. Sleeves are taken
// from the outfit and not from the person, because a keeper's differ from what was drawn for him.
// The crest goes under chestLogo.
void AddRow(CsvText& table, const Outfit& outfit, const Person& person) {
    table.Row(outfit.label, outfit.coat, outfit.shorts, outfit.socks, outfit.number, person.skin, person.shoe,
              outfit.glove, "", person.hair, person.hairColour, person.faces, person.body, person.head,
              outfit.wearsSleeves ? "true" : "false", outfit.flag, "", "", "", "", outfit.crest,
              person.beardColour);
}

void AddPlayer(CsvText& table, const Team& team, const Kit& kit, const Person& person, int number,
               const char* label) {
    // Hem and cuff take the shirt's second ink, or its first where that is their own.
    const auto edged = [&kit](const char* texture, const std::string& colour) {
        return rt::Format("{0}|{1}|{2}", texture, colour, colour == kit.second ? kit.first : kit.second);
    };
    Outfit outfit{.label = label,
                  .coat = rt::Format("{0}|{1}|{2}", kit.texture, kit.first, kit.second),
                  .shorts = edged("down", kit.shorts),
                  .socks = edged("sock", kit.socks),
                  .number = rt::Format("{0}/{1}", NumberColour(kit), number),
                  .flag = team.IsNation() ? team.nation : "",
                  .crest = team.IsNation() ? "" : team.CrestName(),
                  .wearsSleeves = person.wearsSleeves};
    // The number alone makes a keeper here, not the label. Legends wear 77 and 88 and so keep the
    // team's shirt.
    if (number == 1) {
        const std::string own = KeeperColour(team, kit), night = Rgb(inks::Night);
        outfit.coat = rt::Format("jersey_up_white|{0}|{0}", own);
        outfit.shorts = rt::Format("down|{0}|{1}", night, own);
        outfit.socks = rt::Format("sock|{0}|{1}", own, night);
        // The number has to be chosen again, since the one above was meant for the team's shirt.
        outfit.number = Brightness(own) > 140 ? "black/1" : "white/1";
        outfit.glove = "keeper_glove01";
        outfit.wearsSleeves = true;
    }
    AddRow(table, outfit, person);
}

/// The match chooses their shirt.
void AddOfficial(CsvText& table, Person person) {
    const std::string night = Rgb(inks::Night);
    person.shoe = "shoe_night";
    AddRow(table,
           {.label = "official",
            .coat = "uniform_referee_2",
            .shorts = "down|" + night,
            .socks = "sock|" + night},
           person);
}

/// Eleven players, at home the three officials, then two legends where the team has any.
CsvText KitFile(const World& world, const Team& team, int id, const Kit& kit) {
    CsvText table(rt::Format("teamAvatar/{0}.csv", id), header);
    const std::vector<Person> people = PeopleOf(world, team);
    for (int place = 0; place < 11; ++place)
        AddPlayer(table, team, kit, people[place], place + 1, place == 0 ? "keeper" : "player");
    // Places 11 to 13. An away file goes straight from the players to the legends.
    for (size_t place = 11; id < away && place < firstLegend; ++place) AddOfficial(table, people[place]);
    // Meeting one takes the place of the usual ending of a match, so it must stay something special.
    const size_t legends = team.strength >= 84 ? 2 : 0;
    // The numbers are 77 and 88, for the last two of the sixteen people. More than two legends
    // would run past the end of the list.
    for (size_t legend = 0; legend < legends; ++legend)
        AddPlayer(table, team, kit, people[firstLegend + legend], 77 + 11 * static_cast<int>(legend),
                  "legend");
    return table;
}

}   // namespace

CsvTexts WriteKits(const World& world) {
    CsvTexts files;
    for (const Team& team : world.teams) {
        files.push_back(KitFile(world, team, team.KitId(), team.home));
        // A home kit with the id 12 has its away kit in 10012 and a third, if there is one, in
        // 20012.
        files.push_back(KitFile(world, team, team.KitId() + away, team.away));
        if (team.third) files.push_back(KitFile(world, team, team.KitId() + 2 * away, *team.third));
    }
    // Vests: the two sides of a training match, and the hero alone.
    const Team& youth = world.TeamOf("Club_Youth_Team");
    const auto vest = [](const Ink& ink) {
        return Kit{"jersey_up_white", false, Rgb(ink), Rgb(inks::Chalk), Rgb(inks::Night), Rgb(inks::Chalk)};
    };
    // 998 and 9999 lie below `away`, so these files include officials, while 19999 does not. No
    // team's kit may use these ids, or two tables would share a path.
    files.push_back(KitFile(world, youth, 998, vest(inks::Stone)));
    files.push_back(KitFile(world, youth, 9999, vest(inks::Orange)));
    files.push_back(KitFile(world, youth, 9999 + away, vest(inks::Royal)));
    return files;
}

}   // namespace content
