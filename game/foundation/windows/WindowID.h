#pragma once

namespace Common {

/// The windows of the game. An id is the path of the window's template below "Assets/GameData/", so looking
/// for its text in `assets/ui` finds the layout.
struct WindowID {
    // UI/Windows/
    static constexpr const char* Win_Loading = "UI/Windows/Loading";
    static constexpr const char* Win_Opening = "UI/Windows/Opening";
    static constexpr const char* Win_LoseBuffWarning = "UI/Windows/LoseBuffWarning";
    static constexpr const char* Win_BuffPrompt = "UI/Windows/BuffPrompt";
    static constexpr const char* Win_BuffDescription = "UI/Windows/BuffDescription";
    static constexpr const char* Win_CarnivalPrompt = "UI/Windows/CarnivalPrompt";
    static constexpr const char* Win_CarnivalProgress = "UI/Windows/CarnivalProgress";
    static constexpr const char* Win_CommonLeaderboard = "UI/Windows/CommonLeaderboard";
    static constexpr const char* Win_CommonReward = "UI/Windows/CommonReward";
    static constexpr const char* Win_BuyEnergy = "UI/Windows/BuyEnergy";
    static constexpr const char* Win_ChooseSeasonClub = "UI/Windows/ChooseSeasonClub";
    static constexpr const char* Win_ChooseClubNumber = "UI/Windows/ChooseClubNumber";
    static constexpr const char* Win_TransferCongratulation = "UI/Windows/TransferCongratulation";
    static constexpr const char* Win_ChooseLegendaryMatchClub = "UI/Windows/ChooseLegendaryMatchClub";
    static constexpr const char* Win_LevelChestReward = "UI/Windows/LevelChestReward";
    static constexpr const char* Win_HeroStarReward = "UI/Windows/HeroStarReward";
    static constexpr const char* Win_NewsDebriefing = "UI/Windows/NewsDebriefing";
    static constexpr const char* Win_Debriefing = "UI/Windows/Debriefing";
    static constexpr const char* Win_ScoreBoard = "UI/Windows/ScoreBoard";
    static constexpr const char* Win_GoalBoard = "UI/Windows/GoalBoard";
    static constexpr const char* Win_HighlightBanner = "UI/Windows/HighlightBanner";
    static constexpr const char* Win_NewSeasonPrompt = "UI/Windows/NewSeasonPrompt";
    static constexpr const char* Win_UnlockItemPrompt = "UI/Windows/UnlockItemPrompt";
    static constexpr const char* Win_EnterName = "UI/Windows/Win_EnterName";
    static constexpr const char* Win_PlayerInfo = "UI/Windows/PlayerInfo";
    static constexpr const char* Win_MatchInfo = "UI/Windows/MatchInfo";
    static constexpr const char* Win_InGameSetting = "UI/Windows/InGameSetting";
    static constexpr const char* Win_ChestTip = "UI/Windows/Win_ChestTip";
    static constexpr const char* Win_LegendaryMatchPrompt = "UI/Windows/LegendaryMatchPrompt";
    static constexpr const char* Win_StarTournamentPrompt = "UI/Windows/StarTournamentPrompt";
    static constexpr const char* Win_StarTournamentProgress = "UI/Windows/StarTournamentProgress";
    static constexpr const char* Win_TeamTournamentPrompt = "UI/Windows/TeamTournamentPrompt";
    static constexpr const char* Win_Login = "UI/Windows/Login";
    static constexpr const char* Win_Register = "UI/Windows/Register";
    static constexpr const char* Win_Tips = "UI/Windows/Tips";
    static constexpr const char* Win_RealNameVerify = "UI/Windows/RealNameVerify";
    static constexpr const char* Win_DebriefingSimple = "UI/Windows/DebriefingSimple";
    static constexpr const char* Win_DebriefingTraining = "UI/Windows/DebriefingTraining";
    static constexpr const char* Win_DebriefingNew = "UI/Windows/DebriefingNew";
    static constexpr const char* Win_InGameSettingSimple = "UI/Windows/InGameSettingSimple";
    static constexpr const char* Win_BonusItemPrompt = "UI/Windows/BonusItemPrompt";
    static constexpr const char* Win_ChooseSeasonClubSimple = "UI/Windows/ChooseSeasonClubSimple";
    static constexpr const char* Win_ChooseSeasonClubSimpleArabic = "UI/Windows/ChooseSeasonClubSimpleArabic";
    static constexpr const char* Win_ChooseClubNumberSimple = "UI/Windows/ChooseClubNumberSimple";
    static constexpr const char* Win_ChooseClubNumberSimpleNew = "UI/Windows/ChooseClubNumberSimpleNew";
    static constexpr const char* Win_ChooseClubNumberSimple3x3 = "UI/Windows/ChooseClubNumberSimple3x3";
    static constexpr const char* Win_ReviewSimple = "UI/Windows/ReviewSimple";
    static constexpr const char* Win_EnterNameSimple = "UI/Windows/Win_EnterNameSimple";
    static constexpr const char* Win_PlayerInfoSimpleArabic = "UI/Windows/PlayerInfoSimpleArabic";
    static constexpr const char* Win_PlayerInfoSimple = "UI/Windows/PlayerInfoSimple";
    static constexpr const char* Win_ExitGameSimple = "UI/Windows/ExitGameSimple";
    static constexpr const char* Win_Interstitial = "UI/Windows/Interstitial";
    static constexpr const char* Win_MatchInfoSimple0 = "UI/Windows/MatchInfoSimple0";
    static constexpr const char* Win_Subscription = "UI/Windows/Subscription";
    static constexpr const char* Win_RemoveAD = "UI/Windows/Win_RemoveAD";
    static constexpr const char* Win_MissionsTraining = "UI/Windows/MissionsTraining";
    static constexpr const char* Win_NewActivityTraining = "UI/Windows/NewActivityTraining";
    static constexpr const char* Win_DailyChallengeCalendar = "UI/Windows/DailyChallengeCalendar";
    static constexpr const char* Win_ScoreBoardMatch = "UI/Windows/ScoreBoardMatch";
    static constexpr const char* Win_LoginSimple = "UI/Windows/LoginSimple";
    static constexpr const char* Win_SaveFile = "UI/Windows/SaveFile";
    static constexpr const char* Win_Instance = "UI/Windows/Instance";
    static constexpr const char* Win_LoadingInstance = "UI/Windows/LoadingInstance";
    static constexpr const char* Win_MatchInfoSimple1 = "UI/Windows/MatchInfoSimple1";
    static constexpr const char* Win_ChooseSeasonClubSimple1 = "UI/Windows/ChooseSeasonClubSimple1";
    static constexpr const char* Win_ChooseSeasonClubSimpleArabic1 =
        "UI/Windows/ChooseSeasonClubSimpleArabic1";
    static constexpr const char* Win_DebriefingSimple1 = "UI/Windows/DebriefingSimple1";
    static constexpr const char* Win_ScoreBoard1 = "UI/Windows/ScoreBoard1";
    static constexpr const char* Win_GoalBoard1 = "UI/Windows/GoalBoard1";
    static constexpr const char* Win_Subscription1 = "UI/Windows/Subscription1";
    static constexpr const char* Win_EnterNameSimple1 = "UI/Windows/Win_EnterNameSimple1";
    static constexpr const char* Win_ChooseClubNumberSimple3x31 = "UI/Windows/ChooseClubNumberSimple3x31";
    static constexpr const char* Win_CMPAsk = "UI/Windows/CMPAsk";
    static constexpr const char* Win_TransferTargets = "UI/Windows/TransferTargets";
    static constexpr const char* Win_TransferTargetsArabic = "UI/Windows/TransferTargetsArabic";
    static constexpr const char* Win_QuitLevelConfirm = "UI/Windows/QuitLevelConfirm";
    static constexpr const char* Win_QuitLevelConfirmBuff = "UI/Windows/QuitLevelConfirmBuff";
    static constexpr const char* Win_QuitLevelConfirmSeasonAward = "UI/Windows/QuitLevelConfirmSeasonAward";
    static constexpr const char* Win_PrivacyPolicy = "UI/Windows/PrivacyPolicy";
    static constexpr const char* Win_MatchRecorder = "UI/Windows/MatchRecorder";
    static constexpr const char* Win_RemoveADNew = "UI/Windows/RemoveADNew";
    static constexpr const char* Win_PlayerInfoNew = "UI/Windows/PlayerInfoNew";
    static constexpr const char* Win_PlayerInfoNewArabic = "UI/Windows/PlayerInfoNewArabic";
    static constexpr const char* Win_SeasonAwardProgress = "UI/Windows/SeasonAwardProgress";
    static constexpr const char* Win_SeasonAwardInfo = "UI/Windows/SeasonAwardInfo";
    static constexpr const char* Win_AutoSaveFile = "UI/Windows/AutoSaveFile";
    static constexpr const char* Win_AutoSaveFileConfirm = "UI/Windows/AutoSaveFileConfirm";
    static constexpr const char* Win_FAQ = "UI/Windows/FAQ";
    static constexpr const char* Win_FAQArabic = "UI/Windows/FAQArabic";
    static constexpr const char* Win_Subpackege = "UI/Windows/Subpackege";         // sic
    static constexpr const char* Win_SubpackegeTip = "UI/Windows/SubpackegeTip";   // sic
    static constexpr const char* Win_Social = "UI/Windows/Social";
    static constexpr const char* Win_Store = "UI/Windows/Store";
    static constexpr const char* Win_InGameStore = "UI/Windows/InGameStore";
    static constexpr const char* Win_VideoSkipTicket = "UI/Windows/VideoSkipTicket";
    static constexpr const char* Win_Promote = "UI/Windows/Promote";
    static constexpr const char* Win_NoAds = "UI/Windows/Win_NoAds";
    static constexpr const char* Win_AgeVerificationTips = "UI/Windows/Win_AgeVerificationTips";

    // UI/Windows/Rewind/
    static constexpr const char* Win_LoseRetry = "UI/Windows/Rewind/LoseRetry";
    static constexpr const char* Win_RewindConfirm = "UI/Windows/Rewind/RewindConfirm";
    static constexpr const char* Win_RewindConfirmSimple = "UI/Windows/Rewind/RewindConfirmSimple";
    static constexpr const char* Win_RewindConfirmSeasonAward = "UI/Windows/Rewind/RewindConfirmSeasonAward";
    static constexpr const char* Win_RewindConfirmSeasonAwardAndBuff =
        "UI/Windows/Rewind/RewindConfirmSeasonAwardAndBuff";
    static constexpr const char* Win_RewindConfirmTraining = "UI/Windows/Rewind/RewindConfirmTraining";
    static constexpr const char* Win_RewindConfirmCountStep = "UI/Windows/Rewind/RewindConfirmCountStep";
    static constexpr const char* Win_RewindConfirmBuff = "UI/Windows/Rewind/RewindConfirmBuff";
    static constexpr const char* Win_RewindConfirmNew = "UI/Windows/Rewind/RewindConfirmNew";
    static constexpr const char* Win_RewindConfirmFree = "UI/Windows/Rewind/RewindConfirmFree";
    static constexpr const char* Win_RewindConfirmNoNetwork = "UI/Windows/Rewind/RewindConfirmNoNetwork";

    // UI/Windows/TrainMode/
    static constexpr const char* Win_TrainModeWin = "UI/Windows/TrainMode/TrainModeWin";
    static constexpr const char* Win_TrainModeLose = "UI/Windows/TrainMode/TrainModeLose";
    static constexpr const char* Win_Hint = "UI/Windows/TrainMode/Win_Hint";
    static constexpr const char* Win_Fade = "UI/Windows/TrainMode/Win_Fade";

    // UI/Windows/Guild/
    static constexpr const char* Win_SelectGuildFlag = "UI/Windows/Guild/Win_SelectGuildFlag";
    static constexpr const char* Win_GuildDetailInfo = "UI/Windows/Guild/Win_GuildDetailInfo";
    static constexpr const char* Win_EditGuild = "UI/Windows/Guild/Win_EditGuild";
    static constexpr const char* Win_GuildMemberMenu = "UI/Windows/Guild/Win_GuildMemberMenu";
    static constexpr const char* Win_TeamUnlokced = "UI/Windows/Guild/Win_TeamUnlocked";   // sic
    static constexpr const char* Win_MyPopUpChat = "UI/Windows/Guild/Win_MyPopUpChat";
    static constexpr const char* Win_RankPlayerMenu = "UI/Windows/Guild/Win_RankPlayerMenu";

    // UI/Windows/Common/
    static constexpr const char* Win_NoConnection = "UI/Windows/Common/Win_NoConnection";
    static constexpr const char* Win_BlockLoading = "UI/Windows/Common/Win_BlockLoading";
    static constexpr const char* Win_AlertBox = "UI/Windows/Common/Win_AlertBox";
    static constexpr const char* Win_MessageBox = "UI/Windows/Common/Win_MessageBox";

    // UI/Windows/Shop/
    static constexpr const char* Win_Shop = "UI/Windows/Shop/Win_InGameShop";
    static constexpr const char* Win_BuySucess = "UI/Windows/Shop/Win_BuySuccess";   // sic

    // UI/WindowsActivity/
    static constexpr const char* Win_DebriefingChallenge = "UI/WindowsActivity/DebriefingChallenge";
    static constexpr const char* Win_RewindConfirmChallenge = "UI/WindowsActivity/RewindConfirmChallenge";
    static constexpr const char* Win_ChooseMatchSide = "UI/WindowsActivity/ChooseMatchSide";
    static constexpr const char* Win_Missions = "UI/WindowsActivity/Missions";
    static constexpr const char* Win_NewActivity = "UI/WindowsActivity/NewActivity";
    static constexpr const char* Win_NewInstance = "UI/WindowsActivity/NewInstance";
    static constexpr const char* Win_ChooseMatchSide1 = "UI/WindowsActivity/ChooseMatchSide1";
    static constexpr const char* Win_Missions1 = "UI/WindowsActivity/Missions1";
    static constexpr const char* Win_NewActivity1 = "UI/WindowsActivity/NewActivity1";
    static constexpr const char* Win_RewindConfirmChallenge1 = "UI/WindowsActivity/RewindConfirmChallenge1";
    static constexpr const char* Win_JigsawActivity = "UI/WindowsActivity/JigsawActivity";
    static constexpr const char* Win_JigsawNewActivity = "UI/WindowsActivity/JigsawNewActivity";
    static constexpr const char* Win_JigsawActivityInfo = "UI/WindowsActivity/JigsawActivityInfo";
    static constexpr const char* Win_RewindConfirmJigsaw = "UI/WindowsActivity/RewindConfirmJigsaw";
    static constexpr const char* Win_RewindConfirmOuterBuild = "UI/WindowsActivity/RewindConfirmOuterBuild";
    static constexpr const char* Win_NewMinigame = "UI/WindowsActivity/NewMinigame";
    static constexpr const char* Win_Minigame = "UI/WindowsActivity/Minigame";
    static constexpr const char* Win_NewCardCollection = "UI/WindowsActivity/NewCardCollection";
    static constexpr const char* Win_CardCollection = "UI/WindowsActivity/CardCollectionMain";
    static constexpr const char* Win_CardCollectionBinderDetail =
        "UI/WindowsActivity/CardCollectionBinderDetail";
    static constexpr const char* Win_CardCollectionCardDetail = "UI/WindowsActivity/CardCollectionCardDetail";
    static constexpr const char* Win_CardCollectionStarStore = "UI/WindowsActivity/CardCollectionStarStore";
    static constexpr const char* Win_CardCollectionInfo = "UI/WindowsActivity/CardCollectionInfo";
    static constexpr const char* Win_CardCollectionBinderComplete =
        "UI/WindowsActivity/CardCollectionBinderComplete";
    static constexpr const char* Win_CardCollectionWildCardSelect =
        "UI/WindowsActivity/CardCollectionWildCardSelect";
    static constexpr const char* Win_CardCollectionWildCardAppear =
        "UI/WindowsActivity/CardCollectionWildCardAppear";
    static constexpr const char* Win_CardCollectionWildCardTransform =
        "UI/WindowsActivity/CardCollectionWildCardTransform";
    static constexpr const char* Win_NewOuterBuild = "UI/WindowsActivity/NewOuterBuild";
    static constexpr const char* Win_OuterBuild = "UI/WindowsActivity/OuterBuild";
    static constexpr const char* Win_OuterBuildInfo = "UI/WindowsActivity/OuterBuildInfo";
    static constexpr const char* Win_OuterBuildQuitConfirm = "UI/WindowsActivity/OuterBuildQuitConfirm";
    static constexpr const char* Win_MatchInfoInstance = "UI/WindowsActivity/MatchInfoInstance";
    static constexpr const char* Win_InstanceInfo = "UI/WindowsActivity/InstanceInfo";
    static constexpr const char* Win_Instance2ndConfirm = "UI/WindowsActivity/Instance2ndConfirm";
    static constexpr const char* Win_QuitInstanceConfirm = "UI/WindowsActivity/QuitInstanceConfirm";
    static constexpr const char* Win_InstanceSettlement = "UI/WindowsActivity/InstanceSettlement";
    static constexpr const char* Win_RewindConfirmInstance = "UI/WindowsActivity/RewindConfirmInstance";
    static constexpr const char* Win_ChapterInfoInstance = "UI/WindowsActivity/ChapterInfoInstance";
    static constexpr const char* Win_PvPMatching = "UI/WindowsActivity/PvPMatching";
    static constexpr const char* Win_PvPDebriefing = "UI/WindowsActivity/DebriefingPvP";
    static constexpr const char* Win_PvPHistory = "UI/WindowsActivity/PvPHistory";
    static constexpr const char* Win_CheckConnection = "UI/WindowsActivity/CheckConnection";
    static constexpr const char* Win_WeakConnection = "UI/WindowsActivity/WeakConnection";
    static constexpr const char* Win_QuitPvPConfirm = "UI/WindowsActivity/QuitPvPConfirm";
    static constexpr const char* Win_NewPvP = "UI/WindowsActivity/NewPvP";
    static constexpr const char* Win_PKInfo = "UI/WindowsActivity/PKInfo";
    static constexpr const char* Win_PKShare = "UI/WindowsActivity/PKShare";
    static constexpr const char* Win_PKMatchResult = "UI/WindowsActivity/PKMatchResult";

    // UI/WindowsGloryRoom/
    static constexpr const char* Win_SeasonStats = "UI/WindowsGloryRoom/SeasonStats";
};

}   // namespace Common
