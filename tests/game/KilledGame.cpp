/*
 * Hands two folder paths from a game about to be killed to the one that goes on, as the last line
 * on stderr.
 */
#include "tests/game/KilledGame.h"

#include <cstdio>
#include <filesystem>

#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveFile.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"

void TellFolders(const TestGame& dying) {
    std::fprintf(stderr, "\n|%s|%s", dying.Folder().c_str(), PlayerSetting::Paths().folder.c_str());
}

bool TakeSaveOfTheDead(const std::string& told) {
    // The line "\n|a|b" splits into a newline, a and b, so `at(1)` is the dead game's own folder
    // and `at(2)` the one searched for its save.
    const std::vector<std::string> folders = rt::Split(told.substr(told.rfind('\n')), '|');
    const SaveFile::Search search = SaveFile::Find({folders.at(2)}, [](std::string_view record) {
        return Record::Parse(record, PlayerSetting::setting());
    });
    std::filesystem::remove_all(folders.at(1));
    return search.found == SaveFile::Found::Save;
}
