#pragma once

#include <map>
#include <optional>

#include "runtime/services/Script.h"

namespace rt {

/// Advertisements. Answers of `Load`: "loaded adapter= source= instance= latency=", "failed code="; a banner
/// also tells its "height=", and later what `Show` tells of the others. Of `Show`: "opened", "paid micros=
/// currency= precision=", "earned", "closed", "failed code=". Real services send them from a thread of their
/// own, and so does the script.
class Ads {
public:
    enum class Format { Rewarded, Interstitial, Banner, AppOpen };

    struct Request {
        std::map<std::string, std::string> extras;   // may hold ids: never recorded
        std::map<std::string, std::string> targeting;
        std::optional<int> bannerWidth, bannerPosition;
    };

    static void Start(ServiceReply reply);   // "ready" with each adapter=latency, "failed"
    static void Load(Format format, std::string_view unit, ServiceReply reply, const Request& request);
    static void Load(Format format, std::string_view unit, ServiceReply reply) {
        Load(format, unit, std::move(reply), {});
    }
    static bool CanShow(Format format, std::string_view unit);
    static void Show(Format format, std::string_view unit, ServiceReply reply);
    static void Destroy(Format format, std::string_view unit);
    static void SetBannerShown(std::string_view unit, bool isShown);
    /// Lists in the log all that the game has asked of the service. "closed", with "error=" if it failed.
    static void OpenInspector(ServiceReply reply);
    static void AdvertisingId(ServiceReply reply);   // "known id=", "failed"
};

/// Boards around the pitch that may carry an advert.
class StadiumAds {
public:
    struct Options {
        int mostRequests = 1, mostAdverts = 1;   // at one time
        bool usesOldVisibilityCheck = false;
        bool asksConsent = true;
        bool takesTaps = true;
    };
    /// Then tells of all boards: "loaded", "visible", "viewable", "clicked", "failed", "empty", and
    /// "impression currency= revenue=".
    static void Start(const Options& options, ServiceReply events);
    static void SetCamera(std::string_view name);   // the one that decides what is visible
};

}   // namespace rt
