#include "game/career/entries/MapRules.h"

#include <algorithm>
#include <cmath>

#include "game/career/entries/MapFeatures.h"
#include "game/foundation/Numbers.h"
#include "game/foundation/RemoteAssets.h"
#include "game/foundation/ViewManager.h"
#include "game/foundation/WindowID.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

namespace PZ::MapRules {

using Common::IntUS;
using Flag = ABTest::CONFIG_NAME;

bool PopupRule::IsDueAt(int progress) const {
    if (mode == 1) return std::ranges::count(numbers, progress) > 0;
    if (mode != 2 || numbers.empty()) return false;
    const int64_t since = int64_t{progress} - numbers[0];
    return since == 0 || (numbers.size() > 1 && numbers[1] != 0 && since % numbers[1] == 0);
}

std::map<std::string, PopupRule> IAPItemPopupConfig() {
    std::map<std::string, PopupRule> rules;
    for (const std::string& entry : rt::Split(ABTest::ReadFromPrefs(Flag::IAPItemPopupRule), ';')) {
        const std::vector<std::string> parts = rt::Split(entry, ',');
        PopupRule& rule = rules[parts[0]] = {parts.size() > 1 ? IntUS::Parse(parts[1]) : 0, {}};
        if (parts.size() != 3) continue;
        for (const std::string& number : rt::Split(parts[2], '|'))
            rule.numbers.push_back(IntUS::Parse(number));
    }
    return rules;
}

bool VideoSkipTicket() {
    if (GameProgress::Progress() < ABTest::IntPart(Flag::VideoSkipTicket, ';', 3, 0, 10000) ||
        !MapFeatures::Now().services.isVideoLoaded())
        return false;
    float preference = 1;
    if (!Common::FloatUS::TryParse(EasySave::GetString("video_skip_ticket_preference", "1"), preference))
        preference = 1;
    const auto interval = static_cast<float>(ABTest::IntPart(Flag::VideoSkipTicket, ';', 3, 1, 10));
    return static_cast<float>(EasySave::GetInt("video_skip_ticket_interval", 0)) >=
           std::ceil(preference * interval);
}

bool CanPopDCNewActivity() {
    return EasySave::GetInt("new_activity_start", 0) == 0 &&
           (!ABTest::DailyChallengeWindowDelay() || EasySave::GetInt("clicked_dc", 0) == 1);
}

bool IsOnline() {
    return rt::Profile::NetworkNow() != rt::Profile::Network::None;
}

static std::map<int, int> NoInternetInformDict() {
    std::map<int, int> from;
    for (const std::string& item : rt::Split(ABTest::ReadFromPrefs(Flag::NoInternetInform), ';'))
        if (const std::vector<std::string> halves = rt::Split(item, '|'); halves.size() == 2)
            from[IntUS::Parse(halves[0])] = IntUS::Parse(halves[1]);
    return from;
}

bool TellsNoInternet(int position) {
    const std::map<int, int> from = NoInternetInformDict();
    if (IsOnline() || !from.contains(position) || GameProgress::Progress() < from.at(position)) return false;
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_NoConnection, std::any(position));
    return true;
}

bool AreLoaded(Packs packs) {
    return std::ranges::all_of(packs, RemoteAssetLoaderCommon::IsAssetsLoaded);
}

bool Fetch(Packs packs) {
    RemoteAssetLoader* loader = RemoteAssetLoaderCommon::CurrentRemoteAssetLoader();
    for (const char* pack : packs) {
        RemoteAssetLoadTask* task = nullptr;
        if (loader && IsOnline() &&
            (!loader->IsExistTask(pack, task) || task->state == RemoteAssetLoadTask::State::failed))
            loader->Load(pack, Common::RemotePackType::on_demand);
    }
    return IsDownloading(packs);
}

bool IsDownloading(Packs packs) {
    RemoteAssetLoader* loader = RemoteAssetLoaderCommon::CurrentRemoteAssetLoader();
    return loader && std::ranges::any_of(packs, [loader](const char* pack) {
               RemoteAssetLoadTask* task = nullptr;
               return loader->IsExistTask(pack, task) && task->IsRunning();
           });
}

}   // namespace PZ::MapRules
