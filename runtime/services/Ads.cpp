/*
 * Turns what the game asks about adverts into a named operation with one line of details, and
 * hands both to `ServiceScript`. Answers come through the reply that is passed along; `CanShow`
 * alone asks for one at once. Nothing is remembered here between calls.
 */
#include "runtime/services/Ads.h"

#include "runtime/core/Format.h"
#include "runtime/core/Log.h"

namespace rt {

namespace {

// `AppOpen` with "load" gives "ads.appopen.load". The names follow the order of `Ads::Format`; a
// new value needs its name at the same place, or the index leaves the array.
std::string OperationOf(Ads::Format format, const char* what) {
    constexpr const char* names[] = {"rewarded", "interstitial", "banner", "appopen"};
    return std::string("ads.") + names[static_cast<int>(format)] + "." + what;
}

}   // namespace

void Ads::Start(ServiceReply reply) {
    ServiceScript::Ask("ads.start", {}, std::move(reply));
}
void Ads::Load(Format format, std::string_view unit, ServiceReply reply, const Request& request) {
    std::string details(unit);
    // Targeting comes sorted by key, as the map holds it: "unit age=3 level=7 width=320". The
    // extras are left out on purpose of the record.
    for (const auto& [key, value] : request.targeting) details += " " + key + "=" + value;
    if (request.bannerWidth) details += " width=" + std::to_string(*request.bannerWidth);
    if (request.bannerPosition) details += " position=" + std::to_string(*request.bannerPosition);
    ServiceScript::Ask(OperationOf(format, "load"), details, std::move(reply));
}
bool Ads::CanShow(Format format, std::string_view unit) {
    return ServiceScript::AskNow(OperationOf(format, "can-show"), unit).result == "yes";
}
void Ads::Show(Format format, std::string_view unit, ServiceReply reply) {
    ServiceScript::Ask(OperationOf(format, "show"), unit, std::move(reply));
}
void Ads::Destroy(Format format, std::string_view unit) {
    ServiceScript::Ask(OperationOf(format, "destroy"), unit);
}
void Ads::SetBannerShown(std::string_view unit, bool isShown) {
    ServiceScript::Ask(OperationOf(Format::Banner, isShown ? "show" : "hide"), unit);
}
void Ads::OpenInspector(ServiceReply reply) {
    // Runs before the request below, so that one is not yet in the list it prints.
    for (const auto& [operation, details] : ServiceScript::Calls())
        if (operation.starts_with("ads.") || operation.starts_with("stadium-ads."))
            Log::Info("advert inspector: {0} {1}", operation, details);
    ServiceScript::Ask("ads.inspector", {}, std::move(reply));
}
void Ads::AdvertisingId(ServiceReply reply) {
    ServiceScript::Ask("ads.id", {}, std::move(reply));
}

void StadiumAds::Start(const Options& options, ServiceReply events) {
    // `Format` is the text function here; inside `Ads` the same name means the enum.
    ServiceScript::Ask(
        "stadium-ads.start",
        Format("requests={0} adverts={1} old-check={2} consent={3} taps={4}", options.mostRequests,
               options.mostAdverts, options.usesOldVisibilityCheck, options.asksConsent, options.takesTaps),
        std::move(events));
}
void StadiumAds::SetCamera(std::string_view name) {
    ServiceScript::Ask("stadium-ads.camera", name);
}

}   // namespace rt
