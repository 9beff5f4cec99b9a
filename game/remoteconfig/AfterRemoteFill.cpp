#include "game/foundation/EventLog.h"
#include "game/foundation/MonoHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/core/Log.h"
#include "runtime/draw/Quality.h"
#include "runtime/services/Analytics.h"
#include "runtime/services/Consent.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

/// Steps of features that are not there yet.
void Later(std::string_view step) {
    rt::Log::Info("{0}: not built yet", step);
}

/// The player's last answer. Who was never asked counts as willing.
bool HasAgreed() {
    return EasySave::GetInt("ump_denied", 0) != 1;
}

/// Where the law asks for consent, silence is not enough to follow a player.
bool MayFollow() {
    const bool isAskedHere = rt::Consent::Current() != rt::Consent::Status::NotRequired;
    return HasAgreed() && (!isAskedHere || EasySave::GetInt("ump_allowed", 0) == 1);
}

void TakeAttribution(const rt::ServiceAnswer& answer) {
    EventLog::LogEvent("adjust_attribution");
    struct Told {
        const char *value, *event, *parameter;
    };
    for (const auto& [value, event, parameter] : {Told{"network", "adjust_network", "network"},
                                                  {"campaign", "adjust_campaign", "campaign"},
                                                  {"adgroup", "adjust_adgroup", "adgroup"},
                                                  {"trackername", "adjust_trackerName", "param"},
                                                  {"creative", "adjust_creative", "param"}})
        if (!answer.Text(value).empty()) EventLog::LogEvent(event, parameter, answer.Text(value));
    if (answer.Text("tracker").empty()) return;
    EasySave::SetString("adjust_tracker_token", answer.Text("tracker"));
    rt::Log::Info("adjust_tracker_token arrived");   // never its text
}

void AfterConsent(bool allowUmp, bool allowIdfa) {
    if (allowIdfa && GameProgress::Progress() <= 49) Later("RequestAdid::SendAdid");
    if (MayFollow())
        rt::Attribution::Start([](const rt::ServiceAnswer& answer) {
            Common::MonoHelper::AddTaskToMainThread([answer] { TakeAttribution(answer); });
        });
    if (GameProgress::Progress() >= 3) Later("AdsManager::Init");
    rt::Log::Info("analytics consent: {0}", allowUmp ? "granted" : "denied");
}

}   // namespace

void AfterRemoteFill(int state) {
    EventLog::LogEvent("remote_config_state", "state", state);
    if (EasySave::GetInt("ump_denied", 0) == 1 && ABTest::AdmobUMPRepeatOnDeny()) rt::Consent::Forget();
    if (ABTest::IntPart(Flag::AdmobUMPConfig, ';', 4, 0, 10000) < 10000)
        Later("UmpManager::Request");
    else
        AfterConsent(HasAgreed(), HasAgreed());
    rt::Quality::SetTextureLimit(ABTest::MasterTextureLimit());
}

}   // namespace PZ
