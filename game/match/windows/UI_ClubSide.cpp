/*
 * Chooses one printing ink for a club and colours its half of the poster with it. The public Show
 * functions take the kits and clubs from the match that is set up, or from a given club, then call
 * Print for the colours and the crest and the portrait for the player. The inks of both sides are
 * chosen together, since the second must differ from the first. Those that read the day's match
 * need it set up beforehand, as they use its clubs unchecked.
 */
#include "game/match/windows/UI_ClubSide.h"

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/poster/InkTable.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/match/windows/UI_Crest.h"
#include "game/match/windows/UI_KitPortrait.h"
#include "game/remoteconfig/ABTest.h"

namespace {

bool LookAlike(rt::Color a, rt::Color b) {
    // Distance in RGB: two colours 0.1 apart in each channel are 0.17 apart and count as alike,
    // while 0.12 in each gives 0.21 and they do not.
    return Length(rt::Vec3{a.r - b.r, a.g - b.g, a.b - b.b}) < 0.2f;
}

/// The first of its kit and crest that is neither Chalk nor Night, nor like the other side's.
Ink InkOfClub(const PZ::GameData::Club& club, int kitId, const Ink* taken) {
    // The order is the preference: shirt, flag, shorts, the club's tour flag if it has one, then
    // Flare.
    const auto [shirt, shorts] = TeamAvatarHelper::GetTeamCoatShortColor(kitId);
    std::vector<rt::Color> colors{shirt, TeamAvatarHelper::GetTeamFlagColor(kitId).second, shorts};
    if (club.TourFlagColor)
        colors.insert(colors.end(), {club.TourFlagColor->first, club.TourFlagColor->second});
    colors.push_back(inks::Flare.color);
    // The test is made on the printed ink, not on the raw colour, since two kits may differ and
    // still print alike. Flare has to pass it too. Sky, the last resort, is returned untested.
    for (const rt::Color& color : colors) {
        const Ink ink = InkTable::Printed(color);
        const bool isPlain =
            ink == inks::Chalk || ink == inks::Paper || ink == inks::Night || ink == inks::Sun;
        if (!isPlain && !(taken && LookAlike(ink.color, taken->color))) return ink;
    }
    return inks::Sky;
}

/// The player's, the opponent's.
std::pair<int, int> KitsOfTheDay() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    return TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId,
                                                    PZ::GameData::IsTrainingStar(match.MatchSceneId));
}

}   // namespace

void UI_ClubSide::Describe(rt::Fields<UI_ClubSide>& saved) {
    saved("field", &UI_ClubSide::field);
    saved("stand", &UI_ClubSide::stand);
    saved("lightFans", &UI_ClubSide::lightFans);
    saved("darkFans", &UI_ClubSide::darkFans);
    saved("letters", &UI_ClubSide::letters);
    saved("crest", &UI_ClubSide::crest);
    saved("portrait", &UI_ClubSide::portrait);
}

std::pair<Ink, Ink> UI_ClubSide::InksOfTheDay() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const auto [myKit, theirKit] = KitsOfTheDay();
    const bool isHome = match.Scene->IsHome;   // the home side chooses first
    const PZ::GameData::Club &own = *match.GetMyClub(), &opponent = *match.OppoClub;
    const Ink home = isHome ? InkOfClub(own, myKit, nullptr) : InkOfClub(opponent, theirKit, nullptr);
    // The side that chose first gets its ink back unchanged; only the other is held against it.
    return {isHome ? home : InkOfClub(own, myKit, &home),
            isHome ? InkOfClub(opponent, theirKit, &home) : home};
}

void UI_ClubSide::ShowBoth(UI_ClubSide& mine, UI_ClubSide& theirs, bool hasChangedSides) {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const auto [myKit, theirKit] = KitsOfTheDay();
    const auto [myInk, theirInk] = InksOfTheDay();
    mine.Print(*match.GetMyClub(), myInk);
    theirs.Print(*match.OppoClub, theirInk);
    // Only the hero moves. The kits stay with their clubs, so after a change of sides he wears the
    // opponent's.
    mine.portrait->Show({.kitId = myKit, .isHero = !hasChangedSides});
    theirs.portrait->Show({.kitId = theirKit, .isHero = hasChangedSides});
}

Ink UI_ClubSide::InkOf(const PZ::GameData::Club& club) {
    return InkOfClub(club, club.AvatarId, nullptr);
}

void UI_ClubSide::ShowAlone() {
    const PZ::GameData::Club& club = *PZ::GameDataEffective::Now().GetMyClub();
    UI_KitPortrait::Sitter hero{.kitId = KitsOfTheDay().first, .isHero = true};
    if (PZ::ABTest::TrainingVestAvailable()) hero.vest = LevelTimeLineConfig::MyTeamVestColor();
    Print(club, InkOfClub(club, hero.kitId, nullptr));
    portrait->Show(hero);
}

void UI_ClubSide::ShowHero(const PZ::GameData::Club& club) {
    Print(club, InkOf(club));
    portrait->Show(
        {.kitId = club.AvatarId, .isHero = true, .heroNumber = PZ::GameDataEffective::WornNumber(false)});
}

bool UI_ClubSide::IsLostOn(const Ink& ink, int kit) {
    // Dark inks are the ones that carry Chalk letters. On a light ink no shirt counts as lost.
    return inks::LettersOn(ink) == inks::Chalk &&
           InkTable::Printed(TeamAvatarHelper::GetTeamCoatColor(kit).first) == ink;
}

void UI_ClubSide::Print(const PZ::GameData::Club& club, const Ink& ink, int hangingKit) {
    const Ink& words = inks::LettersOn(ink);
    const bool isLight = words == inks::Night;   // it would bleach the crowd
    const bool isLost = hangingKit != 0 && IsLostOn(ink, hangingKit);
    // Mixes the crowd's tones out of the ink. A lost shirt gets a paler ground: 0.55 for the stand
    // becomes 0.4 + 0.3 * 0.55 = 0.565 of the way to Paper. Otherwise a dark ink goes towards its
    // own shade, and a light one starts from the shade and goes slightly towards Night.
    const auto tone = [&](float ofDark, float ofLight) {
        if (isLost) return Lerp(ink.color, inks::Paper.color, 0.4f + 0.3f * ofDark);
        return isLight ? Lerp(ink.shade, inks::Night.color, ofLight) : Lerp(ink.color, ink.shade, ofDark);
    };
    field->SetColor(ink.color);
    stand->SetColor(tone(0.55f, 0.22f));
    lightFans->SetColor(tone(0.28f, 0.04f));
    darkFans->SetColor(tone(0.8f, 0.4f));
    for (const auto& label : letters) label->SetColor(words.color);
    crest->Show(&club);
}
