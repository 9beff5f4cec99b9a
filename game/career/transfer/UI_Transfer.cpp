/*
 * Signs the hero for the season and has his shirt number picked, saving each result on the way. A
 * confirmed club is recorded and the season's data set up; then `AskNumber` notes the pending move
 * and opens the number window. The chosen number clears that note and leads to a cutscene, to the
 * name entry or straight to `Finish`. `Start` reads the same note to take up a pick that was
 * broken off. `Finish` is the one place that calls `OnTransferOver`, so every path has to end
 * there.
 */
#include "game/career/transfer/UI_Transfer.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarSave.h"
#include "game/career/WindowID.h"
#include "game/career/map/Titles.h"
#include "game/career/transfer/TransferFlags.h"
#include "game/career/transfer/Win_ChooseClubNumber.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/level/SceneHelper.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Random.h"
#include "runtime/ui/Canvas.h"

namespace {

namespace WindowID = Common::WindowID;
using PZ::ABTest;
using PZ::GameData::MatchType;

// The Arabic layouts exist for the simple style alone; in the other style the language makes no
// difference.
const char* ClubWindowId() {
    if (!ABTest::SimpleStyle()) return WindowID::Win_ChooseSeasonClub;
    if (LanguageSetting::Language() == LanguageSetting::AR)
        return ABTest::UIStyleNew() ? WindowID::Win_ChooseSeasonClubSimpleArabic1
                                    : WindowID::Win_ChooseSeasonClubSimpleArabic;
    return ABTest::UIStyleNew() ? WindowID::Win_ChooseSeasonClubSimple1
                                : WindowID::Win_ChooseSeasonClubSimple;
}

const char* NumberWindowId() {
    if (!ABTest::SimpleStyle()) return WindowID::Win_ChooseClubNumber;
    return ABTest::TransferPickNumberUINew() ? WindowID::Win_ChooseClubNumberSimple3x3
                                             : WindowID::Win_ChooseClubNumberSimple3x31;
}

// Has to run before the new number is picked: the pick writes `coat_number` into the same avatar,
// and last season's look would then be kept with the new number.
void RecordPastSeason(int season) {
    Srv::AvatarData look;
    for (const auto& [part, item] : AvatarSave::GetMyAllAvatar(false)) (*look.mutable_avatar())[part] = item;
    PlayerSeasonDataSave::RecordSeasonAvatar(season, look);
    PlayerSeasonDataSave::RecordSeasonStar(season, HeroStarManager::GetTotalCollection());
}

/// Each point is a tenth of the chance to play in the first champion cup.
int ClubStrength(int sceneId, bool stay) {
    // One who stays is judged by the cups of the season before. A single final won gives 10, which
    // `DrawChampionCup` turns into a bound of 100; none won gives 0.
    if (stay) {
        const PZ::GameData::Season* past = PZ::GameData::GetSeasonByProgress(sceneId - 1, {});
        const auto isWonFinal = [](const PZ::GameData::Scene* scene) {
            return scene->SeasonRank == 1 &&
                   (scene->MatchType == MatchType::league_cup_final ||
                    scene->MatchType == MatchType::club_champion_cup_knockout_final);
        };
        return 10 * static_cast<int>(std::ranges::count_if(
                        PZ::GameData::GetScenesBySeason(past ? past->Id : 0), isWonFinal));
    }
    constexpr int tierBonus[] = {3, 2, 1, 2, 1, 2, 2};
    const PZ::GameData::Club& club = *PZ::GameData::GetCurrentSeasonClub();
    const int tier = PZ::GameData::GetClubTier(club.Id);
    // Tiers index the table from 0, so tier 0 adds 3 and tier 2 adds 1. From tier 7 on there is no
    // entry, and the league rank counts alone.
    return PZ::GameData::GetLeagueRank(club.CompId) + (tier < std::ssize(tierBonus) ? tierBonus[tier] : 0);
}

void DrawChampionCup(int seasonId, int strength, int clubIndex) {
    // A strong club leaves here and gets no entry. With strength 3 the bound is 30: a roll of 30
    // or less returns, and 31 or more puts the season on the list. With strength 0 no roll is low
    // enough to return.
    if (!ABTest::ClubChampionCupLevel2() || rt::Random(seasonId).Int(1, 101) <= 10 * strength) return;
    const char* key = saveKey::clubChampionCupLevel2Season;
    // The list grows by one id and a comma each time: "4," becomes "4,7," when season 7 is added.
    EasySave::SetString(key, rt::Format("{0}{1},", EasySave::GetString(key, ""), seasonId));
    if (TransferFlags::RemoteTransfer())
        EventLog::LogEvent("champion_cup_level2", {{"seasonid", seasonId}, {"clubid", clubIndex}});
}

void RecordClub(const PZ::GameData::Season& season, int choice, const std::string& localizedClubId) {
    int stayed = 0;
    // A negative choice means that he keeps his club. Last season's choice is then copied, and
    // `stayed` names the season in which that club was first chosen: with a club from season 3,
    // season 4 stores 3, and season 5 finds that 3 and passes it on. In seasons 1 and 2 the
    // negative choice is stored as it is, with `stayed` at 0.
    if (choice < 0 && season.Id > 2) {
        choice = PlayerSeasonDataSave::GetSeasonClubChoice(season.Id - 1);
        stayed = PlayerSeasonDataSave::GetStayedSeason(season.Id - 1);
        if (stayed == 0) stayed = season.Id - 1;
    }
    PlayerSeasonDataSave::RecordSeasonClubChoice(SeasonId{season.Id}, ClubChoice{choice});
    PlayerSeasonDataSave::RecordStayedSeason(season.Id, stayed);
    GameProgress::SetSeasonID(season.Id);
    GameProgress::SetNationalCompetitionRand(
        GameProgress::NationalCompetitionRandReset() ? GameProgress::NationalCompetitionRand() + 1 : 0);
    GameProgress::SetClubChoice(ClubChoice{choice}, SeasonId{season.Id});
    if (season.Id == 1) GameProgress::SetLocalizedClubId(localizedClubId);
    PZ::GameData::ChooseSeasonClub(&season, stayed, choice);
}

/// Flags that would change a running season have waited for this moment.
void ApplyWaitingSwitches() {
    // The waiting key is deleted once its value has moved over, so the switch is made once and
    // later transfers leave it alone.
    if (EasySave::HasInt(saveKey::transferTargetsEnableTmp)) {
        EasySave::SetInt("transfer_targets_enable", EasySave::GetInt(saveKey::transferTargetsEnableTmp, 0));
        EasySave::DeleteInt(saveKey::transferTargetsEnableTmp);
    }
    if (EasySave::HasInt("levels_variant_season_tmp")) {
        // Here the waiting key is only a mark; the value itself comes from `ABTest`. The levels
        // already loaded belong to the old variant, so they are marked and read again.
        EasySave::SetInt("levels_variant_season", ABTest::LevelsVariant());
        EasySave::DeleteInt("levels_variant_season_tmp");
        PZ::GameData::MarkLevelsDirty();
        PZ::GameData::ReloadLevels();
    }
}

void ResetTransferTargets() {
    rt::Settings::SetInt("transfer_targets_notification", 0);
    EasySave::SetInt(saveKey::transferTargetsLogedLevel, 0);   // sic
    rt::Settings::Delete("transfer_targets_hint");
}

/// The announcement of a season takes its picture from the menu's poster.
void GoToMainMenu() {
    Titles::CheckClubAchievement();
    // The rest waits in the callback until the menu is there, because the prompt has to open over
    // the menu and not over the scene that is being left.
    SceneHelper::SwitchToMainMenu([] {
        Common::ViewManager& windows = Common::ViewManager::Instance();
        windows.CloseWindow(WindowID::Win_TransferCongratulation, false);
        const PZ::GameData::Scene& next = *PZ::GameData::GetSceneById(GameProgress::Progress(), {});
        // The prompt is for the opening of a season with a club match. The very first season goes
        // without it, and so does one that opens with the national team.
        if (next.SeasonId != 1 && next.IsFirstFormalSeasonMatch && !next.IsFirstSeasonNationalMatch)
            windows.OpenWindow(WindowID::Win_NewSeasonPrompt);
    });
}

}   // namespace

void UI_Transfer::Describe(rt::Fields<UI_Transfer>& saved) {
    saved("map", &UI_Transfer::map);
    saved("standsAlone", &UI_Transfer::standsAlone);
}

void UI_Transfer::Start() {
    // Inside the career map nothing happens here: the map calls the steps itself and has its own
    // `OnTransferOver`, which must not be replaced.
    if (!standsAlone) return;
    OnTransferOver = GoToMainMenu;
    // The order is that of the transfer itself. A club still to be chosen comes first, then a
    // number left pending, and if neither is open only the name remains.
    if (SceneHelper::NeedGoToTransfer())
        ShowChooseSeasonClub();
    else if (LocalDataBase::NeedPickNumber() != 0)
        ResumePickNumber(LocalDataBase::NeedPickNumber());
    else
        TimelineEnterName(false);
}

void UI_Transfer::Finish() {
    // The callback is taken out before it is called. A second `Finish` then does nothing, and the
    // callback may set a new one without having it wiped afterwards.
    if (const auto over = std::exchange(OnTransferOver, {})) over();
}

// --- The club

void UI_Transfer::ShowChooseSeasonClub() {
    const int progress = GameProgress::Progress();
    auto* window = Common::ViewManager::Instance().OpenWindow<Win_ChooseSeasonClub>(
        ClubWindowId(), {.parameter = progress, .closeOther = true});
    if (!window) return Finish();
    // A season that opens with the national team uses the same window, but its answer changes no
    // club; it leads straight to the national number.
    const bool isForNation = PZ::GameData::GetSceneById(progress, {})->IsFirstSeasonNationalMatch;
    window->OnClubConfirmed.Add(
        this, isForNation ? &UI_Transfer::OnElectedToNationTeam : &UI_Transfer::OnChooseClub);
}

void UI_Transfer::OnChooseClub(const Win_ChooseSeasonClub::Choice& choice) {
    const int sceneId = GameProgress::Progress();
    const PZ::GameData::Season& season = *PZ::GameData::GetSeasonByProgress(sceneId, {});
    // The season that has just ended is one below the one that progress now points to.
    RecordPastSeason(season.Id - 1);
    DrawChampionCup(season.Id, ClubStrength(sceneId, choice.isStay), choice.clubIndex);
    RecordClub(season, choice.clubIndex, choice.localizedClubId);
    PZ::SeasonAwardManager::InitSeasonAward(season.Id);   // after the club, which may lower a target
    (void)PZ::GameDataEffective::SetupForSeason(
        sceneId);   // a failure has been told; he is signed all the same
    // Staying outranks returning if both are set, and neither of them means a new club.
    ClubPickNumber(sceneId, choice.isStay ? Move::Stay : choice.isReturn ? Move::Return : Move::NewClub);
    ApplyWaitingSwitches();
    ResetTransferTargets();
}

void UI_Transfer::OnElectedToNationTeam(const Win_ChooseSeasonClub::Choice& /*choice*/) {
    NationPickNumber(GameProgress::Progress());
}

// --- The number

void UI_Transfer::ResumePickNumber(int pending) {
    const auto move = static_cast<Move>(pending);
    if (move == Move::Nation) return NationPickNumber(GameProgress::Progress());
    // The pending value comes from the save, so it may be none of the known moves. 3 and 4 stay
    // what they are; 2 and anything unknown are treated as a new club.
    ClubPickNumber(GameProgress::Progress(),
                   move == Move::Stay || move == Move::Return ? move : Move::NewClub);
}

void UI_Transfer::ClubPickNumber(int sceneId, Move move) {
    const PZ::GameData::Season& season = *PZ::GameData::GetSeasonByProgress(sceneId, {});
    // Holds for scene 61 and for the even scenes after it: 61, 62 and 64 juggle, 60 and 63 do not.
    const bool juggling = sceneId == 61 || (sceneId > 61 && sceneId % 2 == 0);
    // Runs when the number is known, which may be long after this method has returned; so it takes
    // the season's id and the flags by value.
    const auto wear = [this, seasonId = season.Id, move, juggling](int number) {
        // The pick is no longer pending from here on. A cutscene that is broken off later does not
        // bring the number window back.
        LocalDataBase::SetNeedPickNumber(0);
        AvatarSave::SetAvatar(Srv::coat_number, number, false);
        PlayerSeasonDataSave::SetClubNumberInSeason(seasonId, number);
        PlayerSetting::HeroNameInputted() ? TransferPlayerTimeLine(move, juggling) : TimelineEnterName(false);
    };
    AskNumber(move,
              {season.NumberChoice, PZ::GameData::MySeasonClub(), season.LegendaryNumber, move == Move::Stay},
              {this, wear});
}

void UI_Transfer::NationPickNumber(int sceneId) {
    const PZ::GameData::Season& season = *PZ::GameData::GetSeasonByProgress(sceneId, {});
    const auto wear = [this, seasonId = season.Id, sceneId](int number) {
        LocalDataBase::SetNeedPickNumber(0);
        AvatarSave::SetAvatar(Srv::national_coat_number, number, false);
        PlayerSeasonDataSave::SetNationNumberInSeason(seasonId, number);
        (void)PZ::GameDataEffective::SetupForSeason(sceneId);
        // Three ways on: a hero without a name gets one first, the first season shows him in the
        // new shirt, and any later season ends at once. That last way plays no cutscene, so it has
        // to close the number window itself.
        if (!PlayerSetting::HeroNameInputted()) return TimelineEnterName(false);
        if (seasonId == 1) return TransferPlayerTimeLine(Move::Nation, false);
        CloseNumberWindow();
        Finish();
    };
    const PZ::GameData::Club* team = PZ::GameData::GetNationalTeam(PlayerSetting::Nationality(), false);
    AskNumber(Move::Nation, {season.NationNumberChoice, team, season.LegendaryNationNumber, true},
              {this, wear});
}

/// Without a window he wears the first on the list.
void UI_Transfer::AskNumber(Move move, const ChooseClubNumberParam& param, rt::Delegate<int> chosen) {
    // Saved before the window opens. If the game is closed while the player is still choosing,
    // `Start` finds the move and asks again.
    LocalDataBase::SetNeedPickNumber(static_cast<int>(move));
    auto* window = Common::ViewManager::Instance().OpenWindow<Win_ChooseClubNumber>(
        NumberWindowId(), {.parameter = param, .closeOther = true});
    numberWindow = window;
    // The window raises its event only after the second confirmation, so adding the listener after
    // opening is early enough.
    if (window)
        window->OnNumberChosen.Add(std::move(chosen));
    else
        chosen(param.numberChoice.empty() ? param.legendaryNumber : param.numberChoice.front());
}

void UI_Transfer::CloseNumberWindow() {
    // Called from several ends of the transfer, also when no number window was opened or it has
    // closed already.
    if (numberWindow && numberWindow->IsOpen()) numberWindow->Close();
}
