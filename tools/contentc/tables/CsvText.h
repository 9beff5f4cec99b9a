#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/core/Format.h"

namespace content {

/// A table on its way into a file. Cells with commas or line breaks are quoted; no reader can take a quote
/// within a cell, so one there throws `rt::DataError`.
class CsvText {
public:
    CsvText(std::string name, std::string_view header) : name(std::move(name)), text(header) { text += '\n'; }

    template <class... Cells>
    void Row(const Cells&... cells) {
        Start();
        (Add(cells), ...);
        text.back() = '\n';
    }

    // For rows whose length depends on the data
    void Start() { ++rows; }
    void Add(const rt::FormatValue& cell);
    void AddAll(const std::vector<std::string>& cells) {
        for (const auto& cell : cells) Add(cell);
    }
    void End() { text.back() = '\n'; }

    const std::string& Name() const { return name; }
    const std::string& Text() const { return text; }

private:
    std::string name;   // for messages, and the path below the tables' folder
    std::string text;
    size_t rows = 1;
};

/// "a|b|c"
template <class List>
std::string Joined(const List& parts, char separator = '|') {
    std::string text;
    for (const auto& part : parts) {
        if (!text.empty()) text += separator;
        text += rt::Format("{0}", part);
    }
    return text;
}

}   // namespace content
