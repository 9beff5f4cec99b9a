#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace server {

/// What the operator decides, in `settings.json` of the server's folder; and what the program tells.
struct Settings {
    std::string certificate, key;           // PEM files; empty: the server makes its own
    bool pvpCheatEnable = false;            // "pvp_cheat_enable"
    std::map<std::string, int> nameCodes;   // "name_codes": a hero's name that moves a career to that match
    std::string place = "{}";               // JSON: where all players are said to be

    std::string pin;           // of the certificate that all players see; inside a game empty
    std::string word;          // only whoever knows it comes in: `ServerWord`; inside a game empty
    bool isEmbedded = false;   // inside one player's game
    std::string name;          // of the machine that keeps a player's copies, to show him
    uint64_t seed = 1;         // of all the world's chance
    /// Tells those apart who come from other machines, however many addresses each has. Nothing: the address
    /// does. May be empty.
    std::function<std::string(const std::string& address)> machineAt;
    /// Gets a line for whoever comes, leaves, is refused or ends a duel, without secrets. May be empty.
    std::function<void(const std::string& line)> tellOwner;

    /// A missing file gives the defaults; a broken one throws `rt::DataError`.
    static Settings Read(const std::string& folder);
};

}   // namespace server
