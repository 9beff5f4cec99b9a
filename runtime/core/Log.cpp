/*
 * Sends log lines to captures, a file and stderr. One lock guards the filter, the file and the
 * captures together with their lines, so lines from several threads do not mix. Captures receive
 * every level; the filter holds back only the file and stderr, and stderr stays silent while a
 * capture exists.
 */
#include "runtime/core/Log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <memory>
#include <mutex>

namespace {

using Level = rt::Log::Level;
using Steady = std::chrono::steady_clock;

constexpr const char* levelNames[] = {"info", "warning", "error"};

/// Writes a line once, then counts its repeats once a second: an error of every frame must not fill the disk.
class LogFile {
public:
    explicit LogFile(const std::string& path) : file(std::fopen(path.c_str(), "a")) {}
    ~LogFile() {
        TellRepeats();
        if (file) std::fclose(file);
    }

    void Write(const rt::Log::Line& line) {
        if (!file) return;
        // Only the text is compared, not the level. Three equal lines in a row give the line
        // itself and later "2 times".
        if (line.text == last) {
            ++repeats;
            if (Steady::now() - told > std::chrono::seconds(1)) TellRepeats();
            return;
        }
        // Pending repeats belong to the previous text, so they are written before `last` changes.
        TellRepeats();
        last = line.text;
        Put(levelNames[static_cast<int>(line.level)], line.text);
    }

private:
    void TellRepeats() {
        if (repeats > 0) Put("repeat", rt::Format("{0} times: {1}", repeats, last));
        // `last` stays, so further repeats go on counting from zero.
        repeats = 0;
        told = Steady::now();
    }
    void Put(const char* kind, const std::string& text) {
        if (!file) return;
        std::fprintf(file, "%s: %s\n", kind, text.c_str());
        // Hands the line to the system at once, so it is not lost in the buffer if the process
        // dies.
        std::fflush(file);
    }

    std::FILE* file;
    std::string last;
    int repeats = 0;
    Steady::time_point told;
};

// The log outlives every game state, so it is not among the statics that end with a game.
std::mutex lock;
Level shown = Level::Error;
std::unique_ptr<LogFile> file;
std::vector<rt::Log::Capture*> captures;

}   // namespace

void rt::Log::Write(Level level, std::string_view text, std::initializer_list<FormatValue> values) {
    const std::lock_guard guard(lock);
    // Skips the formatting when nobody would get the line.
    if (captures.empty() && level < shown) return;
    // Without values the text is taken literally, and "{{" stays doubled.
    const Line line{level, values.size() ? FormatList(text, values) : std::string(text)};
    for (Capture* capture : captures) capture->lines.push_back(line);
    if (level < shown) return;
    if (file) file->Write(line);
    // A test shows its captured lines itself when it fails.
    if (captures.empty())
        std::fprintf(stderr, "%s: %s\n", levelNames[static_cast<int>(level)], line.text.c_str());
}

void rt::Log::SetFilter(Level least) {
    const std::lock_guard guard(lock);
    shown = least;
}

void rt::Log::WriteTo(const std::string& path) {
    const std::lock_guard guard(lock);
    // Replacing the file destroys the former one, which first writes its pending repeats. An empty
    // path ends logging to a file.
    file = path.empty() ? nullptr : std::make_unique<LogFile>(path);
}

rt::Log::Capture::Capture() {
    const std::lock_guard guard(lock);
    // The list holds bare pointers, so the destructor has to take this one out before its lines
    // are gone.
    captures.push_back(this);
}

rt::Log::Capture::~Capture() {
    const std::lock_guard guard(lock);
    std::erase(captures, this);
}

std::vector<rt::Log::Line> rt::Log::Capture::Lines() const {
    const std::lock_guard guard(lock);
    // Copies under the lock, because another thread may be adding lines.
    return lines;
}

int rt::Log::Capture::Count(std::string_view part) const {
    const std::lock_guard guard(lock);
    return static_cast<int>(std::count_if(lines.begin(), lines.end(), [&](const Line& line) {
        return line.text.find(part) != std::string::npos;
    }));
}

void rt::Log::Capture::Clear() {
    const std::lock_guard guard(lock);
    lines.clear();
}
