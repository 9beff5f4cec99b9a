#include "game/match/windows/UI_ClubSide.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/match/windows/UI_Crest.h"

void UI_ClubSide::Describe(rt::Fields<UI_ClubSide>& saved) {
    saved("field", &UI_ClubSide::field);
    saved("stand", &UI_ClubSide::stand);
    saved("lightFans", &UI_ClubSide::lightFans);
    saved("darkFans", &UI_ClubSide::darkFans);
    saved("letters", &UI_ClubSide::letters);
    saved("crest", &UI_ClubSide::crest);
}

void UI_ClubSide::ShowBoth(UI_ClubSide& mine, UI_ClubSide& theirs) {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    mine.Print(*match.GetMyClub(), inks::Flare);
    theirs.Print(*match.OppoClub, inks::Sky);
}

void UI_ClubSide::ShowAlone() {
    Print(*PZ::GameDataEffective::Now().GetMyClub(), inks::Flare);
}

void UI_ClubSide::Print(const PZ::GameData::Club& club, const Ink& ink) {
    field->SetColor(ink.color);
    for (const auto& label : letters) label->SetColor(inks::LettersOn(ink).color);
    crest->Show(&club);
}
