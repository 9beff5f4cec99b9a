/*
 * Looks up time and place and sends simple web requests, as routines that wait for their answer
 * without blocking. With a server of its own the game asks that one, otherwise the services of the
 * device. The time also falls back to the device when the server fails, but the place does not.
 * Requests to the server pass through `AskServer`, which completes and limits them and reports
 * trouble; `Ask` does the sending for these and for outside addresses.
 */
#include "game/net/web/WebServices.h"

#include <nlohmann/json.hpp>
#include <optional>

#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerTrouble.h"
#include "runtime/core/Locked.h"
#include "runtime/core/Text.h"
#include "runtime/services/Phone.h"
#include "runtime/web/Client.h"

namespace Common::Util {

namespace {

constexpr size_t longestServerAnswer = 4 << 20;
constexpr int64_t latestSecond = INT32_MAX;   // saves keep times in 32 bits
constexpr double longestWaitForTime = 5;      // s

// `answer` must stay alive until the routine ends. The callers here keep it in their own frame and
// await the routine.
rt::Routine Ask(rt::WebRequest request, rt::WebAnswer* answer) {
    const auto call = rt::WebClient::Send(std::move(request));
    co_await rt::Until([waiting = call.get()] { return waiting->IsDone(); });
    *answer = call->Answer();
}

rt::WebRequest Get(std::string address) {
    return {.address = std::move(address)};
}

/// A service of the device answers on a thread of its own.
rt::Routine AskDevice(void (*service)(rt::ServiceReply), rt::ServiceAnswer* answer) {
    // Shared, so that a late reply still finds its place when the routine is gone, and locked,
    // because the reply is written on another thread.
    const auto told = std::make_shared<rt::Locked<std::optional<rt::ServiceAnswer>>>();
    service([told](const rt::ServiceAnswer& given) { *told->Lock() = given; });
    co_await rt::Until([waiting = told.get()] { return waiting->Lock()->has_value(); });
    *answer = **told->Lock();
}

std::vector<std::string> CityIn(const nlohmann::json& place) {
    std::vector<std::string> city;
    for (const char* key : {"country", "city", "latitude", "longitude", "country_iso_code"}) {
        // Stops at the first gap, so that each position keeps its meaning: without a latitude the
        // list ends after country and city, even if a longitude is there.
        if (!place.contains(key) || !place[key].is_primitive() || place[key].is_null()) break;
        city.push_back(place[key].is_string() ? place[key].get<std::string>() : place[key].dump());
    }
    return city;
}

rt::Routine GetCity(rt::Delegate<std::vector<std::string>> OnGetResult, bool getIso) {
    nlohmann::json place;
    if (ServerAddress::Current()) {
        const rt::WebRequest request = Get(getIso ? "/geoip/iso" : "/geoip");
        rt::WebAnswer answer;
        co_await AskServer(request, &answer);
        // With exceptions turned off, a malformed body gives a discarded value. `CityIn` finds no
        // key in it and returns an empty list.
        if (answer.IsOk()) place = nlohmann::json::parse(answer.body, nullptr, false);
    } else {
        rt::ServiceAnswer answer;
        co_await AskDevice(rt::TimeAndPlace::Place, &answer);
        for (const auto& [key, value] : answer.values) place[key] = value;
    }
    const std::vector<std::string> city = CityIn(place);
    // The country's code may be missing, the first four may not. With fewer the callback is never
    // called, so nobody should wait for it.
    if (city.size() >= 4) OnGetResult(city);
}

/// 0 for anything that is no time.
int64_t SecondIn(const std::string& told) {
    int64_t utc = 0;
    // 2147483647 passes and 2147483648 gives 0, as do negative numbers and text that does not
    // parse.
    return rt::TryParse(told, utc) && utc > 0 && utc <= latestSecond ? utc : 0;
}

/// A friend's server that is off takes nothing from a career: then the device's clock counts.
rt::Routine GetTime(rt::Delegate<std::chrono::sys_seconds> OnGetResult) {
    int64_t utc = 0;
    if (ServerAddress::Current()) {
        rt::WebRequest request = Get("/time");
        request.seconds = longestWaitForTime;
        rt::WebAnswer answer;
        co_await AskServer(request, &answer);
        if (answer.IsOk()) utc = SecondIn(answer.body);
    }
    // 0 stands for no server, a failed request and an unusable body alike.
    if (utc == 0) {
        rt::ServiceAnswer answer;
        co_await AskDevice(rt::TimeAndPlace::Time, &answer);
        utc = SecondIn(answer.Text("utc"));
    }
    // Called even with 0, because `Lookups::RequestNetworkTime` waits for this call before it can
    // try again.
    OnGetResult(std::chrono::sys_seconds(std::chrono::seconds(utc)));
}

}   // namespace

// The request brings only a path: "/time" becomes the server's origin followed by "/time". Its
// limits for redirects and size are overwritten here, while a time limit set by the caller stays.
rt::Routine AskServer(rt::WebRequest request, rt::WebAnswer* answer) {
    const ServerAddress* server = ServerAddress::Current();
    if (!server) {
        // Callers see this like any failed request, but it is not reported as server trouble.
        answer->error = "this game has no server";
        co_return;
    }
    request.address.insert(0, rt::WebClient::Origin("https", server->host, server->webPort));
    request.redirects = 0;   // the forms hold secrets
    ServerAddress::AddWord(request);
    request.mostBytes = longestServerAnswer;
    co_await Ask(request, answer);
    // These lines only report. The caller still has to check the answer.
    if (!answer->error.empty()) ServerTrouble::NoteWeb(answer->error);
    if (answer->status == 401) ServerTrouble::HasNotInvited();
}

void TryGetCity(rt::Delegate<std::vector<std::string>> OnGetResult, bool getIso) {
    rt::StartRoutine(GetCity(std::move(OnGetResult), getIso));
}

void TryGetTime(rt::Delegate<std::chrono::sys_seconds> OnGetResult) {
    rt::StartRoutine(GetTime(std::move(OnGetResult)));
}

rt::Routine AccessUrl(std::string url) {
    const rt::WebRequest request = Get(url);
    rt::WebAnswer ignored;
    // The answer is awaited and then dropped, so a failure does not show.
    co_await Ask(request, &ignored);
}

rt::Routine AccessRedirectUrl(std::string url, rt::Delegate<std::string> onSuccess) {
    rt::WebRequest request = Get(url);
    // The redirect itself is the wanted result. Following it would replace the 302, whose location
    // goes to `onSuccess`, with the answer of the next address. Any other status calls nobody.
    request.redirects = 0;
    request.headers.emplace_back("User-Agent",
                                 "Mozilla/5.0 (Android 7.1.1; Mobile; rv:68.0) Gecko/68.0 Firefox/68.0");
    rt::WebAnswer answer;
    co_await Ask(request, &answer);
    if (answer.status == 302 && !answer.Header("location").empty()) onSuccess(answer.Header("location"));
}

void Client_DownloadStringCompleted_AdUnit(const rt::WebAnswer& answer,
                                           const rt::Delegate<std::string>& callback) {
    if (answer.IsOk() && !answer.body.empty()) callback(answer.body);
}

}   // namespace Common::Util
