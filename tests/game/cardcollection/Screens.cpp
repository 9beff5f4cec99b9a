/*
 * Drives the running card album by tapping its controls, then checks the windows seen, the stored
 * save and some pictures. The fixture marks the start popups as shown already; a test then owes
 * bags, bonuses or wildcards and mostly switches to the map, which starts the flow. PlayPending is
 * the common loop: it notes the window in sight, calls the test's hook and taps on until the map's
 * callback comes. Two tests also watch the save folder, to see that a bag and its cards reach the
 * disk together.
 */
#include <sys/inotify.h>
#include <unistd.h>

#include <csignal>
#include <set>
#include <thread>

#include "game/app/Start.h"
#include "game/avatar/collection/BadgeList.h"
#include "game/cardcollection/CardCollectionFlow.h"
#include "game/cardcollection/WindowID.h"
#include "game/cardcollection/opening/UI_CardCollectionOpen.h"
#include "game/cardcollection/views/CardCollectionSpriteCache.h"
#include "game/cardcollection/views/CollectionCardView.h"
#include "game/career/WindowID.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/ui/effects/GameEffectPool.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Text.h"
#include "runtime/device/Screen.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/UiBox.h"
#include "tests/game/KilledGame.h"
#include "tests/game/cardcollection/Album.h"

#include "tests/game/shop/Adverts.h"
#include "tools/robot/Books.h"
#include "tools/robot/Eyes.h"

using testing::ElementsAre;

namespace {

using PackState = UI_CardCollectionOpen::OpenState;

struct CardScreens : WithAlbum {
    CardScreens() {
        EXPECT_TRUE(WaitUntil(Rules::IsCardCollectionAssetReady));
        StartAdverts(*this);
        // Starting without tickets lets a test compare the count outright.
        RewindCoinData::SetCount(0);
        // With the start popups marked as shown, the map leads straight to the owed work. A test
        // that wants to see them has to reset these values itself.
        rt::Settings::SetInt("popped_match_info", 30);
        EasySave::SetInt("card_collection_start_popup_event", 1);
        EasySave::SetInt("card_collection_start_popup_round", 1);
    }

    /// Waits until a control can be reached.
    void Press(std::string_view name) {
        rt::Vec2 place;
        // A failed assertion leaves only this helper, and the test goes on without the tap. The
        // first failure is therefore the one to read; it names the control and what was in sight.
        ASSERT_TRUE(WaitUntil([&] { return IsThere(name, place); })) << name << " in " << Sight();
        Tap(place);
    }
    // Fills place only when it returns true. Card* takes the first control whose name begins with
    // Card, while other names have to match whole.
    static bool IsThere(std::string_view name, rt::Vec2& place) {
        for (const robot::Pressable& control : robot::Pressables())
            if (control.name == name || (name == "Card*" && control.name.starts_with("Card")))
                return place = control.place, true;
        return false;
    }
    bool PackIs(PackState state) {
        // The instance is looked up anew on each poll, because the screen may not be there yet or
        // may be gone; both count as not reached.
        return WaitUntil([state] {
            return UI_CardCollectionOpen::Instance() && UI_CardCollectionOpen::Instance()->State() == state;
        });
    }
    // With no window open the scenes are named instead, so the bare map reads as LevelTour.
    static std::string Sight() {
        return robot::WindowName().empty() ? robot::SceneNames() : robot::WindowName();
    }

    /// Taps what leads on from here, if anything does.
    void GoOn() {
        // The list is a ranking and one call taps at most once: with Continue and a card both in
        // reach, Continue wins. Finding nothing is fine, since the callers poll.
        rt::Vec2 place;
        for (const char* name : {"Continue", "Go on", "Open", "Take", "Card*"})
            if (IsThere(name, place)) return Tap(place);
    }
    /// Goes on wherever he can until the map calls back, and tells what he saw.
    std::vector<std::string> PlayPending(const std::function<void(const std::string&)>& onSight = {}) {
        std::vector<std::string> seen;
        int done = 0;
        SceneHelper::SwitchToLevelSelect([&] { ++done; });
        EXPECT_TRUE(WaitUntil([] { return CardCollectionFlow::IsPlaying(); }));
        // After 1000 turns of 0.2 seconds the loop gives up, so a flow that hangs fails at the
        // count below instead of blocking for good.
        for (int turn = 0; turn < 1000 && done == 0; ++turn, Wait(0.2)) {
            // CardCollectionOpen shrinks to Open, which gives way to the title of the bag, so that
            // a list can tell Rare from Common. A finished pack gives an empty sight, which is not
            // recorded.
            std::string sight = rt::Replace(Sight(), "CardCollection", "");
            if (sight == "Open")
                sight = UI_CardCollectionOpen::Instance()->State() == PackState::Finished
                            ? ""
                            : TextOf("Pack/Title/Kind");
            // Polling meets the same window many times and only a change is kept. Two bags of one
            // kind in a row therefore show up once.
            if (!sight.empty() && (seen.empty() || seen.back() != sight)) seen.push_back(sight);
            // The hook runs on each turn, for repeated and empty sights too, and before the tap,
            // so it can still change what that tap will meet.
            if (onSight) onSight(sight);
            if (sight != "Main") GoOn();
        }
        // Gives a second callback time to arrive, which the count would then show.
        Wait(1);
        EXPECT_EQ(done, 1);
        EXPECT_EQ(robot::SceneNames(), "LevelTour");
        EXPECT_FALSE(CardCollectionFlow::IsPlaying() || CardCollectionFlow::HasPendingWork());
        return seen;
    }
    // One bonus, two bags and one wildcard. The front bag opens first, so type 2 is seen as Rare
    // before type 1 as Common.
    static void OweOneOfEach() {
        Save::AddPendingBonus(1, 3);
        Save::AddPendingBags({2, 1});
        Save::AddPendingWildcards(1);
    }
};

}   // namespace

TEST_F(CardScreens, PendingWorkComesInItsOrder) {
    OweOneOfEach();
    Config::Load(
        {{"card_collection_bag_drop1.csv", dropHeader + std::string("1,0,100,0")},
         {"card_collection_bag_drop2.csv", dropHeader + std::string("1,0,0,100")}});   // they fill no binder
    EXPECT_THAT(PlayPending(), ElementsAre("BinderComplete", "OpenTourChest", "Rare", "Common",
                                           "WildCardAppear", "WildCardSelect", "WildCardTransform"));
    // Each drop table has a single row and so deals one card; two bags and the wildcard make
    // three.
    EXPECT_EQ(Save::CollectedCount(), 3);
}

TEST_F(CardScreens, AfterTheLastDayTheBonusIsPaidAndATicketForEachOfTheOthers) {
    OweOneOfEach();
    PZ::ABTest::SetRemoteValue("card_collection_calendar", "2026-1-1,2026-2-1");
    EXPECT_THAT(PlayPending(), ElementsAre("BinderComplete", "OpenTourChest"));
    // Nothing joins the album: two bags and one wildcard turn into three tickets, while the bonus
    // was still shown in the flow.
    EXPECT_EQ(std::pair(Save::CollectedCount(), RewindCoinData::Count()), std::pair(0, 3));
    ASSERT_TRUE(WaitUntil([] { return Sight() == "UnseenReward"; }));
    Wait(1);
    Picture("tickets");
}

TEST_F(CardScreens, AClockBeforeTheFirstDayCostsNoBag) {
    Save::AddPendingBags({2, 1});
    Save::AddPendingWildcards(1);
    PZ::ABTest::SetRemoteValue("card_collection_calendar", "2098-1-1,2099-12-31");
    EXPECT_FALSE(CardCollectionFlow::HasPendingWork());   // the map does not ask for it
    // As the map would not start the flow, it is called directly: it has to hold back by itself,
    // and the two seconds give it time to take something.
    CardCollectionFlow::Resume({});
    Wait(2);
    EXPECT_THAT(Save::PendingBags(), ElementsAre(2, 1));
    EXPECT_EQ(Save::PendingWildcardCount(), 1);
}

TEST_F(CardScreens, WithoutItsWindowsItStillReachesTheMapAndKeepsTheWildcard) {
    // One report for each window that the flow tries in vain to open.
    for (const char* window : {"binder complete", "wildcard appear", "wildcard select"})
        ExpectError(window + std::string(" window missing"));
    Save::AddPendingBonus(1, 3);
    Save::AddPendingWildcards(1);
    // The chest does not depend on this switch, so its Open and Go on can still be pressed below.
    Common::ViewManager::Instance().AllowOpenWindow = false;
    int done = 0;
    SceneHelper::SwitchToLevelSelect([&] { ++done; });
    Press("Open");
    Press("Go on");
    Wait(2);
    // The bonus is paid even without its window. The wildcard needs a choice that could not be
    // made, so it stays owed, and the callback still comes just once.
    EXPECT_EQ(std::tuple(done, Sight(), Save::PendingBonusCount(), Save::PendingWildcardCount()),
              std::tuple(1, "LevelTour", 0, 1));
}

TEST_F(CardScreens, TenChestsComeBeforeTheNextRound) {
    UseTinyAlbum();
    Rules::OpenBag(1);
    std::vector<rt::Vec2> cells;
    int pictures = 0;
    const auto seen = PlayPending([&](const std::string& sight) {
        // The stored text must stay the same while a bonus is owed and change only once none is
        // left; this is checked on each turn.
        EXPECT_EQ(Stored("bonus_exhaust_round"), Save::HasPendingBonus() ? "1:0" : "2:0");
        // The count starts only with two bonuses or fewer left, since && skips the increment
        // before that. Every fourth of these turns is pictured, as round104, round108 and so on.
        if (Save::PendingBonusCount() <= 2 && ++pictures % 4 == 0)
            Picture(rt::Format("round{0}", 100 + pictures));
        // Only the last chest matters, the one in sight with no bonus left. The list is refilled
        // on each turn, so the resting places remain and not those on the way there.
        if (sight != "OpenTourChest" || Save::HasPendingBonus()) return;
        cells.clear();
        for (const char* cell : {"Cell1", "Cell2", "Cell3"})
            cells.push_back(rt::UiBox::Of(*Find("Chest/Cells").Find(cell)).AnchoredPosition());
    });
    EXPECT_EQ(std::ranges::count(seen, "BinderComplete"), 9);
    EXPECT_EQ(std::ranges::count(seen, "OpenTourChest"), 10);
    // Nine binders give nine pairs of BinderComplete and OpenTourChest at places 0 to 17. Place 18
    // is the album's main page, and the tenth chest comes after it.
    EXPECT_EQ(seen.at(18), "Main");
    EXPECT_THAT(cells, ElementsAre(rt::Vec2(-220, 160), rt::Vec2(220, 160), rt::Vec2(0, 460)));
    EXPECT_EQ(BadgeList::Read().at(0).Id, 191);
}

TEST_F(CardScreens, ABagAndItsCardsReachTheDiskInOneWrite) {
    Save::AddPendingBags({1, 1});
    SceneHelper::SwitchToLevelSelect();
    ASSERT_TRUE(PackIs(PackState::WaitTapToOpen));
    // Writing out what is waiting leaves the folder quiet, so the watch sees only what opening the
    // bag writes.
    PlayerSetting::Save();
    PlayerSetting::FinishWriting();
    EXPECT_EQ(std::pair(Save::CollectedCount(), Stored("pending_bags")), std::pair(0, std::string("1,1")));

    // Non-blocking, so that a missing write shows as a failed read and not as a test that hangs.
    const int watch = inotify_init1(IN_NONBLOCK);
    inotify_add_watch(watch, rt::Folders::Save().c_str(), IN_MOVED_TO);
    Click("Pack/Open");
    std::string renames(4096, 0);
    // Read without a wait after the click: the save has to be renamed into place by the time the
    // click returns.
    EXPECT_GT(read(watch, renames.data(), renames.size()), 0);
    close(watch);
    // Equal first and last positions mean that the name does not occur twice: taking the bag away
    // and adding its cards share one save.
    EXPECT_EQ(renames.find("player2.dat"), renames.rfind("player2.dat"));
    EXPECT_FALSE(PlayerSetting::IsDirty());
    EXPECT_EQ(std::pair(Save::CollectedCount(), Stored("pending_bags")), std::pair(3, std::string("1")));
}

// Each kill ends a game of its own, which tells its folders first.
TEST_F(CardScreens, AKillLeavesTheBagOrItsCards) {
    // A plain fork copies only the calling thread. In this style the child starts the program anew
    // and runs the test up to its own death statement, so it also sets up the bags below for
    // itself.
    GTEST_FLAG_SET(death_test_style, "threadsafe");   // the save has a thread
    Save::AddPendingBags({1, 1});
    const auto tearAndDie = [this](int fileSteps) {
        SceneHelper::SwitchToLevelSelect();
        ASSERT_TRUE(PackIs(PackState::WaitTapToOpen));
        PlayerSetting::Save();
        PlayerSetting::FinishWriting();
        TellFolders(*this);
        const int watch = inotify_init();
        // The watch stands before the click so that the first event is not missed. A file put in
        // place makes three steps: created, closed after writing, moved.
        inotify_add_watch(watch, rt::Folders::Save().c_str(), IN_CREATE | IN_CLOSE_WRITE | IN_MOVED_TO);
        std::thread([watch, fileSteps]() mutable {
            // An event takes 16 bytes plus its name, padded to a multiple of 16. With player2.dat
            // that makes 32, so two would need 64 and do not fit into these 48. Each read thus
            // counts one step.
            char event[3 * sizeof(inotify_event)];   // room for one with its name, never for two
            while (fileSteps > 0 && read(watch, event, sizeof event) > 0) --fileSteps;
            // This signal cannot be caught, so nothing is flushed or tidied up on the way out.
            kill(getpid(), SIGKILL);
        }).detach();
        Click("Pack/Open");
        Wait(1);
        // If fewer steps come than were asked for, the process still dies in the way the parent
        // expects.
        kill(getpid(), SIGKILL);
    };
    // Runs in the parent, on what the child wrote to its error output.
    const auto isSound = [](const std::string& told) {
        const bool hasSave = TakeSaveOfTheDead(told);
        // Both values must come from the same moment: no card and two bags, or three cards and one
        // bag. A mix would mean a bag lost or paid twice.
        EXPECT_THAT(std::pair(Save::CollectedCount(), Stored("pending_bags")),
                    testing::AnyOf(testing::Pair(0, "1,1"), testing::Pair(3, "1")));
        return hasSave;
    };
    for (const int fileSteps : {1, 2, 3, 5})   // begun, written, in place; its backup written
        EXPECT_EXIT(tearAndDie(fileSteps), testing::KilledBySignal(SIGKILL), testing::Truly(isSound));
}

TEST_F(CardScreens, ABagThatFailsWithoutAnEventStillEndsOnTheMap) {
    ExpectError("no active event save");
    Save::AddPendingBags({1, 1});
    PlayPending([](const std::string& sight) {
        // The hook comes before the tap, so the event is gone when the first bag is opened.
        // PlayPending still demands its single callback.
        if (sight == "Common") PZ::ABTest::SetRemoteValue("card_collection_event_id", "-1");
    });
    EXPECT_EQ(Stored("pending_bags"), "");
}

TEST_F(CardScreens, TheOtherStyleLeavesTheBagsOfItsMatchesToTheMap) {
    // Scenes 30 to 32 bring a bag each, and progress 33 means that all three are won.
    Config::Load({{"card_collection_tourchest_plan0.csv", "scene_id,type\n30,1\n31,1\n32,1"},
                  {"card_collection_bag_drop1.csv",
                   dropHeader + std::string("1,100,0,0\n2,100,0,0\n3,100,0,0")}});   // they fill no binder
    ChooseOtherStyle();
    GameProgress::SetProgress(33);
    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(WaitUntil([] { return rt::Scenes::Find(ScenePath::MainMenu); }));
    EXPECT_EQ(Rules::CollectPendingBags().size(), 3u);

    PZ::ABTest::SetSimpleStyle(true);
    for (const char* key : {"event", "round"})   // he has never been on the map
        EasySave::DeleteInt(rt::Format("card_collection_start_popup_{0}", key));
    Save::SetRound(2);
    SceneHelper::SwitchToLevelSelect();
    // The bags of 30 and 31 are opened unseen on the way to the map; the one of 32 is left for the
    // screen at the end.
    EXPECT_EQ(Save::LastClaimedScene(), 31);
    EXPECT_EQ(CareerRewards::Unseen::Stored().newCards, Save::CollectedCount());
    EXPECT_EQ(CareerRewards::Unseen::Stored().stars, Save::StarBalance());
    for (const auto& [window, button] : {std::pair{"UnseenReward", "Yes"}, {"NewCardCollection", "Play"}}) {
        ASSERT_TRUE(WaitUntil([&] { return Sight() == window; })) << Sight();
        if (const rt::Object* news = Find("UIRoot").FindBelow("NewCardCollection")) {
            EXPECT_THAT(TextOf(news->Path() + "/Sheet/Words"), testing::HasSubstr("nine binders"));
        }
        Press(button);
    }
    ASSERT_TRUE(PackIs(PackState::PackEntering)) << "the last one is opened before his eyes";
}

TEST_F(CardScreens, TheBagOfAMatchOpensOnceAndATicketBringsOneMore) {
    for (const int binder : {1, 2}) Save::CollectCard(binder, 1), Save::CollectCard(binder, 3);
    Config::Load({{"card_collection_tourchest_plan0.csv", "scene_id,type\n30,4"}});
    RewindCoinData::SetCount(2);
    GameProgress::SetProgress(31);
    SceneHelper::SwitchToLevelSelect();
    ASSERT_TRUE(PackIs(PackState::PackEntering));
    Wait(0.2);
    Picture("open_00");
    Click("Pack/Open");   // it is still on its way
    ASSERT_TRUE(PackIs(PackState::WaitTapToOpen));
    Picture("open_01");
    // The tap during the entrance must have opened nothing: the claim still stands before scene 30
    // and moves on only with the next tap.
    EXPECT_EQ(Save::LastClaimedScene(), 29);
    Click("Pack/Open");
    EXPECT_EQ(Save::LastClaimedScene(), 30);
    // The pauses add up to 4.42 seconds and catch the dealing at nine moments, as open_10 to
    // open_18.
    for (int step = 10; const double seconds : {0.42, 0.24, 0.34, 0.6, 0.5, 0.42, 0.5, 0.6, 0.8}) {
        Wait(seconds);
        Picture(rt::Format("open_{0}", step++));
    }
    Press("Bonus");
    for (const char* step : {"open_20", "open_21", "open_22"}) {
        Wait(0.62);
        Picture(step);
    }
    ASSERT_TRUE(PackIs(PackState::WaitTapToOpen));
    EXPECT_EQ(RewindCoinData::Count(), 1);
    EXPECT_EQ(Stored("pending_bags"), "4");   // leaving now would not cost him the ticket
    Click("Pack/Open");
    EXPECT_EQ(Stored("pending_bags"), "");
    // The tap before opened the bag; this one cuts the entrance of its cards short.
    Click("Pack/Open");
    EXPECT_EQ(UI_CardCollectionOpen::Instance()->State(), PackState::SkipEntrance);
    ASSERT_TRUE(PackIs(PackState::WaitDecision));
    // One ticket is left, yet a bag that came from a ticket does not offer another.
    EXPECT_FALSE(Find("Pack/Buttons").Find("Bonus")->IsActive());
    Press("Continue");
    Click("Pack/Open");
    // No pause since Continue: after the tap the label has to show the final balance at once.
    EXPECT_EQ(TextOf("Pack/Foot/Stars"), rt::ToText(Save::StarBalance()));
    ASSERT_TRUE(WaitUntil([] { return !UI_CardCollectionOpen::Instance(); }));
    EXPECT_EQ(Save::StatsBagCount(), 2);
}

TEST_F(CardScreens, ThreeWaitingBagsOpenAtOnce) {
    // One row of the drop table is one card dealt.
    const auto cardsIn = [](int type) { return Config::GetBagDrop(type).size(); };
    Save::AddPendingBags({2, 1});
    SceneHelper::SwitchToLevelSelect();
    ASSERT_TRUE(PackIs(PackState::WaitTapToOpen));
    EXPECT_FALSE(robot::CanPress("Open all")) << "two are opened one after the other";
    // The save now holds 2, 1, 3, 1. Opening the front bag leaves 1, 3, 1, and three waiting bags
    // bring up the button.
    Save::AddPendingBags({3, 1});
    Click("Pack/Open");
    ASSERT_TRUE(PackIs(PackState::WaitDecision));
    Press("Go on");
    ASSERT_TRUE(PackIs(PackState::WaitTapToOpen));
    Wait(0.8);
    Picture("open_all");
    const int before = Save::CollectedCount();
    rt::Vec2 button;
    // The place is kept because the button need not be there any more for the second tap.
    ASSERT_TRUE(IsThere("Open all", button));
    for (int tap = 0; tap < 2; ++tap) Tap(button);   // the second cuts the dealing short
    EXPECT_EQ(Stored("pending_bags"), "");
    rt::Screen::SetWindow(1280, 800);   // meanwhile
    ASSERT_TRUE(PackIs(PackState::WaitDecision));
    Picture("opened_all");
    const auto dealt = Find("Pack/Cards").AllBelow<CollectionCardView>();
    const rt::Vec3 place = dealt.front()->Place().Position();
    rt::Screen::SetWindow(1281, 800);   // its grid is made for this shape
    Wait(0.2);
    // One unit more in width must not deal the cards into a new layout.
    EXPECT_LT(Length(dealt.front()->Place().Position() - place), 2);
    EXPECT_EQ(dealt.size(), cardsIn(1) + cardsIn(3) + cardsIn(1));
    // Of several equal cards only one may be marked new, or the marks would outnumber the growth
    // of the album.
    EXPECT_EQ(std::ranges::count_if(dealt, [](const auto* card) { return card->Draw().IsNew; }),
              Save::CollectedCount() - before);
    for (int turn = 0; turn < 400 && CardCollectionFlow::IsPlaying(); ++turn, Wait(0.2)) GoOn();
    EXPECT_FALSE(CardCollectionFlow::IsPlaying());
}

TEST_F(CardScreens, ChestsOfSeveralBindersOpenAtOnceAndPayEachOnce) {
    for (int progress = 1; progress <= 4; ++progress) {
        Save::AddCollectionProgress(1);
        Save::AddPendingBonus(progress, progress);
    }
    const robot::Balance before = robot::Balance::Of(PlayerSetting::setting());
    const std::vector<std::string> seen = PlayPending([this](const std::string& sight) {
        if (sight == "BagsReward") Picture("binders_opened");
        rt::Vec2 place;
        // GoOn knows neither of these names. The hook runs first, so Open all is tapped before
        // GoOn could turn to a single chest.
        for (const char* name : {"Open all", "Yes"})
            if (IsThere(name, place)) Tap(place);
    });
    // Opened one by one, the four binders would make the first two sights alternate in this list.
    EXPECT_THAT(seen, ElementsAre("BinderComplete", "OpenTourChest", "BagsReward"));
    const robot::Balance after = robot::Balance::Of(PlayerSetting::setting());
    EXPECT_EQ(after.waitingBonuses, 0);
    EXPECT_GT(after.pieces, before.pieces);
}

TEST_F(CardScreens, APictureInUseOutlivesTheCachesBound) {
    using Cache = CardCollectionSpriteCache;
    Cache::SetCapacity(2);
    CardCollectionSpriteLease first = Cache::AcquireCard(1, 1), second = Cache::AcquireCard(1, 1);
    first.Dispose();
    // Disposing twice must give back one loan only, or the second lease would lose its picture.
    first.Dispose();
    // These leases end within their own statement, so their pictures go idle at once. The bound of
    // two applies to idle ones alone: two of the four stay, beside the one still lent.
    for (const int card : {1, 2, 3, 4}) Cache::AcquireCard(2, card);
    EXPECT_EQ(std::pair(Cache::InUseCount(), Cache::IdleCount()), std::pair(1, 2));
    second.Dispose();
    // The returned picture would be the third idle one, so one has to go.
    EXPECT_EQ(std::pair(Cache::InUseCount(), Cache::IdleCount()), std::pair(0, 2));
}

TEST_F(CardScreens, AnOldHandleDoesNotEndTheNextLoanOfItsEffect) {
    GameEffectPool& pool = GameEffectPool::Instance();
    const auto flash =
        Common::ResourcesManager::Instance().Load<rt::Template>("Assets/UI/CardCollection/Effects/Flash");
    GameEffectPool::Handle old = pool.PlayUI(flash, Find("StartPage"), {}, 0.1f);
    Wait(0.3);
    const GameEffectPool::Handle next = pool.PlayUI(flash, Find("StartPage"));
    ASSERT_TRUE(next.Instance);
    // The test means something only if the pool lends the same object again.
    ASSERT_EQ(next.Instance.Get(), old.Instance.Get());
    // Both handles point to one object, so the pool has to tell the loans apart by more than the
    // pointer.
    pool.Release(old);
    EXPECT_TRUE(next.Instance->IsActive());
}

TEST_F(CardScreens, TellThatTheAlbumIsWonOut) {
    // The parameter picks the words, here those for a finished album.
    const Common::WindowBase* window = Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_NewCardCollection, {.parameter = std::string("over")});
    ASSERT_TRUE(window);
    Wait(1);
    Picture("album_over");
    const std::string sheet = window->Owner().Path() + "/Sheet/";
    EXPECT_THAT(TextOf(sheet + "Words"), testing::HasSubstr("every look"));
}

TEST_F(CardScreens, TheAlbumStepsAsideForAPurchaseAndComesBack) {
    // Undoes what the constructor marked, so that the album announces itself on the map.
    EasySave::SetInt("card_collection_start_popup_round", 0);
    rt::Settings::SetInt("popped_match_info", 0);
    for (const auto& [binder, card] :
         {std::pair{1, 1}, {1, 2}, {1, 4}, {2, 1}, {2, 2}, {2, 3}, {2, 4}, {4, 3}, {7, 1}, {7, 2}})
        Save::CollectCard(binder, card);
    Save::AddStars(65);
    const auto look = [this](const char* name, double seconds = 0.6) { Wait(seconds), Picture(name); };
    SceneHelper::SwitchToLevelSelect();
    ASSERT_TRUE(WaitUntil([] { return Sight() == "NewCardCollection"; })) << Sight();
    look("album_0");
    Press("Play");
    Wait(2);
    Common::ViewManager::Instance().CloseAllWindow(false);
    look("album_1");
    Press("Cards");
    look("album_2");
    Press("Info");
    look("album_3");
    Press("Yes");
    Wait(0.5);
    Press("Binder1");
    look("album_4", 1);
    Press("Card");
    look("album_5", 1);
    PressBack();
    // Entering binder 1 and looking at one card clears just these two marks; card 2 stays new.
    EXPECT_EQ(std::tuple(Save::IsBinderNew(1), Save::IsCardNew(1, 1), Save::IsCardNew(1, 2)),
              std::tuple(false, false, true));
    // Going back from the first binder wraps round to the last of nine.
    Press("Previous");
    EXPECT_EQ(TextOf("UIRoot/UICanvas/WinRoot/CardCollectionBinderDetail/Bg/Page"), "9/9");
    Press("Close");
    // The detail page has to give back the pictures of its cards when it closes.
    EXPECT_EQ(CardCollectionSpriteCache::InUseCount(), 9);   // the covers
    Press("Store");
    look("album_6");
    Press("Bag");
    look("album_7");
    const std::string buy = "UIRoot/UICanvas/WinRoot/CardCollectionStarStore/Bg/Slot3/Buy";
    Click(buy);   // through the bubble
    // The slot costs 60 of the 65 stars.
    EXPECT_EQ(Save::StarBalance(), 5);
    Press("Open");
    look("album_8", 2.4);
    // The bag may lead through further windows, wildcards among them, so this taps on until the
    // store is back, for at most 200 turns.
    for (int turn = 0; turn < 200 && Sight() != "CardCollectionStarStore"; ++turn, Wait(0.5)) {
        if (Sight().find("WildCard") != std::string::npos) Picture(rt::Format("wild{0}", 100 + turn));
        GoOn();
    }
    EXPECT_EQ(Sight(), "CardCollectionStarStore");
    EXPECT_FALSE(CardCollectionFlow::HasPendingWork());
    // Compared with the balance of this moment and not with 5, since opening the bag may have
    // changed it.
    EXPECT_EQ(TextOf("UIRoot/UICanvas/WinRoot/CardCollectionStarStore/Bg/Stars"),
              rt::ToText(Save::StarBalance()));
}

TEST_F(CardScreens, ABagOfTheStoreThatFillsTheAlbumLeadsBackToTheStore) {
    ExpectError("row 20 has no badge");   // the tiny one's next round
    UseTinyAlbum();
    Save::AddStars(65);
    SceneHelper::SwitchToLevelSelect();
    Wait(2);
    // In this order the store lies above the main page, which the step back at the end uncovers.
    for (const char* page :
         {Common::WindowID::Win_CardCollection, Common::WindowID::Win_CardCollectionStarStore})
        Common::ViewManager::Instance().OpenWindow(page);
    const int round = Save::Round();
    Click("UIRoot/UICanvas/WinRoot/CardCollectionStarStore/Bg/Slot1/Buy");
    // If the purchase started no flow, this ends at once and the round below has not grown.
    for (int turn = 0; turn < 400 && CardCollectionFlow::IsPlaying(); ++turn, Wait(0.2)) GoOn();
    EXPECT_GT(Save::Round(), round);
    EXPECT_EQ(Sight(), "CardCollectionStarStore");
    PressBack();
    Wait(1);
    EXPECT_EQ(Sight(), "CardCollectionMain");
}

TEST_F(CardScreens, ATapBesideTheStoresBubbleClosesThatAlone) {
    // A fixed shape keeps the tap's coordinates beside the bubble.
    rt::Screen::SetWindow(1280, 800);
    const rt::Object& store =
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_CardCollectionStarStore)->Owner();
    Press("Bag");
    EXPECT_TRUE(store.Find("Blocker")->IsActive());
    Tap({-200, 700});
    Wait(0.5);
    EXPECT_FALSE(store.Find("Blocker")->IsActive());
    EXPECT_EQ(Sight(), "CardCollectionStarStore");
}

TEST_F(CardScreens, ABindersCardsFitTheWindowWhileItChanges) {
    const rt::Object& page =
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_CardCollectionBinderDetail)->Owner();
    const rt::Object& list = *page.Find("Bg/Cards/Viewport");
    // Narrow shapes need two rows and wide ones a single row. The last entry repeats the first, to
    // see that the page finds its way back.
    const struct {
        int width, height;
        size_t rows;
    } windows[] = {{547, 972, 2}, {800, 1000, 2}, {1280, 800, 1}, {2560, 1080, 1}, {547, 972, 2}};
    for (const auto& [width, height, rows] : windows) {
        SCOPED_TRACE(width);
        rt::Screen::SetWindow(width, height);
        Wait(0.5);
        // Corner 0 is the lower left and corner 2 the upper right; a card has to lie strictly
        // inside on each side.
        const auto room = rt::UiBox::Of(list).WorldCorners();
        std::set<int> tops;
        for (const rt::Object* card : list.Find("Content")->Children()) {
            const auto corners = rt::UiBox::Of(*card).WorldCorners();
            EXPECT_TRUE(corners[0].x > room[0].x && corners[0].y > room[0].y && corners[2].x < room[2].x &&
                        corners[2].y < room[2].y);
            // Rounded, so that tiny differences do not split a row: the distinct upper edges are
            // the rows.
            tops.insert(rt::RoundToInt(corners[2].y));
        }
        EXPECT_EQ(tops.size(), rows);
    }
}
