#pragma once

/// Taken while somebody plays in these folders. Whoever closes the window leaves it at once; what he saves
/// then may take seconds, and the next copy of the game waits for that before it begins.
class Seat {
public:
    Seat();
    ~Seat();
    Seat(const Seat&) = delete;
    Seat& operator=(const Seat&) = delete;
    void Leave();

private:
    int folder;
};
