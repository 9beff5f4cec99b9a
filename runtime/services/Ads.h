#pragma once

#include "runtime/services/Script.h"

namespace rt {

/// Advertisements. Answers of `Load`: "loaded", "failed code=".
/// Of `Show`: "opened", "paid micros= currency= precision=", "earned", "closed", "failed code=". Real
/// services send them from a thread of their own, and so does the script.
class Ads {
public:
    enum class Format { Rewarded, Interstitial, Banner, AppOpen };

    static void Start(ServiceReply reply);   // "ready", "failed"
    static void Load(Format format, std::string_view unit, ServiceReply reply);
    static bool CanShow(Format format, std::string_view unit);
    static void Show(Format format, std::string_view unit, ServiceReply reply);
    static void Destroy(Format format, std::string_view unit);
};

/// Boards around the pitch that may carry an advert.
class StadiumAds {
public:
    /// "advert picture=", "none", "opened", "closed", ...; on "none" the board keeps its own picture.
    static void Fill(std::string_view board, ServiceReply reply);
    static void Release(std::string_view board);
};

}   // namespace rt
