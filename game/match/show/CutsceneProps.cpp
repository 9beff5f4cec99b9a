/*
 * Dresses a loaded cutscene for this match: props are looked up by scene, root and path, then
 * switched on, printed with a flag, or hung on a man. A lookup that fails ends in null, and that
 * prop is then skipped. Medals are copies made for the cutscene, found again by their name. The
 * ball is the match's own object, only lent to an anchor, so TakeBallBack has to follow
 * HandBallTo.
 */
#include "game/match/show/CutsceneProps.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/effects/Ball.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/scene/Match.h"
#include "game/stadium/stands/Flag.h"
#include "runtime/draw/Renderer.h"
#include "runtime/motion/Director.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"

namespace PZ::CutsceneProps {
namespace {

// Competition id to the name of the trophy object under the cutscene's root. Several ids may share
// one trophy, as the two Asian cup rows do. The names must match the children in the scenes, or
// nothing is shown.
constexpr std::pair<std::string_view, std::string_view> TrophyRuleNewDict[] = {
    {"Comp_GermanLeagueA", "cup_german"},
    {"Comp_EnglishLeagueA", "cup_england"},
    {"Comp_FrenchLeagueA", "cup_france"},
    {"Comp_SpanishLeagueA", "cup_spain"},
    {"Comp_ItalianLeagueA", "cup_italy"},
    {"Comp_BrazilLeagueA", "cup_BrazilianLeague"},
    {"Comp_DutchLeagueA", "cup_Eredivisie"},
    {"Comp_PortugueseLeagueA", "cup_PortugueseLeague"},
    {"Comp_EnglishCup", "cup_EnglandCup"},
    {"Comp_ItalianCup", "cup_ItalianCup"},
    {"Comp_FrenchCup", "cup_FrenchCup"},
    {"Comp_SpanishCup", "cup_SpanishCup"},
    {"Comp_GermanCup", "cup_GermanCup"},
    {"Comp_BrazilCup", "cup_BrazilCup"},
    {"Comp_EuropeanChampionshipCup2", "cup_EUnationsleague"},
    {"Comp_SouthAmericanChampionshipCup2", "cup_Sudamericana"},
    {"Comp_AfricanChampionshipCup2", "cup_AfricaConfederation"},
    {"Comp_AsianChampionshipCup", "cup_AsianChampions"},
    {"Comp_SouthAmericanChampionshipCup", "cup_SouthAmerica"},
    {"Comp_EuropeanCupA", "cup_European"},
    {"Comp_AmericanCupA", "cup_America"},
    {"Comp_AmericanGoldCupA", "cup_AmericanGold"},
    {"Comp_AsianCupA", "cup_Asian"},
    {"Comp_DailyChallenge_AsianCup", "cup_Asian"},
    {"Comp_AfricanCupA", "cup_African"},
    {"Comp_WomenWorldCup", "cup_womens"},
    {"Comp_DailyChallenge_EuropeanCup", "cup_European"},
    {"Comp_DailyChallenge_AmericanCup", "cup_America"},
    {"Comp_ClubWorldCup", "cup_Clubworldcup"},
    {"Comp_OlympicGamesA", "cup_olympic"},
    {"Comp_U17WorldCup", "cup_u17WorldCup"},
    {"Comp_U20WorldCup", "cup_youthWorldCup"},
    {"Comp_EuropeanCup_ChampionRoad", "cup_European"},
    {"Comp_AmericanCup_ChampionRoad", "cup_America"},
    {"Comp_SouthAmericanChampionshipCup_ChampionRoad", "cup_SouthAmerica"},
};

// The table comes before the kind of match: Comp_GermanCup gives cup_GermanCup without a look at
// the scene. Without a competition or a row for it, the scene tests run in this order, and the
// first that holds decides. All results are literals, so the view stays valid.
std::string_view TrophyOfMatch() {
    const auto& context = GameDataEffective::Now();
    for (const auto& [competition, trophy] : TrophyRuleNewDict)
        if (context.Competition && context.Competition->Id == competition) return trophy;
    const GameData::Scene& scene = *context.Scene;
    if (GameData::IsClubChampionCupMatch(scene)) return "cup_championship";
    if (GameData::IsLeagueCupMatch(scene)) return "cup_league";
    if (GameData::IsContinentalMatch(scene, true)) return "cup_continent";
    return GameData::IsWorldMatch(scene, true) ? "cup_worldcup" : "cup_default";
}

rt::Object* FindProp(std::string_view scene, std::string_view root, std::string_view path) {
    const rt::Object* found = FindRoot(scene, root);
    return found ? found->Find(path) : nullptr;
}

// A cloth that is missing or has no renderer is skipped, and an empty picture leaves the texture
// that is already there.
void Print(const rt::Object* cloth, const Flag::Picture& picture) {
    auto* renderer = cloth ? cloth->Get<rt::Renderer>() : nullptr;
    if (renderer && picture) renderer->OwnMaterial().values.SetTexture("_MainTex", picture);
}

// Bound objects can be null or lack this bone path, as anything that is not a man may, and both
// are passed over. Without a current director the list is empty.
std::vector<rt::Object*> ChestsInCutscene() {
    std::vector<rt::Object*> chests;
    if (const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector())
        for (const rt::Object* bound : director->BoundObjects())
            if (rt::Object* chest = bound ? bound->Find("Bip01/Bip01 Pelvis/Bip01 Spine") : nullptr)
                chests.push_back(chest);
    return chests;
}

}   // namespace

std::string_view SceneNameOf(std::string_view path) {
    // Without a slash, rfind gives npos and npos + 1 wraps to 0, so the whole path comes back;
    // "a/b/c" gives "c". The result points into the caller's string, which has to outlive it.
    return path.substr(path.rfind('/') + 1);
}

rt::Object* FindRoot(std::string_view scene, std::string_view root) {
    const rt::Scene* found = rt::Scenes::Find(scene);
    return found ? found->FindRoot(root) : nullptr;
}

void SetupChampionCup(std::string_view scene, std::string_view root) {
    // Only the matching trophy is switched on; its neighbours under the root stay as the scene has
    // them.
    if (rt::Object* trophy = FindProp(scene, root, TrophyOfMatch())) trophy->SetActive(true);
}

void HideCup(std::string_view scene) {
    for (const char* name : {"cup_base2", "cup_ALL"})
        if (rt::Object* stand = FindRoot(scene, name)) stand->SetActive(false);
}

void SetupMedal(int rank) {
    // Rank 1 loads "medal1", and every other rank the plain "medal".
    const auto medal = Common::ResourcesManager::Instance().LoadPrefab(
        rt::Format("Assets/GameData/GameItem/medal{0}", rank == 1 ? "1" : ""));
    if (!medal) return;
    // RemoveMedals finds the copies by this name, so the two must change together.
    for (rt::Object* chest : ChestsInCutscene()) medal->Copy(chest).SetName("medal");
}

void RemoveMedals() {
    // The chests are looked up afresh, so this has to run while the cutscene that got the medals
    // is still the current one.
    for (const rt::Object* chest : ChestsInCutscene())
        if (rt::Object* medal = chest->Find("medal")) medal->Destroy();
}

void ShowNationTifo() {
    const Flag::Picture own = Flag::GetNationFlags().first;
    Print(FindProp("tifo", "tifo_main", "tifo_main"), own);
    Print(FindProp("tifo", "tifo_mosaic", "Dummy001/tifo_mosaic171"), own);
}

void ShowNationFlags(std::string_view scene) {
    const auto [own, opponents] = Flag::GetNationFlags();
    Print(FindProp(scene, "myflag", "flag"), own);
    Print(FindProp(scene, "oppoflag", "flag"), opponents);
}

void HandBallTo(rt::Object* anchor) {
    rt::Object* ball = Match::GetMatch()->GetBall();
    if (!anchor || !ball) return;
    ball->SetParent(anchor);
    // Local values count from the parent, so they are zeroed after the ball has its new one; it
    // then sits exactly on the anchor.
    ball->Place().SetLocalPosition({});
    ball->Place().SetLocalRotation({});
    if (Ball* trails = ball->GetBelow<Ball>()) trails->EnableTrail(false, false);
}

// Only the parent changes here. The ending calls this at each clearing, whether the ball was lent
// or not.
void TakeBallBack() {
    const Match& match = *Match::GetMatch();
    if (rt::Object* ball = match.GetBall()) ball->SetParent(match.Owner());
}

}   // namespace PZ::CutsceneProps
