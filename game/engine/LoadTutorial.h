#pragma once

#include <memory>
#include <string>

namespace PZLevel {
struct LevelTarget;
struct StadiumData;
}   // namespace PZLevel

/// How a stadium is dressed.
class LoadStadiumData {
public:
    /// Null for an empty name, and with one line in the log when the file is missing or damaged.
    static std::shared_ptr<const PZLevel::StadiumData> Load(const std::string& name);
};

/// The hints that teach aiming.
class LoadTutorial {
public:
    /// Null when the level has none. Valid until the flag for the other set of hints changes.
    static const PZLevel::LevelTarget* GetTutorialHint(int levelid);
};
