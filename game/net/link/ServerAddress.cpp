/*
 * Holds the one server address in use and derives from it what that server gets to see of the
 * device. `Read` only turns a file into a checked address; `Use` puts an address into force, and
 * the login, the fingerprint and the web requests follow it from then on. A named server gets
 * secrets derived with its pin, and its word besides.
 */
#include "game/net/link/ServerAddress.h"

#include <nlohmann/json.hpp>

#include "game/protocol/ServerSecret.h"
#include "game/protocol/ServerWord.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Address.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/web/Client.h"

namespace {
rt::Static<std::optional<ServerAddress>> addressInUse;
}

const ServerAddress* ServerAddress::Current() {
    return *addressInUse ? &**addressInUse : nullptr;
}

std::string ServerAddress::SecretForIt(std::string_view secret) {
    const ServerAddress* server = Current();
    if (!server || !server->isNamed) return std::string(secret);
    // Lower case first, so that the same secret in other letters gives the same hash.
    return ServerSecret::For(server->pin, rt::Sha256Hex(rt::ToLower(secret)));
}

std::string ServerAddress::Fingerprint() {
    // The hash keeps the value used for logging in out of the result; 32 of its 64 hex digits
    // remain.
    return rt::Sha256Hex(SecretForIt(rt::Profile::DeviceId())).substr(0, 32);
}

std::string ServerAddress::LoginId() {
    const std::string device = SecretForIt(rt::Profile::DeviceId());
    return Current() && Current()->isNamed ? device + Current()->word : device;
}

void ServerAddress::AddWord(rt::WebRequest& request) {
    // The slash that ends the compared prefix matters: without it, port 1236 would also match an
    // address with port 12361.
    const ServerAddress* server = Current();
    if (!server || !server->isNamed || server->word.empty() ||
        !request.address.starts_with(rt::WebClient::Origin("https", server->host, server->webPort) + "/"))
        return;
    // A redirect that was followed could carry the header to another host.
    request.redirects = 0;
    request.headers.emplace_back("Authorization", ServerWord::Header(server->word));
}

void ServerAddress::Use(ServerAddress address) {
    if (!address.pin.empty()) rt::WebClient::Pin(address.host, address.pin);
    // Else a machine without a network would refuse its own server.
    rt::Profile& device = rt::Profile::Current();
    // Changes only a profile that follows the system; a network state set on purpose stays.
    if (rt::IsThisMachine(address.host) && device.network == rt::Profile::Network::AsSystem)
        device.network = rt::Profile::Network::Local;
    *addressInUse = std::move(address);
}

std::optional<ServerAddress> ServerAddress::Read(const std::string& path) {
    if (!rt::Files::Exists(path)) return std::nullopt;
    ServerAddress address;
    try {
        // A file that cannot be read counts as empty text, which fails to parse and so ends as a
        // `DataError` too.
        const auto file = nlohmann::json::parse(rt::Files::Read(path).value_or(""));
        // Only `host` is demanded here. A missing pin becomes empty and is turned down by the
        // check for 64 hex digits below, while missing ports keep their defaults.
        address = {rt::ToLower(file.at("host").get<std::string>()),
                   file.value("port", address.port),
                   file.value("webPort", address.webPort),
                   rt::ToLower(file.value("pin", "")),
                   true,
                   rt::ToLower(file.value("word", ""))};
    } catch (const nlohmann::json::parse_error& error) {   // its words repeat the file's, and one is secret
        throw rt::DataError(path, rt::Format("no line of a server, from byte {0} on", error.byte));
    } catch (const nlohmann::json::exception& error) {
        // Reached for a missing host or a value of the wrong type. `parse_error` derives from this
        // exception, so its handler has to stand first.
        throw rt::DataError(path, error.what());
    }
    if (!rt::Regex(R"(^[a-z0-9._:-]+$)").Matches(address.host)) throw rt::DataError(path, "no host");
    if (!rt::Regex(R"(^[0-9a-f]{64}$)").Matches(address.pin)) throw rt::DataError(path, "no pin");
    if (!address.word.empty() && !ServerWord::IsOne(address.word)) throw rt::DataError(path, "no whole word");
    for (const int port : {address.port, address.webPort})
        if (port < 1 || port > 65535) throw rt::DataError(path, "no port");
    return address;
}
