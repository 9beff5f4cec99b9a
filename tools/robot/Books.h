#pragma once

#include <deque>
#include <string>

namespace Srv {
class AllSettings;
}
namespace SaveFile {
struct Paths;
}

namespace robot {

/// What a save says that the player has, and for what he has been paid.
struct Balance {
    static Balance Of(const Srv::AllSettings& save);
    static Balance OnDisk(const SaveFile::Paths& paths);
    bool operator==(const Balance&) const = default;
    /// "pieces 3 -> 5, chestMark 0 -> 4"
    std::string ChangesTo(const Balance& next) const;

    int match = 0, starredMatches = 0, stars = 0, goals = 0, assists = 0, clubs = 0;   // of the career
    int heroChosen = 0;   // once; his looks replace what was unlocked before
    int pieces = 0, items = 0, medals = 0, tickets = 0, duelTickets = 0;
    int cards = 0, cardStars = 0, binders = 0;
    int waitingBags = 0, waitingWildcards = 0, waitingBonuses = 0;
    int dailyCoins = 0, dailyUncounted = 0, jigsawCoins = 0, jigsawUncounted = 0, jigsawMultiplied = 0;
    int buildPoints = 0, buildUncounted = 0, minigames = 0;
    // Marks of what is paid
    int chestMark = 0, bagMark = 0, matchBagMark = 0, starBagMark = 0;
    int rankMark = 0, roadMark = 0, minigameMark = 0, buildMark = 0;
};

/// Double entry, frame by frame. Each call throws `rt::Error` when the books do not balance.
///
/// A kill loses nothing and pays nothing twice if two things hold: a reward and the mark of its source change
/// in the same frame, and the disk holds the save as it stood after one of the last second's frames.
class Books {
public:
    /// After each frame. `hasPaidOutside`: a video or a purchase has just ended.
    void Enter(const Balance& now, double seconds, bool hasPaidOutside);
    /// What a kill has left on the disk. The next start must go on from there.
    void Reopen(const Balance& onDisk, double seconds);
    /// The next entry follows from none: the save is another player's, or a restored copy.
    void Forget() { recent.clear(); }

    int Entries() const { return entries; }   // frames that have changed something
    bool AreOpen() const { return !recent.empty(); }

private:
    struct Entry {
        Balance balance;
        double since = 0;
    };
    std::deque<Entry> recent;   // the newest last
    int entries = 0;
};

}   // namespace robot
