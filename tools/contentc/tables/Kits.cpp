#include <algorithm>
#include <cmath>

#include "runtime/core/Text.h"
#include "tools/contentc/tables/Tables.h"

namespace content {
namespace {

constexpr int away = 10000;   // from the id of a home kit to the away kit's

const char* const header =
    "label,coat,shorts,socks,number,skin,shoe,glove,glasses,hair,hairColour,faces,body,head,"
    "sleeves,flag,logo,shoulderLogo,sockLogo,shortsLogo,chestLogo,beardColour";

int Brightness(const std::string& rgb) {
    const auto parts = rt::Split(rgb, ',');
    return (299 * rt::ToInt(parts[0]) + 587 * rt::ToInt(parts[1]) + 114 * rt::ToInt(parts[2])) / 1000;
}

float ColourDistance(const std::string& a, const std::string& b) {
    const auto first = rt::Split(a, ','), second = rt::Split(b, ',');
    float sum = 0;
    for (int i = 0; i < 3; ++i)
        sum += std::pow(static_cast<float>(rt::ToInt(first[i]) - rt::ToInt(second[i])), 2.f);
    return std::sqrt(sum);
}

/// Shirts with a busy pattern carry outlined numbers.
std::string NumberColour(const Kit& kit) {
    const bool isPlain = kit.texture == "jersey_up_white" || kit.texture == "jersey_up_white6" ||
                         kit.texture == "jersey_up_white7" || kit.texture == "jersey_up_white10" ||
                         kit.texture == "jersey_up_white14";
    if (!isPlain) return "black_outline";
    return Brightness(kit.first) > 140 ? "black" : "white";
}

/// A keeper wears what neither team can be mistaken for.
std::string KeeperColour(const Team& team, const Kit& kit) {
    const std::string choices[] = {"250,216,40", "20,130,70",   "244,120,24",
                                   "92,44,140",  "120,190,235", "130,136,146"};
    return *std::max_element(
        std::begin(choices), std::end(choices), [&](const std::string& a, const std::string& b) {
            const auto apart = [&](const std::string& colour) {
                return std::min({ColourDistance(colour, kit.first), ColourDistance(colour, team.home.first),
                                 ColourDistance(colour, kit.second) + 40});
            };
            return apart(a) < apart(b);
        });
}

/// How the players of a nation look: mostly alike, never all.
struct Looks {
    std::vector<std::string> skins;
    bool isWomens;

    std::string SkinOf(int player) const { return "skin_" + skins[player * 5 % skins.size()]; }
    std::string FaceOf(int player) const {
        return std::string(isWomens ? "face/skin_female_" : "face/skin_") + skins[player * 5 % skins.size()];
    }
    std::string HairOf(int player) const {
        const std::vector<std::string> mens{"hair_short", "hair_crop",  "hair_side",  "hair_curly",
                                            "hair_buzz",  "hair_waves", "hair_spikes"};
        const std::vector<std::string> womens{"hair_horsetail", "hair_long", "hair_bun"};
        const auto& hairs = isWomens ? womens : mens;
        return hairs[player * 3 % hairs.size()];
    }
};

Looks LooksOf(const World& world, const Team& team) {
    std::string own = "south";
    for (const Nation& nation : world.nations)
        if (nation.id == team.nation) own = nation.skin;
    const std::string north = "northeuropean", south = "southeuropean", metis = "metis", african = "african",
                      asian = "asian";
    if (own == "north") return {{north, north, north, south, african, metis}, team.isWomens};
    if (own == "asian") return {{asian, asian, asian, asian, asian, metis}, team.isWomens};
    if (own == "african") return {{african, metis, south, metis, african, north}, team.isWomens};
    if (own == "metis") return {{metis, metis, metis, south, metis, african}, team.isWomens};
    return {{south, south, south, north, african, metis}, team.isWomens};
}

void AddPlayer(CsvText& table, const Team& team, const Kit& kit, const Looks& looks, int player) {
    const bool isKeeper = player == 0;
    const std::string keeper = KeeperColour(team, kit);
    const std::string coat = isKeeper ? rt::Format("jersey_up_white|{0}|{1}", keeper, kit.second)
                                      : rt::Format("{0}|{1}|{2}", kit.texture, kit.first, kit.second);
    const std::string number = isKeeper ? (Brightness(keeper) > 140 ? "black" : "white") : NumberColour(kit);
    table.Row(isKeeper ? "keeper" : rt::Format("player {0}", player), coat,
              "down|" + (isKeeper ? keeper : kit.shorts), "sock|" + (isKeeper ? keeper : kit.socks),
              rt::Format("{0}/{1}", number, player + 1), looks.SkinOf(player), "",
              isKeeper ? "warm_glove04" : "", "", looks.HairOf(player), player % 4, looks.FaceOf(player), "",
              "", player % 3 ? "true" : "false", team.IsNation() ? team.nation : "", "", "", "", "",
              team.IsNation() ? "" : team.CrestName(), "");
}

void AddOfficials(CsvText& table) {
    for (const char* coat : {"referee_jersey", "uniform_referee_1", "uniform_referee_2"})
        table.Row("official", std::string(coat) + "|250,216,40|24,24,28", "down|24,24,28", "sock|24,24,28",
                  "black/0", "skin_southeuropean", "", "", "", "hair_short", 0, "face/skin_southeuropean", "",
                  "", "true", "", "", "", "", "", "", "");
}

CsvText KitFile(const World& world, const Team& team, int id, const Kit& kit) {
    CsvText table(rt::Format("teamAvatar/{0}.csv", id), header);
    const Looks looks = LooksOf(world, team);
    for (int player = 0; player < 11; ++player) AddPlayer(table, team, kit, looks, player);
    if (id < away) AddOfficials(table);
    return table;
}

}   // namespace

CsvTexts WriteKits(const World& world) {
    CsvTexts files;
    for (const Team& team : world.teams) {
        files.push_back(KitFile(world, team, team.KitId(), team.home));
        files.push_back(KitFile(world, team, team.KitId() + away, team.away));
    }
    // Vests: the two sides of a training match, and the hero alone.
    const Team& youth = world.TeamOf("Club_Youth_Team");
    const auto vest = [](const char* colour) {
        return Kit{"jersey_up_white", colour, "245,245,245", "24,24,28", "245,245,245"};
    };
    files.push_back(KitFile(world, youth, 998, vest("130,136,146")));
    files.push_back(KitFile(world, youth, 9999, vest("244,120,24")));
    files.push_back(KitFile(world, youth, 9999 + away, vest("28,90,200")));
    return files;
}

}   // namespace content
