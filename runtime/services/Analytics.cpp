/*
 * Sends events, properties and consent to three services, each with its own prefix for the
 * operation: analytics, attribution and social events. `Write` puts an event and its values into
 * one line of text, which all three share, and `ServiceScript` takes it from there. The only state
 * kept here is whether attribution was started.
 */
#include "runtime/services/Analytics.h"

#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace rt {

namespace {

// Tells that a start was asked for, not that it succeeded: it is set before the request goes out,
// also when `isAllowed` is false, and nothing here sets it back.
Static<bool> isAttributionStarted;

/// `level_end scene=12 result=won`
std::string Write(std::string_view name, std::span<const EventValue> values) {
    // Values keep the order in which the caller gives them, and a name given twice appears twice.
    // Without values the line is just the name.
    std::string text(name);
    for (const EventValue& value : values) {
        text += ' ' + value.name + '=';
        if (const auto* words = std::get_if<std::string>(&value.value))
            text += *words;
        else if (const auto* whole = std::get_if<int64_t>(&value.value))
            text += ToText(*whole);
        else
            text += ToText(std::get<double>(value.value));
    }
    return text;
}

}   // namespace

void Analytics::Event(std::string_view name, std::span<const EventValue> values) {
    ServiceScript::Ask("analytics.event", Write(name, values));
}
void Analytics::UserProperty(std::string_view name, std::string_view value) {
    ServiceScript::Ask("analytics.property", std::string(name) + "=" + std::string(value));
}
void Analytics::SetConsent(std::string_view type, bool isGranted) {
    ServiceScript::Ask("analytics.consent", std::string(type) + (isGranted ? "=granted" : "=denied"));
}
void Analytics::InstallationId(ServiceReply reply) {
    ServiceScript::Ask("analytics.id", {}, std::move(reply));
}

bool Attribution::IsStarted() {
    return *isAttributionStarted;
}
void Attribution::Start(bool isAllowed, ServiceReply reply) {
    *isAttributionStarted = true;
    ServiceScript::Ask("attribution.start", isAllowed ? "allowed" : "not-allowed", std::move(reply));
}
void Attribution::ShareData(bool isInConsentRegion, bool hasConsent) {
    // Through `int`, so that the line has digits: "region=1 consent=0" for a player in the region
    // who has not agreed.
    ServiceScript::Ask("attribution.sharing",
                       "region=" + ToText(int(isInConsentRegion)) + " consent=" + ToText(int(hasConsent)));
}
void Attribution::SetTrackerToken(std::string_view /*token*/) {
    ServiceScript::Ask("attribution.tracker", {});
}
void Attribution::DeviceId(ServiceReply reply) {
    ServiceScript::Ask("attribution.id", {}, std::move(reply));
}
void Attribution::Event(std::string_view token, std::span<const EventValue> values) {
    ServiceScript::Ask("attribution.event", Write(token, values));
}
void Attribution::Revenue(std::string_view source, double amount, std::string_view currency) {
    ServiceScript::Ask("attribution.revenue",
                       std::string(source) + " " + ToText(amount) + " " + std::string(currency));
}

void SocialEvents::Start() {
    ServiceScript::Ask("social-events.start", {});
}
bool SocialEvents::IsReady() {
    // Any answer but "yes" counts as not ready.
    return ServiceScript::AskNow("social-events.ready").result == "yes";
}
void SocialEvents::Event(std::string_view name, std::span<const EventValue> values) {
    ServiceScript::Ask("social-events.event", Write(name, values));
}
void SocialEvents::Purchase(double amount, std::string_view currency, std::span<const EventValue> values) {
    // Amount and currency stand where `Write` expects the name, so the line begins with them and
    // the values follow as for other events.
    ServiceScript::Ask("social-events.purchase", Write(ToText(amount) + " " + std::string(currency), values));
}

}   // namespace rt
