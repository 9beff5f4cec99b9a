/*
 * Asks for the time, the city and the cloud profile, and stores what comes back for the rest of
 * the game. Time and profile run as routines that wait for their lookup and then judge the result
 * by what the callback has left behind. The city has no such wait: its callback stores the place
 * and goes straight on to `SaveIpClub`, which turns it into a list of clubs in the save.
 */
#include "game/net/web/Lookups.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/web/WebServices.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Phone.h"

namespace {

rt::Static<Lookups::CloudProfile> cloudProfile;

// The end of a match counts at progress 35, 55, 75 and so on; 15 fails the test for more than 20.
// The early values 0 to 2, 8 and 9 count at any call, and a running daily challenge makes every
// progress count.
bool IsCityWanted(bool isEndOfMatch) {
    const int progress = GameProgress::Progress();
    if (isEndOfMatch && progress > 20 && progress % 20 == 15) return true;
    if (progress < 3 || progress == 8 || progress == 9) return true;
    return PZ::ABTest::DailyChallengeVariant() != 0 && PZ::DailyFlags::DailyChallenge();
}

void TakeProfile(const std::string& name, const std::string&, const std::shared_ptr<rt::Texture>& picture) {
    *cloudProfile = {name, picture, false};
    EventLog::LogEvent("user_email");   // without the address
}

/// An answer without a picture calls nobody, and the sign-in must not wait for ever.
rt::Routine LoadProfile() {
    const std::string token = rt::SocialLogin::Token();
    const Common::Util::ProfileResult take(TakeProfile);
    const rt::Delegate<> nobody;
    co_await Common::Util::LoadFacebookProfile(token, take, nobody);
    // The name is the sign of success, since `TakeProfile` sets it. Even an empty name counts as
    // arrived, because the optional then holds a value.
    if (!cloudProfile->FacebookName) cloudProfile->RequestFacebookFailed = true;
}

}   // namespace

/// Ten tries, then one a minute: a game may begin without a network.
rt::Routine Lookups::RequestNetworkTime(const rt::Component& asker) {
    for (int attempt = 1;; ++attempt) {
        if (rt::Profile::NetworkNow() != rt::Profile::Network::None) {
            // The callback shares ownership of the flag, so it has a valid place to write even if
            // this routine is gone by then.
            const auto received = std::make_shared<bool>();
            Common::Util::TryGetTime({&asker, [received](std::chrono::sys_seconds time) {
                                          PZ::Utils::SetNetworkTime(time);
                                          *received = true;
                                      }});
            co_await rt::Until([flag = received.get()] { return *flag; });
            // A failed lookup is delivered as second 0, which lies in 1970. This limit rejects it,
            // and the loop tries again.
            if (PZ::Utils::NetworkTime() >= std::chrono::sys_days(std::chrono::year(1971) / 1 / 1)) co_return;
        }
        // Rounds without a network count as tries too. Nine pauses of 5 s put the tenth try at
        // least 45 s after the first; from there on the pause is 60 s.
        co_await rt::Seconds(attempt < 10 ? 5 : 60);
    }
}

const std::vector<std::string>& Lookups::cityInfo() {
    return PZ::GameData::CityInfo();
}

void Lookups::RequestCityInfo(bool isEndOfMatch) {
    if (!cityInfo().empty() || !IsCityWanted(isEndOfMatch)) return;
    const auto take = +[](const std::vector<std::string>& city) {
        // This has to come first, because `SaveIpClub` reads the city back through `cityInfo`.
        PZ::GameData::SetCityInfo(city);
        SaveIpClub();
    };
    Common::Util::TryGetCity(take, false);
}

// Stores the clubs near the player, without the three that the first season offers anyway, as
// `EnumIndex` values with "|" between them. Candidates 4, 7 and 9, with 7 among the offered, give
// "4|9". Without a first season or its local club the stored text stays as it was.
void Lookups::SaveIpClub() {
    using namespace PZ::GameData;
    const Season* first = GetSeasonById(1);
    const Club* local = first ? GetClubById(first->GetClubId(0, true, true)) : nullptr;
    if (!local) return;
    const std::string offered[] = {first->GetClubId(0, true, false), first->GetClubId(1, true, false),
                                   first->GetClubId(2, true, false)};
    const std::vector<const Club*> candidates = GetLocalizedTeam(cityInfo(), local->CompId);
    std::string text;
    for (const Club* club : candidates)
        if (std::ranges::count(offered, club->Id) == 0)
            text += std::to_string(club->EnumIndex) + (club == candidates.back() ? "" : "|");
    EasySave::SetString(saveKey::ipClub, text);
}

Lookups::CloudProfile& Lookups::Profile() {
    return *cloudProfile;
}

void Lookups::RequestFacebookProfile() {
    rt::StartRoutine(LoadProfile());
}
