#pragma once

#include <chrono>
#include <vector>

/// The place of the one game that plays in these folders. Its lock lasts as long as its process: also while a
/// game that was left still saves, and while the system clears away one that was killed. The next waits for
/// that before it touches a file. Only who goes on playing answers the next: a game that was closed never
/// does, though it may notice that much later.
class Seat {
public:
    enum class Owner {
        Ending,   // a game that nobody sees any more
        Other,    // somebody plays here: this copy may touch nothing
        Own
    };

    Seat();
    ~Seat();
    Seat(const Seat&) = delete;
    Seat& operator=(const Seat&) = delete;

    /// Asks again, without waiting, while it is the one that ends.
    Owner Look();
    /// Until that has ended. For who has no picture to show meanwhile.
    Owner Wait();
    /// After each frame, also of a game that is away. Answers who had asked before it: had this game been
    /// closed by then, that frame was its last.
    void AnswerOthers();

private:
    bool SomebodyAnswers();
    void OpenDoor();

    int folder, door = -1, guest = -1;   // `guest` asks at the other's door
    Owner owner = Owner::Ending;
    const std::chrono::steady_clock::time_point begun = std::chrono::steady_clock::now();
    std::vector<int> asking;   // since the last frame
};
