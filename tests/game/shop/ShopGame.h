/*
 * Gives shop tests a running start page with chosen flags and a view of the calls made to outside
 * services. The constructor saves and parses the flags, lets the start settle and sets a mark;
 * Asked and Events then read the shared call list from that mark on.
 */
#pragma once

#include <map>

#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "runtime/services/Script.h"
#include "tests/game/match/WindowsGame.h"
#include "tests/game/shop/Adverts.h"

using ServedFlags = std::map<std::string, std::string>;

/// The start page of a player at match 20, with an ear on the outside services. Adverts have not started.
class ShopGame : public WindowsGame {
public:
    using Lines = std::vector<std::string>;

    explicit ShopGame(const ServedFlags& flags = {}) : WindowsGame(20) {
        // Saving comes before ParseOnNewValue, which would otherwise miss these flags.
        for (const auto& [key, value] : flags) ABTestSave::SetString(key, value);
        PZ::ABTest::ParseOnNewValue();
        Wait(0.5);
        Forget();
    }

    /// What went out since `Forget`; only what contains `part`.
    Lines Asked(std::string_view operation, std::string_view part = {}) const {
        Lines asked;
        const auto& calls = rt::ServiceScript::Calls();
        // The operation must match exactly and `part` anywhere in the details; an empty `part`
        // matches all. Call order is kept.
        for (size_t place = forgotten; place < calls.size(); ++place)
            if (calls[place].operation == operation && calls[place].details.find(part) != std::string::npos)
                asked.push_back(calls[place].details);
        return asked;
    }
    Lines Events(std::string_view part) const { return Asked("analytics.event", part); }
    // Only moves the mark; the calls themselves stay in the list.
    void Forget() { forgotten = rt::ServiceScript::Calls().size(); }

    static std::string Window() { return Windows().CurrentWindowId().value_or(""); }

private:
    size_t forgotten = 0;
};
