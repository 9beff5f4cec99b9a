#pragma once

#include <memory>
#include <optional>
#include <string>

#include "runtime/assets/TemporaryFolder.h"
#include "tests/TestGame.h"

/// A game with the tables that ship and a player some way into his career.
class CareerGame {
public:
    struct Player {
        std::string nationality = "England";
        int progress = 1;
        int season = 1;
        std::string club = "";   // id; empty = not chosen yet
    };
    explicit CareerGame(const Player& player);
    CareerGame() : CareerGame(Player{}) {}

    /// Ends the game and starts it again with the same save.
    void Restart();
    /// A copy of all tables for this game alone, to spoil one. Ends with "/".
    std::string OwnTables();

    TestGame* operator->() { return game.get(); }

private:
    void Open();

    const rt::TemporaryFolder save;
    std::optional<rt::TemporaryFolder> ownTables;
    std::unique_ptr<TestGame> game;
};
