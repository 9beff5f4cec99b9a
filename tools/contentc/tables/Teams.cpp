/*
 * Writes the tables about clubs, nations and competitions, all read from one `World`. `WriteTeams`
 * calls one function a table, and those for clubs and competitions also add the names they show to
 * the shared texts. Colours travel as "r,g,b" strings and are compared or converted in that form.
 * Where a table wants neighbours, the sides or nations are sorted by distance first.
 */
#include <algorithm>

#include "runtime/core/Text.h"
#include "tools/contentc/tables/Tables.h"

namespace content {
namespace {

/// Chalk and Night print no stadium, and Plum is Night from afar.
bool PrintsStadium(const std::string& rgb) {
    // Whole strings are compared, so a colour must be written without spaces to be recognised.
    return rgb != "255,246,228" && rgb != "27,26,58" && rgb != "44,42,87";
}

/// "r,g,b" of the hexadecimal ink of a crest.
std::string CrestInk(const std::string& hex) {
    // Skips the leading sign: "#1B1A3A" becomes "27,26,58". A missing ink counts as Chalk, which
    // `PrintsStadium` refuses, so the search in `StadiumCell` passes over it.
    const unsigned long rgb = hex.empty() ? 0xFFF6E4 : std::stoul(hex.substr(1), nullptr, 16);
    return rt::Format("{0},{1},{2}", rgb >> 16, rgb >> 8 & 255, rgb & 255);
}

/// The ground, then walls, stands, stairs and chairs: all in the first ink of kit and crest that can print
/// them.
std::string StadiumCell(const Team& team) {
    std::string ink = "-1";
    // The loop does not stop at a match, so the last printable ink wins: the home shirt comes
    // before all others and the crest's second ink is the last resort. If none can print, -1
    // remains.
    for (const std::string& worn : {CrestInk(team.crest.second), CrestInk(team.crest.field), team.away.first,
                                    team.home.shorts, team.home.second, team.home.first})
        if (PrintsStadium(worn)) ink = worn;
    // The ground "s1_new" appears here as "s3"; `Clubs` puts its real name under HomeStadiumNew.
    return rt::Format("{0}|{1}|{1}|{1}|{1}", team.ground == "s1_new" ? "s3" : team.ground, ink);
}

/// A club's name is a slogan too. "ar" tells the banners to join the letters.
std::string SlogansCell(const Team& team) {
    // In UTF-8 the letters from U+0600 to U+067F, the main Arabic ones, begin with one of these
    // two bytes. Just the first letter is looked at. An Arabic slogan gets the tag in place of the
    // club's name.
    const bool isArabic = team.slogan.starts_with('\xD8') || team.slogan.starts_with('\xD9');
    return team.slogan + (isArabic ? "|ar" : team.name.empty() ? "" : "|" + team.name);
}

CsvText Clubs(const World& world, Texts& texts) {
    CsvText table("gamedata/B/clubs.csv",
                  "Id,NameStr,AvatarId,Nation,CompId,city,MotherClubId,MotherClubCompId,Flag,Slogans,Stadium,"
                  "Continent,LocalizedSlogans,LegendaryNumbers,EnumIndex,,,LocalName1,LocalName2,Snow,"
                  "HomeStadiumNew,ShortName");
    for (const Team& team : world.teams) {
        // Seven patterns in turn: neighbours in a league never fly the same flag.
        const std::string flag =
            rt::Format("{0}|{1}|{2}", team.index % 7 + 1, team.home.first, team.home.second);
        // Clubs with fewer than two hero names get empty cells.
        const auto heroName = [&](size_t place) {
            return place < team.heroNames.size() ? team.heroNames[place] : "";
        };
        // The cells follow the header by position, including its two columns without a name.
        // AvatarId is the `KitId` after which `WriteKits` names the team's home file.
        table.Row(team.id, team.nameId, team.KitId(), team.nation, team.league, team.city,
                  team.mother ? team.mother->id : "", team.mother ? team.mother->league : "", flag,
                  SlogansCell(team), StadiumCell(team), team.continent, "", Joined(team.legends), team.index,
                  "", "", heroName(0), heroName(1), team.snow ? 1 : 0,
                  team.ground == "s1_new" ? team.ground : "", team.shortName);
        // Nations are left out here; `WriteTeams` has called `AddNations` for them before.
        if (!team.IsNation()) texts.AddName(team.nameId, team.name);
    }
    return table;
}

CsvText Competitions(const World& world, Texts& texts) {
    CsvText table("gamedata/B/competitions.csv", "Id,NameStr,LeagueCup,ChampionCup,Clubs");
    for (const Competition& competition : world.competitions) {
        // A competition without a name still gets its row, but no text is added for it.
        if (!competition.name.empty())
            competition.isNameInWords ? texts.Add(competition.nameId, competition.name)
                                      : texts.AddName(competition.nameId, competition.name);
        table.Start();
        table.AddAll({competition.id, competition.nameId, competition.cup, competition.championCup});
        // One cell a team, so rows may grow longer than the header.
        for (const Team* team : competition.teams) table.Add(team->id);
        table.End();
    }
    return table;
}

// "27,26,58" becomes "1B1A3A". Parts must lie between 0 and 255, or the lookup leaves the string
// of digits.
std::string Hex(const std::string& rgb) {
    std::string hex;
    for (const auto& part : rt::Split(rgb, ',')) {
        const int value = rt::ToInt(part);
        hex += "0123456789ABCDEF"[value >> 4];
        hex += "0123456789ABCDEF"[value & 15];
    }
    return hex;
}

// Decides between dark and white text on a colour. Pure red reaches about 76 and gets white.
bool IsBright(const std::string& rgb) {
    const auto parts = rt::Split(rgb, ',');
    return 0.299 * rt::ToInt(parts[0]) + 0.587 * rt::ToInt(parts[1]) + 0.114 * rt::ToInt(parts[2]) > 150;
}

/// Two colours dress everything that a competition shows; the second table exchanges them.
CsvText CompetitionColours(const World& world, const std::string& name, bool exchanged) {
    CsvText table(
        "gamedata/B/" + name + ".csv",
        "CompId,MatchInfoLevelSide,MatchInfoLevelBg,MatchInfoLevelText,OpeningMatchBg,OpeningMatchText,"
        "OpeningBgMain,OpeningTeamText,OpeningVSBg,OpeningVSText,ScoreBoardTimeBg,ScoreBoardTimeText,"
        "ScoreBoardBgMain,ScoreBoardBar,HeroGoalTimeBg,HeroGoalTimeText,HeroGoalNameBg,HeroGoalNameText,"
        "TransferMain,TransferSecond,Stadium1,Stadium2,Stadium3,Stadium4");
    for (const Competition& competition : world.competitions) {
        const std::string &first = exchanged ? competition.second : competition.first,
                          &second = exchanged ? competition.first : competition.second;
        const std::string main = Hex(first), accent = Hex(second);
        // The stands take the other colour when the main one does not print; that one is used
        // without a test.
        const std::string stands = PrintsStadium(first) ? main : accent;
        const std::string onMain = IsBright(first) ? "14161E" : "FFFFFF",
                          onAccent = IsBright(second) ? "14161E" : "FFFFFF";
        // A text cell has to hold the colour made for the background before it: `onMain` with
        // `main`, `onAccent` with `accent`.
        table.Row(competition.id, accent, main, onMain, accent, onAccent, main, onMain, accent, onAccent,
                  accent, onAccent, main, accent, accent, onAccent, main, onMain, main, accent, stands,
                  stands, accent, stands);
    }
    return table;
}

CsvText Nations(const World& world) {
    CsvText table("gamedata/B/nations.csv",
                  "Id,ContinentalQualifier,ContinentalGroup,ContinentalKnockout,WorldQualifier,"
                  "WorldGroup,WorldKnockout,OlympicQualifier,OlympicGroup,OlympicKnockout");
    for (const Nation& nation : world.nations) {
        table.Start();
        table.Add(nation.id);
        // The stages must be set and stand in the order of the header, nine for each nation.
        for (const Competition* stage : nation.stages) table.Add(stage->id);
        table.End();
    }
    return table;
}

CsvText Cities(const World& world) {
    CsvText table("gamedata/B/city_position.csv", "country,city,latitude,longitude");
    for (const Team& team : world.teams)
        if (!team.IsNation() && !team.mother && team.id != "Club_Reserves_Team")
            table.Row(team.nation, team.city, team.at.latitude, team.at.longitude);
    return table;
}

CsvText Countries(const World& world) {
    CsvText table("country_position.csv", "country,latitude,longitude");
    for (const Nation& nation : world.nations) table.Row(nation.id, nation.at.latitude, nation.at.longitude);
    return table;
}

/// Reserve sides, the nation's own first, then by distance.
std::vector<const Team*> FirstClubs(const World& world, const Nation& nation) {
    auto sides = world.Reserves();
    // The sort is stable, so sides equally far away keep the order of the world and the table does
    // not change between runs.
    std::stable_sort(sides.begin(), sides.end(), [&](const Team* a, const Team* b) {
        const bool isOwn = a->nation == nation.id, isOtherOwn = b->nation == nation.id;
        if (isOwn != isOtherOwn) return isOwn;
        return Distance(a->at, nation.at) < Distance(b->at, nation.at);
    });
    return sides;
}

CsvText NationLeague(const World& world) {
    CsvText table("gamedata/B/nation_league.csv", "Nation,Club1,Club2,Club3");
    for (const Nation& nation : world.nations) {
        const auto clubs = FirstClubs(world, nation);
        // Needs at least three reserve sides in the world.
        table.Row(nation.id, clubs[0]->id, clubs[1]->id, clubs[2]->id);
    }
    return table;
}

CsvText PushNations(const World& world) {
    CsvText table("push_nations.csv",
                  "Country,Nation1,Nation2,Nation3,Nation4,Nation5,Nation6,Nation7,Nation8,Nation9,"
                  "Nation10,Nation11,Club1,Club2");
    // The nation itself is at distance 0 and so normally leads its own row. The world must hold
    // eleven nations and two reserve sides.
    const auto row = [&](const std::string& country, const Nation& seenFrom) {
        std::vector<const Nation*> near;
        for (const Nation& nation : world.nations) near.push_back(&nation);
        std::stable_sort(near.begin(), near.end(), [&](const Nation* a, const Nation* b) {
            return Distance(a->at, seenFrom.at) < Distance(b->at, seenFrom.at);
        });
        const auto clubs = FirstClubs(world, seenFrom);
        table.Start();
        table.Add(country);
        for (int place = 0; place < 11; ++place) table.Add(near[place]->id);
        table.AddAll({clubs[0]->id, clubs[1]->id});
        table.End();
    };
    for (const Nation& nation : world.nations) row(nation.id, nation);
    // Countries without a row of their own are seen from the first nation.
    row("Other", world.nations[0]);
    return table;
}

/// Men's and women's nations side by side, without a header.
CsvText NationChoice(const World& world, const std::string& name) {
    const std::string& first = world.nations[0].id;
    // `CsvText` always begins with a header line, so the first nation takes that place and the
    // loop starts with the second. At least one nation is needed.
    CsvText table(name, first + "," + first);
    for (size_t place = 1; place < world.nations.size(); ++place)
        table.Row(world.nations[place].id, world.nations[place].id);
    return table;
}

CsvText Tiers(const World& world) {
    CsvText table("team_rank_tags1.csv", "Tier,Clubs");
    const auto clubs = world.Clubs();
    const std::vector<std::string> tiers{"L4T4", "L4T3", "L4T2", "L3T3", "L3T2", "L2T3", "L1T3"};
    for (size_t tier = 0; tier < tiers.size(); ++tier) {
        table.Start();
        table.Add(tiers[tier]);
        // Cuts the clubs, in the order of `Clubs()`, into seven runs without gap or overlap.
        // Multiplying before dividing spreads the remainder: 20 clubs are cut at 0, 2, 5, 8, 11,
        // 14, 17 and 20.
        for (size_t place = tier * clubs.size() / tiers.size();
             place < (tier + 1) * clubs.size() / tiers.size(); ++place)
            table.Add(clubs[place]->id);
        table.End();
    }
    table.Start();
    table.Add("SubClub");
    // They stand in when a rotation is used up, in any season: so no reserve sides, who play in no cup
    // abroad.
    for (size_t place = clubs.size() / 2; place < clubs.size(); ++place) table.Add(clubs[place]->id);
    table.End();
    return table;
}

CsvText LeagueRanks(const World& world) {
    CsvText table("league_rank_tags.csv", "League,Rank");
    for (const Competition& competition : world.competitions)
        if (competition.rank) table.Row(competition.id, competition.rank);
    return table;
}

}   // namespace

CsvTexts WriteTeams(const World& world, Texts& texts) {
    // The tables below are built in the order written, as a braced list guarantees, so texts are
    // also added in a fixed order.
    texts.AddNations(world);
    return {
        Clubs(world, texts),
        Competitions(world, texts),
        CompetitionColours(world, "competitions_color", false),
        CompetitionColours(world, "competitions_colorB", true),
        Nations(world),
        Cities(world),
        Countries(world),
        NationLeague(world),
        PushNations(world),
        NationChoice(world, "countries.csv"),
        NationChoice(world, "preset_nations.csv"),
        Tiers(world),
        LeagueRanks(world),
    };
}

}   // namespace content
