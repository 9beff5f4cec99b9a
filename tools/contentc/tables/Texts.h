#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/contentc/tables/CsvText.h"
#include "tools/contentc/tables/World.h"

namespace content {

/// The career's texts, collected while its tables are written.
class Texts {
public:
    static constexpr size_t LanguageCount = 23;

    /// Stands in every language until somebody translates it.
    void Add(const std::string& id, const std::string& english);
    void Add(const std::string& id, std::vector<std::string> all);
    /// Names of countries come from the language library.
    void AddNations(const World& world);

    CsvText Table() const;
    size_t Untranslated() const { return untranslated; }

private:
    std::map<std::string, std::vector<std::string>> texts;
    size_t untranslated = 0;
};

}   // namespace content
