/*
 * Plays the game through its controls, as a person would. ActUntil repeats Act until a condition
 * holds; Act looks at what is open and hands over to AnswerWindow for windows, to the footballer
 * for kicks, or taps the button that leads to the next match. CountLevels hangs listeners on each
 * new match, and the wins and losses they report steer when he declines a rewind, gives up or ends
 * the run. PlayMonkey mixes random touches with this sensible play.
 */
#include "tools/robot/Player.h"

#include <algorithm>
#include <array>
#include <functional>
#include <limits>
#include <tuple>

#include "game/foundation/AppState.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/ReplacedCareer.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "tools/robot/Eyes.h"

namespace robot {

namespace {

constexpr double readingTime = 1;       // s before he answers anything new
constexpr double readsResultFor = 4;    // s
constexpr double patience = 6;          // s that a window without a Sun button gets to close by itself
constexpr double longestMatch = 1800;   // s
// One declined for three accepted: AnswerWindow compares the rewinds with multiples of
// declinesEvery - 1.
constexpr int declinesEvery = 4;        // offers to rewind
constexpr int hopelessAfter = 10;       // rewinds to one decision
constexpr int mostMisses = 80;          // in one level

/// They lead nowhere that he wants to go.
constexpr std::string_view pages[] = {"CardCollectionMain", "CardCollectionStarStore",
                                      "CardCollectionBinderDetail"};

bool IsOnPoster() {
    return WindowName().starts_with("MatchInfo") && WindowName() != "MatchInfoInstance";
}

// The result points into `controls` and lives no longer than that vector. Of several with the same
// name the first is taken; null when there is none.
const Pressable* Named(const std::vector<Pressable>& controls, std::string_view name) {
    const auto found = std::ranges::find(controls, name, &Pressable::name);
    return found == controls.end() ? nullptr : &*found;
}

}   // namespace

Player::Player(Session& session)
    : session(session),
      hand(session.hand),
      footballer(hand, session.options.habit, session.options.seed),
      chance(session.options.seed) {
    // Runs before each aimed kick. NoteRest comes after the wait for the sound and before the time
    // to think; NoteKick comes last and asks again, because the decision may have passed while he
    // waited.
    footballer.onAiming = [&session] {
        if (!session.options.sound.empty()) session.hand.Wait(7);   // people think, and hear the stands
        if (session.measures) session.measures->NoteRest();
        if (session.options.thinks > 0) session.hand.Wait(session.options.thinks);
        if (session.measures && Footballer::IsAsked()) session.measures->NoteKick();
        session.PictureOnce(rt::Format("aim_{0}_{1}", PZ::MatchLevels::CurrentLevelId(),
                                       PZ::Match::GetMatch()->ballDestInput->InputSequenceId()));
    };
    // The career's progress and the items are touched only once the game is ready.
    AwaitStart();
    firstScene = GameProgress::RawProgress();
    for (int item = 0; item < ItemManager::Count; ++item)
        ItemManager::Instance().AddItem(ItemManager::ItemID{item}, session.options.boosts);
}

void Player::AwaitStart() {
    while (!PZ::AppState::Instance().GameReady) {
        // Windows that open during the start are answered here, since Act doesn't run yet.
        if (!WindowName().empty()) AnswerWindow();
        hand.Step();
    }
}

void Player::AwaitOtherCareer() {
    // With 0 as the counted match, CountLevels takes the next one as new and hangs its listeners
    // on it.
    countedMatch = energy = 0;
    boostsHeld = -1;
    AwaitStart();
}

void Player::PlayCareer(int matches) {
    // From scene 12 on, three matches are 12, 13 and 14; each is done when the progress has passed
    // it.
    for (int scene = firstScene; scene < firstScene + matches && scene <= PZ::ABTest::MaxSceneId(); ++scene) {
        const int won = scene - firstScene, aDay = session.options.matchesADay;
        // With 5 matches a day he comes back before the 6th and the 11th, but not before the
        // first.
        if (aDay > 0 && won > 0 && won % aDay == 0) ComeBackTomorrow();
        ActUntil([scene] { return GameProgress::RawProgress() > scene; });
    }
    ReachNextMatch();
    hand.Wait(readingTime);
}

/// The first matches have no poster.
void Player::ReachNextMatch() {
    ActUntil([] { return IsOnPoster() || Footballer::IsAsked(); });
}

void Player::ComeBackTomorrow(int days) {
    ReachNextMatch();
    if (days > 0) terms.NoteEvening();
    session.Restart(days);
    countedMatch = 0;
    AwaitStart();
}

void Player::ReachPoster() {
    ActUntil(IsOnPoster);
}

// Plays a match that is already won and checks that the career stays where it was. It leaves the
// map when tapping the point opens a window, and from there on Act does the rest.
void Player::PlayAgain(int match) {
    const std::string point = "Point" + std::to_string(match);
    ReachMap();
    hasDressed = true;   // the locker room would lead on to the next match
    for (auto controls = Pressables(); WindowName().empty(); controls = Pressables()) {
        if (const Pressable* button = Named(controls, point))
            hand.Tap(button->place);
        else
            hand.Drag(Hand::Screen() * 0.45f, Hand::Screen() * 0.55f, 30);
        hand.Wait(readingTime);
    }
    const int next = GameProgress::RawProgress(), wonBefore = levelsWon;
    // Two waits in this order: with the second alone, the map left behind could be taken for the
    // return from the match.
    ActUntil([] { return SceneNames().find("InGame") != std::string::npos; });
    ActUntil([] { return SceneNames() == "LevelTour" && WindowName().empty(); });
    hand.Wait(3 * readingTime);
    // The level must have been won, the progress must not have moved, and the map must show the
    // same point.
    if (levelsWon == wonBefore || GameProgress::RawProgress() != next || !Named(Pressables(), point))
        throw rt::Error(
            "after a match played again the career must stand as before, with the map on that match");
    session.PictureOnce("back");
}

void Player::PlayMonkey(int actions) {
    boostsChosen = std::numeric_limits<int>::max();   // he may hit any
    for (int action = 0; action < actions; ++action) {
        // Spreads the kills over the run: with 3 kills and 100 actions the first is allowed from
        // action 33 on (3 * 34 / 100 = 1), and all three only at the last action.
        session.killsAllowed = session.options.kills * (action + 1) / actions;
        Outlive([this] {
            ActAtRandom();
            // Returns at once unless the session has stood still for 15 s; then he plays with
            // sense until it moves again.
            ActUntil([this] { return session.StillSeconds() < 15; });
        });
    }
}

std::string Player::Figures() const {
    // The numbers in braces are positions in the argument list and don't follow the text. A new
    // figure goes to the end of the list, or the others shift.
    return rt::Format(
        "{0} matches, {1} levels won, {2} lost ({11} rewound, {12} declined), {3} kicks ({4} refused, {5} "
        "after moving the camera), "
        "{6} dives, {7} taps, {13} touches in all, {8} windows and screens, {9:F0} s of game time, {10} "
        "errors",
        PZ::AppState::Instance().GameReady ? GameProgress::RawProgress() - firstScene : 0, levelsWon,
        levelsLost, footballer.kicks, footballer.refused, footballer.turns, footballer.dives, taps,
        session.Sights(), session.Seconds(), session.Errors(), rewinds, declined, hand.touches);
}

std::string Player::HardestLevels() const {
    constexpr std::size_t shown = 5;
    std::vector<std::pair<int, int>> levels;   // tries lost, level
    for (const auto& [id, cost] : tries) levels.push_back({cost.lost, id});
    // Levels with equally many losses keep the order they have in `tries`.
    std::ranges::stable_sort(levels, std::greater(), &std::pair<int, int>::first);
    levels.resize(std::min(levels.size(), shown));
    std::string text;
    for (const auto& [lost, id] : levels)
        text += rt::Format("{0}{1} ({2})", text.empty() ? "" : ", ", id, lost);
    return text;
}

// --- With sense

/// Also windows that lead round in a circle end the run.
void Player::ActUntil(const std::function<bool()>& isThere) {
    // Each call gets its own half hour of game time, and the limit is checked only between two
    // acts.
    const double end = session.Seconds() + longestMatch;
    while (!isThere()) {
        if (session.Seconds() > end) throw rt::Error("half an hour without a win");
        Act();
    }
}

void Player::Act() {
    CountLevels();
    WatchEnergy();
    WatchBoosts();
    // A win sets the misses back to 0, so this counts the failed attempts at one level.
    if (footballer.misses > mostMisses)
        throw rt::Error(rt::Format("level {0} is not won in {1} attempts", PZ::MatchLevels::CurrentLevelId(),
                                   mostMisses));
    if (const StandInSheet* sheet = StandInSheet::Shown()) {
        for (const Pressable& answer : Pressables(&sheet->Owner()))
            if (answer.isWished) hand.Tap(answer.place);
    } else if (session.SightSeconds() > readingTime && LookAfterCards()) {
    } else if (!WindowName().empty()) {
        AnswerWindow();
    } else if (session.SightSeconds() > patience && SceneNames().starts_with("Glory")) {
        hand.PressBack();
    } else if (Footballer::IsAsked()) {
        // He kicks only if none of the three steps before has returned true.
        if (!StartOver() && !TakeBoost() && !ChooseHeldBoost()) footballer.Answer();
    } else if (session.SightSeconds() > readingTime && !OpenChest() && !LeaveDuelLobby() &&
               !LookAfterHero() && !LookAfterMenu()) {
        const auto controls = Pressables();
        const std::string nextMatch = "Point" + std::to_string(GameProgress::Progress());   // on the map
        for (const char* name : {"Kick off", "SavePenaltyPrepare", nextMatch.c_str(), "To the next match"})
            if (const Pressable* button = Named(controls, name)) {
                session.PictureOnce(name);
                hand.Tap(button->place);
                ++taps;
            }
    }
    // Without this wait a pass that finds nothing to do would return at once, and ActUntil would
    // ask again with no frame run in between.
    hand.Wait(0.1f);
}

/// The wished answer is the one in Sun. He stays in the game when it asks.
void Player::AnswerWindow() {
    // Returning without a tap is enough; Act comes back until the window has been open long enough
    // to be read.
    if (session.SightSeconds() < readingTime) return;
    Demand(WindowName() != "AutoSaveFile" || ReplacedCareer::IsWaiting(),
           "he is offered a career that he has not lost");
    if (WindowName() == "PvPMatching" || LeaveEventWindow() || AnswerActivityWindow()) return;
    if (WindowName().find("Guild") != std::string::npos) return hand.PressBack();
    if (WindowName() == "LoginSimple" || WindowName() == "SaveFile") return hand.PressBack();
    if (WindowName().starts_with("ExitGame") || WindowName() == "Store" || WantsToDress() ||
        std::ranges::count(pages, WindowName()) > 0)
        return hand.PressBack();
    if (WindowName().starts_with("Debriefing") && session.SightSeconds() < readsResultFor) return;
    // The offer of a video lies on the result and leaves its buttons free.
    const auto controls = WindowName() == "MatchRecorder"
                              ? Pressables()
                              : Pressables(&Common::ViewManager::Instance().GetCurrentWindow()->Owner());
    if (WindowName().starts_with("ChooseSeasonClub") || WindowName().starts_with("ChooseClubNumber"))
        return AnswerTransfer(controls);
    // The smallest tuple wins: wished controls first, then those not called "No", then the lowest
    // on the screen. A wished "No" at height 100 loses to another wished button at 300, but is
    // taken when it is the only wished one.
    const auto wished = std::ranges::min_element(controls, {}, [](const Pressable& control) {
        // The main button stands lowest, but for a refusal that shows the price in Sun
        return std::tuple(!control.isWished, control.name == "No", control.place.y);
    });
    // True at 10, 20, 30 misses and so on, and not at 0.
    const bool isHopeless = footballer.misses > 0 && footballer.misses % hopelessAfter == 0;
    if (const Pressable* no = WindowName().starts_with("RewindConfirm") ? Named(controls, "No") : nullptr) {
        // After a first miss, or a hard level would never be won; and when the last kick cannot mend it.
        const bool declines =
            footballer.misses == 1 ? rewinds >= (declined + 1) * (declinesEvery - 1) : isHopeless;
        // On first misses he accepts at 0, 1 and 2 rewinds, declines at 3, and then not again
        // before there are 6. Accepted rewinds after later misses count too. An accepted offer
        // goes on to the wished button below.
        ++(declines ? declined : rewinds);
        if (declines) return hand.Tap(no->place);
    }
    if (const Pressable* leave = isHopeless ? Named(controls, "GiveUp") : nullptr) {
        hasGivenUp = true;   // the champion road's run is lost
        // Without this the count would still be a multiple of ten, and he would give up again at
        // the next such window.
        footballer.misses = 0;
        return hand.Tap(leave->place);
    }
    const bool isLate = session.SightSeconds() > patience;
    // Once patience has run out, chance may pass over the wished button, so that one which doesn't
    // lead on cannot hold him for good. A window without a wished button is left alone until then;
    // after that he taps any control, or the middle of the screen if there is none.
    if (wished != controls.end() && wished->isWished && !(isLate && chance.Int(0, 2)))
        hand.Tap(wished->place);
    else if (isLate)
        hand.Tap(controls.empty() ? Hand::Screen() / 2 : chance.Pick(controls).place);
    else
        return;
    ++taps;
    hand.Wait(0.3f);
}

/// He takes any club or number, now and then after a video, and confirms.
void Player::AnswerTransfer(const std::vector<Pressable>& controls) {
    std::vector<Pressable> choices = controls;
    std::erase_if(choices, [](const Pressable& control) { return control.name == "Back"; });
    // "Sign" goes before "Confirm". As long as neither is there he picks among the rest, and a
    // later call confirms.
    const Pressable* next = Named(controls, "Sign") ? Named(controls, "Sign") : Named(controls, "Confirm");
    if (!next && choices.empty()) return;
    // The return above makes sure that there is something to pick from.
    const Pressable tapped = next ? *next : chance.Pick(choices);
    if (next)
        session.PictureOnce(
            rt::Format("{0}_{1}_{2}", tapped.name, GameProgress::Progress(), controls.size()));
    hand.Tap(tapped.place);
    ++taps;
    hand.Wait(readingTime);
}

void Player::CountLevels() {
    PZ::Match* match = PZ::Match::GetMatch();
    // Act calls this in each pass, but a match gets its listeners once; a second pair would count
    // each win and loss twice.
    if (!match || std::exchange(countedMatch, match->Owner().Id()) == match->Owner().Id()) return;
    match->OnLevelSucceedEvent.AddListener(rt::Delegate<int>(this, &Player::OnLevelWon).WithLife(life));
    match->OnLevelFailedEvent.AddListener(rt::Delegate<int>(this, &Player::OnLevelLost).WithLife(life));
}

void Player::OnLevelWon(int levelId) {
    ++levelsWon;
    // An entry left by an earlier loss stays as it is, so wonAtOnce is set only for a level won
    // before it was lost.
    tries.emplace(levelId, Tries{.wonAtOnce = true});   // unless he has met it before
    footballer.misses = 0;
}

void Player::OnLevelLost(int levelId) {
    ++levelsLost;
    // Creates the entry at the first loss, which later keeps OnLevelWon from marking the level as
    // won at once.
    ++tries[levelId].lost;
    ++footballer.misses;
    if (session.measures) session.measures->NoteLoss();
}

// --- Without

void Player::ActAtRandom() {
    CountLevels();
    const rt::Vec2 screen = Hand::Screen();
    const auto anywhere = [&] { return rt::Vec2{chance.Float(0, screen.x), chance.Float(0, screen.y)}; };
    const int roll = chance.Int(0, 100);
    const auto controls = Pressables();
    // Without controls, rolls below 42 fall through to the tap at any place. Rolls from 86 on only
    // wait, unless no window is open and a kick is asked for.
    if (roll < 36 && !controls.empty()) {
        const auto presses = [this](const Pressable& one) -> int& {
            return pressed[WindowName() + one.name];
        };
        // Either any control or the one pressed least so far, counted by window and name, so that
        // rare buttons get their turn as well.
        const Pressable& control =
            roll < 12 ? chance.Pick(controls) : *std::ranges::min_element(controls, {}, presses);
        ++presses(control);
        const rt::Vec2 place = control.place;
        for (int tap = chance.Int(0, 4) ? 1 : 2; tap > 0; --tap, ++taps) hand.Tap(place);
    } else if (roll < 42 && !controls.empty()) {
        hand.TapTwo(chance.Pick(controls).place, chance.Pick(controls).place);
        taps += 2;
    } else if (roll < 50) {
        hand.Tap(anywhere());
        ++taps;
    } else if (roll < 60) {
        hand.Drag(anywhere(), anywhere(), chance.Int(1, 20));
    } else if (roll < 75) {   // from where the ball usually lies, also out of the window
        const rt::Vec2 from{screen.x * chance.Float(0.4f, 0.6f), screen.y * chance.Float(0.2f, 0.4f)};
        // The factor lets the drag end up to a tenth of the screen beyond its far edges.
        hand.Drag(from, anywhere() * 1.1f, chance.Int(1, 12));
    } else if (roll < 76) {
        session.StayAway(chance.Pick(std::array{2., 20., 900.}));
    } else if (roll < 77) {
        hand.Type("Mo <b>{0}</b> %s\u00e9");
    } else if (roll < 80) {
        hand.Pinch(anywhere(), chance.Float(0, 600), chance.Float(0, 600));
    } else if (roll < 86) {
        hand.PressBack();
    } else if (WindowName().empty() && Footballer::IsAsked()) {   // so that he sees wins too
        footballer.Answer();
    }
    // Misses from random kicks must not add up to the limit in Act, or to the count at which he
    // gives up.
    footballer.misses = 0;
    hand.Wait(chance.Int(0, 3) ? chance.Float(0, 0.2f) : chance.Float(0, 1.5f));
}

}   // namespace robot
