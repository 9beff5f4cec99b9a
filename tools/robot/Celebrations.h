#pragma once

#include <string>
#include <vector>

namespace robot {

/// Which celebrations the career has shown.
class Celebrations {
public:
    /// After each frame.
    void Watch();
    /// How often each came, the most frequent first, and how soon one came again; empty without any.
    std::string Told() const;

private:
    std::string playing;
    std::vector<std::string> shown;   // by time
};

}   // namespace robot
