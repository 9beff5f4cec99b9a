#pragma once

namespace PZLevel {
struct LevelTarget;
}

/// The hints that teach aiming.
class LoadTutorial {
public:
    /// Null when the level has none. Valid until the flag for the other set of hints changes.
    static const PZLevel::LevelTarget* GetTutorialHint(int levelid);
};
