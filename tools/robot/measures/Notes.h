#pragma once

#include <fstream>
#include <sstream>
#include <string>
#include <tuple>
#include <vector>

namespace robot {

/// What runs have noted of their pictures: one line a record, all kinds in one file. A record is a struct
/// that names itself (`kind`) and its fields, in the order of the line (`Fields`).
class Notes {
public:
    explicit Notes(const std::string& file) : lines(file, std::ios::app) { lines.precision(9); }

    template <class Record>
    void Add(const Record& record) {
        lines << Record::kind;
        std::apply([this](const auto&... field) { ((lines << ' ' << field), ...); }, Record::Fields(record));
        lines << '\n';
    }

    template <class Record>
    static std::vector<Record> Read(const std::string& file) {
        std::ifstream text(file);
        std::vector<Record> records;
        for (std::string line; std::getline(text, line);) {
            std::istringstream words(line);
            std::string kind;
            if (!(words >> kind) || kind != Record::kind) continue;
            Record record;
            if (std::apply([&](auto&... field) { return bool((words >> ... >> field)); },
                           Record::Fields(record)))
                records.push_back(std::move(record));
        }
        return records;
    }

private:
    std::ofstream lines;
};

/// In which the run was played; the first line of its notes.
struct NotedWindow {
    static constexpr const char* kind = "window";
    static auto Fields(auto& one) { return std::tie(one.width, one.height); }

    int width = 0, height = 0;
};

}   // namespace robot
