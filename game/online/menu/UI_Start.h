#pragma once

#include <functional>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

class ProfilePic;
class StringID;
class UI_MenuBag;
namespace rt {
class UiGroup;
class UiImage;
}   // namespace rt

/// The main menu, the home of the other style: five tabs before the season's poster, and the way into the
/// next match. `SceneHelper::SwitchToMainMenu` loads it anew for each visit. See docs/menu.md.
class UI_Start : public rt::Component {
public:
    enum MainMenuTab { ShopTab, EnergyTab, HomeTab, TeamTab, RankTab, Count };

    static void Describe(rt::Fields<UI_Start>& saved);

    void SwitchTab(MainMenuTab tab);
    MainMenuTab CurrentTab() const { return currentTab; }
    rt::Toggle& ShopToggle() const { return *bottomToggles[ShopTab]; }
    void ActiveBuff(bool active);
    void ActiveLevelChest(bool active);

    void ShowMatchInfo();
    /// With the ways to the tabs that have energy and medals.
    void OfferEnergy(bool closeOther, rt::Delegate<> bought = {});
    /// Takes no more touches and calls this switch of scenes. Nothing while the menu is on its way out.
    void LeaveBy(const std::function<void()>& change);

private:
    void Created() override;
    void Start() override;
    void Update() override;
    void Disabled() override;
    void Resized() override;

    void WireButtons();
    void ShowCareer();
    void OpenAskedTab();
    rt::Routine Announce();
    rt::Routine AnnounceGuilds();
    void AutoRefresh();
    void TellOfLostGuild();
    void RefreshBuff();
    void RefreshLevelChest();
    void OnLevelChest();
    void OnLockerRoom();
    void OnPlayerInfoButton();
    void GotoGloryJourney();

    // UI_Start_Tabs.cpp
    void PrepareTabs();
    void OnBottomToggle(bool isOn);
    MainMenuTab ShowToggles();
    void SlideTo(MainMenuTab tab);

    // UI_Start_Match.cpp
    void OnStart();
    rt::Routine EnterGame();
    void JumpToTypedLevel();

    rt::Ref<rt::UiGroup> canvasGroup;
    rt::Ref<rt::Button> settingButton, startButton, lockerRoomButton, playerInfoBtn, bgBtn;
    rt::Ref<StringID> startLevel, seasonText;
    rt::Ref<rt::UiText> seasonTitle, heroName, starCount;
    rt::Ref<ProfilePic> profilePic;
    rt::Ref<rt::Object> notificationLocker, noConnection;

    rt::Ref<rt::Button> buffButton;
    rt::Ref<rt::UiText> buffTimeText;
    rt::Ref<rt::UiImage> buffIcon;
    rt::Ref<StringID> buffCombo;
    rt::Ref<UI_MenuBag> levelChestUI;
    rt::Ref<StringID> levelChestText;

    // By tab
    std::vector<rt::Ref<rt::Toggle>> bottomToggles;
    std::vector<rt::Ref<rt::UiText>> bottomTexts;
    std::vector<rt::Ref<rt::Object>> tabs;
    rt::Ref<rt::Object> togglesLayout, toggleMark;
    MainMenuTab currentTab = HomeTab;
    rt::Ref<rt::Object> lastPanel;

    bool _showMatchInfo = false;
    bool _clickEnter = false;
    bool bLoading = false;   // a switch of scenes is under way
};
