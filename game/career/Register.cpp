/*
 * Enters the career's component types in the runtime's registry, each under a string equal to its
 * class name. One public function registers the start page and the player window, then calls two
 * local helpers for the map and for the seasons. The map's helper also subscribes to three remote
 * flags, so this is more than a list of names.
 */
#include "game/career/Register.h"

#include "game/career/UI_StartSimple.h"
#include "game/career/awards/Win_SeasonAwardProgress.h"
#include "game/career/awards/Win_SeasonStats.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/career/map/Win_BonusItemPrompt.h"
#include "game/career/profile/Win_PlayerInfo.h"
#include "game/career/transfer/UI_ClubSlice.h"
#include "game/career/transfer/UI_NumberCard.h"
#include "game/career/transfer/UI_Transfer.h"
#include "game/career/transfer/UI_VideoOffer.h"
#include "game/career/transfer/Win_ChooseClubNumber.h"
#include "game/career/transfer/Win_ChooseLegendaryMatchClub.h"
#include "game/career/transfer/Win_ChooseSeasonClub.h"
#include "game/career/transfer/Win_NewSeasonPrompt.h"
#include "game/career/transfer/Win_TransferCongratulation.h"
#include "game/career/transfer/Win_TransferTargets.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/scene/Registry.h"

// The string leaves out the namespace: PZ::UI_LevelTour is entered as "UI_LevelTour". Renaming a
// class does not change its string, so the two have to be kept in step by hand.
static void RegisterMap() {
    rt::Register<PZ::UI_LevelTour>("UI_LevelTour");
    rt::Register<UI_TourPitch>("UI_TourPitch");
    rt::Register<UI_TourPoint>("UI_TourPoint");
    rt::Register<UI_TourPointFlag>("UI_TourPointFlag");
    rt::Register<UI_TourStand>("UI_TourStand");
    rt::Register<TourPitchWire>("TourPitchWire");
    rt::Register<UI_RoadEnd>("UI_RoadEnd");
    rt::Register<UI_Route>("UI_Route");
    rt::Register<UI_PitchMarkings>("UI_PitchMarkings");
    rt::Register<UI_LongShadow>("UI_LongShadow");
    rt::Register<UI_WavingCloth>("UI_WavingCloth");
    rt::Register<UI_MapEntry>("UI_MapEntry");
    rt::Register<UI_TipBubble>("UI_TipBubble");
    rt::Register<UI_CoinFlight>("UI_CoinFlight");
    rt::Register<Win_BonusItemPrompt>("Win_BonusItemPrompt");

    using Flag = PZ::ABTest::CONFIG_NAME;
    // The handler only raises a mark on the map and does no work itself. The map is fetched inside
    // the handler, when a flag changes, so it need not exist while the types are being registered.
    for (const Flag flag : {Flag::LevelsVariant, Flag::TourNameModifier, Flag::TourNameModifierContinental})
        PZ::ABTest::OnChanged(flag, [] { PZ::UI_LevelTour::Shared().TourNameModifierChanged = true; });
}

static void RegisterSeasons() {
    rt::Register<Win_SeasonAwardProgress>("Win_SeasonAwardProgress");
    rt::Register<Win_SeasonStats>("Win_SeasonStats");
    rt::Register<UI_Transfer>("UI_Transfer");
    rt::Register<UI_ClubSlice>("UI_ClubSlice");
    rt::Register<UI_NumberCard>("UI_NumberCard");
    rt::Register<UI_VideoOffer>("UI_VideoOffer");
    rt::Register<Win_ChooseSeasonClub>("Win_ChooseSeasonClub");
    rt::Register<Win_ChooseClubNumber>("Win_ChooseClubNumber");
    rt::Register<Win_ChooseLegendaryMatchClub>("Win_ChooseLegendaryMatchClub");
    rt::Register<UI_ChooseLegendaryMatchClub>("UI_ChooseLegendaryMatchClub");
    rt::Register<Win_TransferTargets>("Win_TransferTargets");
    rt::Register<Win_TransferCongratulation>("Win_TransferCongratulation");
    rt::Register<Win_NewSeasonPrompt>("Win_NewSeasonPrompt");
}

// Calling this again would also hand the three flag handlers over a second time.
void RegisterCareer() {
    rt::Register<UI_StartSimple>("UI_StartSimple");
    rt::Register<Win_PlayerInfo>("Win_PlayerInfo");
    RegisterMap();
    RegisterSeasons();
}
