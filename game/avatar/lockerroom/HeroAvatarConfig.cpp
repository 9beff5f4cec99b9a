/*
 * Dresses a model as the hero in three steps: the kit is worked out from the coming match, the
 * look is fetched from his saved choices, and both are applied to the model together. A temporary
 * object can do this for any model, and a component does it for its own. What a model wears is
 * also noted in its `AppearanceData`, which the number check later reads to find and redress a
 * team-mate. The ball is chosen apart from this, by match and competition.
 */
#include "game/avatar/lockerroom/HeroAvatarConfig.h"

#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/AppState.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

using PZ::GameDataEffective;

/// The ending of the ball's template that the kind of match asks for; empty leaves it to the hero.
std::string BallOfMatch(const PZ::GameData::Scene& scene, const std::string& competition) {
    using namespace PZ::GameData;
    constexpr std::pair<std::string_view, const char*> nations[] = {{"English", "_england"},
                                                                    {"Spanish", "_spain"},
                                                                    {"Italian", "_italy"},
                                                                    {"French", "_france"},
                                                                    {"German", "_german"}};
    // Builds the full name and compares it: for the kind "Cup", "Comp_EnglishCup" gives
    // "_england". It returns null when no listed nation fits, so callers can also use it as a
    // plain yes or no.
    const auto nationOf = [&](std::string_view kind) -> const char* {
        for (const auto& [nation, ending] : nations)
            if (competition == rt::Format("Comp_{0}{1}", nation, kind)) return ending;
        return nullptr;
    };
    const bool isNew = PZ::ABTest::CompetitionBallNew();
    // The first kind of match that fits decides. With the new balls the endings are dealt out
    // differently, so "_worldcup" here belongs to a league cup and "_leaguecup1" below to a world
    // match.
    if (IsLeagueCupMatch(scene)) return isNew ? "_worldcup" : nationOf("Cup") ? "_leaguecup1" : "_leaguecup2";
    if (IsClubChampionCupMatch(scene)) return isNew ? "_france" : "_championcup";
    if (IsContinentalMatch(scene, true)) return "_continental";
    if (IsWorldMatch(scene, true)) return isNew ? "_leaguecup1" : "_worldcup";
    return !isNew && nationOf("LeagueA") ? nationOf("LeagueA") : "";
}

}   // namespace

void HeroAvatarConfig::ApplyToHero(rt::Object& player, bool inMatch, int heroReplacedCoatAvatarId,
                                   int heroReplacedCoatNumber, bool withGlove, bool useMatchCompression) {
    // A look from the collection goes on as it is and skips the saved choices, except when the
    // heroine plays.
    if (const auto* collected = AvatarManager::CurrentCollectionPlayerAppearance();
        collected && !PlaysHeroine())
        return PlayerAppearanceTool::ApplyAllInfo(
            player, TeamAvatarHelper::GetTeamKitPathInfo(heroReplacedCoatAvatarId), *collected, inMatch, {},
            true, useMatchCompression);
    HeroAvatarConfig config;   // of no scene
    // These must be set before `Init`, which dresses the model at once.
    config.femaleHero = PlaysHeroine();
    config.replaceCoatAvatarId = heroReplacedCoatAvatarId;
    config.replaceCoatNumber = heroReplacedCoatNumber;
    config.Init(player, inMatch, withGlove, useMatchCompression);
}

bool HeroAvatarConfig::PlaysHeroine() {
    const GameDataEffective& match = GameDataEffective::Now();
    // The club is tested for null before it is asked. A women's club is not enough: the saved look
    // for the road must be female too.
    return match.InInstance && match.MyClub && match.MyClub->IsWomens() &&
           AvatarManager::Instance().GetMyAppearance(true).IsFemale();
}

std::string HeroAvatarConfig::PlayingHeroName() {
    return PlaysHeroine() ? PZ::GameData::InstanceHeroName() : PZ::GameData::HeroName();
}

void HeroAvatarConfig::Init(rt::Object& p, bool inMatch, bool withGlove, bool useMatchCompression) {
    player = p;
    init = true;
    DeSerilize(inMatch, withGlove, useMatchCompression);
}

void HeroAvatarConfig::DeSerilize(bool inMatch, bool withGlove, bool useMatchCompression) {
    // The kit comes first, because `RefreshPlayer` applies the stored `currentKitInfo`. The note
    // of his look and the female flag are also set before the model is dressed.
    Changekit();
    const PlayerAppearancePathInfo look = AvatarManager::Instance().GetMyAppearance(femaleHero);
    if (auto* worn = player->Get<AppearanceData>()) worn->AppearanceInfo = look;
    PlayerAppearanceTool::GetPlayerRenders(*player).female = look.IsFemale();
    RefreshPlayer(inMatch, withGlove, useMatchCompression);   // also sets his height, build and hair colours
}

void HeroAvatarConfig::Changekit() {
    const GameDataEffective& match = GameDataEffective::Now();
    int team = match.MyTeamAvatarId;
    // Away kits lie one interval above the home kits, so in the locker room he is shown in the
    // home kit. A replacement given by the caller comes after this and is taken as it is, even if
    // it is an away kit.
    if (IsInLockerRoom() && TeamAvatarHelper::IsAwayAvatarId(team)) team -= TeamAvatarHelper::AVATAR_INTERVAL;
    if (replaceCoatAvatarId != -1) team = replaceCoatAvatarId;
    currentKitInfo = TeamAvatarHelper::GetTeamKitPathInfo(team);
    TeamAvatarHelper::ApplyNationNumber(
        currentKitInfo, team, replaceCoatNumber != -1 ? replaceCoatNumber : match.GetMyCoatNumber());
    if (auto* worn = player->Get<AppearanceData>()) worn->KitInfo = currentKitInfo;
    currentKitInfo.SleeveType = AvatarManager::Instance().GetMySleeveType(femaleHero);
    const std::string name = PZ::GameData::HeroName();
    // His own name goes on the shirt only once it differs from the default; the heroine and daily
    // challenges keep whatever name the kit brought.
    if (name != PZ::GameData::DefaultName && !femaleHero && !match.DailyChallenge)
        currentKitInfo.PlayerName = name;
}

bool& HeroAvatarConfig::LowpolyHair() {
    static rt::Static<bool> isWanted;
    return *isWanted;
}

void HeroAvatarConfig::RefreshPlayer(bool inMatch, bool withGlove, bool useMatchCompression) {
    // The locker room overrides the caller's choice: the match form appears there only when both
    // the developer switch and the debug display are on.
    if (IsInLockerRoom()) inMatch = LowpolyHair() && PZ::AppState::Instance().ShowDebugInfo;
    PlayerAppearanceTool::ApplyAllInfo(*player, currentKitInfo,
                                       AvatarManager::Instance().GetMyAppearance(femaleHero), inMatch, {},
                                       withGlove, useMatchCompression);
}

void HeroAvatarConfig::RefreshPlayerByClub(const PZ::GameData::Club& club) {
    currentKitInfo = TeamAvatarHelper::GetTeamKitPathInfo(club.AvatarId);
    RefreshPlayer();
}

PlayerAppearancePathInfo HeroAvatarConfig::ConvertAvatarDataToInfo(AvatarMap data, bool instance) {
    const AvatarManager& items = AvatarManager::Instance();
    // These two are overwritten even if the candidate brings his own. The map is a copy, so the
    // caller's data stays as it was.
    for (const Srv::AvatarParts part : {Srv::glasses, Srv::glove})
        data[part] = AvatarSave::GetAvatarID(part, instance);
    if (data.contains(Srv::beard)) {
        const BeardInfo& beard = items.ByIdOrFirst<BeardInfo>(data[Srv::beard]);
        // The beard found may not be the one asked for, so its id is written back, and the colours
        // are taken from its own lists because the candidate's might not be among them.
        data[Srv::beard] = beard.Id;
        data[Srv::beardcolor_index] = beard.FirstOf(beard.BeardColorIndexes);
        data[Srv::beardcolor1_index] = beard.FirstOf(beard.BeardColorIndexes1);
        data[Srv::beardcolor2_index] = beard.FirstOf(beard.BeardColorIndexes2);
    }
    return items.AppearanceOf(data);
}

// Collects the numbers on all coats, remembers the first team-mate who clashes, and redresses only
// him. Empty places, and players without a noted kit or a coat number, are passed over.
void HeroAvatarConfig::FixCoatNumberUnique(std::span<rt::Object* const> players, int coatNumber, bool inMatch,
                                           bool useMatchCompression) {
    if (coatNumber == -1) coatNumber = GameDataEffective::Now().GetMyCoatNumber();
    std::vector<int> numbers;
    rt::Object* clashing = nullptr;
    for (rt::Object* player : players) {
        const auto* worn = player ? player->Get<AppearanceData>() : nullptr;
        if (!worn || worn->KitInfo.CoatNumberPath.empty()) continue;
        numbers.push_back(TeamAvatarHelper::GetNumberByCoatPath(worn->KitInfo.CoatNumberPath));
        const auto* info = player->GetBelow<PZ::PlayerInfo>(true);
        // The hero's own shirt must not count as a clash; a player without `PlayerInfo` is taken
        // for a team-mate.
        if (!clashing && numbers.back() == coatNumber && !(info && info->IsHero)) clashing = player;
    }
    if (!clashing) return;
    // All worn numbers are in the list, including the clashing one, so the result is new to the
    // team: with 10, 1, 2, 10 and 4 it is 3.
    int free = 1;
    while (std::ranges::count(numbers, free) > 0) ++free;
    // Coat numbers stop at 99; beyond that the clash is left as it is.
    if (free > 99) return;

    AppearanceData& worn = *clashing->Get<AppearanceData>();
    for (std::vector<std::string>* digits : {&worn.KitInfo.CoatNumberPath, &worn.KitInfo.ShortsNumberPath}) {
        if (digits->empty()) continue;
        // The folder is taken from the old first digit, so the new digits keep the same style, and
        // it must be read before the list is cleared. Number 12 then becomes two pictures, 1.png
        // and 2.png, in that folder.
        const std::string folder = digits->front().substr(0, digits->front().rfind('/') + 1);
        digits->clear();
        for (const char digit : rt::ToText(free)) digits->push_back(folder + digit + ".png");
    }
    // Dresses him again from the noted kit and look, since changing the paths alone does not alter
    // the model.
    PlayerAppearanceTool::ApplyAllInfo(*clashing, worn.KitInfo, worn.AppearanceInfo, inMatch, {}, true,
                                       useMatchCompression);
}

std::shared_ptr<rt::Template> HeroAvatarConfig::GetCompetitionBall(bool /*noDefault*/) {
    const GameDataEffective& match = GameDataEffective::Now();
    const auto* competition = match.Scene ? PZ::GameData::GetCompetitionByScene(*match.Scene) : nullptr;
    const std::string id = competition ? competition->Id : "";
    const auto isCup = [&id](std::string_view name) { return id.find(name) != std::string::npos; };

    // The ending is settled in steps, and a later step overrides an earlier one: the kind of
    // match, the hero's own ball if that gave nothing, the three cups found by a part of the
    // competition's id, and at last the World Cup stadium or a match between players.
    std::string ending = match.Scene ? BallOfMatch(*match.Scene, id) : "";
    // The hero's ball is named by its id without an underscore, so an id of 5 would load "ball5",
    // while a competition loads a name like "ball_england".
    if (ending.empty()) ending = rt::ToText(AvatarManager::Instance().GetMyBallInfo(false).Id);
    if (ending == "21001") ending = "_continental";
    if (isCup("EuropeanCup"))
        ending = "_europeancup";
    else if (isCup("AmericanCup"))
        ending = "_americacup";
    else if (isCup("OlympicGames"))
        ending = "_olympic";
    if (CurrentStadium().isWorldCups || match.InPvP) ending = "_worldcup2026";
    return LoadBall(ending);
}

std::shared_ptr<rt::Template> HeroAvatarConfig::LoadBall(std::string_view ending) {
    // The parameter is left open so that the same code takes both the text ending and the
    // `PlainBall` id.
    const auto load = [](auto name) {
        return Common::ResourcesManager::Instance().LoadPrefab(
            rt::Format("Assets/GameData/GameItem/ball{0}", name));
    };
    const auto wanted = load(ending);
    return wanted ? wanted : load(AvatarIds::PlainBall);
}
