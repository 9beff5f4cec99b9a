/*
 * Plays the game by script and tells the album, under a name, when there is something to picture.
 * A visit starts a `MapVisit` on the album's device, gets to the map with `ComeHome` or to the
 * menu with `GoToMenu`, and from there opens windows, scenes or matches through the game's own
 * managers, waiting before each picture. Those managers and the save are shared by the whole
 * process, so steps within a visit build on those before and cannot be reordered freely.
 * `AllVisits` names the visits and deals the known windows out among them.
 */
#include "tools/look/scenes/proof/Visits.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <span>
#include <sstream>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/selection/UI_SelectRole.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/career/transfer/UI_NumberCard.h"
#include "game/duel/PvpTickets.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/level/activities/Activities.h"
#include "game/level/events/ChampionRoad.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "game/net/link/GameConnection.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/online/menu/MenuBags.h"
#include "game/online/menu/UI_Start.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/rewards/glory/UI_GloryRoom.h"
#include "game/rewards/prize/UI_Prize.h"
#include "game/shop/medals/ShopView.h"
#include "game/shop/store/IAPItem.h"
#include "game/shop/store/Win_Subscription.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "runtime/services/PlayScript.h"
#include "runtime/services/Script.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/WindowSides.h"
#include "tools/common/wire/TestPlayer.h"
#include "tools/common/wire/TestWire.h"
#include "tools/look/scenes/Windows.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Footballer.h"
#include "tools/robot/Unseen.h"

namespace {

constexpr int matchOfWindows =
    38;   // a league match; all that opens on the map but building and jigsaw is there
constexpr int matchOfLateWindows = 138;   // these too
constexpr int matchWithShootOut = 57;

/// Seen in every match, nothing but a motion, or another id of the same layout.
constexpr std::string_view seenElsewhere[] = {
    "Opening", "ScoreBoard1", "DebriefingNew",       "MatchRecorder", "HighlightBanner",
    "Fade",    "FAQArabic",   "PlayerInfoNewArabic", "PlayerInfo",    "ChooseSeasonClubSimpleArabic1"};

/// Tabs are toggles that stand in one of these.
constexpr std::string_view rowsOfTabs[] = {"Tabs", "Who", "Where"};

/// How the names of those begin that open over a match: while it waits for a kick, after one that was lost,
/// and when it is over.
constexpr std::string_view windowsOfPlay[] = {"Quit", "OuterBuildQuit", "GoalBoard"},
                           windowsOfMiss[] = {"Rewind", "Instance2nd"}, windowsOfResult[] = {"Debriefing"};

// Only the part after the last slash is compared, so "UI/WindowsActivity/OuterBuild" is tried as
// "OuterBuild". Without a slash `rfind` gives `npos`, and adding 1 wraps to 0: the whole name is
// taken.
bool IsAmong(const std::string& window, std::span<const std::string_view> beginnings) {
    const std::string name = window.substr(window.rfind('/') + 1);
    return std::ranges::any_of(beginnings, [&](std::string_view begin) { return name.starts_with(begin); });
}

Common::ViewManager& Windows() {
    return Common::ViewManager::Instance();
}

/// It has told all that waited there for him: what came later would cover the rest.
void ComeHome(MapVisit& visit, int match = matchOfWindows) {
    visit.PlayUpTo(match);
    visit.ComeBack();
    // A round deals with one obstacle and then waits again, since closing one thing can bring up
    // the next. A map that is there but takes no input yet just costs a round. After twenty rounds
    // the visit gives up.
    for (int left = 20; left > 0; --left) {
        visit.Wait(3);   // the packs come
        const rt::Object* tour = rt::Object::FindInScenes("Tour");
        const auto* map = tour ? tour->Get<PZ::UI_LevelTour>() : nullptr;
        if (!map || !map->IsActiveAndEnabled())
            visit.ComeBack();   // a first visit may lead elsewhere
        else if (Windows().GetCurrentWindow())
            Windows().CloseAllWindow(false);
        else if (map->TakesInput() || CareerRewards::Now().cards.isPlaying())
            return;   // that one waits for the end of a pack's opening, which was left
    }
    throw rt::Error("the map always has something to tell");
}

void SeeStart(Album& album) {
    MapVisit::Device device = album.device;
    // Set on a copy, as the album's device is constant, and before the visit is made from it.
    device.atLoading = [&] { album.Take("Loading at the start"); };
    MapVisit visit(device);
    visit.Wait(1);
    album.Take("Start page");
}

void SeeMap(Album& album) {
    MapVisit visit(album.device);
    RewindCoinData::SetCount(2);   // a bag of the daily match may pay some before the store opens
    // The numbers rise, so that a single visit can play on from one map to the next; the last lies
    // one past the highest scene.
    for (const int match : {3, 12, 20, 25, 138, PZ::ABTest::MaxSceneId() + 1}) {
        ComeHome(visit, match);
        // The picture for match 12 is thus of what this click brings up. `ComeHome` closes it
        // again before match 20.
        if (match == 12)
            rt::Object::FindInScenes("Tour/Edges/Rewinds/Buy tickets")->Get<rt::Button>()->Click();
        album.Take(rt::Format("Map, match {0}", match));
    }
}

/// The other tabs of what is shown, each under its own name.
void SeeTabs(Album& album, MapVisit& visit, const std::string& name, const rt::Object& shown) {
    // A tab is a toggle that can be pressed, in a row with a toggle group and one of the known
    // names. A row beside the screen is passed over unless `WindowSides` holds it.
    const auto isTab = [](const rt::Toggle* toggle) {
        const rt::Object& row = *toggle->Owner().Parent();
        const float place = toggle->Place().Position().x;   // other pages of a menu stand beside the screen
        const bool isBeside = place < 0 || place > rt::Canvas::ScreenSize().x;
        return (!isBeside || rt::WindowSides::Hold(row)) && toggle->IsInteractable() &&
               row.Get<rt::ToggleGroup>() && std::ranges::count(rowsOfTabs, row.Name()) > 0;
    };
    // Listed before any is switched, so what a page brings with it is not walked through in turn.
    // The pointers are used across waits: a tab must outlive the switching of its neighbours.
    // Those already on are left out, because the caller has just pictured that page.
    std::vector<rt::Toggle*> tabs = shown.AllBelow<rt::Toggle>();
    std::erase_if(tabs, [&](const rt::Toggle* toggle) { return !isTab(toggle) || toggle->IsOn(); });
    for (rt::Toggle* tab : tabs) {
        tab->SetOn(true);
        visit.Wait(1);
        album.Take(name + ", " + tab->Owner().Name());
    }
}

/// The questions of a topic, then an answer.
void SeeAnswers(Album& album, MapVisit& visit, const Common::WindowBase& help) {
    // The topic has to be opened first, then a question in its list.
    const rt::Object& questions = *help.Owner().Find("Pages/Tab/Questions/Content");
    questions.Find("Topic1")->Get<rt::Toggle>()->SetOn(true);
    visit.Wait(1);
    album.Take("FAQ, questions");
    questions.Find("List1/Question101")->Get<rt::Button>()->Clicked.Raise();
    visit.Wait(1);
    album.Take("FAQ, answer");
}

/// Each alone over what is there.
void ShowInTurn(Album& album, MapVisit& visit, TestWire& wire, const std::vector<std::string>& windows) {
    // Windows that were open before stay open: after each picture the stack is closed down to this
    // count, not to nothing.
    const int others = Windows().WindowCount();
    // A copy, put back after each window, so that one which sets up another match does not change
    // what the following ones show.
    const PZ::GameDataEffective match = PZ::GameDataEffective::Now();   // some windows belong to another
    for (const std::string& window : windows) {
        visit.Wait(0.1f);
        // Seeded anew for each window, so its random content does not depend on which windows came
        // before it.
        rt::Random::FixSeedForTest(1);
        const std::string name = window.substr(window.rfind('/') + 1);
        // A window that cannot be shown gets a note in place of its picture, and the next one is
        // tried. If the first state was already taken and the other one fails, the note stands
        // under the first name and replaces the note that `Take` may have left there.
        try {
            ShowWindow(window, wire);
            visit.Wait(window.find("Number") == std::string::npos ? 1
                                                                  : 3);   // its cards are turned one by one
            album.Take(name);
            SeeTabs(album, visit, name, Windows().GetCurrentWindow()->Owner());
            if (name == "FAQ") SeeAnswers(album, visit, *Windows().GetCurrentWindow());
            // Some windows have a second state. The first is closed and the window opened afresh
            // with the flag set, rather than changed while it stands.
            if (const std::string other = OtherStateOf(name); !other.empty()) {
                Windows().CloseWindow(Windows().GetCurrentWindow(), false);
                ShowWindow(window, wire, true);
                visit.Wait(1);
                album.Take(rt::Format("{0}, {1}", name, other));
            }
        } catch (const rt::Error& error) {
            album.Miss(name, error.what());
        }
        while (Windows().WindowCount() > others) Windows().CloseWindow(Windows().GetCurrentWindow(), false);
        // After the closing, so that whatever a window does on its way out is undone as well.
        PZ::GameDataEffective::Now() = match;
        ThemeManager::Instance().SetEffectiveTheme(ThemeManager::Theme::Common);
    }
}

/// In place of `own`, which the match has opened and which goes on waiting for its answer.
void ShowInsteadOf(Common::WindowBase& own, Album& album, MapVisit& visit, TestWire& wire,
                   std::vector<std::string> windows) {
    while (Windows().GetCurrentWindow() != &own) Windows().CloseWindow(Windows().GetCurrentWindow(), false);
    // Its picture has been taken by the caller. It is then hidden and not closed, since closing it
    // would be an answer and the match would go on beneath the other windows. It must be open when
    // this is called, as the loop above closes windows until it is on top.
    std::erase(windows, own.WindowId);
    own.Owner().SetActive(false);
    ShowInTurn(album, visit, wire, windows);
    own.Owner().SetActive(true);
}

void SeeWindows(Album& album, const std::vector<std::string>& windows, int match) {
    MapVisit visit(album.device);
    TestWire wire;
    ComeHome(visit, match);
    Windows().CloseAllWindow(false);
    ShowInTurn(album, visit, wire, windows);
}

/// Returns what it is given.
bool PastCutscenes(bool isThere) {
    // The argument is worked out before the cutscene is stopped, so what the stop brings about
    // shows at the next check. Wrapped around the condition of an `Await`, this skips cutscenes
    // for as long as the wait lasts.
    LevelTimelineLoader& cutscenes = LevelTimelineLoader::Instance();
    if (cutscenes.IsBusy()) cutscenes.StopTimeLine(false);
    return isThere;
}

/// From a match's loading, or any moment in it, to its result with all stars.
Common::WindowBase& WinMatch(MapVisit& visit) {
    // Asked again and again by the `Await` below: whenever a kick is due it is won at once, until
    // the result is the window on top. So the condition also drives the match.
    const auto isOver = [] {
        if (robot::Footballer::IsAsked()) PZ::GameView::Current()->OnQuickWin();
        return robot::WindowName() == "DebriefingNew";
    };
    MapVisit::Await([&] { return PastCutscenes(isOver()); }, "the result");
    // The window on top belongs to the match; callers press its buttons or hide it, but it must
    // still be open then.
    Common::WindowBase& result = *Windows().GetCurrentWindow();
    visit.Wait(6);   // the stars have been stamped
    return result;
}

// The length is in bytes, which is enough to choose among texts of one language. Of equally long
// ones the first stays, and without lessons the result is empty.
std::string LongestLesson() {
    std::string longest;
    for (const PZ::Miss::Lesson& each : PZ::Miss::Lessons()) {
        const std::string lesson = StringLoader::Instance().GetString(each.id);
        if (lesson.size() > longest.size()) longest = lesson;
    }
    return longest;
}

void SeeMatch(Album& album, const std::vector<std::string>& windows) {
    MapVisit visit(album.device);
    TestWire wire;
    ComeHome(visit);
    // Picks from the given windows those that belong to one moment of the match and keeps their
    // order.
    const auto those = [&](std::span<const std::string_view> beginnings) {
        std::vector<std::string> chosen;
        std::ranges::copy_if(windows, std::back_inserter(chosen),
                             [&](const std::string& window) { return IsAmong(window, beginnings); });
        return chosen;
    };
    // Has to come before `StartMatch`, which is not told which match to play.
    if (!PZ::GameDataEffective::SetupForSeason(matchOfWindows)) throw rt::Error("there is no such match");
    rt::Random::FixSeedForTest(1);   // whatever the map has drawn before
    SceneHelper::StartMatch();
    visit.Wait(0.2f);
    album.Take("Match, loading");
    MapVisit::Await([&] { return PastCutscenes(robot::Footballer::IsAsked()); }, "a kick");
    visit.Wait(2);
    album.Take("Match, first kick");
    // Shown while the first kick is waited for, so nothing has to be lost for it; the longest
    // lesson is the hardest to fit in.
    PZ::GameView::Current()->words->ShowLine(StringLoader::Instance().GetString("Lesson_StartOver") + "\n" +
                                             LongestLesson());
    visit.Wait(0.1f);
    album.Take("Match, after a loss");
    PZ::GameView::Current()->words->AutoCommentary("OneTouchShot_2", PZ::Comment::Kind::Good);
    visit.Wait(0.5f);
    album.Take("Match, praise");
    rt::ServiceScript::Ask("ads.banner.show", "");   // as a device with adverts would
    visit.Wait(0.5f);
    album.Take("Match, banner");
    // The banner must go first, or it would be in the picture of the video.
    rt::ServiceScript::Ask("ads.banner.hide", "");
    rt::ServiceScript::Ask("ads.rewarded.show", "");
    visit.Wait(0.5f);
    album.Take("Match, video");
    visit.Wait(2);
    ShowInTurn(album, visit, wire, {"Pause"});
    // Still at the first kick: these windows need a match that waits. Those after a loss and after
    // the end follow below, once the match has got there.
    ShowInTurn(album, visit, wire, those(windowsOfPlay));

    robot::Hand hand([] { rt::Frame::Run(1.0 / 60); });
    robot::Footballer striker(hand, bots::Habit::Rash, 1);
    // The same pattern as in `WinMatch`, but here a rash striker answers each kick, and the wait
    // ends when a window whose name begins with "Rewind" is on top.
    const auto isLost = [&] {
        if (robot::Footballer::IsAsked()) striker.Answer();
        return robot::WindowName().starts_with("Rewind");
    };
    MapVisit::Await([&] { return PastCutscenes(isLost()); }, "an offer to rewind");
    visit.Wait(1);
    album.Take(robot::WindowName());
    // Put in after the offer itself was pictured and before the windows below are built, so that
    // they can show the longest text.
    PZ::Match::GetMatch()->remoteMatch->miss.lesson = LongestLesson();
    ShowInsteadOf(*Windows().GetCurrentWindow(), album, visit, wire, those(windowsOfMiss));

    Windows().CloseAllWindow(false);   // the match starts over
    Common::WindowBase& result = WinMatch(visit);
    album.Take("Match, result");
    ShowInsteadOf(result, album, visit, wire, those(windowsOfResult));
}

// The screen named must be in a loaded scene and have such a button right under the path; nothing
// is waited for here.
void OpenAll(const char* screen) {
    rt::Object::FindInScenes(screen)->Find("Open all")->Get<rt::Button>()->Click();
}

using Start = bool (*)();

// Joins a setup to its start: if the setup failed nothing is started, and `SeeOtherMatch` turns
// the false into an error with the match's name.
bool StartMatch(bool isReady) {
    if (isReady) SceneHelper::StartMatch();
    return isReady;
}

bool FindDuel() {
    SceneHelper::SwitchToPvP();
    // The button exists only once the lobby has loaded, and it is raised below without any check
    // of its own.
    MapVisit::Await([] { return robot::CanPress("FindOpponent"); }, "the lobby");
    rt::Object::FindInScenes("Lobby/Entry/FindOpponent")->Get<rt::Button>()->Clicked.Raise();
    return true;
}

/// With marks and counts of their own.
const std::pair<const char*, Start> otherMatches[] = {
    {"Match, daily",
     [] { return StartMatch(PZ::GameDataEffective::SetupForDailyChallenge(false, 0, true)); }},
    {"Match, minigame", [] { return StartMatch(PZ::GameDataEffective::SetupForMinigame(0)); }},
    {"Match, champion road", [] { return StartMatch(ChampionRoad::PrepareMatch(1)); }},
    {"Match, shoot-out", [] { return StartMatch(PZ::GameDataEffective::SetupForSeason(matchWithShootOut)); }},
    {"Match, duel", FindDuel},
};

/// A kick, and a penalty to save where there is one.
void SeeOtherMatch(Album& album, const std::string& name, Start start) {
    MapVisit visit(album.device);
    TestWire wire;
    ComeHome(visit, matchOfLateWindows);
    // After the way home, which may have drawn random numbers, so that the match begins from the
    // same seed whatever happened there.
    rt::Random::FixSeedForTest(1);
    if (!start()) throw rt::Error(name + " cannot begin");
    const auto isAsked = [] { return PastCutscenes(robot::Footballer::IsAsked()); };
    MapVisit::Await(isAsked, name.c_str());
    visit.Wait(2);
    album.Take(name);
    // Decided by the name in the table above; whoever renames the shoot-out there must do so here,
    // or its second picture is lost.
    if (name != "Match, shoot-out") return;
    // Kicks are won at once until the turn passes to the other side and the player is asked to
    // prepare for a save.
    MapVisit::Await(
        [&] {
            if (isAsked()) PZ::GameView::Current()->OnQuickWin();
            return robot::CanPress("SavePenaltyPrepare");
        },
        "a penalty to save");
    visit.Wait(2);
    album.Take(name + ", in goal");
}

/// Every other place to which the map leads.
/// A scene of its own, with its tabs.
void SeeArea(Album& album, MapVisit& visit, const std::string& name, const std::function<void()>& enter) {
    enter();
    // `enter` must have begun the loading by the time it returns, or this wait ends at once and
    // the old scene is pictured.
    MapVisit::Await([] { return !SceneHelper::IsLoading(); }, name.c_str());
    visit.Wait(3);
    album.Take(name);
    // The outermost active canvases, listed before tabs are switched; the canvases inside them are
    // reached from there. Held by reference objects and tested before use, since switching tabs on
    // one screen may do away with another.
    std::vector<rt::Ref<const rt::Object>> shown;
    for (const rt::Canvas* canvas : rt::Canvas::All())
        if (canvas->Owner().IsActiveInScene() && !canvas->Owner().Parent())
            shown.emplace_back(canvas->Owner());
    for (const auto& screen : shown)
        if (screen) SeeTabs(album, visit, name, *screen);
}

/// What fills up over a career.
void SeeHonours(Album& album) {
    MapVisit visit(album.device);
    for (const int match : {51, PZ::ABTest::MaxSceneId() + 1}) {
        ComeHome(visit, match);
        // The badges are granted on the map, so that the room finds them when it opens.
        for (const Badge& badge : UI_GloryRoom::GetCurrentEventBadges()) BadgeList::Grant(badge.Id);
        SeeArea(album, visit, rt::Format("Glory room, match {0}", match),
                [] { SceneHelper::SwitchToGloryRoom(); });
    }
}

void SeeAreas(Album& album) {
    MapVisit visit(album.device);
    TestWire wire;
    // Goes home before each scene, so none begins from what the last one left open. Whatever
    // `enter` sets up is done after that return.
    const auto see = [&](const char* name, const std::function<void()>& enter) {
        ComeHome(visit);
        SeeArea(album, visit, name, enter);
    };
    see("Locker room", [] { SceneHelper::SwitchToLockerRoom(); });
    see("Glory room", [] { SceneHelper::SwitchToGloryRoom(); });
    see("Glory journey", [] { SceneHelper::SwitchToGloryJourney(); });
    see("Duel lobby", [] { SceneHelper::SwitchToPvP(); });
    // The lobby stays open while the tickets are taken away; the wait gives it time to show so.
    EasySave::SetInt(PvpTickets::CountKey, 0);
    visit.Wait(2);
    album.Take("Duel lobby, without a ticket");
    rt::Object::FindInScenes("Lobby/Entry/Rules")->Get<rt::Button>()->Clicked.Raise();
    visit.Wait(3);
    album.Take("Duel lobby, its rules");
    see("Chest", [] {
        // Tells the chest scene what to open, so it must come before the switch.
        UI_OpenTourChest::Prepare({.SceneId = matchOfWindows});
        SceneHelper::SwitchToOpenTourChest();
    });
    see("Pack of cards", [] { SceneHelper::SwitchToCardCollectionOpen(); });
    see("Packs that wait", [] {
        CardCollectionSave::AddPendingBags({2, 2, 2});
        SceneHelper::SwitchToCardCollectionOpen();
    });
    // Works on the screen that "Packs that wait" has just left: three bags are on it, and the next
    // `see` would leave it.
    OpenAll("Pack");
    visit.Wait(6);
    album.Take("Packs opened at once");
    see("Choice of the hero", [] {
        SyncIntData::SetInt(Srv::select_role, 0);   // the career's, as at the start
        SceneHelper::SwitchToSelectRole();
    });
    // The panel is brought up by direct calls in the scene that is already open, without first
    // choosing a hero. All canvases are searched, as it is not known here which holds it.
    for (const rt::Canvas* canvas : rt::Canvas::All())
        if (auto* nations = canvas->Owner().GetBelow<UI_SelectRole>(true)) {
            nations->HideTipText();
            nations->ShowSelectFlagPanel();
        }
    visit.Wait(1);
    album.Take("Choice of the nation");
}

// Hidden cells are passed over, and the first that fits is pressed. If none does the visit fails,
// instead of going on to picture the wrong page.
void PressFirst(const rt::Object& row, const std::function<bool(const rt::Object&)>& isWanted) {
    for (const rt::Object* cell : row.Children())
        if (cell->IsActive() && isWanted(*cell)) return cell->Get<rt::Button>()->Clicked.Raise();
    throw rt::Error("there is nothing to press in " + row.Name());
}

// In the order of `Collections`, the first item of the shoe type that is still locked.
int FirstLockedBoots() {
    for (const auto& [id, item] : TourChestManager::Instance().Collections)
        if (BaseInfo::GetTypeById(id) == int(ShoeInfo::part) &&
            !AvatarManager::Instance().IsItemUnLocked(id, false))
            return id;
    throw rt::Error("he has all boots");
}

/// He taps a look that he has not won, before the cards come and with them.
void SeeLockedLooks(Album& album) {
    MapVisit visit(album.device);
    // Match 12 is the map before the cards, 38 the one with them.
    for (const int match : {12, matchOfWindows}) {
        ComeHome(visit, match);
        SceneHelper::SwitchToLockerRoom();
        MapVisit::Await([] { return !SceneHelper::IsLoading(); }, "the locker room");
        visit.Wait(1);
        Windows().CloseAllWindow(false);
        const int boots = FirstLockedBoots();
        // One piece is given before the boots are tapped, so the picture shows a look that has
        // been begun.
        LocalDataBase::AddAvatarJigsawQuantity(boots, 1, int(ChestType::Avatar));
        const rt::Object& floor = *rt::Object::FindInScenes("Locker")->FindBelow("Floor");
        // The order matters: the group decides which tabs there are, the tab decides which cells
        // fill the grid, and the cell is then found by the item's number as its name.
        PressFirst(*floor.Find("Groups"), [](const rt::Object& tab) { return tab.Name() == "AddOns"; });
        PressFirst(*floor.Find("Tabs/Row"), [](const rt::Object& tab) { return tab.Name() == "shoe"; });
        visit.Wait(0.5f);
        PressFirst(floor.GetBelow<rt::GridLayout>()->Owner(),
                   [boots](const rt::Object& cell) { return cell.Name() == rt::ToText(boots); });
        visit.Wait(0.5f);
        album.Take(rt::Format("Locker room, a locked look after match {0}", match));
    }
}

/// What is won out or gone says so, and when the next one comes.
void SeeWhatIsOver(Album& album) {
    MapVisit visit(album.device);
    TestWire wire;
    ComeHome(visit, matchOfLateWindows);
    Windows().CloseAllWindow(false);
    const auto see = [&](const char* window, const char* name) {
        ShowWindow(window, wire);
        visit.Wait(2);
        album.Take(name);
        // Leaves the map bare, since the next window is opened straight over it.
        Windows().CloseAllWindow(false);
    };
    OuterBuildManager& island = OuterBuildManager::Instance();
    const OuterBuildBuildingConfig& first = island.Buildings().front();
    // Points enough for the first building, without which the upgrade below would fail. The lapse
    // is noted only after it, so that the island shown has something built on it.
    EasySave::SetInt(OuterBuildManager::OuterBuildPointsSaveKey, 1000);
    if (!island.UpgradeBuilding(first.BuildingId)) throw rt::Error("nothing can be built");
    island.NoteLapse();
    see("UI/WindowsActivity/NewOuterBuild", "A lapsed island");
    // The condition does the work: a building is raised until it refuses. When the loops end
    // nothing more can be upgraded with these points.
    for (const OuterBuildBuildingConfig& building : island.Buildings())
        while (island.UpgradeBuilding(building.BuildingId)) continue;
    OuterBuildManager::MarkRewardClaimed();
    see("UI/WindowsActivity/OuterBuild", "A finished island");
    // Set to the progress at which the last bonus is due, so the jigsaw stands exactly at its end.
    EasySave::SetInt(saveKey::jigsawActivityCoins,
                     TourChestManager::Instance().GetLastDailyChallengeBonus(true).Progress);
    see("UI/WindowsActivity/JigsawActivity", "A finished jigsaw");
    // The first chapter on offer is marked both as finished and as collected; with no offer `at`
    // throws and the visit fails.
    const int today = ChampionRoad::Offer().at(0);
    ChampionRoad::SetInstanceFinishRotation(today, true);
    ChampionRoad::SetInstanceCollectedRotation(today, true);
    see("UI/WindowsActivity/ChapterInfoInstance1", "A finished chapter");
}

/// What stands in the place of a service: a purchase, a page, a picture that was shared.
void SeeSheets(Album& album) {
    MapVisit visit(album.device);
    ComeHome(visit);
    robot::Hand hand([] { rt::Frame::Run(1.0 / 60); });
    // What the game sends with its calls.
    std::multimap<std::string, std::string> sent{{"billing.pay", Win_Subscription::productId},
                                                 {"billing.pay", IAPItem::GetAllPackages().back()->productID},
                                                 {"recorder.saved", "~/Videos/Goalrush"},
                                                 {"recorder.failed", "~/Videos/Goalrush"},
                                                 {"share.saved", "~/.local/share/goalrush/shared"}};
    // A line is used if it has ": sheet " in it, and the service is what stands before its first
    // colon. One that is not listed above is asked once with an empty text; "billing.pay" is
    // listed twice, so it gives "Sheet, billing.pay 1" and "Sheet, billing.pay 2".
    std::istringstream script(rt::playSheets);   // all that a player meets
    for (std::string line; std::getline(script, line);) {
        const std::string service = line.substr(0, line.find(':'));
        if (line.find(": sheet ") == std::string::npos) continue;
        if (!sent.contains(service)) sent.emplace(service, "");
        int number = 0;
        for (auto [call, last] = sent.equal_range(service); call != last; ++call) {
            rt::ServiceScript::Ask(service, call->second);
            visit.Wait(0.5f);
            album.Take(rt::Format("Sheet, {0} {1}", service, ++number));
            // Puts the sheet away before the next is asked for, so that no two are in one picture.
            hand.PressBack();
            visit.Wait(1);   // that of a video goes by itself
        }
    }
}

MapVisit::Device InOtherStyle(MapVisit::Device device) {
    device.otherStyle = true;
    return device;
}

/// Home in the other style. On the way there may be a transfer.
void GoToMenu(MapVisit& visit, int match) {
    visit.PlayUpTo(match);
    Windows().CloseAllWindow(false);
    // Nothing is excepted, so the map and whatever else is loaded goes. A moment passes before the
    // menu is asked for.
    SceneHelper::UnloadScnesExcept({});
    visit.Wait(0.1f);
    SceneHelper::SwitchToMainMenu();
    MapVisit::Await([] { return !SceneHelper::IsLoading(); }, "the menu");
    visit.Wait(3);   // the packs come
}

// The button is looked up by its path under the window, which must be open and have it.
void PressInWindow(const char* button, const Common::WindowBase& window) {
    window.Owner().Find(button)->Get<rt::Button>()->Click();
}

/// The weekly tournament runs.
void StartLegends() {
    // The season starts at the present moment and lasts 200000 seconds, a little over two days and
    // seven hours, so it is running for the whole of the visit.
    Srv::CommonActivityConfig season;
    season.set_id(1);
    season.set_start_time(uint32_t(rt::Clock::UtcSeconds()));
    season.set_end_time(season.start_time() + 200000);
    LegendaryMatchManager::Instance().SetConfig(&season);
}

/// What comes after a season's last match, in a scene of its own each.
void SeeSeasonsEnd(Album& album) {
    constexpr int lastMatch = 40;
    MapVisit visit(InOtherStyle(album.device));
    TestWire wire;
    GoToMenu(visit, lastMatch);
    // Three goals in each of the forty matches, written before the last one is played, because the
    // awards are settled after it.
    LocalDataBase::SetHeroGoalRecords(std::vector(lastMatch, 3));   // he earns both awards
    if (!PZ::GameDataEffective::SetupForSeason(lastMatch)) throw rt::Error("there is no such match");
    SceneHelper::StartMatch();
    // `WinMatch` is run first, as an argument, and its result window is the one in which Next is
    // pressed.
    PressInWindow("Foot/Buttons/Next", WinMatch(visit));
    MapVisit::Await([] { return rt::Scenes::Find(UI_Prize::DoubleTimeline); }, "the awards");
    visit.Wait(3);
    album.Take("Awards of a season");

    // Waits until the window of that name is on top, so each step also checks that the press
    // before it led where it should. The window is returned for the next press.
    const auto see = [&](const char* window, const char* name) -> Common::WindowBase& {
        MapVisit::Await([&] { return robot::WindowName() == window; }, window);
        visit.Wait(3);
        album.Take(name);
        return *Windows().GetCurrentWindow();
    };
    Common::WindowBase& clubs = see("ChooseSeasonClub", "Transfer, clubs");
    clubs.Owner().Find("List/Content/Stay")->Get<rt::Toggle>()->SetOn(true);
    PressInWindow("Page/Bottom/Sign", clubs);
    visit.Wait(0.5f);
    if (robot::WindowName() == "ChooseSeasonClub")
        PressInWindow("Page/Bottom/Sign", clubs);   // the first press has only brought his club into sight
    Common::WindowBase& numbers = see("ChooseClubNumber", "Transfer, numbers");
    for (const UI_NumberCard* card : numbers.Owner().AllBelow<UI_NumberCard>())
        if (card->Number() > 0) card->Get<rt::Toggle>()->SetOn(true);
    // Pressed twice in the same window: the first time brings the shirt, the second goes on to the
    // congratulation.
    PressInWindow("Confirm", numbers);
    visit.Wait(2);
    album.Take("Transfer, the shirt");
    PressInWindow("Confirm", numbers);
    see("TransferCongratulation", "Transfer, congratulation");
    see("NewSeasonPrompt", "Menu, new season");

    // Without this the game would hold the name for given; it is cleared before the menu opens at
    // match 41, where the window is expected.
    PlayerSetting::SetHeroNameInputted(false);   // as at the end of his first transfer
    GoToMenu(visit, lastMatch + 1);
    see("Win_EnterName", "Transfer, name");
}

/// After the career: a tournament of its own, with a club for it.
void SeeLegends(Album& album) {
    MapVisit visit(InOtherStyle(album.device));
    TestWire wire;
    // Before the menu is opened, so that the announcement is what he meets there. `SeeOtherStyle`
    // does it the other way round and gets the plain menu first.
    StartLegends();
    GoToMenu(visit, PZ::ABTest::MaxSceneId() + 1);
    album.Take("Legendary matches, announced");
    // With the announcement closed the choice of clubs comes up by itself, which the wait allows
    // for.
    Windows().CloseWindow(Windows().GetCurrentWindow(), false);
    visit.Wait(2);
    album.Take("Legendary matches, clubs");
    PressInWindow("Page/Bottom/Lead", *Windows().GetCurrentWindow());
    MapVisit::Await([] { return rt::Object::FindInScenes("Menu"); }, "the menu");
    visit.Wait(2);
    album.Take("Menu, legendary matches");
}

/// The main menu, which takes the place of the map.
void SeeOtherStyle(Album& album) {
    MapVisit visit(InOtherStyle(album.device));
    TestWire wire;
    GoToMenu(visit, matchOfWindows);
    StartLegends();
    // A second player on the test wire founds a guild, so that the page of guilds has one to show.
    TestPlayer ada(wire, "Ada");
    Srv::CreateGuild founding;
    founding.mutable_baseinfo()->set_name("Polar Eleven");
    founding.mutable_baseinfo()->set_flag("Peaks");
    founding.mutable_baseinfo()->set_recruitment(true);
    ada.Send(Srv::CREATE_GUILD, founding);
    visit.Wait(3);
    UI_Start& menu = *rt::Object::FindInScenes("Menu")->GetBelow<UI_Start>();
    for (const auto& [name, tab] : {std::pair{"home", UI_Start::HomeTab},
                                    {"shop", UI_Start::ShopTab},
                                    {"energy", UI_Start::EnergyTab},
                                    {"guilds", UI_Start::TeamTab},
                                    {"boards", UI_Start::RankTab}}) {
        menu.SwitchTab(tab);
        visit.Wait(1.5f);
        album.Take(rt::Format("Menu, {0}", name));
        SeeTabs(album, visit, rt::Format("Menu, {0}", name), menu.Owner());
        // The shop has one more state, taken after its tabs; for the other pages the round ends
        // here.
        if (tab != UI_Start::ShopTab) continue;
        menu.Owner().GetBelow<ShopView>()->ShowMoreBtn(false);
        visit.Wait(1);
        album.Take("Menu, shop, more");
    }
    Srv::JoinToGuild joining;
    joining.set_id(1);
    // Sent over the game's own connection and not through Ada's, so it is the player himself who
    // joins. The page is opened again afterwards to show him as a member.
    GameConnection::Default().Send(Srv::JOIN_GUILD, joining);
    menu.SwitchTab(UI_Start::TeamTab);
    visit.Wait(2);
    album.Take("Menu, own guild");

    MenuBags::OpenStarBag();
    // The bags are a scene of their own, so the menu is left here and `menu` is not used again.
    MapVisit::Await([] { return !SceneHelper::IsLoading(); }, "the bag");
    visit.Wait(2);
    album.Take("Bags that wait");
    OpenAll("Treasure");
    visit.Wait(5);
    album.Take("Bags opened at once");
}

}   // namespace

// The names are the words by which visits are chosen, so they should differ: a search by name
// takes the first.
std::vector<Visit> AllVisits() {
    std::vector<Visit> visits{{"start", SeeStart},     {"map", SeeMap},         {"areas", SeeAreas},
                              {"honours", SeeHonours}, {"menu", SeeOtherStyle}, {"season", SeeSeasonsEnd},
                              {"legends", SeeLegends}, {"sheets", SeeSheets},   {"locked", SeeLockedLooks},
                              {"over", SeeWhatIsOver}};
    for (const auto& [name, start] : otherMatches)
        visits.push_back({name, [name, start](Album& album) { SeeOtherMatch(album, name, start); }});
    std::vector<std::string> overMap, overLateMap, overMatch;
    for (const robot::KnownWindow& window : robot::KnownWindows()) {
        // Windows that cannot be met, or that another visit shows anyway, get no picture of their
        // own.
        if (!window.CanBeMet() || std::ranges::count(seenElsewhere, window.name) > 0) continue;
        // Being of a match is decided first: "OuterBuildQuit" has "OuterBuild" in its name, yet it
        // goes to the match and not to the late map.
        const bool isOfMatch = IsAmong(window.id, windowsOfPlay) || IsAmong(window.id, windowsOfMiss) ||
                               IsAmong(window.id, windowsOfResult);
        const bool isLate = window.name.find("Jigsaw") != std::string::npos ||
                            window.name.find("OuterBuild") != std::string::npos;
        (isOfMatch ? overMatch : isLate ? overLateMap : overMap).push_back(window.id);
    }
    // Thirty windows make windows0 and windows1 with twelve each and windows2 with six. Each group
    // is a visit and so a process, which lets them run side by side; one that crashes takes at
    // most the rest of its group with it.
    constexpr size_t atOnce = 12;
    for (size_t first = 0; first < overMap.size(); first += atOnce) {
        // A list of its own, copied into the visit, since `overMap` is gone when the visit is
        // played.
        const std::vector<std::string> some(overMap.begin() + first,
                                            overMap.begin() + std::min(first + atOnce, overMap.size()));
        visits.push_back({rt::Format("windows{0}", first / atOnce),
                          [some](Album& album) { SeeWindows(album, some, matchOfWindows); }});
    }
    visits.push_back(
        {"late", [overLateMap](Album& album) { SeeWindows(album, overLateMap, matchOfLateWindows); }});
    visits.push_back({"match", [overMatch](Album& album) { SeeMatch(album, overMatch); }});
    return visits;
}
