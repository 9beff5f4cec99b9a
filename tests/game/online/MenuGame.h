/*
 * Gives a test the main menu at a chosen point of the career, and short ways to press its buttons
 * and those of the window in front. The constructor goes through the start page once and raises
 * the progress directly, without playing the matches. Tests that change the save afterwards call
 * ComeBack() to enter the menu again.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "game/app/Start.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "runtime/scene/Scene.h"
#include "tests/game/OpenedGame.h"
#include "tools/robot/Eyes.h"

/// The other style, with a named hero on its main menu. He has taken every first offer.
class MenuGame : public OpenedGame {
public:
    explicit MenuGame(int progress, const Device& device = {.width = 547, .height = 972})
        : OpenedGame(device) {
        ChooseOtherStyle();
        EXPECT_TRUE(WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }));
        // The menu is first reached at progress 2 with the role already chosen; the name and
        // nationality follow there.
        GameProgress::SetProgress(2);
        SyncIntData::SetInt(Srv::select_role, 1);
        EXPECT_TRUE(Reach("Menu"));
        PlayerSetting::SetNationality("England");
        PZ::GameData::SetHeroName("Kessler");
        PlayerSetting::SetHeroNameInputted(true);
        // Goes up one scene at a time, since an offer is signed at the progress where it is made.
        // Each signing also sets up the awards of the season it belongs to.
        for (int scene = 3; scene <= progress; ++scene) {
            GameProgress::SetProgress(scene);
            if (SceneHelper::SignFirstOffer())
                PZ::SeasonAwardManager::InitSeasonAward(GameProgress::SeasonID());
        }
        ComeBack();
    }

    /// As after a match or a new start; it may be a transfer that comes.
    void ComeBack() {
        // Windows are closed and scenes unloaded before the switch, so nothing of the last visit
        // stays in view.
        Common::ViewManager::Instance().CloseAllWindow(false);
        SceneHelper::UnloadScnesExcept({});
        Step(3);
        SceneHelper::SwitchToMainMenu();
        EXPECT_TRUE(WaitUntil([] { return !SceneHelper::IsLoading(); }));
        Step(2);
    }
    static std::string Home(const std::string& node) { return "Menu/Safe/Tabs/Home/" + node; }
    void Press(const std::string& path) {
        Click(path);
        Wait(0.6);
    }
    static rt::Object& Window() { return Common::ViewManager::Instance().GetCurrentWindow()->Owner(); }
    void PressInWindow(const std::string& node) {
        // Looks only among the controls of the front window, so a button of the same name beneath
        // it is not hit.
        const auto controls = robot::Pressables(&Window());
        const auto found = std::ranges::find(controls, node, &robot::Pressable::name);
        ASSERT_NE(found, controls.end()) << node;
        Tap(found->place);
        Wait(0.6);
    }
    [[nodiscard]] bool ReachWindow(const std::string& name) {
        const bool isThere = WaitUntil([&] { return robot::WindowName() == name; }, 30);
        // One more second lets the window finish opening before it is tapped.
        Wait(1);
        return isThere;
    }
};
