/*
 * Opens one window of the game in a chosen state, filled with made-up data, and can draw it over
 * the map. `ShowWindow` turns a name into an id, lets `Prepare` bring saves and match state to
 * where the window expects them, opens it with what `ParameterOf` gives, and then supplies what
 * would come later, such as a server's answer or a click. Most of this goes through the game's
 * shared managers and saves, so it outlasts the call. `DrawWindow` wraps the same steps in a visit
 * to the map and returns the last frame.
 */
#include "tools/look/scenes/Windows.h"

#include <algorithm>
#include <any>
#include <map>

#include "game/cardcollection/rules/CardRecords.h"
#include "game/cardcollection/windows/WildcardWindows.h"
#include "game/cardcollection/windows/Win_CardCollectionBinderComplete.h"
#include "game/career/transfer/Win_ChooseClubNumber.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/level/CareerRewards.h"
#include "game/level/activities/Activities.h"
#include "game/level/events/ChampionRoad.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/net/activities/ActivityConfig.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveFile.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/online/activities/Win_CommonLeaderboard.h"
#include "game/online/guilds/members/Win_GuildDetailInfo.h"
#include "game/online/guilds/members/Win_GuildMemberMenu.h"
#include "game/protocol/Framing.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/Card.h"
#include "game/rewards/chests/Win_ChestTip.h"
#include "game/shop/store/IAPItem.h"
#include "game/trainmode/TrainModeLevelController.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/dialogs/Win_Hint.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "tools/common/wire/TestWire.h"
#include "tools/look/scenes/Map.h"
#include "tools/robot/Unseen.h"

namespace {

// Ends 7200 seconds, two hours, after the game's present time, so the tournament is still running
// when shown. `Prepare` borrows this end for the activities of prompts.
CommonLeaderboardParam StarTournament() {
    return {.tag = "star_tournament",
            .themeSprite = "theme_startournament",
            .scoreSprite = "score_star",
            .themeColor = inks::Bottle,
            .leaderboardCode = Srv::STAR_TOURNAMENT_LEADERBOARD,
            .id = 1,
            .endTime = std::chrono::sys_seconds(std::chrono::seconds(rt::Clock::UtcSeconds() + 7200))};
}

/// -1: he is not on it.
Srv::CommonActivityLeaderboard Ranking(int own) {
    Srv::CommonActivityLeaderboard board;
    for (const char* name : {"Ada", "Bruno", "Chidi", "Tarrow", "Emre", "Freja", "Goran", "Hana", "Ines"}) {
        board.add_hero_names(name);
        // The count is taken before the score is added, so scores fall from 96 by 7 to 40 for the
        // ninth name.
        board.add_scores(96 - 7 * board.scores_size());
        // By now the count includes this row: the first, third and every other odd row has a
        // guild, the rest show none.
        board.add_hero_guilds(board.scores_size() % 2 ? "Polar Eleven" : "");
        board.add_profilepics();
    }
    board.set_self_rank(own);
    board.set_self_team_rank(-1);
    return board;
}

/// Won, drawn against the computer, lost without a link.
Srv::PvpHistoryResponse Duels() {
    Srv::PvpHistoryResponse duels;
    // The entries run from the loss to the win because the score grows with the count: 60, 120 and
    // 180 against a steady 120. A change of order here would make results and scores disagree.
    for (const int result : {Srv::PVP_RESULT_LOSS, Srv::PVP_RESULT_DRAW, Srv::PVP_RESULT_WIN}) {
        Srv::PvpHistoryEntry& duel = *duels.add_entries();
        duel.set_match_id(duels.entries_size());
        duel.set_result(result);
        duel.set_reason(result == Srv::PVP_RESULT_LOSS ? Srv::PVP_END_DISCONNECT : Srv::PVP_END_NORMAL);
        duel.set_opponent_name("Ada");
        duel.set_opponent_is_bot(result == Srv::PVP_RESULT_DRAW);
        duel.set_my_score(60 * duels.entries_size());
        duel.set_opponent_score(120);
        // All four tiers take the same value, so the setters are walked through as member
        // pointers.
        for (const auto set :
             {&Srv::PvpHistoryEntry::set_tier_before, &Srv::PvpHistoryEntry::set_sub_tier_before,
              &Srv::PvpHistoryEntry::set_opponent_tier, &Srv::PvpHistoryEntry::set_opponent_sub_tier})
            (duel.*set)(1);
    }
    return duels;
}

RewardAmounts StarTournamentPrize() {
    RewardAmounts prize;
    prize[RewardAmounts::Medal] = 60;
    prize[RewardAmounts::Feint] = 2;
    return prize;
}

Srv::GuildAllInfo Guild() {
    Srv::GuildAllInfo guild;
    Srv::GuildBaseInfo& about = *guild.mutable_baseinfo();
    about.set_name("Polar Eleven");
    about.set_flag("Peaks");
    about.set_description("Early kick-offs, late winners.");
    about.set_recruitment(true);
    about.set_levellimit(30);
    guild.set_maxmembercount(30);
    for (const auto& [name, club] : {std::pair{"Ada", "Club_EnglishA_HarwickTown"},
                                     {"Bruno", "Club_ItalianA_Montefiro"},
                                     {"Chidi", "Club_EnglishA_RavenseyCity"},
                                     {"Emre", "Club_SpanishA_Costabrea"},
                                     {"Freja", "Club_GermanA_Orrheim09"}}) {
        Srv::GuildMemberInfo& member = *guild.add_members();
        // Counted after the member is added, so ids run from 1 to 5. The level falls with it from
        // 137 to 45, and the help time from 13 to 9.
        member.set_playerid(guild.members_size());
        member.set_name(name);
        member.mutable_profilepic()->set_clubid(club);
        member.set_level(160 - 23 * guild.members_size());
        member.set_helptime(14 - guild.members_size());
        for (const int medals : {2, 5, 1}) member.add_medalcounts(medals);
    }
    guild.mutable_members(0)->set_role(Srv::Cdr);
    return guild;
}

/// What a window is told by whoever opens it in the game. `window`: the last part of its id, and ", other"
/// for its other state.
std::any ParameterOf(const std::string& window) {
    constexpr int firstMatchOfSeason3 = 41;
    // The scenes must hold such a match: the result is used without a check for the end.
    const int callUp =
        std::ranges::find(PZ::GameData::GetScenes(), true, &PZ::GameData::Scene::IsFirstSeasonNationalMatch)
            ->Id;
    // The club follows the season of the save at the moment of the call, so progress has to be set
    // before.
    const ChooseClubNumberParam numbers{
        .numberChoice = {7, 11, 14, 17, 19, 21, 10, 22, 27},
        .chosenClub = PZ::GameData::GetSeasonClub(GameProgress::SeasonID(), false),
        .legendaryNumber = 10};
    // An empty reference: the two training windows are opened without a controller behind them.
    const rt::Ref<TrainMode::TrainModeLevelController> practice;
    // The whole table is built at each call, whichever window is asked for, so the game's tables
    // and at least one shop package must be there even for a plain window. A `std::any` gives its
    // value back only as the exact type put in: hence `std::string("start")` rather than a bare
    // literal, and `1.f` rather than `1`.
    const std::map<std::string, std::any> told{
        {"AutoSaveFileConfirm", true},
        {"BagsReward", std::vector<Card>{{Card::CardType::Coin, 780},
                                         {Card::CardType::Energy, 195},
                                         {Card::CardType::TargetMate, 9},
                                         {Card::CardType::ForceShoot, 9},
                                         {Card::CardType::Feint, 8},
                                         {Card::CardType::Avatar, 3002},
                                         {Card::CardType::Avatar, 3009},
                                         {Card::CardType::Avatar, 3004}}},
        {"CardCollectionBinderComplete", CardCollectionBinderCompleteParam{.BinderId = 1}},
        {"CardCollectionCardDetail", CardCollectionBinderCard{.BinderId = 1, .CardId = 1, .CardStar = 1}},
        {"CardCollectionWildCardTransform", CardCollectionWildCardTransformParam{.BinderId = 1, .CardId = 1}},
        {"ChooseClubNumber", numbers},
        {"ChooseClubNumberSimple3x3", numbers},
        {"ChooseSeasonClub", firstMatchOfSeason3},
        {"ChooseSeasonClub, other", callUp},
        {"ChooseSeasonClubSimple1", firstMatchOfSeason3},
        {"ChooseSeasonClubSimple1, other", callUp},
        {"ChooseSeasonClubSimpleArabic1", firstMatchOfSeason3},
        {"CommonLeaderboard", StarTournament()},
        {"CommonReward", CommonRewardParam{.tag = "star_tournament", .rewardPack = StarTournamentPrize()}},
        {"InstanceSettlement", true},
        {"MatchInfoInstance", 1},
        {"NewActivity1", true},
        {"NewCardCollection", std::string("start")},
        {"Pause", true},
        {"SaveFile", true},
        {"SaveFile, other", false},
        {"TrainModeLose", practice},
        {"TrainModeWin", practice},
        {"UnseenReward", CareerRewards::Unseen{.items = {22005, 3004}, .newCards = 11, .stars = 17}},
        {"Win_AlertBox",
         Win_AlertBox::AlertBoxParameter{
             .Title = "alert_title", .Content = "match_missing", .ContentParam = "7"}},
        {"Win_AlertBox, other",
         Win_AlertBox::AlertBoxParameter{
             .Title = "alert_title",
             .Content = "save_damaged",
             .ContentParam = "/home/ada/.local/share/goalrush/save/career.damaged-2026-06-01"}},
        {"Win_BuySuccess", IAPItem::Item(IAPItem::GetAllPackages().front())},
        {"Win_ChestTip", Win_ChestTip::ContentType::LevelChest},
        {"Win_EditGuild", Guild().baseinfo()},
        {"Win_Fade", 1.f},
        {"Win_GuildMemberMenu",
         Win_GuildMemberMenu::Parameter{
             .IsGuildCdr = true, .SelectPlayerId = 2, .ClickScreenPos = {540, 900}}},
        {"Win_Hint", Win_Hint::Parameter{.text = "Tarrow", .duration = 9}},
        {"Win_MessageBox", Win_MessageBox::Parameter{.Title = "guild", .Content = "guild"}},
        {"Win_TeamUnlocked", rt::Delegate<>()},
    };
    // A state without an entry of its own falls back to the window's: "CommonLeaderboard, other"
    // finds "CommonLeaderboard". "Minigame, other" finds neither and gives an empty value, which
    // is also what a window with no parameter gets.
    auto found = told.find(window);
    if (found == told.end()) found = told.find(window.substr(0, window.find(',')));
    return found == told.end() ? std::any() : found->second;
}

/// What has happened before the window opens.
void Prepare(const std::string& window, bool isOther) {
    // The names compared here are the last part of what the caller asked for, without its path.
    // Everything is done before the window is opened, so that it finds this state when it starts.
    if (window == "Minigame" && isOther) {
        EasySave::SetInt(saveKey::minigameRewardClaimed, 1);
        for (const auto& count : {saveKey::minigameProgress, saveKey::minigameUnlocked})
            EasySave::SetInt(count, 3);
    }
    if (window == "DebriefingPvP") PZ::GameDataEffective::Now().PvPAIName = "Ada";
    if (window == "ChooseLegendaryMatchClub") LocalDataBase::SetLegendarySeasonId(1);
    if (window.ends_with("Prompt"))
        for (Activity* activity : Activities::All()) activity->Config.endTime = StarTournament().endTime;
    // Writes the present settings as a save file, so the copy on offer holds the same career as
    // the one being played.
    const auto copyTo = [](const std::string& file) {
        if (!rt::Files::Write(file, SaveFile::Image(Record::Encode(PlayerSetting::setting()))))
            throw rt::Error("there is no copy to offer");
    };
    if (window == "SaveFile" && isOther) copyTo(PlayerSetting::pathbackupOL());
    if (window.starts_with("AutoSaveFile")) {
        // The two states differ in where the copy lies and in the `replaced_career` mark. Both
        // must be in place before `LoadFromExternal` looks for a copy.
        copyTo(isOther ? PlayerSetting::Paths().ReplacedCareer() : PlayerSetting::pathbackupExternal());
        EasySave::SetInt("replaced_career", isOther);
        if (!SaveOnServer::LoadFromExternal()) throw rt::Error("there is no copy to offer");
    }
    // The pointer is moved and given a frame of its own before the window opens; it is the same
    // point as `ClickScreenPos` for the guild's member menu.
    if (window == "Win_RankPlayerMenu") {
        rt::InputFeed::MouseMove({540, 900});
        rt::Frame::Run(1.0 / 60);
    }
    if (window == "InstanceSettlement") ChampionRoad::PreparePicture(1);   // its heroine comes
    if (window == "RewindConfirmFree") SyncIntData::SetInt(Srv::key_count, 3);
    if (window == "MatchInfoSimple1") {   // today's match, won before; `MatchInfo` is that of the career
        EasySave::SetInt(saveKey::dailyChallengeUsedStart, PZ::ABTest::DailyChallengeProgress());
        if (!PZ::GameDataEffective::SetupForDailyChallenge(false, -1, false))
            throw rt::Error("there is no daily challenge");
    }
    // What follows changes a running match. Over the map there is none, and the work ends here.
    PZ::Match* match = PZ::Match::GetMatch();
    if (!match) return;
    const bool hasBuffs = window.ends_with("Buff"), isChallenge = window.ends_with("Challenge");
    // Set for other windows too, so a charge or coins left by a window shown earlier in the same
    // match do not carry over.
    match->ballDestInput->BuffType = hasBuffs ? PZ::BallCharge::PowerByVideo : PZ::BallCharge::NoCharge;
    PZ::BallDestInput::EnableCapabilityUp0() = hasBuffs;
    if (isChallenge && !PZ::GameDataEffective::SetupForDailyChallenge(false, 0, false))
        throw rt::Error("there is no daily challenge");
    PZ::GameView::Current()->CoinCount = isChallenge ? 4 : 0;
}

// Tries the special name first, then a full id, then the known windows by their last part. The
// slash in the comparison keeps "Hint" from matching an id that merely ends in those letters.
std::string IdOf(const std::string& window) {
    if (window == "Pause") return Common::WindowID::Win_InGameSettingSimple;
    if (window.find('/') != std::string::npos) return window;
    for (const robot::KnownWindow& known : robot::KnownWindows())
        if (known.id.ends_with("/" + window)) return known.id;
    // "Win_Hint" is tried again as "Hint", and if that is unknown too it becomes
    // "UI/Windows/Hint". Only the id loses the prefix: parameters are still looked up under the
    // name as given.
    if (window.starts_with("Win_")) return IdOf(window.substr(4));   // its component's name
    return "UI/Windows/" + window;
}

/// In place of the server's own answer.
void Answer(TestWire& wire, Srv::OpCode op, const google::protobuf::Message& answer) {
    wire.Drop(op);
    // The frame carries the code in 16 bits, followed by the encoded message.
    wire.Inject(*Framing::Pack(uint16_t(op), Record::Encode(answer)));
}

}   // namespace

// Takes the bare name, not an id with a path. Each label here stands for a use of `isOther` in
// `ParameterOf`, `Prepare` or `ShowWindow`; a new state needs both its label and its branch.
std::string OtherStateOf(const std::string& window) {
    return window == "Minigame"                     ? "prize won"
           : window == "CardCollectionStarStore"    ? "what packs hold"
           : window == "Win_AlertBox"               ? "with a path"
           : window == "SaveFile"                   ? "before the game closes"
           : window.starts_with("AutoSaveFile")     ? "after a restore"
           : window.starts_with("ChooseSeasonClub") ? "for the nation"
           : window == "CommonLeaderboard" || window == "PvPHistory" || window == "DebriefingChallenge"
               ? "empty"
               : "";
}

void ShowWindow(const std::string& window, TestWire& wire, bool isOther) {
    // Without a slash `rfind` gives `npos`, and adding 1 wraps it to 0, so the whole word is the
    // name. "UI/Windows/SaveFile" gives "SaveFile".
    const std::string id = IdOf(window), name = window.substr(window.rfind('/') + 1);
    Prepare(name, isOther);
    // Set before opening, so the window already finds the count when it starts.
    if (name == "DebriefingChallenge")
        HeroStarManager::Instance().CollectionCount = isOther ? 0 : 4;   // coins
    // The suffix must match the keys in `ParameterOf` to the letter, with comma and space.
    Common::WindowBase* opened =
        Common::ViewManager::Instance().OpenWindow(id, ParameterOf(isOther ? name + ", other" : name));
    if (!opened) throw rt::Error(id + " does not open by itself");
    if (name == "InstanceSettlement") (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());
    // Goes by the component rather than the name, so any layout that opens as this type is filled.
    if (auto* guild = dynamic_cast<Win_GuildDetailInfo*>(opened)) guild->Refresh(Guild(), false);
    if (auto* rewind = dynamic_cast<Win_UseEnergy*>(opened)) rewind->InitWindow(true, {}, {}, 0);
    // The answer is sent once the window is open to receive it. Rank 3 is the index of "Tarrow" in
    // the list counted from 0; -1 leaves the hero off it.
    if (name == "CommonLeaderboard")
        Answer(wire, Srv::STAR_TOURNAMENT_LEADERBOARD, Ranking(isOther ? -1 : 3));
    // This state is reached by pressing the window's own button, so the path must exist in its
    // layout.
    if (name == "CardCollectionStarStore" && isOther)
        opened->Owner().Find("Bg/Slot3/Bag")->Get<rt::Button>()->Click();
    if (name == "PvPMatching") opened->Owner().Find("Searching/Turns")->SetActive(true);   // after 17 s
    if (name == "SaveFile" && isOther) opened->Owner().Find("Sheet/Yes")->Get<rt::Button>()->Click();
    if (name == "PvPHistory")
        Answer(wire, Srv::PVP_HISTORY_RESPONSE, isOther ? Srv::PvpHistoryResponse() : Duels());
}

// An empty picture means that no window was named or that there is no device to draw on; `main`
// then prints its usage. A window that does not open throws instead.
rt::Image DrawWindow(const std::vector<std::string>& words) {
    if (words.empty()) return {};
    // Size and language are read from the same words that begin with the window's name.
    const MapVisit::Device device = MapVisit::Device::Of(words);
    // Made before the visit and so destroyed after it: whatever the visit holds on the device goes
    // first.
    const auto gpu = rt::Gpu::Offscreen(device.width, device.height);
    if (!gpu) return {};
    // Watching is off while the game plays its way to the map and on again just before the final
    // frame, the one that is read back.
    gpu->isWatched = false;
    MapVisit visit(device);
    TestWire wire;
    visit.PlayUpTo(37);
    visit.ComeBack();
    visit.Wait(3);   // the packs come
    // Whatever the map opened by itself would otherwise share the picture with the window asked
    // for.
    Common::ViewManager::Instance().CloseAllWindow(false);
    ShowWindow(words[0], wire);
    // A second for the window to take in its data and settle before the picture.
    visit.Wait(1);
    device.TakeLastSize(visit);
    gpu->isWatched = true;
    rt::Frame::Run(1.0 / 60);
    return *gpu->WholeWindow().Read();
}
