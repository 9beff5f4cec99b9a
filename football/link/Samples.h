#pragma once

#include <span>

#include "football/link/Setup.h"

/// Situations to try the match engine with, eleven against eleven: for the tests, the benchmark and the view
/// from above. Shipped levels are made elsewhere.
namespace football {

struct Sample {
    const char* name;
    Vec3 ball;   // where it begins, at the feet of team 0
    Setup::Start start = Setup::Start::OpenPlay;
    int startTeam = 0;   // has the ball, or takes the set piece
};

/// Eight situations of open play, then the set pieces.
std::span<const Sample> Samples();
constexpr int OpenPlaySamples = 8;
const Sample& FindSample(std::string_view name);

/// The situation with all properties at one level. The seed moves everybody a little.
Setup MakeSample(const Sample& sample, uint32_t seed, float level = 0.6f, float opponents = 0.6f);

/// A few men on an empty pitch, to try one thing at a time.
class Practice {
public:
    explicit Practice(uint32_t seed, bool keeper = true);

    /// Adds a man; keepers first. Returns his index within the team.
    int Add(int team, Vec2 place, float level, int role = 9);

    Setup setup;

    /// Ready to start: team 1 has been put behind team 0.
    Setup Done() const;

private:
    std::vector<PlayerSetup> teams[2];
};

}   // namespace football
