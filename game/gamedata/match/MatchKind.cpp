/*
 * Classifies scenes by match type and works out the competition, the player's club and the
 * opponent of a scene. An opponent starts as the club at the scene's place in the competition,
 * then passes through NationalOpponent or ClubOpponent, which swap a club that should not be met.
 * Substitutes come from Replacement, which walks the related matches of the season so that they
 * get different clubs. Range tests rely on the order of MatchType, and streaks on scene ids that
 * follow the list. Looking up a national competition can write to the save.
 */
#include "game/gamedata/match/MatchKind.h"

#include <algorithm>

#include "game/foundation/Util.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

using enum MatchType;

bool IsOneOf(MatchType type, std::initializer_list<MatchType> types) {
    return std::find(types.begin(), types.end(), type) != types.end();
}

/// Asked for by id, a scene of the mode.
template <class Answer>
bool OfScene(int sceneId, const MatchMode& mode, Answer answer) {
    // An id without a scene answers false to whatever is asked, so outside PvP it is neither a
    // formal match nor a training.
    const Scene* scene = GetSceneById(sceneId, mode);
    return scene && answer(*scene);
}

/// A star training takes the competition of the national match that it prepares.
const Scene& MatchPreparedBy(const Scene& scene, const MatchMode& mode) {
    if (scene.MatchType != training_star) return scene;
    const auto isReal = [&](const Scene* match) {
        return match && match->MatchType != training_star && IsNationalMatch(*match, mode);
    };
    // The scene with the next id is preferred; the season is searched only when that one is no
    // real national match. With no hit the training itself comes back, so the result may be a
    // reference to the argument.
    const Scene* next = GetSceneById(scene.Id + 1, mode);
    if (isReal(next)) return *next;
    for (const Scene* match : GetScenesBySeason(scene.SeasonId))
        if (isReal(match)) return *match;
    return scene;
}

const Competition* NationalCompetition(const Scene& scene, const MatchMode& mode) {
    const std::string nationality = PlayerSetting::Nationality();
    const auto find = [](std::string_view id) -> const Nation* {
        for (const Nation& nation : Loaded().Nations)
            if (nation.Id == id) return &nation;
        return nullptr;
    };
    const Nation* nation = find(nationality);
    if (!nation) {   // before he has chosen one, none is missing
        if (!nationality.empty()) rt::Log::Warning("Nation {0} not found!", nationality);
        nation = find("England");
    }
    if (!nation) return nullptr;
    // A nation without a competition for this match type falls back on the youth team's, and
    // returns before anything is written to the save.
    const auto competitions = nation->CompetitionIds.find(MatchPreparedBy(scene, mode).MatchType);
    if (competitions == nation->CompetitionIds.end()) {
        const Club* youth = GetYonthTeam();
        return youth ? GetCompetitionById(youth->CompId) : nullptr;
    }
    // Kept in the save, so that other features meet the same competition.
    GameProgress::SetNationalCompetitionRand(Common::Util::RandomGet(scene.SeasonId, 10));
    const auto& ids = competitions->second;
    // A negative saved number counts as 0, and the remainder wraps the rest into the list: 7 with
    // three ids picks index 1.
    const int pick = std::max(GameProgress::NationalCompetitionRand(), 0);
    return GetCompetitionById(ids[pick % ids.size()]);
}

// Needs both the running test and the season's id in the saved list. Entries that are not numbers
// are passed over: in "3,x,5" season 5 is still found.
bool InChampionCupLevel2(int seasonId) {
    if (!ABTest::ClubChampionCupLevel2()) return false;
    for (const auto& season : rt::Split(EasySave::GetString(saveKey::clubChampionCupLevel2Season, ""), ',')) {
        int id;
        if (Common::IntUS::TryParse(season, id) && id == seasonId) return true;
    }
    return false;
}

const Competition* ClubCompetition(const Scene& scene) {
    const Club* club = GetSeasonClub(scene.SeasonId, false);
    std::string id;
    // From the second season on, a club with a mother club plays in the mother club's competition;
    // otherwise its own counts.
    if (club) id = scene.SeasonId > 1 && !club->MotherClubId.empty() ? club->MotherClubCompId : club->CompId;
    // Logged without returning, because a friendly below gets its competition without needing a
    // league.
    if (id.empty())
        rt::Log::Error("scene:{0} ,season:{1} ,PlanIndex:{2}  Competion is Empty", scene.Id, scene.SeasonId,
                       0);

    const Competition* league = GetCompetitionById(id);
    if (scene.MatchType == friendly_match) return GetCompetitionById("Comp_FriendlyMatch");
    if (IsLeagueCupType(scene.MatchType))
        return league ? GetCompetitionById(league->LeagueCupCompetitionId) : nullptr;
    if (IsClubChampionCupType(scene.MatchType)) {
        if (!league) return nullptr;
        return GetCompetitionById(league->ChampionCupCompetitionId +
                                  (InChampionCupLevel2(scene.SeasonId) ? "2" : ""));
    }
    return league;
}

/// The club at a place of the competition; the first for a place beyond its end.
std::string ClubAt(const Competition& competition, int place, const Scene& scene) {
    // An empty id means that there are no clubs at all. GetOppoClubByScene rules this out before
    // it asks.
    if (competition.Clubs.empty()) return {};
    if (place >= 0 && place < static_cast<int>(competition.Clubs.size())) return competition.Clubs[place];
    rt::Log::Error("Scene {0} ClubOrderId {1} Illegal!", scene.Id, place);
    return competition.Clubs[0];
}

/// Who stands in when a scene names an opponent who cannot play it.
class Replacement {
public:
    using SameGroup = bool (*)(MatchType, MatchType);

    // Keeps references to the competition and the scene and pointers into the list of scenes, so
    // all of them must outlive the object. The group keeps the list's order, on which the handing
    // out in Find depends.
    Replacement(const Competition& competition, const std::vector<Scene>& scenes, const Scene& scene,
                SameGroup sameGroup)
        : competition(competition), scene(scene) {
        for (const Scene& other : scenes)
            if (other.SeasonId == scene.SeasonId && sameGroup(other.MatchType, scene.MatchType))
                group.push_back(&other);
    }

    bool IsFirstOfGroup() const { return !group.empty() && group[0]->Id == scene.Id; }

    /// Place of a club that nobody in the group has met and that fits; -1 when there is none. The first one
    /// goes to the group's first match that needs one, the next to the next.
    template <class Fits>
    int Find(Fits fits) const {
        const auto fitsAt = [&](int place) {
            const Club* club = GetClubById(ClubAt(competition, place, scene));
            return club && fits(*club);
        };
        const int size = static_cast<int>(competition.Clubs.size());
        int place = -1;
        for (const Scene* match : group) {
            // A match whose planned club fits keeps it and uses up no place. The asking scene
            // takes a place even if its planned club would fit, since the caller has already
            // decided to replace it.
            if (match->Id != scene.Id && fitsAt(match->ClubOrderId)) continue;
            // The place runs on from match to match and is never reset, so no two of them get the
            // same one. Places that the group's schedule names are skipped. Say three matches plan
            // 1, 4 and 6, only 4 and 6 do not fit, and 2 and 3 are free: the second match gets 2,
            // the third gets 3.
            do ++place;
            while (place < size && (std::ranges::count(group, place, &Scene::ClubOrderId) || !fitsAt(place)));
            if (place >= size) return -1;
            if (match->Id == scene.Id) return place;
        }
        // Reached when the asking scene is not in the group.
        return -1;
    }

private:
    const Competition& competition;
    const Scene& scene;
    std::vector<const Scene*> group;
};

/// Great Britain plays with England's men and women: neither meets the other.
bool IsOneTeam(const Club& club, const Club& other) {
    const auto players = [](const Club& team) {
        return team.Nation == "United_Kingdom" ? std::string_view("England") : team.Nation;
    };
    return players(club) == players(other);
}

// Two checks run in order. The first match of a world cup or olympic group avoids a team from the
// player's continent; after that, the player's own team is replaced wherever it turns up. The
// second check looks at the outcome of the first, so opponent and oppo must change together.
std::string NationalOpponent(std::string oppo, const Scene& scene, bool instance,
                             const Competition& competition) {
    const std::string nation = instance ? PlayerSetting::InstanceNationality() : PlayerSetting::Nationality();
    const Club* own = GetNationalTeam(nation, instance);
    if (!own) return oppo;
    const Replacement others(competition, instance ? GetInstanceScenes() : GetScenes(), scene,
                             IsSameNationMatch);

    const Club* opponent = GetClubById(oppo);
    const bool isWorldGroup = IsWorldCupGroupMatch(scene) || IsOlympicGroupMatch(scene);
    if (isWorldGroup && opponent && opponent->Continent == own->Continent && others.IsFirstOfGroup()) {
        const int place = others.Find([&](const Club& club) { return club.Continent != own->Continent; });
        if (place >= 1)   // a search that ends at place 0 changes nothing
            opponent = GetClubById(oppo = competition.Clubs[place]);
    }
    if (!opponent || !IsOneTeam(*opponent, *own)) return oppo;
    const int place = others.Find([&](const Club& club) { return !IsOneTeam(club, *own); });
    if (place >= 0) return competition.Clubs[place];
    rt::Log::Error("Scene {0} Nation {1} has no displacement!", scene.Id, nation);
    // Taking the last club needs a competition that has clubs, which GetOppoClubByScene has
    // checked.
    return competition.Clubs.back();
}

std::string ClubOpponent(std::string oppo, const Scene& scene, const Competition& competition,
                         const MatchMode& mode) {
    const Club* opponent = GetClubById(oppo);
    const Club* mine = MySeasonClub();
    // In the group stage the player does not meet a club of his own nation if another can be
    // found. The displaced club is left out of the search because it is the one that steps in
    // below when the plan names the player's own club; offering it here could bring it up twice.
    if (IsClubChampionCupGroupMatch(scene) && opponent && mine && opponent->Nation == mine->Nation) {
        const Replacement others(competition, GetScenes(), scene, IsSameChampionMatch);
        const int place = others.Find([&](const Club& club) {
            return club.Nation != mine->Nation && club.Id != DisplacedSeasonChampionCupClubId();
        });
        if (place >= 1) oppo = competition.Clubs[place];
    }
    // A training keeps the planned club even if it is the player's own, so this comes before the
    // ids are compared.
    if (IsTraining(scene.Id, mode)) return oppo;
    const Club* own = GetMyClubByScene(scene, mode);
    if (!own || own->Id != oppo) return oppo;
    // No league match meets the displaced place, so it may be the player's own. A friendly can.
    if (IsFriendlyMatch(scene) && DisplacedSeasonClubId() == oppo) return competition.Clubs.back();
    // The cup and the other matches each have their own displaced club, so the kind of match
    // selects which one steps in.
    return IsClubChampionCupMatch(scene) ? DisplacedSeasonChampionCupClubId() : DisplacedSeasonClubId();
}

const std::vector<CompetitionColor>& Colors(bool bVariant) {
    // Plan B gives the second table to everybody, the variant test only where the caller asks for
    // it.
    const bool useB = ABTest::CompetitionColorPlanB() || (ABTest::CompetitionColorVariant() && bVariant);
    return useB ? Loaded().CompetitionsColorB : Loaded().CompetitionsColor;
}

const CompetitionColor* ColorsOf(std::string_view compId, bool bVariant) {
    for (const CompetitionColor& colors : Colors(bVariant))
        if (colors.CompId == compId) return &colors;
    rt::Log::Error("Competition {0} has no colours", compId);
    return nullptr;
}

/// Scenes of the season before this one, latest first, as long as `counts` accepts them.
template <class Counts>
int CountBack(const Scene& scene, Counts counts) {
    // Relies on ids that run from 1 in list order, so that a scene sits at index Id - 1. For scene
    // 5 the walk starts at index 3, which is scene 4; for scene 1 it starts at -1 and the count is
    // 0. An id beyond the list starts from the last scene. A change of season ends the walk before
    // `counts` is asked.
    const auto& scenes = GetScenes();
    int count = 0;
    for (int place = std::min(scene.Id - 1, static_cast<int>(scenes.size())) - 1; place >= 0;
         --place, ++count)
        if (scenes[place].SeasonId != scene.SeasonId || !counts(scenes[place])) break;
    return count;
}

}   // namespace

bool IsFormalMatch(const Scene& scene) {
    return !IsTrainingType(scene.MatchType);
}
bool IsFormalMatch(int sceneId, const MatchMode& mode) {
    // In PvP the answer is yes without a lookup, so the id need not name a scene.
    return mode.InPvP || OfScene(sceneId, mode, [](const Scene& scene) { return IsFormalMatch(scene); });
}
bool IsTraining(int sceneId, const MatchMode& mode) {
    if (mode.DailyLevels()) return false;
    return OfScene(sceneId, mode, [](const Scene& scene) { return IsTrainingType(scene.MatchType); });
}
bool IsTrial(int sceneId, const MatchMode& mode) {
    return OfScene(sceneId, mode, [](const Scene& scene) { return scene.MatchType == trial; });
}
bool IsRecruit(int sceneId, const MatchMode& mode) {
    return OfScene(sceneId, mode, [](const Scene& scene) {
        return IsOneOf(scene.MatchType, {training, trial});
    });
}
bool NeedOfficial(int sceneId, const MatchMode& mode) {
    // Trials are named separately, so they have a referee even where IsTrainingType counts them as
    // training.
    return IsFormalMatch(sceneId, mode) || IsTrial(sceneId, mode);
}
bool IsFriendlyMatch(const Scene& scene) {
    return scene.MatchType == friendly_match;
}
bool IsLeagueCupMatch(const Scene& scene) {
    return IsLeagueCupType(scene.MatchType);
}
bool IsClubChampionCupMatch(const Scene& scene) {
    return IsClubChampionCupType(scene.MatchType);
}
bool IsCupMatch(int sceneId, const MatchMode& mode) {
    // The range follows the order of MatchType, so a value inserted between these two becomes a
    // cup match without a change here.
    return OfScene(sceneId, mode,
                   [](const Scene& scene) { return Between(scene.MatchType, league_cup, world_cup_final); });
}
bool IsContinentalMatch(const Scene& scene, bool includeQualifier) {
    // Only the lower end moves: the range begins at the qualifiers or at the group stage. The
    // world and olympic tests below work alike.
    return Between(scene.MatchType, includeQualifier ? continental_cup_qualifier : continental_cup_group,
                   continental_cup_knockout_final);
}
bool IsWorldMatch(const Scene& scene, bool includeQualifier) {
    return Between(scene.MatchType, includeQualifier ? world_cup_qualifier : world_cup_group,
                   world_cup_final);
}
bool IsOlympicMatch(const Scene& scene, bool includeQualifier) {
    return Between(scene.MatchType, includeQualifier ? olympic_games_qualifier : olympic_games_group,
                   olympic_games_knockout_final);
}
bool IsOlympicGroupMatch(const Scene& scene) {
    return Between(scene.MatchType, olympic_games_group, olympic_games_group_promoted);
}
bool IsWorldCupGroupMatch(const Scene& scene) {
    return Between(scene.MatchType, world_cup_group, world_cup_group_promoted);
}
bool IsClubChampionCupGroupMatch(const Scene& scene) {
    return Between(scene.MatchType, club_champion_cup_group, club_champion_cup_group_promoted);
}
bool IsCupFinal(const Scene& scene) {
    // Each final is a single value at the end of its own cup, so they are listed one by one and a
    // new cup has to be added by hand.
    return IsOneOf(
        scene.MatchType,
        {league_cup_final, club_champion_cup_knockout_final, continental_cup_knockout_final, world_cup_final,
         olympic_games_knockout_final, youth_world_cup_final, youth_continental_cup_knockout_final});
}
bool IsQualifier(const Scene& scene) {
    return Between(scene.MatchType, continental_cup_qualifier, continental_cup_qualifier_promoted) ||
           Between(scene.MatchType, world_cup_qualifier, world_cup_qualifier_promoted) ||
           Between(scene.MatchType, olympic_games_qualifier, olympic_games_qualifier_promoted);
}
bool Isknockout(const Scene& scene) {
    // Semi-final and final of the youth world cup are not in the set.
    return Between(scene.MatchType, club_champion_cup_knockout, club_champion_cup_knockout_final) ||
           Between(scene.MatchType, continental_cup_knockout, continental_cup_knockout_final) ||
           Between(scene.MatchType, world_cup_knockout, world_cup_final) ||
           Between(scene.MatchType, olympic_games_knockout, olympic_games_knockout_final) ||
           scene.MatchType == youth_world_cup_knockout ||
           Between(scene.MatchType, youth_continental_cup_knockout, youth_continental_cup_knockout_final);
}
bool IsKeeperLevel(int levelId) {
    return levelId >= 31000 && levelId <= 31999;
}

bool IsTrainingStaduim(int sceneId, const MatchMode& mode) {
    if (mode.InPvP) return false;
    // Either the type or the ground is enough: a league match on the "beach" ground counts too.
    return OfScene(sceneId, mode, [](const Scene& scene) {
        return IsTrainingType(scene.MatchType) ||
               std::find(std::begin(TrainingStadiums), std::end(TrainingStadiums), scene.StadiumType) !=
                   std::end(TrainingStadiums);
    });
}

bool IsNationalMatch(const Scene& scene, const MatchMode& mode) {
    if (mode.InPvP) return true;
    // Judged by the match that is found from this id, not by the scene's own type, which is how a
    // training inherits the answer. When none is found, the scene is not national.
    const Scene* match = GetNextNonTrainingScene(scene.Id, mode);
    return match && IsNationalType(match->MatchType);
}

bool IsSameChampionMatch(MatchType type1, MatchType type2) {
    const auto isGroup = [](MatchType type) {
        return IsOneOf(type, {club_champion_cup_group, club_champion_cup_group_promoted});
    };
    // This decides which matches ClubOpponent hands substitutes to together. The two group types
    // count as one; any other type goes only with itself.
    return type1 == type2 || (isGroup(type1) && isGroup(type2));
}

bool IsSameNationMatch(MatchType type1, MatchType type2) {
    const auto isWorldGroup = [](MatchType type) {
        return IsOneOf(type, {world_cup_group, world_cup_group_promoted});
    };
    const auto both = [&](MatchType first, MatchType last) {
        return Between(type1, first, last) && Between(type2, first, last);
    };
    // Decides the same for NationalOpponent. A world cup knockout match and the final belong
    // together, a world cup group match and a knockout match do not. Types that are not listed
    // still match themselves.
    return type1 == type2 || (isWorldGroup(type1) && isWorldGroup(type2)) ||
           both(continental_cup_knockout, continental_cup_knockout_final) ||
           both(world_cup_knockout, world_cup_final) ||
           both(olympic_games_group, olympic_games_group_promoted) ||
           both(olympic_games_knockout, olympic_games_knockout_final);
}

const Competition* GetCompetitionByScene(const Scene& scene, const MatchMode& mode) {
    // A competition named by the scene wins in every mode. Without one, daily training takes the
    // youth team's, and other scenes are split into national and club. The national path stores
    // its draw in the save, so this is more than a lookup.
    if (!scene.CompId.empty()) return GetCompetitionById(scene.CompId);
    if (mode.DailyTraining) {
        const Club* youth = GetYonthTeam();
        return youth ? GetCompetitionById(youth->CompId) : nullptr;
    }
    return IsNationalMatch(scene, mode) ? NationalCompetition(scene, mode) : ClubCompetition(scene);
}

const Club* GetMyClubByScene(const Scene& scene, const MatchMode& mode) {
    const auto nation = [] { return GetNationalTeam(PlayerSetting::Nationality(), false); };
    // MyClubOrderId is either one of three special values, answered here without a competition, or
    // a place in the competition's list of clubs, resolved below.
    switch (scene.MyClubOrderId) {
        case Scene::DefaultNationalTeam:
            return nation();
        case Scene::DefaultClub:
            return GetSeasonClub(scene.SeasonId, false);
        case Scene::Default:
            return IsNationalMatch(scene, mode) ? nation() : GetSeasonClub(scene.SeasonId, false);
    }
    const Competition* competition = GetCompetitionByScene(scene, mode);
    return competition ? GetClubById(ClubAt(*competition, scene.MyClubOrderId, scene)) : nullptr;
}

const Club* GetOppoClubByScene(const Scene& scene, bool instance, const MatchMode& mode) {
    const Competition* competition = GetCompetitionByScene(scene, mode);
    if (!competition || competition->Clubs.empty()) return nullptr;
    const std::string oppo = ClubAt(*competition, scene.ClubOrderId, scene);
    // On the champion road the opponent is a national team whatever the scene's type says.
    const bool isNational = instance || IsNationalMatch(scene, mode);
    return GetClubById(isNational ? NationalOpponent(oppo, scene, instance, *competition)
                                  : ClubOpponent(oppo, scene, *competition, mode));
}

const Club* GetOppoClubByLegendaryMatch(int id, int matchIndex, const Club& myClub) {
    const LegendarySeason* season = GetLegendarySeasonById(id);
    const LegendaryCompetition* competition =
        season ? GetLegendaryCompetition(season->CompId, myClub.Id) : nullptr;
    // A negative index must stop here, since it becomes an unsigned number below.
    if (!competition || matchIndex < 0) return nullptr;
    const auto& schedule = competition->Schedules;
    // Looks at the given match and the one after it, no further: if match 2 names no club, match 3
    // decides, and if that is blank too, the result is null.
    for (size_t match = matchIndex; match < schedule.size() && match <= static_cast<size_t>(matchIndex) + 1;
         ++match)
        if (!schedule[match].Club.empty()) return GetClubById(schedule[match].Club);
    return nullptr;
}

const LegendarySeason* GetLegendarySeasonById(int id) {
    for (const LegendarySeason& season : Loaded().LegendarySeasons)
        if (season.Id == id) return &season;
    return nullptr;
}

const LegendaryCompetition* GetLegendaryCompetition(std::string_view compId, std::string_view clubId) {
    for (const LegendaryCompetition& competition : Loaded().LegendaryCompetitions)
        if (competition.CompId == compId && competition.ClubId == clubId) return &competition;
    return nullptr;
}

int NextLegendarySeasonId(int id) {
    const auto isOfClubs = [](const LegendarySeason& season) {
        return season.Type == LegendaryType::ChampionLeague;
    };
    const auto& all = Loaded().LegendarySeasons;
    const LegendarySeason* current = GetLegendarySeasonById(id);
    std::vector<int> same, other;
    // With an unknown id there is no current season, so all of them land in `other` and the draw
    // is made from the whole table.
    for (const LegendarySeason& season : all)
        (current && isOfClubs(season) == isOfClubs(*current) ? same : other).push_back(season.Id);
    if (!other.empty()) return rt::Random::Shared().Pick(other);   // also when the id is unknown
    const auto place = std::find(same.begin(), same.end(), id);
    // Happens only with an empty table; the id is then handed back unchanged.
    if (place == same.end()) return id;
    // With a single kind in the table the seasons go round in its order: of 4, 7 and 9, the one
    // after 9 is 4.
    return place + 1 == same.end() ? same.front() : *(place + 1);
}

rt::Color GetCompetitionColorById(std::string_view compId, eCompetitionColor type, bool bVariant) {
    const CompetitionColor* colors = ColorsOf(compId, bVariant);
    return colors && type < eCompetitionColor::Count ? colors->Colors[static_cast<size_t>(type)]
                                                     : rt::Color{0, 0, 0};
}

std::vector<rt::Color> GetCompetitionStadiumColor(std::string_view compId, bool bVariant) {
    const CompetitionColor* colors = ColorsOf(compId, bVariant);
    return colors ? colors->StadiumColors : std::vector<rt::Color>();
}

int GetSceneWinCombo(const Scene& scene, std::optional<bool> isHome) {
    // When a side is asked for, a match on the other side ends the run and is not skipped: after a
    // home win, an away win and a home win, the home combo is 1.
    return CountBack(scene, [&](const Scene& match) {
        return match.MyScore > match.OppoScore && (!isHome || match.IsHome == *isHome);
    });
}
int GetSceneLoseCombo(const Scene& scene) {
    // A draw ends this run, while it prolongs the unbeaten one below.
    return CountBack(scene, [](const Scene& match) { return match.MyScore < match.OppoScore; });
}
int GetSceneUnbeatenCombo(const Scene& scene) {
    return CountBack(scene, [](const Scene& match) { return match.MyScore >= match.OppoScore; });
}

int GetRecentWinLose(const Scene& scene, int recentN, bool win) {
    int seen = 0, count = 0;
    // The returned length is ignored, because the walk passes over wins, draws and losses alike
    // and the tally is kept here. With recentN 3 and a win, a draw and a win before this scene,
    // asking for wins gives 2.
    CountBack(scene, [&](const Scene& match) {
        if (seen++ >= recentN) return false;
        count += win ? match.MyScore > match.OppoScore : match.MyScore < match.OppoScore;
        return true;
    });
    return count;
}

int GetSeasonRemainRound(const Scene& scene) {
    const auto& scenes = GetScenes();
    int count = 0;
    // Index Id is the scene after this one, so the current match is not counted. Other kinds of
    // match are stepped over, and the next season ends the loop.
    for (size_t place = std::max(scene.Id, 0);
         place < scenes.size() && scenes[place].SeasonId == scene.SeasonId; ++place)
        count += scenes[place].MatchType == league;
    return count;
}

const std::vector<PlotString>& GetPlotStringsByType(PlotStringType type) {
    // Static, because a reference to it is returned for types without strings.
    static const std::vector<PlotString> none;
    const auto found = Loaded().PlotStrings.find(type);
    return found == Loaded().PlotStrings.end() ? none : found->second;
}

std::vector<const Celebration*> GetCelebrationsByType(std::string_view type) {
    std::vector<const Celebration*> found;
    for (const Celebration& celebration : Loaded().Celebrations)
        if (celebration.Type == type) found.push_back(&celebration);
    return found;
}

std::vector<const Celebration*> GetCelebrationsByNewType(CelebrationNewType type) {
    std::vector<const Celebration*> found;
    for (const Celebration& celebration : Loaded().Celebrations) {
        const auto& types = celebration.NewType;
        // One celebration can carry several new types. Those marked "notready" are held back here,
        // whereas GetCelebrationsByType returns them if asked for that type.
        if (celebration.Type != "notready" && std::find(types.begin(), types.end(), type) != types.end())
            found.push_back(&celebration);
    }
    return found;
}

}   // namespace PZ::GameData
