/*
 * Chooses the window for a rewind offer in three stages, the first that yields a name ending the
 * search: the configured layout, then the mode and what is at stake, then the kind of the last
 * kick. Only the last stage sets the type, which ChargeOf turns into the boost for the next try.
 * An empty name is the signal between stages to go on.
 */
#include "game/match/controller/RewindOffer.h"

#include <cmath>

#include "game/foundation/GameTime.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/match/WindowID.h"
#include "game/match/controller/Rewind.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/device/Profile.h"

namespace PZ {
namespace {

/// Empty for the one layout that has a choice of windows.
std::string_view WindowOfLayout() {
    using enum ABTest::RETRY_TYPE;
    // A layout named here settles the window before the stakes are looked at, and the offer's type
    // stays Plain.
    switch (static_cast<ABTest::RETRY_TYPE>(ABTest::RetryType())) {
        case NO_COUNTDOWN_BOTH:
        case COUNTDOWN_BOTH:
            return "UI/Windows/Rewind/RewindConfirmButton";
        case COUNTDOWN_BOTH_FULLSCREEN:
            return "UI/Windows/Rewind/RewindConfirmNoFrame";
        case COUNTDOWN_MEDAL:
        case COUNTDOWN_VIDEO_BUTTON:
        case COUNTDOWN_VIDEO_OR_MEDAL:
            return "UI/Windows/Rewind/RewindConfirmSingleButton";
        case COUNT_STEP:
            return Common::WindowID::Win_RewindConfirmCountStep;
        default:
            return {};
    }
}

std::string_view PlainRewindWindow() {
    return ABTest::SimpleNewRewindUI() ? Common::WindowID::Win_RewindConfirmSimple
                                       : Common::WindowID::Win_RewindConfirm;
}

/// Empty when neither the mode nor anything at stake has a window of its own.
std::string_view WindowOfStakes(bool isFree) {
    namespace Id = Common::WindowID;
    // The order is the priority: a daily challenge or an instance hides whatever else is at stake.
    const auto& context = GameDataEffective::Now();
    if (context.DailyChallenge) return Id::Win_RewindConfirmChallenge;
    if (context.InInstance) return Id::Win_RewindConfirmInstance;
    // A key alone is not enough: the rewind must count as free and the device must be online with
    // a known time.
    if (isFree && SyncIntData::GetInt(Srv::key_count) >= 1 && Utils::IsOnlineWithTime())
        return Id::Win_RewindConfirmFree;

    const auto stakes = RunningEvents::AtStake();
    const bool adReady =
        AdsManager::Instance().IsRewardAdLoaded() || AdsManager::Instance().IsInterstitialLoaded();
    const bool isOffline = rt::Profile::NetworkNow() == rt::Profile::Network::None;
    // With a network but no ad loaded, building, first try and jigsaw are passed over, and the
    // search goes on below.
    if (adReady || isOffline) {
        if (stakes.building) return Id::Win_RewindConfirmOuterBuild;
        if (stakes.firstTry)
            return stakes.boosts ? Id::Win_RewindConfirmSeasonAwardAndBuff : Id::Win_RewindConfirmSeasonAward;
        if (stakes.jigsaw) return Id::Win_RewindConfirmJigsaw;
    }
    // Reached offline only if none of the three stakes above had a window. At a cost of 3 it needs
    // 2 coins or fewer; with exactly 3 he can pay and is not told.
    if (!adReady && isOffline && ABTest::NoInternetInformRV() == 1 && !isFree &&
        RewindCoinData::Count() < ABTest::RewindCoinCost())
        return Id::Win_RewindConfirmNoNetwork;
    // Ends the search for a minigame, so boosts at stake there are not named.
    if (context.Minigame) return PlainRewindWindow();
    return stakes.boosts ? Id::Win_RewindConfirmBuff : std::string_view();
}

/// The table of video rewinds promises a better second try after some kinds of kick.
void JudgeLastKick(const Match& match, RewindOffer& offer) {
    const BallDestInput& input = *match.ballDestInput;
    // LastInput is dereferenced, so a kick must have been made before an offer is asked for.
    const bool wasShot = input.LastInput->func() == EngineMessages::SHOT;
    // Row 0 stands for the high shot, row 1 for the low one. The angle goes in without its sign,
    // so the side on which the goal was missed makes no difference.
    const auto fitsShot = [&](int row) {
        return GameData::IsNewShootRewind(MatchLevels::CurrentEntry().LastInputPos, input.AIForceShoot,
                                          wasShot, std::abs(input.InputAngle - input.BallGoalAngle),
                                          input.KickersLastMove(), row);
    };
    const bool fitsVideo = GameData::IsNewVideoRewind(input.TargetCount, MatchLevels::LevelIndex(),
                                                      input.AIForceShoot || wasShot, offer.value);
    // A shot row beats the video offer, and row 0 beats row 1 when both fit.
    offer.type = fitsShot(0)   ? RewindOffer::HighShot
                 : fitsShot(1) ? RewindOffer::LowShot
                 : fitsVideo   ? RewindOffer::NewVideo
                               : RewindOffer::Plain;
}

}   // namespace

// Types other than the two shots, Plain and NewVideo among them, add no charge.
BallCharge RewindOffer::ChargeOf(int type) {
    return type == HighShot  ? BallCharge::PowerByRewind
           : type == LowShot ? BallCharge::CurveByRewind
                             : BallCharge::NoCharge;
}

RewindOffer RewindOffer::GetRewindDialog(const Match& match) {
    RewindOffer offer{.window = WindowOfLayout(), .isFree = Rewind::HasFreeRewind()};
    if (offer.window.empty()) offer.window = WindowOfStakes(offer.isFree);
    if (!offer.window.empty()) return offer;

    JudgeLastKick(match, offer);
    // A charge from the last rewind overrules the judgement of the kick: if the try had
    // PowerByRewind, the offer is HighShot again and not free. BuffType holds one value, so at
    // most one of the two applies.
    for (const Type type : {HighShot, LowShot}) {
        if (match.ballDestInput->BuffType != ChargeOf(type)) continue;
        offer.isFree = false;   // the last try had it, too
        offer.type = type;
    }
    // While HasFreeRewind holds, only such a repeated charge leads to the new window. A type found
    // by judging the kick still stays in the offer, though the plain window shows it.
    offer.window =
        offer.type == Plain || offer.isFree ? PlainRewindWindow() : Common::WindowID::Win_RewindConfirmNew;
    return offer;
}

}   // namespace PZ
