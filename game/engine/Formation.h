#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "runtime/math/Vec.h"

namespace Common {

struct FormationEntry {
    int8_t Role = -1;    // PZLevel::PlayerRole; -1: none yet
    rt::Vec2 Position;   // -1 to 1: x from the own to the opponent's goal line, y across
};

/// A side's places and roles, as text for the match engine.
class Formation {
public:
    std::vector<FormationEntry> Entrys;   // sic
    std::string Id;

    /// Clamps the places and gives roles by them. `preset` keeps roles that are there, `reorder` sorts by
    /// role.
    void Arrange(bool reorder, bool preset);
    std::string ToString() const;
};

}   // namespace Common
