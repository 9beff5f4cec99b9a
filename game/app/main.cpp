/*
 * Reads the command line, runs the game with it and turns the outcome into an exit code: 0 after
 * help or a normal end, 2 for options that cannot be read, 1 when the running game throws.
 */
#include <cstdio>
#include <exception>
#include <string_view>

#include "game/app/Program.h"

int main(int count, char** words) {
    if (count > 1 && (words[1] == std::string_view("--help") || words[1] == std::string_view("-h"))) {
        std::printf("game [options]\n%s", ProgramOptions::Help);
        return 0;
    }
    ProgramOptions options;
    try {
        options = ProgramOptions::Read(count, words);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\ngame [options]\n%s", error.what(), ProgramOptions::Help);
        return 2;
    }
    try {
        RunProgram(options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The game cannot go on: %s\n", error.what());
        return 1;
    }
    return 0;
}
