#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/ui/Inks.h"

enum class Weather : uint8_t { Day, Cloud, Night, Rain, Snow };

/// The inks of one match: the home club prints sky, stand and boards.
struct StadiumLook {
    rt::Color sky, beam;                      // the same = no beams
    rt::Color stand, crowdLight, crowdDark;   // the seats and two tones of people
    Ink grass = inks::Pitch;
    rt::Color shadow = inks::PitchShadow;
    rt::Color lines = inks::Chalk.color;
    Ink ball = inks::Chalk;
    float shadowLength = 1;
    bool hasFloodlights = false;   // two shadows that cross
    enum class Fall : uint8_t { None, Rain, Snow } fall = Fall::None;
    std::vector<std::pair<std::string, rt::Color>> boards;   // words and their ink, repeated round the pitch
    std::string banner;   // held up by the crowd behind the goal; may be empty

    static StadiumLook For(const Ink& home, Weather weather = Weather::Day);
};
