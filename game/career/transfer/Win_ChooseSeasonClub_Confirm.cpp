// The signature, and what is reported of it.

#include <algorithm>

#include "game/career/transfer/TransferFlags.h"
#include "game/career/transfer/UI_ClubSlice.h"
#include "game/career/transfer/Win_ChooseSeasonClub.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/FeatureTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/lists/ScrollViewNevigation.h"
#include "runtime/core/Text.h"

namespace {

/// Where an offer came from, as the reports number it. A tier is its two digits.
enum OfferType : int {
    // The values count from 0, FirstSeasonOffer, to 8, HistoryOffer, and go into the reports as
    // they are. A new entry in the middle would shift the numbers behind it.
    FirstSeasonOffer,
    LocalOffer,
    ReturnOffer,
    StayOffer,
    NamedOffer,
    MotherLeaguePlaceOffer,
    MotherLeagueOffer,
    CurrentLeagueOffer,
    HistoryOffer,
};

// A hidden slice does not count even if its toggle is still on, since spare slices and an unused
// stay or return remain in the window.
bool IsChosenSlice(const rt::Ref<UI_ClubSlice>& item) {
    return ui::IsShown(item) && item->Choice().IsOn();
}

void LogOfferShown(int season, int type, const PZ::GameData::Club& club, int order) {
    EventLog::LogEvent("transfer_show",
                       {{"id", season}, {"type", type}, {"team", club.EnumIndex}, {"type_order", order}});
}

}   // namespace

bool Win_ChooseSeasonClub::AwaitsShirtInSight() const {
    const auto& list = *scrollRect->Get<ScrollViewNevigation>();
    // In the list, a missing shirt far down does not hold up the signature; only slices in sight
    // do. The nation has no list and relies on its own flag.
    return awaitsNationsShirt ||
           std::ranges::any_of(content->Owner().AllBelow<UI_ClubSlice>(), [&](const UI_ClubSlice* slice) {
               return slice->AwaitsShirt() && list.IsInSight(rt::UiBox::Of(slice->Owner()));
           });
}

/// He signs only what he sees: a chosen club that has been scrolled away comes back first.
bool Win_ChooseSeasonClub::BringChosenIntoSight() {
    // Needs an active toggle, which ConfirmClub checks first. True means that this tap signs
    // nothing: it starts the way back or falls into one already running, and a new tap is needed
    // afterwards.
    const rt::UiBox& chosen = rt::UiBox::Of(content->Active()->Owner());
    auto& list = *scrollRect->Get<ScrollViewNevigation>();
    if (!wayBack.IsAlive() && list.IsInSight(chosen)) return false;
    if (!wayBack.IsAlive()) wayBack = list.Nevigate(chosen, 0.3f);   // else the second half of a double tap
    return true;
}

void Win_ChooseSeasonClub::ConfirmClub() {
    // The list's conditions are skipped for the nation, which has no offer. IsOpen turns away a
    // tap after the window has been closed below.
    if (!IsOpen() || (offer && (!content->Active() || BringChosenIntoSight()))) return;
    AddNewbieTransferLog("confirm_club");
    Close();
    int detailType = 0;
    if (offer)
        detailType = Sign();
    else
        OnClubConfirmed.Raise(Choice{});

    AddNewbieTransferLog("finish_confirm_club");
    // The purchases belong to this season's offer. Left set, they would be replayed by ShowOffer
    // the next time.
    LocalDataBase::SetChooseClubWatchedVideo(false);
    LocalDataBase::SetChooseClubRefreshed(false);
    LocalDataBase::SetChooseClubAdded(false);
    EventLog::LogEvent("choose_club_detail", {{"season", season->Id}, {"type", detailType}});
}

int Win_ChooseSeasonClub::Sign() {
    // Read before the new club is saved, because the report names the club he leaves.
    const PZ::GameData::Club* before = PZ::GameData::MySeasonClub();
    ReportOffers();

    Choice choice{.isReturn = IsChosenSlice(returnClubToggle), .isStay = IsChosenSlice(stayClubToggle)};
    const bool isFromSlot = !choice.isReturn && !choice.isStay;
    const PZ::GameData::Club* club =
        choice.isReturn ? offer->ReturnClub() : ClubOffer::SeniorOf(offer->StayedClub());
    int transferType = choice.isReturn ? ReturnOffer : StayOffer, detailType = transferType;
    if (isFromSlot) {
        const int slot =
            static_cast<int>(std::ranges::find_if(clubToggle, IsChosenSlice) - clubToggle.begin());
        club = offer->Slots().at(slot).club;
        if (season->Id == 1 && PZ::ABTest::LocalizedClub()) choice.localizedClubId = club->Id;
        // The displaced slot is reported as 3, the others by their own number.
        AddNewbieTransferLog("choose_club_" +
                             std::to_string(slot == offer->DisplacedChoiceIndex() ? 3 : slot));
        const int shownAs = ShowTypeOf(slot);
        // Season 1 reports the type as shown. Later only MotherLeaguePlaceOffer keeps its number
        // and the rest become NamedOffer, so a tier of 12 is sent as 4.
        transferType = season->Id == 1 || shownAs == MotherLeaguePlaceOffer ? shownAs : NamedOffer;
        // Here the number stands for the slot, not the source: slot 2 gives 2 + 4 = 6, which does
        // not mean MotherLeagueOffer in this event.
        detailType = transferType == LocalOffer ? LocalOffer : slot + NamedOffer;
    }

    choice.clubIndex = club->EnumIndex;
    // Saved before the event, so that its listeners already find the club in place.
    EasySave::SetString(saveKey::seasonClub, club->Id);
    OnClubConfirmed.Raise(choice);
    // A stay or a return hands over null, as neither was signed from a slot.
    offer->Store(isFromSlot ? club : nullptr);

    if (TransferFlags::RemoteTransfer())
        EventLog::LogEvent("transfer", {{"id", season->Id},
                                        {"type", transferType},
                                        {"current", before ? before->EnumIndex : 0},
                                        {"target", club->EnumIndex},
                                        {"targets_level", targetsLevel}});
    return detailType;
}

// Reports the whole offer, chosen or not. Slots carry their index as order, return and stay carry
// 0, and the stay is reported only with RemoteTransfer on.
void Win_ChooseSeasonClub::ReportOffers() const {
    for (int slot = 0; slot < std::ssize(offer->Slots()); ++slot)
        LogOfferShown(season->Id, ShowTypeOf(slot), *offer->Slots()[slot].club, slot);
    if (offer->ReturnClub()) LogOfferShown(season->Id, ReturnOffer, *ClubOffer::FirstClub(), 0);
    if (offer->StayedClub() && TransferFlags::RemoteTransfer())
        LogOfferShown(season->Id, StayOffer, *ClubOffer::SeniorOf(offer->StayedClub()), 0);
}

int Win_ChooseSeasonClub::ShowTypeOf(int slot) const {
    // A home club counts as local in any season, so this test comes before the others.
    if (offer->IsLocalized(*offer->Slots()[slot].club)) return LocalOffer;
    // In season 1 the slot alone decides: 2 and 3 give FirstSeasonOffer, the rest NamedOffer.
    if (season->Id == 1) return slot == 2 || slot == 3 ? FirstSeasonOffer : NamedOffer;
    const std::string entry = season->GetClubId(slot, true, false);
    // The closing underscore makes the difference: "Mother_League_1" is a place in the league,
    // plain "Mother_League" the league itself.
    if (entry.find("Mother_League_") != entry.npos) return MotherLeaguePlaceOffer;
    if (entry == "Mother_League") return MotherLeagueOffer;
    if (entry == "Current_League") return CurrentLeagueOffer;
    if (entry == "History_Club") return HistoryOffer;
    // The table of tags keeps other entries of four characters out of the parser. "L1T2" loses its
    // letters and becomes 12.
    if (entry.size() == 4 && PZ::GameData::Features().TeamRankTags.Has(entry))
        return Common::IntUS::Parse(rt::Replace(rt::Replace(entry, "L", ""), "T", ""));
    return NamedOffer;
}
