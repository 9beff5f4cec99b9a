#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/contentc/tables/CsvText.h"
#include "tools/contentc/tables/World.h"
#include "tools/contentc/texts/Translations.h"

namespace content {

/// The career's texts, collected while its tables are written. Those that belong to no table, and all
/// translations, stand in `assets/text/career`.
class Texts {
public:
    explicit Texts(Job& job);

    void Add(const std::string& id, const std::string& english);
    /// An invented name is the same in every language.
    void AddName(const std::string& id, const std::string& name);
    /// Names of countries come from the language library.
    void AddNations(const World& world);

    CsvText Finish() const;

private:
    void AddRow(const std::string& id, std::vector<std::string> all);

    Translations translations;
    std::map<std::string, std::vector<std::string>> texts;
};

}   // namespace content
