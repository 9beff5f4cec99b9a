/*
 * Fills a window with one season's goals, stars and assists, and builds a row of its shirts and
 * trophies. Two template stands, one for shirts and one for trophies, are copied into the same row
 * for each entry. Shirts go in first, then the trophies of the scenes already played, sorted by
 * priority. Centring must come last, because it measures the entries that are in the row by then.
 */
#include "game/career/awards/Win_SeasonStats.h"

#include <algorithm>
#include <optional>

#include "game/career/map/Titles.h"
#include "game/career/map/UI_TourStand.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/ui/controls/Optional.h"

namespace {

using PZ::GameData::MatchType;

// Gathered for the whole season before any stand is made, so that the trophies can be sorted
// first.
struct StripTrophy {
    std::string shape;
    int priority;                                             // lower comes first
    const PZ::GameData::Competition* competition = nullptr;   // whose ribbons it wears; a prize has none
};

StripTrophy PrizeOnStrip(const std::string& word) {
    // Any word containing "goldenglobe" gets 1, other prizes 2. Both thus stand after the world
    // cup's 0 and before the continental cups' 3 and 4. The word "goldenglobe" becomes the shape
    // "trophy_goldenglobe".
    return {"trophy_" + word, word.find("goldenglobe") != word.npos ? 1 : 2};
}

std::optional<StripTrophy> TeamTrophyOnStrip(const PZ::GameData::Scene& scene) {
    // Tested before the rank, so these two youth finals count whatever SeasonRank says. They share
    // the league's shape and priority.
    if (scene.MatchType == MatchType::youth_world_cup_final ||
        scene.MatchType == MatchType::youth_continental_cup_knockout_final)
        return StripTrophy{"trophy_league", 10};
    // All other kinds need first place; without it the scene adds nothing to the strip.
    if (scene.SeasonRank != 1) return {};
    switch (scene.MatchType) {
        case MatchType::world_cup_final:
            return StripTrophy{"trophy_worldcup", 0};
        case MatchType::continental_cup_knockout_final:
            return StripTrophy{"trophy_continentalcup", scene.CompId == "Comp_YouthAsianCup" ? 4 : 3};
        case MatchType::club_champion_cup_knockout_final:
            return StripTrophy{"trophy_championcup", 5};
        case MatchType::league:
            return StripTrophy{"trophy_league", 10};
        case MatchType::league_cup_final:
            return StripTrophy{"trophy_leaguecup", 16};
        default:
            return {};
    }
}

/// Seasons without targets had the rule of the stars, and got the globe with their last match.
bool HoldsGoldenGlobe(int seasonId, const std::vector<const PZ::GameData::Scene*>& played) {
    // A season with no match played has no globe, and back() further down needs at least one
    // element.
    if (played.empty()) return false;
    if (PZ::SeasonAwardManager::IsActivated(seasonId))
        return PlayerSeasonDataSave::HasSeasonTrophy(seasonId,
                                                     static_cast<int>(MatchType::prize_goldenglobe));
    // The last scene played must have an id divisible by 20: 40 passes, 39 does not. This relies
    // on the scenes being in order of play.
    return played.back()->Id % 20 == 0 && PZ::GameData::HasGoldenGlobeNew(seasonId);
}

UI_TourStand& AddToStrip(const UI_TourStand& origin, rt::Object& strip) {
    rt::Object& entry = origin.Owner().Copy(strip);
    // The copy is switched on explicitly, so the template itself can stay hidden. The caller then
    // gives the returned stand its shirt or trophy.
    entry.SetActive(true);
    entry.Get<UI_TourStand>()->Show(UI_TourStand::State::Won);
    return *entry.Get<UI_TourStand>();
}

}   // namespace

void Win_SeasonStats::Describe(rt::Fields<Win_SeasonStats>& saved) {
    saved("title", &Win_SeasonStats::title);
    saved("closeBtn", &Win_SeasonStats::closeBtn);
    saved("continueBtn", &Win_SeasonStats::continueBtn);
    saved("playBtn", &Win_SeasonStats::playBtn);
    saved("content", &Win_SeasonStats::content);
    saved("suit", &Win_SeasonStats::suit);
    saved("trophy", &Win_SeasonStats::trophy);
    saved("goal", &Win_SeasonStats::goal);
    saved("star", &Win_SeasonStats::star);
    saved("assist", &Win_SeasonStats::assist);
}

void Win_SeasonStats::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const int seasonId = ParameterAs<int>(parameter);
    title->SetParam({seasonId});
    for (const auto& button : {closeBtn, continueBtn, playBtn}) CloseOnClick(button);
    // The action is looked up at the tap and not now, so the opener can still set it after the
    // window has opened. The same button also closes the window.
    playBtn->Clicked.Add({this, [this] { playAction(); }});
    // Exactly one of the two shows: play for the current season, continue for any other.
    ui::Show(playBtn, seasonId == GameProgress::SeasonID());
    ui::Show(continueBtn, seasonId != GameProgress::SeasonID());

    goal->SetText(std::to_string(PZ::Utils::GetSeasonHeroGoalRecordCount(seasonId)));
    star->SetText(std::to_string(PZ::Utils::GetSeasonStarRecordCount(seasonId)));
    assist->SetText(std::to_string(PZ::Utils::GetSeasonHeroAssistRecordCount(seasonId)));
    // An unknown season id only leaves out the shirts; the trophies are still looked up by the id.
    if (const PZ::GameData::Season* season = PZ::GameData::GetSeasonById(seasonId)) ShowShirts(*season);
    ShowTrophies(seasonId);
    CentreStrip();
    EventLog::LogEvent("season_stats_show");
}

void Win_SeasonStats::ShowShirts(const PZ::GameData::Season& season) {
    const PZ::GameData::Club* club = nullptr;
    // Club before country, each only if it was chosen for this season, so the strip gets none, one
    // or two shirts.
    if (GameProgress::HasChosenSeasonClub(season.Id))
        RefreshSuit(season, PZ::GameDataEffective::GetSeasonLastHomeAvatarIds(season.Id, club).first,
                    PlayerSeasonDataSave::GetClubNumberInSeason(season.Id));
    if (PlayerSeasonDataSave::HasChosenNationNumberInSeason(season.Id))
        RefreshSuit(season, PZ::GameData::GetNationalTeam(PlayerSetting::Nationality(), false)->AvatarId,
                    PlayerSeasonDataSave::GetNationNumberInSeason(season.Id));
}

void Win_SeasonStats::RefreshSuit(const PZ::GameData::Season& season, int teamAvatarId, int number) {
    // Zero means that no number is stored. It is replaced before the captain test, so that the
    // test sees the number that will be on the shirt.
    if (number == 0) number = PZ::GameDataEffective::WornNumber(false);
    const bool isCaptain = number == season.LegendaryNumber ||
                           EasySave::GetInt(saveKey::isClubCaptainS + std::to_string(season.Id), 0) == 1;
    AddToStrip(*suit, content->Owner()).ShowShirt(teamAvatarId, number, isCaptain);
}

void Win_SeasonStats::ShowTrophies(int seasonId) {
    auto played = PZ::GameData::GetScenesBySeason(seasonId);
    // Progress is the id of the scene to play next: at 45, scene 44 is the last one kept.
    std::erase_if(played,
                  [](const PZ::GameData::Scene* scene) { return scene->Id >= GameProgress::RawProgress(); });
    std::vector<StripTrophy> won;
    for (const PZ::GameData::Scene* scene : played) {
        // A prize has the id right after its match: for scene 19 the question is whether 20 is
        // one. If so, the scene adds that prize and is not asked for a team trophy.
        if (PZ::GameData::HavePrize(scene->Id + 1)) {
            won.push_back(PrizeOnStrip(Titles::PrizeAfter(scene->Id)));
        } else if (auto one = TeamTrophyOnStrip(*scene)) {
            // Set for team trophies only, so prizes keep a null competition and get no ribbons
            // below.
            one->competition = PZ::GameData::GetCompetitionByScene(*scene, {});
            won.push_back(*one);
        }
    }
    if (HoldsGoldenGlobe(seasonId, played)) won.push_back(PrizeOnStrip("goldenglobe"));

    // Stable, so trophies of equal priority, such as two of 10, stay in order of play. The globe
    // was appended last but moves forward with its 1.
    std::ranges::stable_sort(won, {}, &StripTrophy::priority);
    for (const StripTrophy& one : won) {
        UI_TourStand& stand = AddToStrip(*trophy, content->Owner());
        stand.ShowTrophy(one.shape);
        if (one.competition) stand.TieRibbons(one.competition->Id);
    }
}

/// One that is wider than its window scrolls.
void Win_SeasonStats::CentreStrip() {
    constexpr float targetWidth = 930, scrollMargin = 80;
    // Starts one spacing below zero because there is one gap fewer than entries: three of 200 with
    // spacing 10 give -10 + 3 * 210 = 620.
    float totalWidth = -content->spacing;
    for (const rt::Object* entry : content->Owner().Children())
        totalWidth += rt::UiBox::Of(*entry).Size().x + content->spacing;
    // Both ends get the same padding. A row of 620 gets (930 - 620) / 2 = 155 on each side; from
    // 930 on it is the fixed margin of 80.
    content->padding.x = content->padding.width =
        totalWidth < targetWidth ? (targetWidth - totalWidth) / 2 : scrollMargin;
    rt::Layout::Changed(content->Owner());
}
