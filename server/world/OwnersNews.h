#pragma once

#include <functional>
#include <map>
#include <string>

namespace server {

/// What is told in the terminal of a server that runs on its own: at most a line a minute about each subject,
/// so that nobody can fill it. Of all that happens meanwhile the last is told then, unless that is known.
class OwnersNews {
public:
    using Print = std::function<void(const std::string& line)>;

    explicit OwnersNews(Print print) : print(std::move(print)) {}   // may be empty

    /// `now` in steady seconds.
    void Tell(const std::string& subject, const std::string& line, double now);
    void Tick(double now);

private:
    struct Subject {
        std::string told, waiting;
        double at;
    };

    const Print print;
    std::map<std::string, Subject> subjects;
};

}   // namespace server
