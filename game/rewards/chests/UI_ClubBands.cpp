/*
 * Colours the headline once, at Start: a ramp from the club's shade to its ink for the bands, and
 * letters to suit; Flare stands in when there is no club.
 */
#include "game/rewards/chests/UI_ClubBands.h"

#include "game/gamedata/career/SeasonClub.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/ui/texts/RainbowGlowBehindText.h"

void UI_ClubBands::Start() {
    const PZ::GameData::Club* club = PZ::GameData::GetCurrentSeasonClub();
    const Ink ink = club ? UI_ClubSide::InkOf(*club) : inks::Flare;
    const Ink& letters = inks::LettersOn(ink);
    const float deepest = letters == inks::Night ? 0.6f : 1;   // dark letters must stay readable
    auto& bands = *Get<Common::RainbowGlowBehindText>();
    // Dark letters give 0.6, 0.3 and 0 of the way to the shade, others 1, 0.5 and 0.
    bands.rampColorStart = Lerp(ink.color, ink.shade, deepest);
    bands.rampColorMid = Lerp(ink.color, ink.shade, deepest / 2);
    bands.rampColorEnd = ink.color;
    Get<rt::UiText>()->SetColor(letters.color);
}
