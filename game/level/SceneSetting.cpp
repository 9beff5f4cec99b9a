/*
 * Picks the stadium scene for a level and, with it, the light, rain or snow, grass and colours.
 * ChooseStadium takes a first name from the match mode, lets MoveToClub replace it with the home
 * side's ground, swaps a few names, hands the result to SetWeather and last checks that the assets
 * are there. Name, colours and the developers' override share one static record, so the colour
 * getters give what the latest choice left in it. GetStadiumbyLevel therefore has to run before
 * they are read for a new match.
 */
#include "game/level/SceneSetting.h"

#include <algorithm>
#include <array>

#include "game/foundation/Extentions.h"
#include "game/foundation/data/Csv.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/Weather.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/Stadium.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/ground/ClimateController.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

using PZ::GameData::Club;
using PZ::GameData::Stadium;
using ColorSet = std::array<rt::Color, 4>;

constexpr std::string_view trainingGround = "city_training";
constexpr std::array<std::string_view, 4> PvPStadiums = {"s2", "s3", "s1_new", "worldcup_2026"};
constexpr std::array<std::string_view, 3> StadiumNames = {"s2", "s3", "s3_rain"};
constexpr std::array PvPClimateGrass = {1, 3, 4};

constexpr rt::Color blueGrey = rt::Color::Hex(0x405B84), white = rt::Color::Hex(0xFFFFFF);
constexpr ColorSet defaultS2StadiumColors = {rt::Color::Hex(0xB9B9B9), rt::Color::Hex(0x59B1BC), white,
                                             blueGrey};
constexpr ColorSet defaultS3StadiumColors = {white, rt::Color::Hex(0xA19084), rt::Color::Hex(0xDBDBDB),
                                             blueGrey};
constexpr ColorSet defaultS1NewStadiumColors = {white, rt::Color::Hex(0x88C6FF), white, blueGrey};
constexpr ColorSet defaultWorldCup2026StadiumColors = {white, rt::Color::Hex(0x3374B2), white,
                                                       rt::Color::Hex(0xCA4343)};

struct Chosen {
    std::string name{trainingGround};
    std::vector<rt::Color> colors;
    std::string developers;
};
rt::Static<Chosen> chosenStadium;

/// As the scene table counts them; 0 = drawn at random.
struct Day {
    int climate = 0;
    int grass = 0;
};

struct Weather {
    StadiumStatus::Status light;
    ClimateController::Climate fall = ClimateController::Climate::None;
    int grass = 0;   // 0: the match's own
};
// Climate number n is row n - 1, so the order must match the scene table: 4 is rain under clouds,
// 7 snow at night. Random draws in SetWeather take only the first three rows, which are dry.
constexpr Weather weathers[] = {{StadiumStatus::Day},
                                {StadiumStatus::Cloudy},
                                {StadiumStatus::Night},
                                {StadiumStatus::Cloudy, ClimateController::Climate::Rain, 4},
                                {StadiumStatus::Cloudy, ClimateController::Climate::Snow, 5},
                                {StadiumStatus::Night, ClimateController::Climate::Rain, 4},
                                {StadiumStatus::Night, ClimateController::Climate::Snow, 5}};
static_assert(std::size(weathers) == PZ::GameData::weatherCount, "its number stands in Weather.h");

bool Snows(const Day& day) {
    return day.climate >= 1 && day.climate <= std::ssize(weathers) &&
           weathers[day.climate - 1].fall == ClimateController::Climate::Snow;
}

auto DrawOne(const auto& list) {
    return list[static_cast<size_t>(rt::Random::Shared().Int(0, static_cast<int>(list.size())))];
}

const ColorSet& DefaultColorsOf(std::string_view stadium) {
    if (stadium == "s2") return defaultS2StadiumColors;
    if (stadium == "s1_new") return defaultS1NewStadiumColors;
    return stadium == "worldcup_2026" ? defaultWorldCup2026StadiumColors : defaultS3StadiumColors;
}

/// First or second colour of a kit's shirts; none without its table.
std::optional<rt::Color> ShirtColor(int kit, bool isSecond) {
    const std::string file = Common::Util::FileName("teamAvatar/{0}.csv", kit);
    if (!Common::Util::IsCsvExist(file)) return std::nullopt;
    const auto rows = Common::Util::ReadCsv(file, false);
    if (rows.size() < 3 || rows[2].size() < 2) return std::nullopt;
    const auto parts = rt::Split(rows[2][1], '|');   // pattern, then one or two colours
    if (parts.size() < 2) return std::nullopt;
    // The second colour needs three parts: "x|255,0,0|0,0,255" gives blue for it, while
    // "x|255,0,0" gives red for both.
    const auto rgb = Common::Extentions::ToVector3(parts[isSecond && parts.size() == 3 ? 2 : 1], ',');
    if (!rgb) return std::nullopt;
    return rt::Color{rgb->x / 255, rgb->y / 255, rgb->z / 255};
}

/// A colour that the table leaves open comes from a kit, unless that is too dark for a stadium.
rt::Color FillOpenColor(const Club& club, size_t place, const ColorSet& defaults) {
    // -1, or a place beyond the club's list, means the stadium's default. 1 and 2 are the first
    // and second colour of the club's kit, 3 and 4 those of the kit AVATAR_INTERVAL further on.
    const int source = place < club.StadiumColorConfigs.size() ? club.StadiumColorConfigs[place] : -1;
    const rt::Color usual = defaults[place % defaults.size()];
    if (source == -1) return usual;
    // Starts as black, so that a source outside 1 to 4 fails the brightness test below instead of
    // counting as a missing kit table.
    std::optional<rt::Color> color = rt::Color{0, 0, 0, 0};
    if (source >= 1 && source <= 4)
        color = ShirtColor(club.AvatarId + (source > 2 ? PZ::GameDataEffective::AVATAR_INTERVAL : 0),
                           source % 2 == 0);
    if (!color) return usual;
    // The brightest channel decides: 61 of 255 is 0.2392 and passes, 60 is 0.2353 and fails.
    if (std::max({color->r, color->g, color->b}) >= 0.239f) return *color;
    // The last place turns blue-grey here even where its default is another colour, as at
    // worldcup_2026.
    return place + 1 == club.StadiumColors.size() ? blueGrey : usual;
}

// A neutral scene takes its competition's colours if there are any, otherwise the club's are
// copied. All zeroes, alpha included, mark an open place, so opaque black stays black.
std::vector<rt::Color> ColorsOf(const Club& club, const PZ::GameData::Scene& scene,
                                std::string_view stadium) {
    std::vector<rt::Color> colors;
    const auto* competition = scene.IsNeutral == 1 ? PZ::GameData::GetCompetitionByScene(scene) : nullptr;
    if (competition) colors = PZ::GameData::GetCompetitionStadiumColor(competition->Id, false);
    if (colors.empty()) colors.assign(club.StadiumColors.begin(), club.StadiumColors.end());
    for (size_t place = 0; place < colors.size(); ++place)
        if (colors[place] == rt::Color{0, 0, 0, 0})
            colors[place] = FillOpenColor(club, place, DefaultColorsOf(stadium));
    return colors;
}

// The order decides when several flags hold: daily challenge and minigame win over PvP, PvP over
// training. Other levels change ground after every three: 0 to 2 give s2, 3 to 5 s3, 6 to 8
// s3_rain, 9 s2 again. Negative levels count as 0.
std::string StadiumOfMode(int level, const PZ::GameDataEffective& match) {
    if (match.DailyChallenge || match.Minigame) return match.Scene->StadiumType;
    if (match.RealPvP && match.InPvP) return "worldcup_2026";
    if (match.InPvP) return std::string(DrawOne(PvPStadiums));
    if (PZ::GameData::IsTraining(level)) return std::string(trainingGround);
    return std::string(StadiumNames[static_cast<size_t>(std::max(level, 0) / 3) % StadiumNames.size()]);
}

/// The home side's ground takes the place of the mode's, in its colours, and snow falls only where it can.
void MoveToClub(const PZ::GameDataEffective& match, std::string& stadium, Day& day) {
    // The caller has made sure that Scene is set. Each early return below leaves stadium, day and
    // the stored colours as they were.
    const PZ::GameData::Scene& scene = *match.Scene;
    const Club* club = scene.IsHome ? match.GetMyClub() : match.OppoClub;
    if (!club || !PZ::ABTest::StadiumRuleNew() || match.InPvP) return;
    if (stadium == trainingGround && scene.StadiumType != trainingGround) return;
    if (!Stadium::Named(club->ActuallyHomeStadium()).isClubs && !Stadium::Named(scene.StadiumType).isClubs)
        return;
    if (!match.DailyChallenge && !match.Minigame) stadium = club->ActuallyHomeStadium();
    // Comes last and so wins: the club's ground stays only where the scene names none.
    if (!scene.StadiumType.empty()) stadium = scene.StadiumType;
    // Climate 7 becomes 3, still night, and 5 becomes 1. Grass 0 makes SetWeather draw it anew.
    if (!club->Snow && Snows(day)) day = {weathers[day.climate - 1].light == StadiumStatus::Night ? 3 : 1, 0};
    chosenStadium->colors = ColorsOf(*club, scene, stadium);
}

void SetWeather(std::string_view stadium, Day day, const PZ::GameDataEffective& match) {
    if (day.climate < 1 || day.climate > std::ssize(weathers)) day.climate = rt::Random::Shared().Int(1, 4);
    if (day.grass < 1 || day.grass > 3) day.grass = rt::Random::Shared().Int(1, 4);
    if (match.InPvP) {
        // Seeded with the duel's id, so the same duel gets the same weather wherever it is worked
        // out. The braces fix the order of the picks, climate first.
        rt::Random chance(static_cast<uint64_t>(match.DuelId));
        day = {chance.Pick(PvPClimateGrass), chance.Pick(PvPClimateGrass)};
    }

    auto [light, fall, grass] = weathers[day.climate - 1];
    if (grass != 0) day.grass = grass;
    if (std::ranges::count(PZ::GameData::TrainingStadiums, stadium) > 0) {
        const Stadium& ground = Stadium::Named(stadium);
        // A training ground keeps its own light and grass whatever the day; its weather counts
        // from 1, like a climate. The day's rain or snow stays unless the ground is a rainy one.
        light = weathers[ground.weather - 1].light;
        if (ground.isRainy) fall = ClimateController::Climate::Rain;
        day.grass = 2;
    }
    StadiumStatus::SetTargetStatus(light);
    ClimateController::SetClimate(fall);
    StadiumStatus::SetGrassIndex(day.grass);
}

std::string ChooseStadium(int level) {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    if (!match.Scene) return std::string(trainingGround);
    std::string stadium = StadiumOfMode(level, match);
    Day day{match.Scene->Climate, match.Scene->Grass};
    MoveToClub(match, stadium, day);
    if (stadium == "s3_rain") stadium = "s3";
    if (match.DailyTraining || (PZ::GameData::IsTrainingStar(level) && PZ::ABTest::TrainingStarBeach()))
        stadium = "beach_ingame";
    if (stadium == "s1") stadium = "s2";
    SetWeather(stadium, day, match);

    // Checked after the weather is set, so a replacement ground keeps the weather worked out for
    // the wanted one.
    if (stadium == trainingGround ||
        Common::ResourcesManager::Instance().CheckAssetIsReady(ScenePath::Stadiums + stadium))
        return stadium;
    return match.Minigame ? std::string(trainingGround) : "s2";   // its pack has not come yet
}

rt::Color CustomColor(size_t place) {
    // A place has its meaning only in a full set of four; a list of another length gives
    // blue-grey.
    return chosenStadium->colors.size() == 4 ? chosenStadium->colors[place] : blueGrey;
}

}   // namespace

std::string SceneSetting::GetStadiumbyLevel(int level) {
    const std::string& wanted = StadiumOverride();
    // An override goes straight into the name, past ChooseStadium, so weather and colours stay as
    // they were.
    currentStadiumName() = wanted.empty() || wanted == "Default" ? ChooseStadium(level) : wanted;
    return ScenePath::Stadiums + currentStadiumName();
}

std::string& SceneSetting::currentStadiumName() {
    return chosenStadium->name;
}
std::vector<rt::Color>& SceneSetting::CustomStadiumColors() {
    return chosenStadium->colors;
}
std::string& SceneSetting::StadiumOverride() {
    return chosenStadium->developers;
}
rt::Color SceneSetting::CustomChairColor() {
    return CustomColor(3);
}
rt::Color SceneSetting::CustomChairColor1() {
    return CustomColor(1);
}
