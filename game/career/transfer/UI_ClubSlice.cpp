/*
 * Fills one slice of the offer list from a club and takes its ink away again when it is locked.
 * `Show` comes first, as it resets what the other methods change: the note, the badge and the
 * lock. The shirt arrives later through a callback, and `awaitsShirt` tells a caller whether it is
 * still on its way.
 */
#include "game/career/transfer/UI_ClubSlice.h"

#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/match/windows/UI_Crest.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"

// A club with a mother club is a youth side and gets the U18 text after its nation.
static std::string NationLineOf(const PZ::GameData::Club& club) {
    const std::string nation = rt::ToUpper(PZ::GameData::GetNationName(club.Nation));
    return club.MotherClubId.empty() ? nation : nation + " " + StringLoader::Instance().GetString("U18");
}

void UI_ClubSlice::Describe(rt::Fields<UI_ClubSlice>& saved) {
    saved("printed", &UI_ClubSlice::printed);
    saved("locked", &UI_ClubSlice::locked);
    saved("unknown", &UI_ClubSlice::unknown);
    saved("field", &UI_ClubSlice::field);
    saved("panel", &UI_ClubSlice::panel);
    saved("deco0", &UI_ClubSlice::deco0);
    saved("deco1", &UI_ClubSlice::deco1);
    saved("crest", &UI_ClubSlice::crest);
    saved("uniform", &UI_ClubSlice::uniform);
    saved("flag", &UI_ClubSlice::flag);
    saved("flagGroup", &UI_ClubSlice::flagGroup);
    saved("clubName", &UI_ClubSlice::clubName);
    saved("nation", &UI_ClubSlice::nation);
    saved("badge", &UI_ClubSlice::badge);
}

bool UI_ClubSlice::Show(const PZ::GameData::Club& club, bool withFlag) {
    Owner().SetActive(true);
    Choice().SetInteractable(true);
    printed->SetActive(true);
    locked->SetActive(false);
    unknown->SetActive(false);
    // Removes the badge of the club shown before, so a badge for this one has to be set after
    // `Show`.
    ShowBadge({});

    const Ink ink = UI_ClubSide::InkOf(club);
    field->SetColor(ink.color);
    const bool isLost = UI_ClubSide::IsLostOn(ink, club.AvatarId);
    // Where the kit would be lost on the ink, the panel behind it is mixed towards paper instead
    // of the ink's own shade.
    panel->SetColor(Lerp(ink.color, isLost ? inks::Paper.color : ink.shade, 0.55f));
    for (const auto& label : {clubName, nation}) label->SetColor(inks::LettersOn(ink).color);
    ui::Show(crest, true);
    crest->Show(&club);
    ui::SetWritten(clubName, PZ::GameData::GetString(club.NameStr));
    ui::SetWritten(nation, NationLineOf(club));
    flagGroup->SetActive(withFlag);
    if (withFlag) flag->SetSprite(FlagHelper::GetNationSprite(club.Nation));

    // Both are set before the request, so that a picture delivered at once finds them ready and is
    // not overwritten as still awaited.
    shownKit = club.AvatarId;
    awaitsShirt = true;
    ui::Show(uniform, false);
    ProfilePicGenerater::Instance().GetClubPic(
        shownKit, [self = rt::Ref(this), kit = shownKit](const ProfilePicGenerater::Picture& picture) {
            // The slice may be gone or show another kit by now. A late picture is dropped without
            // ending the wait for the newer one.
            if (!self || self->shownKit != kit) return;
            self->awaitsShirt = false;
            self->uniform->SetTexture(picture);
            // A null picture ends the wait too, but the shirt stays hidden.
            ui::Show(self->uniform, picture != nullptr);
        });

    // Hidden before the early return, or a nation would keep the stripes of the club before it.
    for (const auto& stripe : {deco0, deco1}) ui::Show(stripe, false);
    if (club.CompId.empty()) return false;   // a nation plays in no league
    using enum PZ::GameData::eCompetitionColor;
    const rt::Color main = PZ::GameData::GetCompetitionColorById(club.CompId, TransferMain, false);
    // Opaque black as the main colour counts as having no colours; the second colour is not
    // tested.
    const bool hasColors = main != rt::Color{0, 0, 0, 1};
    deco0->SetColor(main);
    deco1->SetColor(PZ::GameData::GetCompetitionColorById(club.CompId, TransferSecond, false));
    for (const auto& stripe : {deco0, deco1})
        ui::Show(stripe, hasColors && !PZ::ABTest::CompetitionColorPlanB());
    // Tells whether the league has colours, not whether the stripes are visible: under plan B they
    // are hidden and this can still be true.
    return hasColors;
}

void UI_ClubSlice::ShowNote(std::string_view id, int number) {
    flagGroup->SetActive(false);
    ui::SetWritten(nation, rt::Format(StringLoader::Instance().GetString(id), number));
}

void UI_ClubSlice::ShowBadge(std::string_view id) {
    // Switches the parent, so that whatever surrounds the text disappears with it.
    ui::Show(ui::ParentOf(badge), !id.empty());
    if (!id.empty()) badge->SetString(id);
}

void UI_ClubSlice::Lock(std::string_view nameId) {
    Choice().SetInteractable(false);
    printed->SetActive(false);
    locked->SetActive(true);
    for (const auto& label : {clubName, nation}) label->SetColor(inks::Night.color);
    // Without a name, the club stays recognisable by crest and name and has only lost its ink and
    // its choice.
    if (nameId.empty()) return;
    ShowBadge({});
    ui::SetWritten(clubName, StringLoader::Instance().GetString(nameId));
    ui::Show(crest, false);
    unknown->SetActive(true);
}
