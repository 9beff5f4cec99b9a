// The shirts that the hero wore in a season, and its trophies.

#include <algorithm>
#include <ranges>

#include "game/career/WindowID.h"
#include "game/career/awards/Win_SeasonAwardProgress.h"
#include "game/career/awards/Win_SeasonStats.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/map/Titles.h"
#include "game/career/map/UI_TourPitch.h"
#include "game/career/map/UI_TourPoint.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"

namespace {

using PZ::GameData::MatchType;

/// The final that a trophy on the pitch stands for.
MatchType KeyOfTrophy(std::string_view name) {
    // Both youth world cup names lead to one key, so a pitch can hold just one of the two;
    // PlaceTrophy logs the second as a duplicate. Names are matched with their case, and one that
    // isn't listed is taken for the league's trophy.
    static const std::map<std::string_view, MatchType> keys = {
        {"trophy_worldcup", MatchType::world_cup_final},
        {"trophy_olympic", MatchType::olympic_games_knockout_final},
        {"trophy_youthcontinentalcup", MatchType::youth_continental_cup_knockout_final},
        {"trophy_leaguecup", MatchType::league_cup_final},
        {"trophy_championcup", MatchType::club_champion_cup_knockout_final},
        {"trophy_youthworldcup", MatchType::youth_world_cup_final},
        {"trophy_u17worldcup", MatchType::youth_world_cup_final},
        {"trophy_continentalcup", MatchType::continental_cup_knockout_final},
        {"trophy_goldenglobe", MatchType::prize},
        {"trophy_bestyoungplayer", MatchType::prize}};
    return keys.contains(name) ? keys.at(name) : MatchType::league;
}

/// The trophy that a match is played for.
std::optional<MatchType> TrophyKeyOf(const PZ::GameData::Scene& scene) {
    // Asked first, so that a prize goes before the match's own cup. HavePrize is given the id
    // after the scene: if it says yes to 41, scene 40 yields prize, even when scene 40 is a final.
    if (PZ::GameData::HavePrize(scene.Id + 1)) return MatchType::prize;
    const auto competition = [&] {
        const PZ::GameData::Competition* found = PZ::GameData::GetCompetitionByScene(scene, {});
        return found ? found->Id : "";
    };
    switch (scene.MatchType) {
        case MatchType::league:
            // A league scene yields a key at SeasonRank 1 and at no other rank, so the other
            // league matches of a season leave the stand alone.
            return scene.SeasonRank == 1 ? std::optional(scene.MatchType) : std::nullopt;
        case MatchType::continental_cup_knockout_final:
            // The youth cup comes under the same match type as the senior one, so the competition
            // has to tell them apart. Without this the youth trophy's stand, which has its own
            // key, would not be found.
            return competition() == "Comp_YouthAsianCup" ? MatchType::youth_continental_cup_knockout_final
                                                         : scene.MatchType;
        case MatchType::world_cup_final:
            return competition() == "Comp_U17WorldCup" || competition() == "Comp_U20WorldCup"
                       ? MatchType::youth_world_cup_final
                       : scene.MatchType;
        case MatchType::league_cup_final:
        case MatchType::club_champion_cup_knockout_final:
        case MatchType::olympic_games_knockout_final:
        case MatchType::youth_world_cup_final:
        case MatchType::youth_continental_cup_knockout_final:
            return scene.MatchType;
        default:
            return std::nullopt;
    }
}

// A saved number of 0 counts as none noted for that season, and the hero's present number takes
// its place.
int WornNumber(int ofSeason, bool national) {
    return ofSeason != 0 ? ofSeason : PZ::GameDataEffective::WornNumber(national);
}

}   // namespace

// The result goes to ShowTrophy as it stands, so the mixed case of these names matters. It is also
// independent of KeyOfTrophy: the key picks the stand on the pitch, this name picks what the stand
// shows. A competition that isn't listed gives an empty string, not an error.
std::string UI_TourPitch::TrophyRuleNewDict(std::string_view competitionId) {
    // clang-format off
    static const std::map<std::string_view, const char*> names = {
        {"Comp_GermanLeagueA", "trophy_germanleague"}, {"Comp_EnglishLeagueA", "trophy_englishleague"},
        {"Comp_FrenchLeagueA", "trophy_frenchleague"}, {"Comp_SpanishLeagueA", "trophy_spanishleague"},
        {"Comp_ItalianLeagueA", "trophy_italianleague"}, {"Comp_BrazilLeagueA", "trophy_BrazilianLeague"},
        {"Comp_DutchLeagueA", "trophy_dutchleague"}, {"Comp_PortugueseLeagueA", "trophy_PortugueseLeague"},
        {"Comp_ReserveLeague", "trophy_leaguecup"},
        {"Comp_EnglishCup", "trophy_EnglandCup"}, {"Comp_ItalianCup", "trophy_ItalianCup"},
        {"Comp_FrenchCup", "trophy_FrenchCup"}, {"Comp_SpanishCup", "trophy_SpanishCup"},
        {"Comp_GermanCup", "trophy_GermanCup"}, {"Comp_BrazilCup", "trophy_BrazilCup"},
        {"Comp_AsianChampionshipCup", "trophy_AsianChampions"},
        {"Comp_SouthAmericanChampionshipCup", "trophy_SouthAmericaCup"},
        {"Comp_EuropeanCupA", "trophy_EuropeanCup"}, {"Comp_AmericanCupA", "trophy_AmericaCup"},
        {"Comp_AmericanGoldCupA", "trophy_AmericanGoldCup"}, {"Comp_AsianCupA", "trophy_AsianCup"},
        {"Comp_AfricanCupA", "trophy_AfricanCup"}, {"Comp_U17WorldCup", "trophy_u17WorldCup"},
        {"Comp_U20WorldCup", "trophy_youthWorldCup"}, {"Comp_OlympicGamesA", "trophy_OlympicGold"},
        {"Comp_EuropeanChampionshipCup2", "trophy_EUnationsleague"},
        {"Comp_SouthAmericanChampionshipCup2", "trophy_SouthAmericaCup2"},
        {"Comp_AfricanChampionshipCup2", "trophy_AfricaConfederation"}};
    // clang-format on
    return names.contains(competitionId) ? names.at(competitionId) : "";
}

// Hides both shirts, then shows again those whose team is chosen for this season, so nothing stays
// behind from the season shown before. An unknown SeasonId returns early and leaves the stands as
// they are.
void UI_TourPitch::RefreshSuit(bool animate) {
    const PZ::GameData::Season* season = PZ::GameData::GetSeasonById(SeasonId);
    if (!season) return;
    const auto dress = [&](UI_TourStand& stand, int kit, int number, int legendary, const char* key) {
        // Captain by either of two ways: the number equals the season's legendary one, or the save
        // holds 1 under the key with the season's id appended, so that season 3 reads the key
        // ending in "3".
        const bool isCaptain =
            number == legendary || EasySave::GetInt(key + std::to_string(SeasonId), 0) == 1;
        stand.Show(UI_TourStand::State::Won);
        // ShowShirt has to stay on the left of the &&: it dresses the stand even when animate is
        // false. The shirt drops if ShowShirt returns true and an animation is wanted.
        if (stand.ShowShirt(kit, number, isCaptain) && animate) stand.Drop();
    };
    if (suit) suit->Show(UI_TourStand::State::Hidden);
    if (suit && GameProgress::HasChosenSeasonClub(SeasonId)) {
        const PZ::GameData::Club* club = nullptr;
        dress(*suit, PZ::GameDataEffective::GetSeasonLastHomeAvatarIds(SeasonId, club).first,
              WornNumber(PlayerSeasonDataSave::GetClubNumberInSeason(SeasonId), false),
              season->LegendaryNumber, saveKey::isClubCaptainS);
    }
    if (suitNational) suitNational->Show(UI_TourStand::State::Hidden);
    const PZ::GameData::Club* nation = PZ::GameData::GetNationalTeam(PlayerSetting::Nationality(), false);
    if (suitNational && nation && PlayerSeasonDataSave::HasChosenNationNumberInSeason(SeasonId))
        dress(*suitNational, nation->AvatarId,
              WornNumber(PlayerSeasonDataSave::GetNationNumberInSeason(SeasonId), true),
              season->LegendaryNationNumber, saveKey::isNationalCaptainS);
}

const rt::Object* UI_TourPitch::TrophyTemplate(std::string_view name) const {
    const auto found =
        std::ranges::find_if(props.trophies, [name](const auto& one) { return one->Name() == name; });
    return found == props.trophies.end() ? nullptr : found->Get();
}

// Makes one stand per key, in the order in which the trophies are listed. Golden globe and golden
// boot are left out here because RefreshSeasonAwardTrophy makes them under keys of their own. The
// scale is capped, so 1.3 becomes 1 while 0.8 stays.
void UI_TourPitch::PlaceTrophy(const std::string& name, rt::Vec2 place, float scale) {
    const MatchType key = KeyOfTrophy(name);
    if (trophies.contains(key)) return rt::Log::Error("Duplicate trophy {0}", name);
    const rt::Object* origin = TrophyTemplate(name);
    if (!origin || name == "trophy_goldenglobe" || name == "trophy_goldenboot") return;
    trophies[key] = PlaceHonour(*origin, place, std::min(scale, 1.f));
}

/// A shirt or a trophy of the team.
UI_TourStand* UI_TourPitch::PlaceHonour(const rt::Object& origin, rt::Vec2 place, float scale) {
    auto* stand = PlaceSundry(origin, place, scale).Get<UI_TourStand>();
    // ArrangeHonours moves the box, but searches from this place. Keeping the two apart lets it
    // run again without the stands drifting further at each call.
    stand->listed = place;
    stand->button->SetInteractable(PZ::ABTest::LevelTourSeasonStats());
    stand->button->Clicked.Add(this, &UI_TourPitch::OpenSeasonStats);
    return stand;
}

void UI_TourPitch::OpenSeasonStats() {
    auto* window = Common::ViewManager::Instance().OpenWindow<Win_SeasonStats>(
        Common::WindowID::Win_SeasonStats, {.parameter = SeasonId});
    // Besides a window that didn't open, this catches a pitch without points, for which the clamp
    // below would get an upper bound of -1, under its lower bound.
    if (!window || PointCount() == 0) return;
    // The index of the point to play, counted from the season's first scene. With first scene 21
    // and 10 points, progress 25 gives 4; progress 40 gives 19, clamped to 9, the last point; a
    // season still ahead gives a negative number, clamped to 0.
    const int next = GameProgress::Progress() - PZ::GameData::GetScenesBySeason(SeasonId).front()->Id;
    window->playAction = {GetPoint(std::clamp(next, 0, PointCount() - 1)), &UI_TourPoint::OnLevelButtonClick};
}

// Hides all trophies, then lets the season's scenes show theirs, and last the two awards. The
// awards come from the save and SeasonAwardManager rather than from a match.
void UI_TourPitch::RefreshTrophy() {
    constexpr float SeasonAwardTrophyX = 466.79474f;
    for (const auto& [key, stand] : trophies) stand->Show(UI_TourStand::State::Hidden);
    const std::vector<const PZ::GameData::Scene*> scenes = PZ::GameData::GetScenesBySeason(SeasonId);
    for (const PZ::GameData::Scene* scene : scenes)
        if (const auto key = TrophyKeyOf(*scene)) ShowTrophyOf(*scene, *key);

    RefreshSeasonAwardTrophy(MatchType::prize_goldenglobe, "trophy_goldenglobe", -SeasonAwardTrophyX);
    RefreshSeasonAwardTrophy(MatchType::prize_goldenboot, "trophy_goldenboot", SeasonAwardTrophyX);
    // Without an active season award the golden globe is tied to the season's last scene instead.
    // This has to follow RefreshSeasonAwardTrophy, which makes the stand if need be and then hides
    // it; in the other order the globe would vanish again.
    if (!scenes.empty() && !PZ::SeasonAwardManager::IsActivated(SeasonId) &&
        PZ::GameData::HasGoldenGlobeNew(SeasonId))
        ShowTrophyOf(*scenes.back(), MatchType::prize_goldenglobe);
}

// Fills the stand, moves its listed height to that of the scene's point, and decides whether it is
// won and whether it drops. Nothing happens if the pitch has no stand for the key.
void UI_TourPitch::ShowTrophyOf(const PZ::GameData::Scene& scene, MatchType key) {
    const bool isPrize = key == MatchType::prize || key == MatchType::prize_goldenglobe;
    if (!trophies.contains(key) || (!isPrize && scene.SeasonRank == 0)) return;   // a final that is lost
    UI_TourStand& stand = *trophies[key];
    // The scene's distance from the season's first one serves as the point's index, which relies
    // on the ids of a season following one another: scene 27 in a season from 21 is point 6.
    stand.listed.y = PointY(scene.Id - PZ::GameData::GetScenesBySeason(SeasonId).front()->Id);
    if (isPrize) {
        stand.ShowTrophy("trophy_" + Titles::PrizeAfter(scene.Id));
        if (!PZ::GameData::HavePrize(scene.Id + 1) && scene.Id < GameProgress::Progress())
            TimelinePrizeRecord::RecordPrized(scene.Id);
    } else {
        const PZ::GameData::Competition* competition = PZ::GameData::GetCompetitionByScene(scene, {});
        stand.ShowTrophy(competition ? TrophyRuleNewDict(competition->Id) : "");
        if (competition) stand.TieRibbons(competition->Id);
    }
    const bool isWon = scene.Id < GameProgress::RawProgress();
    stand.Show(isWon ? UI_TourStand::State::Won : UI_TourStand::State::NotYet);
    if (!isWon) return;

    const int type = static_cast<int>(key);
    // Two ways lead to a drop: the trophy wasn't in the save yet and is claimed now, or it was
    // there and a drop is still pending. Any other call returns here, so that a mere refresh
    // doesn't repeat the drop.
    if (!PlayerSeasonDataSave::HasSeasonTrophy(SeasonId, type))
        PlayerSeasonDataSave::ClaimSeasonTrophy(SeasonId, type);
    else if (!PZ::SeasonAwardManager::TakePendingTrophyDrop(SeasonId, type))
        return;
    pendingDrops.push_back(key);
    MapFeatures::Now().honours.saveTrophyTime(SeasonId, type);
}

/// While the season's award runs they stand there from the start, and a tap shows how near they are.
void UI_TourPitch::RefreshSeasonAwardTrophy(MatchType key, const char* name, float x) {
    // The stand is made at the first call and kept, so the click handler is added once. It reads
    // SeasonId at the tap, not now, and therefore follows the pitch when that changes season.
    if (!trophies.contains(key)) {
        const rt::Object* origin = TrophyTemplate(name);
        if (!origin) return;
        trophies[key] = PlaceSundry(*origin, {x, awardY}, SundryScale(0.8f)).Get<UI_TourStand>();
        trophies[key]->listed = {x, awardY};
        trophies[key]->button->Clicked.Add(rt::Delegate<>(this, [this] {
            Win_SeasonAwardProgress::Open(SeasonId, Win_SeasonAwardProgress::SourceTourPitch);
        }));
    }
    UI_TourStand& stand = *trophies[key];
    const bool isActivated = PZ::SeasonAwardManager::IsActivated(SeasonId);
    stand.button->SetInteractable(isActivated);
    if (!isActivated) return stand.Show(UI_TourStand::State::Hidden);

    const int type = static_cast<int>(key);
    // Won is what the save says; unlike ShowTrophyOf, this method claims nothing itself. It queues
    // a drop if SeasonAwardManager has one pending for a trophy already won.
    const bool isWon = PlayerSeasonDataSave::HasSeasonTrophy(SeasonId, type);
    stand.ShowTrophy(name);
    stand.Show(isWon ? UI_TourStand::State::Won : UI_TourStand::State::NotYet);
    if (!isWon || !PZ::SeasonAwardManager::TakePendingTrophyDrop(SeasonId, type)) return;
    pendingDrops.push_back(key);
    MapFeatures::Now().honours.saveTrophyTime(SeasonId, type);
}

/// Each beside the road, near the place where it is listed, and none below the map's entries. Those that are
/// there from the season's start choose first, so that they stay: the cups, then what the whole season wins.
void UI_TourPitch::ArrangeHonours() {
    // The room has to be rebuilt first, since the loop below adds the honours to it. Stands left
    // from an earlier call would otherwise block their own places.
    TakeRoomOfRoad();
    std::vector<UI_TourStand*> stands;
    // The map is sorted by MatchType, so going backwards lets the higher values choose first. The
    // shirts come after all trophies and take what is left.
    for (const auto& [key, trophy] : std::views::reverse(trophies)) stands.push_back(trophy.Get());
    stands.insert(stands.end(), {suit.Get(), suitNational.Get()});
    for (UI_TourStand* stand : stands) {
        if (!stand || !stand->IsShown()) continue;
        rt::UiBox& box = rt::UiBox::Of(stand->Owner());
        const rt::Vec2 size = box.Size() * stand->Place().LocalScale().x;
        // With no free place the stand stays where it was, and its room is taken all the same. The
        // 20 added to the size keeps the next stand from touching this one.
        if (const auto place = room.Near(stand->listed, size)) box.SetAnchoredPosition(*place);
        room.TakeAround(box.AnchoredPosition(), size + rt::Vec2{20, 20});
    }
}

/// Points, route, pennants and the season's name.
void UI_TourPitch::TakeRoomOfRoad() {
    room = {};
    for (const auto& point : points)
        room.TakeAround(rt::UiBox::Of(point->Owner()).AnchoredPosition() - rt::Vec2{0, 12}, {190, 166});
    for (const UI_Route* route : {linesFinished.Get(), lines.Get()})
        for (size_t at = 0; at < route->Way().size(); at += 3) room.TakeAround(route->Way()[at], {60, 60});
    const rt::UiBox& name = rt::UiBox::Of(seasonText->Owner());
    room.TakeAround(name.AnchoredPosition(), {name.Size().x, 150});
    if (const rt::Object* wires = Owner().Find("Wires"); wires && wires->IsActive())
        for (const rt::Object* line : wires->Children()) {   // its flags fly to the right
            const rt::UiBox& box = rt::UiBox::Of(*line);
            // Shifting by 45 and widening by 110 reaches 100 past the line's right end but 10 past
            // its left; the 120 in height gives 60 above and below.
            room.TakeAround(box.AnchoredPosition() + rt::Vec2{45, 0}, box.Size() + rt::Vec2{110, 120});
        }
}

/// A drop waits until its trophy is on the screen.
void UI_TourPitch::TryPlayPendingTrophyDrop() {
    // Suppressing keeps the queue, so the drops are played once the flag is cleared. In the
    // predicate below, true takes a key off the list: its stand is gone or has just dropped. A
    // stand that isn't active yet keeps its key for a later call.
    if (SuppressTrophyDrop) return;
    std::erase_if(pendingDrops, [this](MatchType key) {
        if (!trophies.contains(key)) return true;
        if (!trophies[key]->IsActiveAndEnabled()) return false;
        trophies[key]->Drop();
        return true;
    });
}

bool UI_TourPitch::IsTrophyDropAnimating() const {
    // Drops still waiting in pendingDrops don't count, nor do those of the shirts.
    return std::ranges::any_of(trophies, [](const auto& trophy) { return trophy.second->IsDropping(); });
}
