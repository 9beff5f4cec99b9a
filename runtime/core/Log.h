#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/core/Format.h"

namespace rt {

/// The log of the whole program. Any thread may write.
/// The filter shows errors only until developer mode opens it; a capture gets every line before the filter.
class Log {
public:
    enum class Level { Info, Warning, Error };
    struct Line {
        Level level;
        std::string text;
    };

    template <class... Values>
    static void Info(std::string_view text, const Values&... values) {
        Write(Level::Info, text, {FormatValue(values)...});
    }
    template <class... Values>
    static void Warning(std::string_view text, const Values&... values) {
        Write(Level::Warning, text, {FormatValue(values)...});
    }
    template <class... Values>
    static void Error(std::string_view text, const Values&... values) {
        Write(Level::Error, text, {FormatValue(values)...});
    }

    static void SetFilter(Level least);
    /// Also writes shown lines to this file. An error that repeats every frame is written once and then
    /// counted once a second.
    static void WriteTo(const std::string& path);

    /// Takes every line while it lives, on whatever thread it was written. Tests read it.
    class Capture {
    public:
        Capture();
        ~Capture();
        Capture(const Capture&) = delete;
        Capture& operator=(const Capture&) = delete;

        std::vector<Line> Lines() const;
        int Count(std::string_view part) const;
        void Clear();

    private:
        friend class Log;
        std::vector<Line> lines;
    };

private:
    static void Write(Level level, std::string_view text, std::initializer_list<FormatValue> values);
};

}   // namespace rt
