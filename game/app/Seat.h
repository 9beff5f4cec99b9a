#pragma once

#include <thread>

/// The place of the one game that plays in these folders. Its lock lasts as long as its process: also while a
/// game that was left still saves, and while the system clears away one that was killed. The next waits for
/// that before it begins. Whoever plays answers the next at once; a killed game never does.
class Seat {
public:
    Seat();
    ~Seat();
    Seat(const Seat&) = delete;
    Seat& operator=(const Seat&) = delete;

    /// Somebody else plays here: this copy may touch nothing.
    bool IsTaken() const { return isTaken; }
    /// The window has closed: nobody plays here any more, though the lock stays.
    void Leave();

private:
    void AnswerOthers();

    int folder, door = -1;
    bool isTaken = false;
    std::jthread answering;
};
