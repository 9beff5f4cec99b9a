#pragma once

#include <chrono>
#include <thread>

/// The place of the one game that plays in these folders. Its lock lasts as long as its process: also while a
/// game that was left still saves, and while the system clears away one that was killed. The next waits for
/// that before it touches a file. Whoever plays answers the next at once; a killed game never does.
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
    /// The window has closed: nobody plays here any more, though the lock stays.
    void Leave();

private:
    bool SomebodyAnswers();
    void AnswerOthers();

    int folder, door = -1, guest = -1;   // `guest` asks at the other's door
    Owner owner = Owner::Ending;
    const std::chrono::steady_clock::time_point begun = std::chrono::steady_clock::now();
    std::jthread answering;
};
