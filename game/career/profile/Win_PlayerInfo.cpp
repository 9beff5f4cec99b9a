/*
 * Fills the hero's card and handles what can be opened from it. OnOpen reads from its parameter
 * which hero is meant, and the flag `instance` then selects the source of nation, name and figures
 * in the Show methods. The trophy room and the award window hide the card while they are open;
 * Enabled refreshes the notification when it returns. A changed career name that begins with "#"
 * goes to the name service, and its answer may move the whole career through MoveCareerTo.
 */
#include "game/career/profile/Win_PlayerInfo.h"

#include "game/avatar/catalogue/AvatarSave.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/name/Win_EnterName.h"
#include "game/avatar/portrait/ProfilePic.h"
#include "game/career/WindowID.h"
#include "game/career/awards/Win_SeasonAwardProgress.h"
#include "game/career/entries/MapRules.h"
#include "game/career/map/Titles.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/Util.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/level/ProgressJumpMarker.h"
#include "game/level/SceneHelper.h"
#include "game/net/copies/CareerJump.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/web/WebServices.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiImage.h"
#include "runtime/web/Client.h"

namespace {

/// Gives the scene that is next now.
int MoveCareerTo(int scene) {
    // Scene 0 stands for a new beginning: the career goes to scene 1, and the chosen role and the
    // season's club are cleared, so that nothing of the old career decides about the new one.
    const bool beginsAnew = scene == 0;
    if (beginsAnew) {
        scene = 1;
        SyncIntData::SetInt(Srv::select_role, 0);
        EasySave::SetString(saveKey::seasonClub, "");
    }
    // Read before SetProgress overwrites it. The marker is set for a real jump: from 40 to 55 it
    // marks 55, but a code for the scene he is already at, or a new beginning, leaves no mark.
    const int before = GameProgress::RawProgress();
    GameProgress::SetProgress(scene);
    if (!beginsAnew && before != scene) ProgressJumpMarker::Set(scene);
    // The career is settled once the new progress is in place, and saving comes last so that it
    // includes what the settling has changed.
    SettleCareerAfterJump();
    PlayerSetting::Save();
    return scene;
}

// The code is taken by value, because the coroutine goes on after the caller's string is gone.
rt::Routine AskNameService(std::string code) {
    rt::WebRequest request;
    request.address = "/changename?name=" + rt::PercentEncode(code);
    rt::WebAnswer answer;
    co_await Common::Util::AskServer(request, &answer);
    Win_PlayerInfo::Client_DownloadCompleted(answer);
}

}   // namespace

void Win_PlayerInfo::Describe(rt::Fields<Win_PlayerInfo>& saved) {
    saved("closeBtn", &Win_PlayerInfo::closeBtn);
    saved("saveBtn", &Win_PlayerInfo::saveBtn);
    saved("ModifyNameBtn", &Win_PlayerInfo::ModifyNameBtn);
    saved("seasonAwardButton", &Win_PlayerInfo::seasonAwardButton);
    saved("ProfilePic", &Win_PlayerInfo::portrait);
    saved("StarCount", &Win_PlayerInfo::StarCount);
    saved("Number", &Win_PlayerInfo::Number);
    saved("Club", &Win_PlayerInfo::Club);
    saved("GoalCount", &Win_PlayerInfo::GoalCount);
    saved("AssistCount", &Win_PlayerInfo::AssistCount);
    saved("Name", &Win_PlayerInfo::HeroName);
    saved("Nationality", &Win_PlayerInfo::Nationality);
    saved("deco0", &Win_PlayerInfo::deco0);
    saved("deco1", &Win_PlayerInfo::deco1);
    saved("notification", &Win_PlayerInfo::notification);
}

void Win_PlayerInfo::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Without a bool as parameter the card is the career hero's.
    instance = TryParameterAs<bool>(parameter).value_or(false);
    CloseOnClick(closeBtn);
    ui::OnClick(saveBtn, this, &Win_PlayerInfo::OpenGloryRoom);
    ui::OnClick(ModifyNameBtn, this, &Win_PlayerInfo::OnModifyName);
    ui::OnClick(seasonAwardButton, this, &Win_PlayerInfo::OpenSeasonAward);
    RefreshGloryRoomState();
    ui::Show(saveBtn, PlayerSeasonDataSave::HasTrophy());
    portrait->Refresh(nullptr, false, nullptr, instance);
    ShowNation();
    ShowClub();
    ShowFigures();
    ShowName();
    ui::Show(notification, !instance && Titles::HasNewHonour());
    ui::Show(seasonAwardButton, PZ::ABTest::SeasonAwardMode() == 2 &&
                                    PZ::SeasonAwardManager::IsActivated(GameProgress::SeasonID()));
    if (!instance) EventLog::LogEvent("player_info_main");
}

void Win_PlayerInfo::ShowNation() {
    auto flag = FlagHelper::GetNationSprite(instance ? PlayerSetting::InstanceNationality()
                                                     : PlayerSetting::Nationality());
    // No flag for the stored nation: the nation of the player's place is used and also stored, so
    // the next opening finds it. It is written to the hero that is shown, not to both.
    if (!flag) {
        const std::string nation = PZ::GameData::NationByPlace();
        instance ? PlayerSetting::SetInstanceNationality(nation) : PlayerSetting::SetNationality(nation);
        flag = FlagHelper::GetNationSprite(nation);
    }
    Nationality->SetSprite(flag);
    ui::Show(ui::ParentOf(Nationality), PZ::UI_LevelTour::Shared().LevelTourExtraReady);
}

void Win_PlayerInfo::ShowClub() {
    const auto* club = PZ::GameData::GetCurrentSeasonClub();
    // For the champion road the club's row is hidden, yet the code goes on: the decorations still
    // take the current club's colours.
    ui::Show(ui::ParentOf(Club), club && !instance);
    if (!club) return;
    ui::SetWritten(Club, PZ::GameData::GetString(club->NameStr));
    // The decorations are optional in the window's layout, and one alone isn't coloured.
    if (!deco0 || !deco1) return;
    const auto [shirt, trim] = TeamAvatarHelper::GetTeamCoatColor(club->AvatarId);
    deco0->SetColor(trim);
    deco1->SetColor(shirt);
}

void Win_PlayerInfo::ShowFigures() {
    const auto show = [](const rt::Ref<rt::UiText>& label, int figure) {
        ui::SetText(label, rt::ToText(figure));
    };
    // The champion road keeps each total under one key, while the career adds up its scene
    // records. The function is passed and not its result, so the sum is worked out for the career
    // hero alone.
    const auto count = [this](const char* roadKey, int (*ofCareer)()) {
        return instance ? EasySave::GetInt(roadKey, 0) : ofCareer();
    };
    show(Number, AvatarSave::GetAvatarID(instance ? Srv::national_coat_number : Srv::coat_number, false));
    show(StarCount, count("instance_coins", PZ::Utils::GetAllLevelStarRecordCount));
    // Installations with a version number above 19 take goals and assists from the counts above;
    // older ones read a single stored total.
    const bool countsByScene = Common::Util::VersionStrToNum(VersionData::InstallVersion()) > 19;
    show(GoalCount, countsByScene ? count(saveKey::instanceGoals, PZ::Utils::GetAllHeroGoalRecordCount)
                                  : SyncIntData::GetInt(Srv::goal_count));
    show(AssistCount, countsByScene ? count(saveKey::instanceAssists, PZ::Utils::GetAllHeroAssistRecordCount)
                                    : SyncIntData::GetInt(Srv::assist_count));
}

void Win_PlayerInfo::ShowName() {
    ui::SetWritten(HeroName, instance ? PZ::GameData::InstanceHeroName() : PZ::GameData::HeroName());
}

void Win_PlayerInfo::Enabled() {
    // Runs when the card is switched on again, for instance after the trophy room. The mark goes
    // once no honour is new any more, and since it is hidden then, the event is logged once for
    // it.
    if (!ui::IsShown(notification) || Titles::HasNewHonour()) return;
    EventLog::LogEvent("glory_room_notification_removed", "progress", GameProgress::Progress());
    ui::Show(notification, false);
}

void Win_PlayerInfo::Update() {
    timer += rt::Clock::DeltaTime();
    // Asks for the trophy room's pack again about twice a second while the card is active; the
    // first request is made in OnOpen.
    if (timer <= 0.5f) return;
    timer = 0;
    RefreshGloryRoomState();
}

void Win_PlayerInfo::RefreshGloryRoomState() {
    PZ::MapRules::Fetch({"gloryroom"});
}

void Win_PlayerInfo::OpenGloryRoom() {
    EventLog::LogEvent("glory_room_player_info");
    // The callback comes later, when the window may be gone, so it holds a reference that it can
    // test instead of `this`.
    SceneHelper::SwitchToGloryRoom([self = rt::Ref<rt::Object>(Owner())] {
        if (self) self->SetActive(false);
    });
}

void Win_PlayerInfo::OpenSeasonAward() {
    WindowBase* progress =
        Win_SeasonAwardProgress::Open(GameProgress::SeasonID(), Win_SeasonAwardProgress::SourcePlayerInfo);
    // Without a window the card has to stay, as nothing would switch it on again. Otherwise it is
    // hidden until the other window closes.
    if (!progress) return;
    Owner().SetActive(false);
    progress->OnWindowClose.Add({this, [this] { Owner().SetActive(true); }});
}

void Win_PlayerInfo::OnModifyName() {
    auto* window = Common::ViewManager::Instance().OpenWindow<Win_EnterName>(
        Common::WindowID::Win_EnterNameSimple1, {.parameter = instance});
    if (!window) return;
    window->Setup(instance ? PZ::GameData::InstanceHeroName() : PZ::GameData::HeroName(), true);
    // The career name is copied when the window opens, as by the time it closes the old one can't
    // be asked for any more. It is the career name for both heroes, so a new name on the champion
    // road isn't read as a code.
    window->OnWindowClose.Add({this, [this, before = PZ::GameData::HeroName()] { AfterNameWindow(before); }});
}

void Win_PlayerInfo::AfterNameWindow(const std::string& before) {
    ShowName();
    const std::string name = PZ::GameData::HeroName();
    // The "#" is cut off: "#ab12" asks for "ab12". The routine is started apart from this window,
    // so the answer is handled in a static method that needs no open card.
    if (name != before && name.starts_with('#')) rt::StartRoutine(AskNameService(name.substr(1)));
}

/// An empty answer: it is no code, but a name.
void Win_PlayerInfo::Client_DownloadCompleted(const rt::WebAnswer& result) {
    if (result.IsOk() && result.body.empty()) return;
    int scene = 0;
    // The number must parse, lie between 0 and the highest scene, and belong to a season. Scene 0
    // has no season of its own, so it is checked as scene 1.
    const bool isKnown = result.IsOk() && rt::TryParse(result.body, scene) && scene >= 0 &&
                         scene <= PZ::ABTest::MaxSceneId() &&
                         PZ::GameData::GetSeasonByProgress(std::max(scene, 1), {});
    // The career is moved while the parameter is being built, and only for a known code. The
    // message can thus name the scene that was reached: 1 when the service answered 0.
    Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_AlertBox,
        Win_AlertBox::AlertBoxParameter{.Content = isKnown ? "name_code_scene" : "name_code_failed",
                                        .ContentParam = isKnown ? rt::ToText(MoveCareerTo(scene)) : "",
                                        .isGoodNews = isKnown});
}
