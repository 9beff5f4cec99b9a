/*
 * Starts the game straight in one level and puts a Watcher beside its match. The words of the
 * command line fill a Wishes, which the callback given to RunProgram hands on to the Watcher once
 * there is a match. Wrong options print the help and end with 2, a failure while running ends with
 * 1.
 */
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string>

#include "game/app/Program.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "runtime/core/Text.h"
#include "tools/look/watch/Watcher.h"

namespace {

constexpr const char* help =
    "watch [LEVEL] [options]           shows a level that plays itself; 11000 without a number\n"
    "  --above           seen from above\n"
    "  --tap             you play, by swipes\n";

struct Wishes {
    int level = 11000;
    bool isAbove = false;
    std::optional<bots::Habit> player = bots::Habit::Plain;
};

/// Puts the watcher beside the match as soon as there is one; true as soon as play is on.
bool IsLevelOpen(const Wishes& wishes) {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match) return false;
    // This is asked again until play is on, so the test keeps it to one Watcher.
    if (!match->Get<Watcher>()) {
        Watcher& watcher = match->Owner().Add<Watcher>();
        watcher.isAbove = wishes.isAbove;
        watcher.player = wishes.player;
    }
    return match->remoteMatch && match->remoteMatch->PlayerReady;
}

ProgramOptions ReadOptions(int count, char** words, Wishes& wishes) {
    ProgramOptions options = ProgramOptions::Read(count, words, [&](const std::string& word) {
        // The result tells whether the word was understood; the assignment yields true. A word
        // that is neither option has to be a level number.
        if (word == "--above") return wishes.isAbove = true;
        if (word != "--tap") return rt::TryParse(word, wishes.level);
        wishes.player.reset();
        return true;
    });
    constexpr int leagueMatch = 12;
    // Built after all words are read, so that the level may stand anywhere among them. A scene
    // chosen by the options is kept.
    options.match = DirectMatch{options.match ? options.match->scene : leagueMatch, {wishes.level}};
    return options;
}

}   // namespace

int main(int count, char** words) {
    ProgramOptions options;
    Wishes wishes;
    try {
        options = ReadOptions(count, words, wishes);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n%s%s", error.what(), help, ProgramOptions::Help);
        return 2;
    }
    try {
        RunProgram(options, [&] { return IsLevelOpen(wishes); });
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
