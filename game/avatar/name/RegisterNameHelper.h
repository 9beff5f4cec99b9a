#pragma once

#include <string>
#include <string_view>

/// The names that are proposed for a hero: in the order of their table, round and round.
class RegisterNameHelper {
public:
    /// Letters of one byte count 1, all others 2.
    static constexpr int MaxNameLength = 14;

    /// Reads the table of the language and begins at its top. Until the hero has a name, those that are
    /// common at his club and in his nation may lead.
    static void Refresh();
    static std::string GetRandomName(bool female);
    /// For analytics: from 101 the club's names, from 201 the nation's, from 1 the table's; 0 for his own.
    static int GetNameIndex(std::string_view name, bool female);
};
