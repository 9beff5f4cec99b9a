#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "football/Acts.h"
#include "football/Setup.h"
#include "football/State.h"

/// Measures what a player would notice about bodies: jumps, sliding feet, men inside each other, touches that
/// miss. Show it every frame of a match.
class BodyCheck {
public:
    void Look(const football::State& state, const football::Setup& setup);

    struct Shares {
        long count = 0, bad = 0;
        float worst = 0;
        std::string where;   // of the worst
        double Bad() const { return count ? static_cast<double>(bad) / count : 0; }
        void Add(float value, float limit, const std::string& place);
    };
    Shares steps;                    // root, m a frame; bad above 0.11
    Shares turns;                    // fastest bone of a man, degrees a frame; bad above 25
    Shares stances;                  // drift of a standing foot, m; bad from 0.01
    Shares gaps;                     // men on their feet nearer than 0.45 m, by how much
    Shares deep;                     // a joint below the grass, m; bad above 0.03
    std::map<int, Shares> touches;   // by action: miss, m; bad above 0.01 (head 0.04)

    void Print() const;

private:
    struct Seen {
        bool valid = false;
        football::Pose pose;
        struct Stance {
            bool stands = false;
            football::Vec3 start, last;
            float drift = 0;
        } feet[2];
    };
    void LookAtFeet(Seen& seen, const football::Joints& joints, bool onFeet, const std::string& where);

    int lastFrame = -1;
    std::array<Seen, football::MaxPlayers> men;
};
