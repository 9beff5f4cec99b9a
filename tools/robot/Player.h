#pragma once

#include <map>
#include <set>
#include <string>

#include "runtime/core/Error.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Ref.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Footballer.h"
#include "tools/robot/Session.h"
#include "tools/robot/Terms.h"
#include "tools/robot/Tries.h"

namespace robot {

/// Throws what must hold, if it does not.
inline void Demand(bool holds, const char* what) {
    if (!holds) throw rt::Error(what);
}

/// Somebody who plays the game. A feature that needs more than its Sun button teaches `Act` its way.
class Player {
public:
    explicit Player(Session& session);

    /// Until so many more matches are won, or the last of the career, and the next one is offered.
    void PlayCareer(int matches);
    void SetHabit(bots::Habit habit) { footballer.habit = habit; }
    /// The same with a round of each event, the duels, the cards and the store as they open, and again now
    /// and then. It checks what opens when and that nothing stays owed, and outlives `Options::kills`.
    void PlayWholeCareer(int matches);
    /// Answers whatever comes until the next match is offered.
    void ReachPoster();
    /// Looks for an old match on the map, wins it again and comes back.
    void PlayAgain(int match);
    /// Wins so many matches, makes a cloud copy, wins another and restores the copy. At the next start he
    /// goes back to what he has played; the second time the copy goes on.
    void PlayAndRestore(int matches);
    /// Wins so many matches, then finds both save files damaged: he plays on until his career is offered to
    /// him, and takes it.
    void LoseAndRegain(int matches);
    /// So many matches in one style, then in the other, and in each once more. The way between them changes
    /// nothing that he has.
    void PlayBothStyles(int matches);
    /// Wins the daily challenge on so many days in a row, then a match of the career.
    void PlayDaily(int days);
    /// Plays the career until the jigsaw is whole, and comes back when the next one begins.
    void PlayJigsaw();
    /// Touches, drags, pinches and back keys at random. Where they lead nowhere for long, he acts with sense.
    void PlayMonkey(int actions);

    /// The result of the next match from which a goal can be saved.
    void ReachOfferOfVideo();
    /// Saves such a goal, watches it, and gives its file.
    std::string FilmGoal();
    /// Puts on what chests have given, and looks round the glory room.
    void EnjoyRewards();
    /// Looks through the album and buys the bag with the wildcard; plays on until he can pay it.
    void EnjoyCards();
    /// Fills the last album that pays anything. What still waits then must become tickets.
    void EndAlbum();

    // Events, from their announcement to their last chest
    /// Leaves one run and gives another up; then so many main chapters, a day each, and a drawn one.
    void PlayRoad(int chapters);
    void PlayBuilding();
    void PlayMinigame();
    /// Wins so many legendary matches, and comes back a week later for his ranks.
    void PlayLegends(int matches);
    /// Wins a match with his device's clock a year ahead, and puts it right. These numbers of the save must
    /// be as before when he has entered the event again.
    void LoseAYear(const char* entry, std::initializer_list<const char*> keys);

    /// He founds a guild. A second player finds it, joins, writes and asks for energy; the first helps, hands
    /// over and leaves; the second takes his gift and leads.
    void PlayGuild();
    /// Gives a search up and leaves a duel; then duels until he is in that tier and has needed a video.
    void PlayDuels(int tier);
    void EnterDuelLobby();
    /// From the lobby back to the lobby. Gives his score, if he stays.
    int PlayDuel(bool staysToItsEnd);

    /// A control by its name, anywhere on the screen, as soon as it can be pressed.
    void TapOrFail(std::string_view name, float thenWait = 1);

    std::string Figures() const;
    /// The five that have cost most tries.
    std::string HardestLevels() const;
    const std::map<int, Tries>& TriesByLevel() const { return tries; }
    std::string CareerFigures() const;
    std::string RewardFigures() const;
    std::string CardFigures() const;
    std::string DuelFigures() const;
    std::string MenuFigures() const;
    std::string ActivityFigures() const;
    std::vector<std::string> TermFigures() const { return terms.Told(); }

private:
    /// The one thing that a player who wants to get on would do now; at least one frame.
    void Act();
    void ActUntil(const std::function<bool()>& isThere);
    void ReachNextMatch();
    /// Until the game is open; it may have something to tell before.
    void AwaitStart();
    /// The same when another save is there than before: what he held in the last one is not lost.
    void AwaitOtherCareer();
    /// Past the poster of the next match.
    void ReachMap();

    // By their names, anywhere on the screen
    bool TapIfThere(std::string_view name, float thenWait = 1);
    void TapInTurn(std::initializer_list<const char*> names);
    /// Any of the list that is not chosen yet.
    void TapAnotherOf(std::string_view list);

    void ComeBackTomorrow(int days = 1);
    /// Begins the work again after each kill.
    void Outlive(const std::function<void()>& work);
    void CheckOpenings();
    void CheckNothingIsOwed();
    bool EnterFromMap(const char* entry);
    void TryEachButton();
    void RoundOfDaily();
    void RoundOfDuels();
    void RoundOfCards();
    void BuyStoreBag(int bag);
    static void LackOneCardOfTheLastAlbum();
    void RoundOfRoad();
    void RoundOfMinigame();
    void RoundOfBuilding();
    bool TakeBoost();
    /// One that he holds. False when he chooses none.
    bool ChooseHeldBoost();
    /// Boosts that he holds may only go by his choice.
    void WatchBoosts();
    /// False for other windows.
    bool LeaveEventWindow();
    void EnterEvent(const char* entry);
    void WinNextMatch();
    void LeaveMatch();
    void WinChapter(int chapter);
    /// False elsewhere.
    bool LeaveDuelLobby();
    void ReachLobby();
    void StartDuel();
    void WinDailyMatch();
    void LookAroundDaily(int day);
    void OpenCloudWindow();
    void EndByRestore();
    void AnswerWindow();
    /// False when no chest is on the screen.
    bool OpenChest();
    /// False when neither a pack nor a wildcard is on the screen.
    bool LookAfterCards();
    /// False when neither the main menu nor one of its bags is on the screen, or all is done there.
    bool LookAfterMenu();
    void WatchEnergy();
    /// On the main menu. False when no entry and no board calls him.
    bool LookAfterActivities();
    /// False for other windows.
    bool AnswerActivityWindow();
    /// In one match, until he is offered more energy. False when that is behind him, or it would cost
    /// nothing.
    bool StartOver();
    void TakeTurn(const std::string& who);
    void ReachMenu();
    void FollowGuildNotice();
    void WriteIn(const char* field, std::string_view words);
    void OpenMemberMenu();
    void FoundGuild();
    void LoseOnce();
    void JoinGuildAndAsk();
    void HelpAndHandOver();
    void TakeGiftAndLead();
    void WearWhatWasWon();
    void VisitGloryRoom();
    void AnswerTransfer(const std::vector<Pressable>& controls);
    void ActAtRandom();
    /// False where there is nothing to do for him.
    bool LookAfterHero();
    /// Then he leaves the offered match for later.
    bool WantsToDress() const;
    void ChooseHero();
    void ChangeHair();
    void CountLevels();
    void OnLevelWon(int levelId);
    void OnLevelLost(int levelId);

    Session& session;
    Hand& hand;
    Footballer footballer;
    rt::Random chance;
    rt::Referable life;   // of his listeners
    bool hasDressed = false, takesBoosts = false;
    const char* enteredBy = "";
    Terms terms;
    std::map<int, Tries> tries;                // by level
    std::map<std::string, int> roundsPlayed;   // by entry
    std::map<std::string, int> pressed;        // by the monkey, who likes what is new
    std::set<std::string> boostsTaken;
    int countedMatch = 0;   // id of the object whose levels he counts
    int firstScene = 0, levelsWon = 0, levelsLost = 0, taps = 0;
    int rewinds = 0, declined = 0;   // offers
    bool hasGivenUp = false;         // a run on the champion road
    int chests = 0, ticketVideos = 0;
    int duelsPlayed = 0, kicksInDuels = 0, duelLevelsWon = 0, duelLevelsLost = 0;   // to their end
    int packs = 0, wildcards = 0;
    int stepsClaimed = 0, ranksClaimed = 0, ownRows = 0;
    int nextLookAtBoards = 12;   // match
    int matchBags = 0, starBags = 0;
    int energy = 0, energySpent = 0, energyRegained = 0;
    int boostsHeld = -1, boostsWon = 0, boostsSpent = 0, boostsChosen = 0;
    std::set<int> worn;   // items that they have given
};

}   // namespace robot
