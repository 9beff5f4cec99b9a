#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "runtime/services/Ads.h"

namespace Assets::Scripts::Ads {

/// One video or interstitial that the service has ready. It can be shown once.
class LoadedAd {
public:
    LoadedAd(rt::Ads::Format format, std::string unit, rt::ServiceAnswer response)
        : response(std::move(response)), format(format), unit(std::move(unit)) {}

    bool CanShow() const { return !isUsed && rt::Ads::CanShow(format, unit); }
    void Show(rt::ServiceReply events);
    void Destroy();

    std::string AdapterClassName() const { return response.Text("adapter"); }
    std::string AdSourceName() const { return response.Text("source"); }

    const rt::ServiceAnswer response;   // to its request
    bool hasEnded = false;              // closed or failed; the service may say so twice

private:
    rt::Ads::Format format;
    std::string unit;
    bool isUsed = false;
};
using AdPtr = std::shared_ptr<LoadedAd>;

/// Keeps a few adverts of each unit ready, and replaces those that are taken.
class AdPreloader {
public:
    using Told = std::function<void(const std::string& unit, bool hasLoaded)>;

    explicit AdPreloader(rt::Ads::Format format) : format(format) {}

    void Start(const std::string& unit, rt::Ads::Request request, int bufferSize, Told told);
    bool IsAdAvailable(const std::string& unit) const;
    AdPtr DequeueAd(const std::string& unit);   // may be none

private:
    struct Buffer {
        rt::Ads::Request request;
        size_t size = 0;
        Told told;
        std::deque<AdPtr> ready;
        bool isLoading = false;
    };
    void Fill(const std::string& unit);
    void Take(const std::string& unit, const rt::ServiceAnswer& answer);

    rt::Ads::Format format;
    std::map<std::string, Buffer> buffers;
};

}   // namespace Assets::Scripts::Ads
