#pragma once

#include <map>

#include "runtime/services/Script.h"

// The text of a service script, understood.

namespace rt {

struct TimedAnswer {
    ServiceAnswer answer;
    double delay = 0;
    bool isFromWorker = false;
};
/// What one call brings; empty = silence.
using Answers = std::vector<TimedAnswer>;

struct Operation {
    std::vector<Answers> calls;
    size_t next = 0;
};

using Operations = std::map<std::string, Operation, std::less<>>;

/// Throws `DataError` with file and line.
Operations ReadScript(std::string_view text, std::string_view file);

}   // namespace rt
