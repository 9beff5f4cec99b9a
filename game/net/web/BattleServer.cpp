/*
 * Sends a camp-score request to one host and, when that fails, to a second one if there is one.
 * `Send` takes the order from `HostOrder`, lets `Build` make a request for each try and gives the
 * first good answer to the caller. The host that answered is remembered in `campService`, which
 * makes it the first choice of the next request.
 */
#include "game/net/web/BattleServer.h"

#include <optional>

#include "game/net/link/ServerAddress.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace PZ::BattleServer {

namespace {

struct CampService {
    std::optional<Hosts> hosts;
    std::string lastOk;
};
rt::Static<CampService> campService;

Hosts CampHosts() {
    if (campService->hosts) return *campService->hosts;
    const ServerAddress* server = ServerAddress::Current();
    // The same name twice tells `Send` that there is no second host; two empty ones tell it that
    // there is no server.
    const std::string own = server ? rt::WebClient::Origin("https", server->host, server->webPort) : "";
    return {own, own};
}

}   // namespace

void UseHosts(Hosts hosts) {
    campService->hosts = std::move(hosts);
}

std::array<std::string, 2> HostOrder() {
    const auto [NewHost, OldHost] = CampHosts();
    // A remembered host that is neither of the two, as can happen after `UseHosts`, leaves the new
    // one first.
    if (campService->lastOk == OldHost) return {OldHost, NewHost};
    return {NewHost, OldHost};
}

rt::WebRequest Build(std::string url, const Utils::CampRequest& asked) {
    // No redirect: it would lead past the pin, with the device's id in the form.
    rt::WebRequest request{.address = std::move(url), .redirects = 0, .seconds = 15, .mostBytes = 1 << 20};
    for (const auto& [name, value] : asked.form) request.form.push_back({name, value});
    ServerAddress::AddWord(request);
    return request;
}

// `asked` is taken by value because the routine can outlive the caller's arguments.
rt::Routine Send(Utils::CampRequest asked) {
    const std::array<std::string, 2> hosts = HostOrder();
    if (hosts[0].empty()) co_return;
    for (const std::string& host : hosts) {
        const auto call = rt::WebClient::Send(Build(host + asked.path, asked));
        // `call` stays in the routine's frame during the wait, so the bare pointer remains valid.
        co_await rt::Until([waiting = call.get()] { return waiting->IsDone(); });
        const rt::WebAnswer& answer = call->Answer();
        if (answer.IsOk()) {
            campService->lastOk = host;
            asked.onOk(answer.body);
            co_return;
        }
        rt::Log::Warning("[BattleApi] {0}{1} failed: {2}", host, asked.path,
                         answer.error.empty() ? rt::Format("HTTP {0}", answer.status) : answer.error);
        if (hosts[0] == hosts[1]) break;   // a score that has arrived too late would count twice
    }
    rt::Log::Error("[BattleApi] both hosts failed: {0}", asked.path);
}

}   // namespace PZ::BattleServer
