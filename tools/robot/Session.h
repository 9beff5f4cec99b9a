#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Log.h"
#include "tools/common/bots/Bots.h"
#include "tools/robot/Books.h"
#include "tools/robot/Ear.h"
#include "tools/robot/Flashes.h"
#include "tools/robot/Hand.h"
#include "tools/robot/Killer.h"
#include "tools/robot/Leaps.h"
#include "tools/robot/Lines.h"
#include "tools/robot/Meter.h"
#include "tools/robot/SeenCutscenes.h"
#include "tools/robot/measures/Measures.h"

class TestWire;
namespace rt {
class Gpu;
class Presenter;
class Window;
}   // namespace rt

namespace robot {

struct Options {
    unsigned seed = 1;
    std::string save;                // the player's folder; empty: a new one, deleted at the end
    std::string server;              // a `server.json`: he plays there, in real time; empty: on a wire
    int scene = 0;                   // the career is moved to this match first; 0: not
    std::vector<int> levels;         // in place of its own
    int firstDay = 0;                // days after 1 June 2026
    int matchesADay = 0;             // then he comes back the next day; 0: all at one sitting
    std::string pictures;            // folder; empty: nothing is drawn
    float film = 0;                  // seconds between further pictures; 0: none
    float thinks = 0;                // seconds before each kick
    int tapsAgain = 0;               // on each place
    float tapsAgainAfter = 0;        // seconds between them
    float insistsAfter = 0;          // seconds, on what does not answer; 0: he waits for it
    int drawsEvery = 0;              // frames, for the meter; 1: they are timed too; 0: none
    bool hasWindow = false;          // draws into a real one
    int stepsAFrame = 1;             // a step is a 60th of a second; the game draws each, or each so many
    int width = 547, height = 972;   // of the window
    std::string language = "en-US";
    bots::Habit habit = bots::Habit::Skilful;
    std::string sound;   // a WAV file with all that is heard; empty: nothing listens
    bool otherStyle = false;
    unsigned boosts = 0;   // more of each kind at the start
    bool opensPractice = false;
    std::string tool;          // a developer's scene that opens instead
    bool keepsBooks = false;   // not for those who change the save by hand
    int kills = 0;             // in a career
    bool isMortal = false;     // somebody else kills the game
    std::string seen;          // a file to which the ids of all windows that have opened are added
    std::string views;         // a file to which it adds what its pictures show
    std::string tries;         // a file to which it adds the tries that each level has cost
    std::string lines;         // a file to which it adds each line that the game says, with its moment
    bool flashes = false;      // looks for them in whatever is drawn
    bool leaps = false;        // looks for what moves into place too late
    bool tellsLog = false;
    bool goesOn = false;   // past error lines; the run fails all the same
};

/// The whole game, opened for the robot: in lock-step, without a window. It watches every frame and throws
/// `rt::Error` for an error line, and when nothing has moved on for a minute of game time.
class Session {
public:
    explicit Session(Options options);
    ~Session();

    /// Only the first time that this name is asked for, and only with a folder for them.
    void PictureOnce(const std::string& name);
    void PictureOfFailure();
    /// Closes the game and opens it again with the same folder, so many days later for game and server.
    void Restart(int daysLater = 0);
    /// The same in the other of the two styles.
    void ChangeStyle();
    bool IsOtherStyle() const { return isOtherStyle; }
    /// The same with both save files damaged.
    void SpoilSave();
    /// The same with the folder of another player, who shares the server. Empty: the first one.
    void ChangePlayer(const std::string& who);
    /// What the save holds now was not played.
    void BeginBooksAnew() { books.Forget(); }
    /// Puts the game into the background while both clocks move on.
    void StayAway(double seconds);
    /// The game's server. Its faults and other players are set here. Not with `Options::server`.
    TestWire& Wire() { return *wire; }

    /// Fails the run: at once, or with `Options::goesOn` at its end.
    void Complain(const std::string& fault);

    double Seconds() const { return static_cast<double>(frames) / 60; }
    /// Those in which the disk had nothing to write. What changes must reach it within one of them.
    double IdleDiskSeconds() const { return static_cast<double>(idleDiskFrames) / 60; }
    double StillSeconds() const { return Seconds() - movedOnAt; }    // since anything has moved on
    double SightSeconds() const { return Seconds() - sightSince; }   // since the window or the scenes changed
    int Starts() const { return starts; }
    int Kills() const { return kills; }
    int BookEntries() const { return books.Entries(); }
    int Errors() const { return static_cast<int>(errors.size()); }
    bool HasSeen(std::string_view part) const;   // of the name of a window or scene
    int Sights() const { return static_cast<int>(sights.size()); }

    const Options options;
    Hand hand;
    Meter meter;
    SeenCutscenes cutscenes;
    std::optional<Measures> measures;
    std::optional<Lines> lines;
    std::optional<Ear> ear;
    std::optional<Flashes> flashes;
    std::optional<Leaps> leaps;
    /// While there have been fewer, any step may throw `Killed`.
    int killsAllowed = 0;
    bool drawsAll = false;   // every frame, where there is a driver

private:
    void Open(int64_t utcMilliseconds);
    void Step();
    void RunFrame();
    void KeepRealTime();
    void ReadLog();
    void WatchScreen();
    void WatchWindows();
    void WatchFlashes();
    void WatchLeaps();
    void SavePicture(const std::string& name);
    void SavePicture(const std::string& name, const rt::Image& picture);
    void KeepBooks();
    void CompareWithServer() const;
    /// Its `rt::Error` becomes a complaint.
    void Bear(const std::function<void()>& check);
    [[noreturn]] void Kill();

    bool isOtherStyle = options.otherStyle;
    std::optional<rt::TemporaryFolder> own;   // not with `Options::save`
    const std::string folder = options.save.empty() ? own.emplace().path : options.save;
    std::string guest;   // his folder lies in the first player's
    std::unique_ptr<rt::Window> window;
    std::unique_ptr<rt::Gpu> gpu;
    std::unique_ptr<rt::Presenter> presenter;
    std::unique_ptr<TestWire> wire;
    rt::Log::Capture log;
    std::set<std::string> errors, sights, pictured, windowIds;
    Books books;
    Balance told;   // in the log
    Killer killer{options.seed};
    int64_t frames = 0, idleDiskFrames = 0;
    bool isCompared = false;   // since the last start
    std::chrono::steady_clock::time_point nextFrame = std::chrono::steady_clock::now();
    int pictureCount = 0, starts = 0, kills = 0;
    std::string wantedPicture;    // of the next frame
    bool hasNewPicture = false;   // of this one: it reached the screen
    std::string sight, standing;
    double sightSince = 0, movedOnAt = 0, sheetSeenAt = -1;
};

}   // namespace robot
