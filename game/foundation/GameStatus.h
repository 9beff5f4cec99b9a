#pragma once

/// Which broad state the game shows; ads report it.
class GameStatus {
public:
    enum class Status { InMatch, MatchEnd, LevelTour, Others };

    static Status CurrentState();
    static void SetCurrentState(Status value);
};
