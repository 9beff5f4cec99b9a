/*
 * Derives the inks of a match from the home club's ink and the weather. Stand, crowd and sky are
 * mixed first, and the weather then alters those results, so the order matters. The words for
 * boards and banner stay empty here.
 */
#include "game/stadium/StadiumLook.h"

using rt::Color;

StadiumLook StadiumLook::For(const Ink& home, Weather weather) {
    StadiumLook look;
    const Color night = inks::Night.color, slate = inks::Stone.shade;
    // In both branches crowdLight is mixed least and crowdDark most, with the seats between them:
    // 0.04, 0.22 and 0.40 towards Night, or 0.28, 0.55 and 0.80 towards the club's own shade.
    if (inks::Luminance(home.color) > 0.3f) {   // a light ink would bleach the crowd
        look.stand = Lerp(home.shade, night, 0.22f);
        look.crowdLight = Lerp(home.shade, night, 0.04f);
        look.crowdDark = Lerp(home.shade, night, 0.40f);
    } else {
        look.stand = Lerp(home.color, home.shade, 0.55f);
        look.crowdLight = Lerp(home.color, home.shade, 0.28f);
        look.crowdDark = Lerp(home.color, home.shade, 0.80f);
    }
    look.sky = home.color;
    look.beam = Lerp(home.color, Color{1, 1, 1}, 0.11f);

    // Works on the tones already mixed: a part of 0.4 keeps 60 % of each.
    const auto darken = [&](Color ink, float part) {
        for (Color* color : {&look.stand, &look.crowdLight, &look.crowdDark})
            *color = Lerp(*color, ink, part);
    };
    switch (weather) {
        case Weather::Day:
            break;
        case Weather::Cloud:
            // Equal inks make Stand::DrawSky leave the beams out.
            look.beam = look.sky;
            look.shadowLength = 0.5f;
            break;
        case Weather::Night:
            look.hasFloodlights = true;
            look.sky = night;
            look.beam = inks::Plum.color;
            darken(night, 0.4f);
            look.grass.color = Lerp(look.grass.color, night, 0.30f);
            look.grass.shade = Lerp(look.grass.shade, night, 0.30f);
            look.shadow = Lerp(look.shadow, night, 0.30f);
            break;
        case Weather::Rain:
            // The mix is worked out before either is assigned, so both get the same ink.
            look.sky = look.beam = Lerp(look.sky, slate, 0.5f);
            darken(slate, 0.33f);
            look.shadowLength = 0.5f;
            look.fall = StadiumLook::Fall::Rain;
            break;
        case Weather::Snow:
            look.sky = look.beam = Lerp(look.sky, slate, 0.5f);
            look.grass = {0xFFF6E4, 0xF1E6D6};
            look.shadow = inks::Chalk.shade;
            look.lines = inks::Pitch.color;
            look.ball = inks::Orange;
            look.fall = StadiumLook::Fall::Snow;
            look.shadowLength = 0.5f;
            break;
    }
    return look;
}
