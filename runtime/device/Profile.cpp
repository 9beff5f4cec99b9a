/*
 * Gathers what is known about the device: the defaults, over them the system's answers, and last
 * `device.json`, which may overrule them. That happens in the constructor of `Current`; the
 * network is asked anew on each call unless the profile fixes it, and the device id lives in the
 * protected store.
 */
#include "runtime/device/Profile.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Json.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace rt {

namespace {

constexpr const char* gameVersion = "1.0.0";

/// "pt_BR.UTF-8" -> "pt-BR"; "C" and nothing -> "en".
std::string LanguageOfSystem() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* set = std::getenv(variable);
        // An empty variable counts as unset, but the first filled one decides: LC_ALL=C gives "en"
        // whatever LANG says.
        if (!set || !*set) continue;
        std::string tag = set;
        // Cuts off the encoding or variant, as in "de_DE@euro"; without either, the position is
        // npos and the minimum keeps the full length.
        tag.resize(std::min(tag.find_first_of(".@"), tag.size()));
        std::replace(tag.begin(), tag.end(), '_', '-');
        return tag == "C" || tag == "POSIX" || tag.empty() ? "en" : tag;
    }
    return "en";
}

// The highest frequency comes first, in kHz, so 3600000 gives 3600. Without it the first "cpu MHz"
// line stands in, where atoi drops the fraction; 0 means unknown.
int MegahertzOfSystem() {
    std::ifstream frequency("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
    if (int kilohertz = 0; frequency >> kilohertz) return kilohertz / 1000;
    std::ifstream info("/proc/cpuinfo");
    for (std::string line; std::getline(info, line);)
        if (line.starts_with("cpu MHz")) return std::atoi(line.c_str() + line.find(':') + 1);
    return 0;
}

Profile AskSystem() {
    Profile profile;
    profile.cores = static_cast<int>(std::thread::hardware_concurrency());
    profile.megahertz = MegahertzOfSystem();
    profile.model = "Linux desktop";
    profile.languageTag = LanguageOfSystem();
    profile.languageName = profile.languageTag.substr(0, profile.languageTag.find('-'));
    profile.appVersion = gameVersion;
    return profile;
}

struct Current : Profile {
    Current() : Profile(AskSystem()) {
        const std::string path = Folders::Config() + "/device.json";
        const auto text = Files::Read(path);
        if (!text) return;
        try {
            FromJson(*text, static_cast<Profile&>(*this), path);
        } catch (const DataError& error) {
            Log::Error("{0}", error.what());
        }
    }
};
Static<Current> current;

}   // namespace

// The screen size, the GPU name and the texture abilities are not among the saved fields: the
// window and the graphics driver supply them.
void Profile::Describe(Fields<Profile>& saved) {
    saved("isMobile", &Profile::isMobile);
    saved("platform", &Profile::platform);
    saved("systemLevel", &Profile::systemLevel);
    saved("memoryMB", &Profile::memoryMB);
    saved("dpi", &Profile::dpi);
    saved("cutOutHeight", &Profile::cutOutHeight);
    saved("cores", &Profile::cores);
    saved("megahertz", &Profile::megahertz);
    saved("model", &Profile::model);
    saved("deviceName", &Profile::deviceName);
    saved("canVibrate", &Profile::canVibrate);
    saved("languageName", &Profile::languageName);
    saved("languageTag", &Profile::languageTag);
    saved("appVersion", &Profile::appVersion);
    saved("network", &Profile::network);
}

// One interface that is up, has an IP address and is not the loopback is enough for Local. Mobile
// comes only from a fixed value, and a failed query counts as Local.
Profile::Network Profile::NetworkNow() {
    const Network fixed = Current().network;
    if (fixed != Network::AsSystem) return fixed;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return Network::Local;
    bool isConnected = false;
    for (const ifaddrs* each = interfaces; each; each = each->ifa_next)
        isConnected |= each->ifa_addr &&
                       (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6) &&
                       (each->ifa_flags & IFF_UP) && !(each->ifa_flags & IFF_LOOPBACK);
    freeifaddrs(interfaces);
    return isConnected ? Network::Local : Network::None;
}

Profile& Profile::Current() {
    return *current;
}

std::string Profile::DeviceId() {
    std::string id = ProtectedStore::Get("device_id");
    // Saved as soon as it is made, so that later calls find the same id.
    if (id.empty()) {
        id = ToHex(SecretBytes(16));
        ProtectedStore::Set("device_id", id);
    }
    return id;
}

}   // namespace rt
