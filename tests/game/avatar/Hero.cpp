// Choosing, naming and dressing the hero, by touch and key.

#include <gtest/gtest.h>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/lockerroom/LockerScreen.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/avatar/name/Win_EnterName.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/avatar/selection/SelectRole.h"
#include "game/career/WindowID.h"
#include "game/career/profile/Win_PlayerInfo.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/level/SceneHelper.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/assets/Settings.h"
#include "runtime/device/Input.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiText.h"
#include "runtime/web/Client.h"
#include "tests/game/OpenedGame.h"
#include "tools/common/wire/TestWire.h"

namespace {

// Each test starts at the start page of a running game in a tall window. The helpers drive it
// through the input feed and find things by their path in the scene. Taps and drags are not given
// in window pixels: the drag of 540 that turns the hero is called half the screen, so the space is
// about 1080 wide although the window has 547.
struct Hero : testing::Test {
    OpenedGame game{{.width = 547, .height = 972}};

    void SetUp() override { game.ReachStartPage(); }

    // The false asks for the career's hero. The road has a set of its own, which the same calls
    // reach with true.
    static int Worn(Srv::AvatarParts part) { return AvatarSave::GetAvatarID(part, false); }
    static bool Shows(std::string_view path) { return rt::Object::FindInScenes(path); }
    // Down and up fall into separate steps, so the game sees the key held for one of them.
    void Press(rt::Key key) {
        rt::InputFeed::KeyDown(key);
        game.Step();
        rt::InputFeed::KeyUp(key);
        game.Step();
    }
    // The whole text arrives at once, not key by key. An empty text writes nothing but still lets
    // two steps pass.
    void Type(std::string_view text) {
        rt::InputFeed::Text(text);
        game.Step(2);
    }
    rt::Vec3 PlaceOf(int number) const {
        return game.Find(rt::Format("moveObject/AllRoles/{0}", number)).Place().Position();
    }
    /// On the half of his chest that lies towards the middle man.
    void TapCandidate(int number) {
        rt::Vec3 feet = PlaceOf(number);
        // At most 0.12 towards candidate 3: a man at x = -0.8 beside a middle man at 0 is tapped
        // at -0.68. For candidate 3 himself the shift is 0.
        feet.x += std::clamp(PlaceOf(3).x - feet.x, -0.12f, 0.12f);
        const rt::Vec3 chest = rt::Camera::Main()->WorldToPixels(feet + rt::Vec3{0, 1.4f, 0});
        game.Tap({chest.x, chest.y});
    }
    // The name of the hair tells one group of candidates from the next, since the objects' paths
    // stay the same.
    std::string HairOf(std::string_view path) const {
        return game.Find(path).GetBelow<PlayerRenderers>()->hairs->Name();
    }
    // The hair tab is the sign that the room has been built. A failed ASSERT leaves this helper
    // but not the test that called it, and it needs a function that returns void.
    void EnterLockerRoom() {
        SceneHelper::SwitchToLockerRoom();
        ASSERT_TRUE(game.Reach("Locker/Floor/Tabs/Row/hair"));
        game.Wait(0.4);
    }
    // The id must belong to a window of the type given, which the compiler cannot check. The flag
    // is true for the road's hero and false for the career's. The reference must not be used once
    // the window has been closed.
    template <class Window>
    Window& Open(const char* id, bool instance) {
        auto* window = Common::ViewManager::Instance().OpenWindow<Window>(id, {.parameter = instance});
        game.Wait(0.5);
        return *window;
    }
};

// Ends with a slash, because each cell is named after the id of its item.
const std::string cellsOfLocker = "Locker/Floor/Items/Viewport/Content/";

}   // namespace

TEST_F(Hero, IsChosenWithHisNationWhateverElseIsTappedMeanwhile) {
    // With 0 the scene offers the career's groups. Left as the start page has it, the same scene
    // shows the road's women and has no Others button. It also makes the 1 at the end the work of
    // this choice.
    SyncIntData::SetInt(Srv::select_role, 0);
    PZ::GameData::SetCityInfo({"Japan", "Sendai", "38", "141"});
    SceneHelper::SwitchToSelectRole();
    ASSERT_TRUE(game.Reach("SelectRole/Tip"));
    game.Picture("role_five");
    const std::string firstHair = HairOf("moveObject/AllRoles/3");
    game.Click("SelectRole/Others");   // it was meant for the match's result
    game.Wait(1.5);
    EXPECT_EQ(HairOf("moveObject/AllRoles/3"), firstHair);
    // A change lasts up to 1.5 seconds, 0.3 before the tap and 1.2 after it, so the tap on
    // candidate 3 falls into its midst. That the tip is still shown afterwards proves that the tap
    // took nobody.
    for (int group = 1; group <= 4; ++group) {   // round, and on to the second
        game.Click("SelectRole/Others");
        game.Wait(0.3);
        game.Picture("role_fading");
        TapCandidate(3);   // nobody can be taken while he crumbles
        game.Wait(1.2);
        ASSERT_TRUE(Shows("SelectRole/Tip"));
        // Three groups take turns: the clicks lead to the second, the third, the first again and
        // the second. So the first hair returns at click 3 alone, and the choice below is made
        // from the second group.
        EXPECT_EQ(HairOf("moveObject/AllRoles/3") == firstHair, group == 3);
        game.Picture(rt::Format("role_group{0}", group));
    }

    const std::string panel = "SelectRole/SelectRoleSimple1";
    // Candidate 4 is kept for the real choice. Each of these is looked at and left again, the odd
    // ones by the back key and 2 by a tap beside the panel.
    for (const int number : {1, 2, 3, 5}) {
        TapCandidate(number);
        ASSERT_TRUE(game.Reach(panel));
        EXPECT_NEAR(game.Find("moveObject/Chosen").Place().Position().x, PlaceOf(number).x, 0.1f) << number;
        game.Step(3);
        game.Picture(rt::Format("role_near{0}", number));
        number % 2 ? game.PressBack() : game.Tap({900, 1500});
        ASSERT_TRUE(game.Reach("SelectRole/Tip"));
    }
    TapCandidate(4);
    TapCandidate(2);   // the camera is on its way
    ASSERT_TRUE(game.Reach(panel));
    game.Step(2);
    const rt::Object& recommended = game.Find(panel + "/Panel/List/Viewport/Content/recommend");
    EXPECT_EQ(recommended.Child(0).Name(), "Japan");
    // A copy, because the list goes away with the scene after Confirm. The first row, the country
    // of the city set above, is passed over so that the nation must come from the tap.
    const std::string nation = recommended.Child(2).Name();
    game.Click(recommended.Child(2).Path());
    game.Click(panel + "/Panel/Confirm");
    ASSERT_TRUE(game.WaitUntil([] { return rt::Scenes::Find(ScenePath::InGame); }));

    EXPECT_EQ(SyncIntData::GetInt(Srv::select_role), 1);
    EXPECT_EQ(PlayerSetting::Nationality(), nation);
    // The same hair is expected of the candidate at index 8 in the adoption test below. Counted
    // from 0, that is five men of the first group and then the fourth of the second, so the quick
    // tap on 2 did not count.
    EXPECT_EQ(Worn(Srv::hair), 3060);
}

TEST_F(Hero, WhoHasBegunFurtherOnIsNotOfferedHisOwnCopyOnceHeHasChosen) {
    TestWire wire;
    PZ::ABTest::SetRemoteValue("save_upload", "5;1");
    SyncIntData::SetInt(Srv::select_role, 0);
    GameProgress::SetProgress(9);
    ServerLink::ForceReconnect();   // the login sends the copy
    // The copy must have reached the server before he chooses. Otherwise the last expectation
    // would hold merely because there was nothing to offer.
    ASSERT_TRUE(game.WaitUntil([&] { return !wire.store.All("SELECT 1 FROM copies").empty(); }));
    SceneHelper::SwitchToSelectRole();
    ASSERT_TRUE(game.Reach("SelectRole/Tip"));
    game.Wait(0.6);
    TapCandidate(2);
    ASSERT_TRUE(game.Reach("SelectRole/SelectRoleSimple1"));
    game.Step(2);
    game.Click("SelectRole/SelectRoleSimple1/Panel/Confirm");
    game.Step(30);
    EXPECT_FALSE(SaveOnServer::LoadFromExternal());
}

TEST_F(Hero, OfTheRoadIsOneOfFiveWomenAndLeavesTheCareersAlone) {
    // The whole map is kept by value before the choice, so a change to any part of the career's
    // hero shows in the comparison at the end.
    const AvatarMap careers = AvatarSave::GetMyAllAvatar(false);
    SceneHelper::SwitchToSelectRole();
    ASSERT_TRUE(game.Reach("SelectRole/Tip"));
    game.Picture("role_women");
    EXPECT_FALSE(Shows("SelectRole/Others"));
    // Input given as soon as the scene appears may not count, as the first click on Others shows
    // in the test of the career's choice.
    game.Wait(0.6);
    TapCandidate(2);
    ASSERT_TRUE(game.Reach("SelectRole/SelectRoleSimple1"));
    game.Step(2);
    game.Picture("role_woman");
    game.Click("SelectRole/SelectRoleSimple1/Panel/Confirm");
    ASSERT_TRUE(game.Reach("Tour"));
    EXPECT_TRUE(AvatarManager::Instance().GetMyFace(true).IsFemale());
    EXPECT_EQ(AvatarSave::GetMyAllAvatar(false), careers);
}

TEST_F(Hero, BeginsWithWhatTheCandidateWoreAndTheHeightOfHisSkin) {
    const AvatarManager& items = AvatarManager::Instance();
    AvatarMap candidate = Candidates::ParseCadinate(false).at(8);   // his hero skin is 178 cm tall
    // Made to differ from the skin's 178 on purpose: the height saved must be that of the skin,
    // not the one in the candidate's record.
    candidate[Srv::hero_height] = 185;
    Candidates::Adopt(candidate, false);

    for (const auto& [part, id] : AvatarMap{{Srv::hero_height, 178},
                                            {Srv::hair, 3060},
                                            {Srv::beard, 4002},
                                            {Srv::glasses, 22001},
                                            {Srv::coat_number, 99}})
        EXPECT_EQ(Worn(static_cast<Srv::AvatarParts>(part)), id) << part;
    EXPECT_EQ(EasySave::GetInt("default_shoe", 0), 10003);
    EXPECT_TRUE(items.IsItemUnLocked(4001, false));
    rt::Object& man = MenuFigure::Create(rt::Object::Create("Stage"));
    HeroAvatarConfig::ApplyToHero(man, false, -1, -1, true, false);
    // A man of 180 cm has scale 1, so 178 / 180 = 0.9889 across and upwards. The depth stays at 1.
    EXPECT_LT(Length(man.Place().LocalScale() - rt::Vec3{0.9889f, 0.9889f, 1}), 1e-4f);
    for (const int id : items.LockedAvatar(Srv::hero_skin, false))
        EXPECT_FALSE(items.GetHeroSkinInfo(id)->FaceInfo->IsFemale()) << id;

    PZ::ABTest::SetSimpleStyle(false);
    Candidates::Adopt(candidate, false);
    EXPECT_EQ(Worn(Srv::coat_number), 99);   // else a mate's: that of the kit's first row
}

TEST_F(Hero, IsNamedByKeysInAnyScript) {
    // A name holds 14 units, where a Chinese character takes two: ten letters and two characters
    // make 10 + 2 * 2 = 14, and the third character is dropped. The emoji goes for what it is, not
    // for length, as only 12 units stand before it. Line breaks vanish, while markup and braces
    // stay as typed.
    const struct {
        const char *typed, *kept;
    } cases[] = {
        {"abcdefghijklmnopqrst", "abcdefghijklmn"},
        {"一二三四五六七八九十", "一二三四五六七"},
        {"abcdefghij一二三", "abcdefghij一二"},
        {"abcdefghijkl😀", "abcdefghijkl"},
        {"two\nlines", "twolines"},
        {"محمد", "محمد"},   // turned only where it is shown
        {"<b>{0}{h}</b>", "<b>{0}{h}</b>"},
    };
    for (const auto& [typed, kept] : cases) {
        SCOPED_TRACE(typed);
        Open<Win_EnterName>(Common::WindowID::Win_EnterNameSimple1, false).Setup({}, false);
        game.Step();
        game.Picture("name");
        Type(typed);   // in place of the proposal
        Press(rt::Key::Return);
        game.Wait(0.5);
        EXPECT_EQ(PlayerSetting::HeroName(), kept);
        // A cut in the middle of a character of several bytes would leave broken UTF-8, which a
        // protobuf text field may refuse when the save is read back.
        Srv::AllSettings copy;
        EXPECT_TRUE(copy.ParseFromString(PlayerSetting::setting().SerializeAsString()));
    }
    // Relies on the order of the cases: the last name kept is the one with markup, and the card
    // must show its tags as plain letters.
    const auto& card = Open<Win_PlayerInfo>(Common::WindowID::Win_PlayerInfoNew, false);
    game.Picture("card_markup");
    EXPECT_FALSE(card.Owner().Find("Card/Name")->Get<rt::UiText>()->Style().rich);
}

TEST_F(Hero, TheCursorStandsByHisNameAlsoWhereItBeginsAtTheRight) {
    for (const auto language : {LanguageSetting::EN, LanguageSetting::AR}) {
        LanguageSetting::SetLanguage(language);
        auto& window = Open<Win_EnterName>(Common::WindowID::Win_EnterNameSimple1, false);
        window.Setup({}, false);
        game.Step(2);
        const rt::Object& field = *window.Owner().Find("Sheet/Name");
        const auto& label = *field.Find("Text")->Get<rt::UiText>();
        // The letters' bounds are in canvas units from the left of the label, the corners in
        // pixels. With a scale of 2 and letters ending at 150 the cursor belongs 300 pixels to the
        // right of that edge, in both languages.
        const float left = label.Box().WorldCorners()[0].x, perUnit = rt::Canvas::Above(field)->Scale();
        Press(rt::Key::End);
        game.Step();
        EXPECT_NEAR(rt::UiBox::Of(*field.Find("Text/Cursor")).WorldCorners()[0].x,
                    left + label.LaidOut().Bounds().Right() * perUnit, 2);
        window.Close();
        game.Wait(0.5);
    }
}

TEST_F(Hero, CannotStayWithoutANameAndTheRoadHasItsOwn) {
    auto& window = Open<Win_EnterName>(Common::WindowID::Win_EnterNameSimple1, true);
    window.Setup({}, false);
    // Nothing, two spaces, and a wide space with one of no width: none leaves a visible letter.
    // The single Backspace clears the whole proposal in the first round. Blanks that may remain
    // from an earlier round do not matter, being unseen too.
    for (const char* unseen : {"", "  ", "\u3000\u200b"}) {
        Press(rt::Key::Backspace);
        Type(unseen);
        Press(rt::Key::Return);
        game.Wait(0.6);
        ASSERT_TRUE(window.IsOpen());
        EXPECT_EQ(game.TextOf(window.Owner().Path() + "/Sheet/Name/Label"), "At least one letter");
        game.Picture("name_refused");
    }
    Type("Al");   // it goes on being written in
    // Only the end is compared, since refused blanks may still stand before it.
    EXPECT_TRUE(window.Owner().Find("Sheet/Name")->Get<rt::TextField>()->Text().ends_with("Al"));
    // The second press would close a window that may be left. This one was set up without a name
    // and with false, so it has to stay.
    for (int press = 0; press < 2; ++press) game.PressBack();   // the first ends the writing
    game.Wait(0.6);
    ASSERT_TRUE(window.IsOpen());

    game.Click(window.Owner().Path() + "/Sheet/Another");
    game.Click(window.Owner().Path() + "/Sheet/Confirm");
    // The button must propose the same name in every run for this to hold. The career's name has
    // to keep its default, as the window was opened for the road.
    EXPECT_EQ(PZ::GameData::InstanceHeroName(), "Nia Varro");
    EXPECT_EQ(PZ::GameData::HeroName(), PZ::GameData::DefaultName);
}

TEST_F(Hero, EscapeLeavesHisNameAloneAtOnceUnlessANewOneIsBeingWritten) {
    for (const auto& [typed, needed] : {std::pair{"", 1}, {"Al", 2}}) {
        // A Ref can be asked whether its window still exists, which a plain reference cannot after
        // the window has closed.
        const rt::Ref<Win_EnterName> window =
            Open<Win_EnterName>(Common::WindowID::Win_EnterNameSimple1, false);
        window->Setup("Kessler", true);
        Type(typed);
        int presses = 0;
        // No waiting between the presses, so the window must count as closed right after the one
        // that leaves it. The limit of 5 turns a window that never closes into a failure instead
        // of an endless loop.
        for (; window && window->IsOpen() && presses < 5; ++presses) game.PressBack();
        EXPECT_EQ(presses, needed) << typed;
        game.Wait(0.5);
    }
}

TEST_F(Hero, OnlyAKnownSceneFromTheNameServiceMovesHisCareer) {
    // The cases share one career, which starts at scene 2 with a role chosen. The refused replies
    // therefore come first and must leave it so. A 17 moves him there, and a 0 puts him back to
    // scene 1 with no role, to choose anew.
    const struct {
        const char* reply;
        int progress, role;
    } cases[] = {{"abc", 2, 1}, {"", 2, 1}, {"-3", 2, 1}, {"999999", 2, 1}, {"17", 17, 1}, {"0", 1, 0}};
    for (const auto& [reply, progress, role] : cases) {
        Win_PlayerInfo::Client_DownloadCompleted({.status = 200, .body = reply});
        EXPECT_EQ(GameProgress::RawProgress(), progress) << reply;
        EXPECT_EQ(SyncIntData::GetInt(Srv::select_role), role) << reply;
    }
}

TEST_F(Hero, ACodeTypedOnHisCardIsAskedOfTheServer) {
    server::Settings settings = TestWire::Embedded();
    // The code holds an ampersand and a space, which have to be escaped in a request. Cut at the
    // ampersand it would be "a", which is no known code, and he would stay at scene 2.
    settings.nameCodes["a&b c"] = 17;
    TestWire wire(settings);
    const auto& card = Open<Win_PlayerInfo>(Common::WindowID::Win_PlayerInfoNew, false);
    // Only a leading # makes a name a question to the server. The last number is the total of
    // questions so far, not those of one round.
    const struct {
        const char* typed;
        int progress, asked;
    } names[] = {{"a&b c", 2, 0}, {"#a", 2, 1}, {"#a&b c", 17, 2}, {"", 17, 2}};   // the last leaves it alone
    for (const auto& [typed, progress, asked] : names) {
        game.Click(card.Owner().Path() + "/Card/Rename");
        game.Wait(0.5);
        Type(typed);
        Press(rt::Key::Return);
        game.Wait(1.5);
        EXPECT_EQ(GameProgress::RawProgress(), progress) << typed;
        EXPECT_EQ(std::ranges::count(wire.askedPaths, "/changename"), asked) << typed;
        const bool isTold = Common::ViewManager::Instance().IsWindowOpen(Common::WindowID::Win_AlertBox);
        // Only the code that is found brings up the box. The empty name also has a total of 2,
        // hence the second condition.
        EXPECT_EQ(isTold, asked == 2 && *typed) << typed;
        Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_AlertBox, false);
    }
}

TEST_F(Hero, WearsWhatIsTappedInTheLockerRoomAndItsMarksGo) {
    AvatarManager& items = AvatarManager::Instance();
    for (const int id : {3008, 8002}) {
        items.AddUnlockedItem(id, false, true);
        rt::Settings::SetInt(AvatarManager::NewMark(id), 1);
    }
    rt::Settings::SetInt(AvatarManager::AnyNewMark, 1);
    // Asked after 3008 was unlocked, so that the first locked cut cannot be the one worn below.
    // With one piece collected it shows its count, but a tap must not put it on.
    const int begun = items.GetWholeLockedInfo(Srv::hair, false).at(0)->Id;
    LocalDataBase::AddAvatarJigsawQuantity(begun, 1, 1);
    EnterLockerRoom();
    game.Picture("locker_new");

    const std::string begunCell = cellsOfLocker + std::to_string(begun);
    EXPECT_EQ(game.TextOf(begunCell + "/quantity"), rt::Format("1/{0}", AvatarManager::PiecesNeeded(begun)));
    game.Click(begunCell);
    EXPECT_NE(Worn(Srv::hair), begun);
    game.Click(cellsOfLocker + "3008");
    EXPECT_TRUE(HairOf("Room/Spot/Hero").starts_with(items.GetHairInfo(3008)->Name));
    // One new item lies in each group. Wearing the cut clears the mark of its own group, and the
    // common mark goes with the glove, the last of the two.
    EXPECT_FALSE(Shows("Locker/Floor/Groups/Style/notification"));
    EXPECT_TRUE(Shows("Locker/Floor/Groups/AddOns/notification"));

    game.Click("Locker/Floor/Groups/AddOns");
    game.Step();
    game.Click("Locker/Floor/Tabs/Row/glove");
    game.Step();
    game.Click(cellsOfLocker + "8002");
    EXPECT_EQ(Worn(Srv::glove), 8002);
    EXPECT_FALSE(rt::Settings::Has(AvatarManager::AnyNewMark));
    game.PressBack();
    EXPECT_TRUE(game.Reach("Tour"));
}

TEST_F(Hero, KeepsHisOwnShadowsInTheLockerRoomAlone) {
    using Shadows = rt::Quality::Shadows;
    rt::Quality::SetOwnShadows(Shadows::None);
    // The second visit would find it if the first had kept the room's own setting as the one to
    // return to.
    for (const char* visit : {"first", "again"}) {
        SCOPED_TRACE(visit);
        EnterLockerRoom();
        EXPECT_EQ(rt::Quality::OwnShadows(), Shadows::All);
        game.PressBack();
        ASSERT_TRUE(game.Reach("Tour"));
        EXPECT_EQ(rt::Quality::OwnShadows(), Shadows::None);
    }
}

TEST_F(Hero, TurnsWithADragBesideTheTabsAndHisBallSpinsAtATap) {
    EnterLockerRoom();
    game.Click("Locker/Floor/Groups/AddOns");
    game.Wait(1);
    const rt::Object& man = game.Find("Room/Spot/Hero").Child(0);
    const rt::Quat before = man.Place().Rotation();
    game.Drag({100, 150}, {400, 150});
    EXPECT_LT(Angle(man.Place().Rotation(), before), 1) << "that was the list";
    // A full width turns him by 180 degrees, so 540 of 1080 gives 90. The earlier drag lies low,
    // over the list, and must not turn him.
    game.Drag({200, 1400}, {740, 1400});   // half the screen
    EXPECT_NEAR(Angle(man.Place().Rotation(), before), 90, 1);
    game.Picture("locker_turned");

    const rt::Object& ball = game.Find("Room/Ball").Child(0);
    const rt::Quat still = ball.Place().Rotation();
    const rt::Vec3 pixel = rt::Camera::Main()->WorldToPixels(ball.Place().Position());
    game.Tap({pixel.x, pixel.y});
    game.Wait(0.1);
    EXPECT_GT(Angle(ball.Place().Rotation(), still), 30);
}

TEST_F(Hero, FindsEachCutInTheColoursThatHeWoreItWith) {
    LocalDataBase::Data().set_cheated(true);
    EnterLockerRoom();
    auto& hero = *game.Find("Room").Get<HeroAvatarConfig>();
    const auto colors = [] { return std::pair(Worn(Srv::haircolor_index), Worn(Srv::hairspeccolor_index)); };
    const std::pair blond{2, 2}, red{3, 3}, first{0, 0};
    // The colours belong to the cut. If there were a single pair for all cuts, 3002 would come
    // back red here instead of blond.
    const auto wear = [&](int cut) { hero.OnChangeItem(*AvatarManager::Instance().GetInfoById(cut), false); };
    wear(3002);
    hero.OnChangeHairColor(blond.first, blond.second, false);
    wear(3001);
    EXPECT_EQ(colors(), first);
    hero.OnChangeHairColor(red.first, red.second, false);
    wear(3002);
    EXPECT_EQ(colors(), blond);
    wear(3002);   // the one that he wears
    EXPECT_EQ(colors(), blond);
    wear(3001);
    EXPECT_EQ(colors(), red);
}

TEST_F(Hero, APumpkinHeadTakesOffBeardAndGlassesAndRefusesThem) {
    LocalDataBase::Data().set_cheated(true);
    AvatarSave::SetAvatar(Srv::beard, 4002, false);
    AvatarSave::SetAvatar(Srv::glasses, 22002, false);
    EnterLockerRoom();
    auto& hero = *game.Find("Room").Get<HeroAvatarConfig>();
    // The pumpkin comes first and has to remove what was saved above. The two items after it must
    // be refused, or their ids would be found at the end.
    for (const int id : {AvatarIds::PumpkinHead, 4003, 22003})
        hero.OnChangeItem(*AvatarManager::Instance().GetInfoById(id), false);
    EXPECT_EQ(Worn(Srv::beard), AvatarIds::NoBeard);
    EXPECT_EQ(Worn(Srv::glasses), AvatarIds::NoGlasses);
}

TEST_F(Hero, EveryTabShowsWhatHeWearsAndALongOneScrollsByWheelAndDrag) {
    LocalDataBase::Data().set_cheated(true);
    EnterLockerRoom();
    const rt::ScrollView& list = *game.Find("Locker/Floor/Items").Get<rt::ScrollView>();
    // The pointer must be over the list for the wheel to reach it. A position of 1 is the top, and
    // both scrolling down and dragging upwards lower it.
    rt::InputFeed::MouseMove({500, 200});
    rt::InputFeed::MouseWheel(-1);
    game.Wait(0.5);
    const float afterWheel = list.Position().y;
    EXPECT_LT(afterWheel, 1);
    game.Drag({500, 100}, {500, 400});
    EXPECT_LT(list.Position().y, afterWheel);

    for (const char* group : {"Style", "AddOns"}) {
        game.Click(std::string("Locker/Floor/Groups/") + group);
        game.Step();
        for (const rt::Object* tab : game.Find("Locker/Floor/Tabs/Row").Children()) {
            game.Click(tab->Path());
            game.Step();
            const rt::Object& cells = list.content->Owner();
            // A tab with fewer than three items leaves its third cell switched off, so the first
            // is tapped there.
            const rt::Object& cell = cells.Child(cells.Child(2).IsActive() ? 2 : 0);
            game.Click(cell.Path());
            game.Wait(0.4);
            EXPECT_TRUE(cell.Find("checkMark")->IsActive()) << tab->Name();
            game.Picture("locker_" + tab->Name());
        }
    }
    Open<Win_PlayerInfo>(Common::WindowID::Win_PlayerInfoNew, false);
    game.Picture("card");
}

/// From head to foot, and on its other side in Arabic. The window changes while he is there.
TEST_F(Hero, StandsBesideHisLooksInAWideWindow) {
    LocalDataBase::Data().set_cheated(true);
    EnterLockerRoom();
    game.Click("Locker/Floor/Groups/AddOns");
    const struct {
        int width, height;
        LanguageSetting::eLanguage language;
        int side;   // of the list; 0: above it
    } windows[] = {{1280, 800, LanguageSetting::EN, -1},
                   {547, 972, LanguageSetting::EN, 0},
                   {2560, 1080, LanguageSetting::AR, 1},
                   {547, 972, LanguageSetting::AR, 0}};
    for (const auto& [width, height, language, side] : windows) {
        SCOPED_TRACE(rt::Format("{0} x {1}", width, height));
        rt::Screen::SetWindow(width, height);
        LanguageSetting::SetLanguage(language);
        game.Wait(0.5);
        const auto list = game.Find("Locker/Floor/Items").Get<rt::UiBox>()->WorldCorners();
        const rt::Vec3 feet = rt::Camera::Main()->WorldToPixels({}),
                       head = rt::Camera::Main()->WorldToPixels({0, 1.9f, 0});
        // Corner 0 has the left edge of the list and corner 2 the right and upper ones. Feet left
        // of the list give -1, right of it 1, and anything between 0, where they must also stand
        // above its upper edge.
        EXPECT_EQ(feet.x < list[0].x ? -1 : feet.x > list[2].x ? 1 : 0, side);
        EXPECT_LT(head.y, rt::Canvas::ScreenSize().y);
        EXPECT_GT(feet.y, side == 0 ? list[2].y : 0);
        game.Click("Locker/Floor/Tabs/Row/glove");
        game.Wait(0.2);
        game.Click("Locker/Floor/Items/Viewport/Content/8005");
        EXPECT_EQ(Worn(Srv::glove), 8005);
        // Another glove is put on, so that 8005 is a real change in the next window too and not
        // left from this one.
        game.Click("Locker/Floor/Items/Viewport/Content/8004");
        game.Picture(rt::Format("locker_{0}x{1}", width, height));
    }
}
