/*
 * Loads adverts ahead of need, one at a time for each unit. `Fill` asks the service, `Take` stores
 * the answer on the main thread and calls `Fill` again, until the buffer is full; `DequeueAd` sets
 * this going again. The callbacks hold `this`, so a preloader must outlive its loads and retries.
 */
#include "game/shop/ads/LoadedAd.h"

#include <algorithm>

#include "game/foundation/MonoHelper.h"

namespace Assets::Scripts::Ads {

using Common::MonoHelper;

void LoadedAd::Show(rt::ServiceReply events) {
    isUsed = true;
    rt::Ads::Show(format, unit, std::move(events));
}

void LoadedAd::Destroy() {
    isUsed = true;
    rt::Ads::Destroy(format, unit);
}

void AdPreloader::Start(const std::string& unit, rt::Ads::Request request, int bufferSize, Told told) {
    Buffer& buffer = buffers[unit];
    buffer.request = std::move(request);
    // A size of 0 becomes 1, and 40 becomes 16.
    buffer.size = static_cast<size_t>(std::clamp(bufferSize, 1, 16));
    buffer.told = std::move(told);
    Fill(unit);
}

bool AdPreloader::IsAdAvailable(const std::string& unit) const {
    return buffers.contains(unit) && !buffers.at(unit).ready.empty();
}

AdPtr AdPreloader::DequeueAd(const std::string& unit) {
    // Also keeps `[]` below from creating a buffer for a unit that was not started.
    if (!IsAdAvailable(unit)) return nullptr;
    const AdPtr ad = buffers[unit].ready.front();
    buffers[unit].ready.pop_front();
    Fill(unit);
    return ad;
}

void AdPreloader::Fill(const std::string& unit) {
    Buffer& buffer = buffers[unit];
    if (buffer.isLoading || buffer.ready.size() >= buffer.size) return;
    buffer.isLoading = true;
    const auto answered = [this, unit](const rt::ServiceAnswer& answer) {
        MonoHelper::AddTaskToMainThread([this, unit, answer] { Take(unit, answer); });
    };
    rt::Ads::Load(format, unit, answered, buffer.request);
}

void AdPreloader::Take(const std::string& unit, const rt::ServiceAnswer& answer) {
    constexpr float retrySeconds = 30;
    Buffer& buffer = buffers[unit];
    buffer.isLoading = false;
    const bool hasLoaded = answer.result == "loaded";
    if (hasLoaded) buffer.ready.push_back(std::make_shared<LoadedAd>(format, unit, answer));
    // Runs after the push, so the listener can already find the new advert. It must not be an
    // empty function, which would throw.
    buffer.told(unit, hasLoaded);
    if (hasLoaded) return Fill(unit);
    MonoHelper::StartCoroutine(
        MonoHelper::delayAction(retrySeconds, {nullptr, [this, unit] { Fill(unit); }}));
}

}   // namespace Assets::Scripts::Ads
