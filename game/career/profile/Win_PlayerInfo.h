#pragma once

#include "game/foundation/windows/WindowBase.h"

class ProfilePic;
namespace rt {
class UiGraphic;
class UiImage;
class UiText;
struct WebAnswer;
}   // namespace rt

/// The hero's card: portrait, name, nation, club and figures; and the way to his trophies. Open it with true
/// for the hero of the champion road.
class Win_PlayerInfo : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_PlayerInfo>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnModifyName();
    /// A career name that begins with "#" is a code from our support: the name service answers with the scene
    /// that it leads to, or with 0 for a new beginning.
    static void Client_DownloadCompleted(const rt::WebAnswer& result);

private:
    void Enabled() override;
    void Update() override;
    void ShowNation();
    void ShowClub();
    void ShowFigures();
    void ShowName();
    void AfterNameWindow(const std::string& before);
    void OpenGloryRoom();
    void OpenSeasonAward();
    static void RefreshGloryRoomState();

    rt::Ref<rt::Button> closeBtn, saveBtn /* the trophy room */, ModifyNameBtn, seasonAwardButton;
    rt::Ref<::ProfilePic> portrait;
    rt::Ref<rt::UiText> StarCount, Number, Club, GoalCount, AssistCount, HeroName;
    rt::Ref<rt::UiImage> Nationality;
    rt::Ref<rt::UiGraphic> deco0, deco1;   // in the club's colours
    rt::Ref<rt::Object> notification;
    bool instance = false;
    float timer = 0;   // seconds since the trophy room's pack was looked after
};
