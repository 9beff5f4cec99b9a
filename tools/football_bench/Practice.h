#pragma once

#include "football/Match.h"

/// Small situations on an empty pitch, to measure one thing at a time.
class Practice {
public:
    explicit Practice(uint32_t seed, bool keeper = true);

    /// Adds a man; keepers first. Returns his index within the team.
    int Add(int team, football::Vec2 place, float level, int role = 9);

    football::Setup setup;

    /// Ready to start: team 1 has been put behind team 0.
    football::Setup Done() const;

private:
    std::vector<football::PlayerSetup> teams[2];
};
