#pragma once

#include <memory>
#include <string>

namespace PZLevel {
struct StadiumData;
}

/// How a stadium is dressed.
class LoadStadiumData {
public:
    /// Null for an empty name, and with one line in the log when the file is missing or damaged.
    static std::shared_ptr<const PZLevel::StadiumData> Load(const std::string& name);
};
