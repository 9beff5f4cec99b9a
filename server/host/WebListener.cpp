/*
 * Runs an HTTPS server on libmicrohttpd without a thread: the callbacks run inside the calls made
 * here, above all `MHD_run` in `Work`, so `callers` needs no lock. `BeginRequest` hangs an
 * `Arriving` on a new request, `Serve` feeds the body's pieces to the form parser and at the end
 * passes the request to `rules.answer`. An entry in `callers` lives from `Welcome` until the
 * library reports the connection closed. Callers who are too many or too slow have their sockets
 * shut down, and the library does the rest.
 */
#include "server/host/WebListener.h"

#include <microhttpd.h>
#include <netdb.h>
#include <sys/socket.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <utility>
#include <vector>

#include "game/protocol/ServerWord.h"
#include "runtime/core/Address.h"
#include "runtime/core/Log.h"
#include "server/host/Neighbours.h"

namespace server {

namespace {

constexpr size_t mostCallers = 64, mostCallersOfMachine = 16;
// The 32 beyond `mostCallers` leave room for newcomers while sockets that were shut down wait to
// be closed.
constexpr unsigned mostConnections = 96;   // with those that have been hung up on
constexpr unsigned longestIdle = 10;       // s
constexpr size_t mostBodyBytes = 2 << 20;
constexpr size_t mostFields = 16;

/// A request while its body arrives.
struct Arriving {
    WebRequest request;
    std::unique_ptr<MHD_PostProcessor, decltype(&MHD_destroy_post_processor)> form{
        nullptr, MHD_destroy_post_processor};
    size_t bodyBytes = 0;
    bool isAdmitted = false, isBroken = false;
};

// Puts together a value that comes in pieces. A first piece empties what stood under that name, so
// a repeated field keeps its last value, and a form field replaces one from the query. Refusing a
// form field makes `MHD_post_process` fail, which `Serve` notes as a broken form.
MHD_Result AddField(void* arriving, const char* name, std::string_view piece, bool isFirst) {
    auto& fields = static_cast<Arriving*>(arriving)->request.fields;
    if (!name || fields.size() > mostFields) return MHD_NO;
    if (isFirst) fields[name].clear();
    fields[name].append(piece);
    return MHD_YES;
}

MHD_Result TakeQuery(void* arriving, MHD_ValueKind, const char* name, const char* value) {
    return AddField(arriving, name, value ? value : "", true);
}

MHD_Result TakeForm(void* arriving, MHD_ValueKind, const char* name, const char*, const char*, const char*,
                    const char* data, uint64_t offset, size_t size) {
    return AddField(arriving, name, {data, size}, offset == 0);
}

int SocketOf(MHD_Connection* connection) {
    return MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
}

std::string AddressOf(MHD_Connection* connection) {
    const sockaddr* peer =
        MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
    char text[NI_MAXHOST] = "";
    getnameinfo(peer, peer->sa_family == AF_INET ? sizeof(sockaddr_in) : sizeof(sockaddr_in6), text,
                sizeof text, nullptr, 0, NI_NUMERICHOST);
    return text;
}

// The body is copied because `answer` dies on return, while the library sends later. Destroying
// the response gives up just this function's hold on it; the queue keeps its own.
MHD_Result Reply(MHD_Connection* connection, WebAnswer answer) {
    MHD_Response* response =
        MHD_create_response_from_buffer(answer.body.size(), answer.body.data(), MHD_RESPMEM_MUST_COPY);
    const MHD_Result result = MHD_queue_response(connection, unsigned(answer.status), response);
    MHD_destroy_response(response);
    return result;
}

std::string HeaderOf(MHD_Connection* connection, const char* name) {
    const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
    return value ? value : "";
}

MHD_Result BeginRequest(const WebListener::Rules& rules, MHD_Connection* connection, const char* path,
                        const char* method, void** kept) {
    auto* arriving = new Arriving{
        {.method = method,
         .path = path,
         .address = AddressOf(connection),
         .word = std::string(ServerWord::InHeader(HeaderOf(connection, MHD_HTTP_HEADER_AUTHORIZATION)))}};
    *kept = arriving;
    // Asked while `fields` is still empty. `*kept` is set by now, so `endRequest` frees the
    // request even if this throws.
    arriving->isAdmitted = rules.admits(arriving->request);
    const std::string length = HeaderOf(connection, MHD_HTTP_HEADER_CONTENT_LENGTH);
    // A missing length reads as 0 and passes here; `Serve` counts the bytes as they come and hangs
    // up beyond the limit. Exactly 2097152 bytes are still allowed.
    if (std::strtoull(length.c_str(), nullptr, 10) > mostBodyBytes)
        return Reply(connection, {arriving->isAdmitted ? 413 : 401});
    // Neither query nor form is read, so `answer` later sees this request without fields.
    if (!arriving->isAdmitted) return MHD_YES;
    MHD_get_connection_values(connection, MHD_GET_ARGUMENT_KIND, TakeQuery, arriving);
    // Null when the content type is no form, as with a plain GET. That matters once a body
    // arrives: then the request counts as broken.
    arriving->form.reset(MHD_create_post_processor(connection, 16384, TakeForm, arriving));
    return MHD_YES;
}

/// Called for the headers, for each piece of the body, and once more at its end.
MHD_Result Serve(void* given, MHD_Connection* connection, const char* path, const char* method, const char*,
                 const char* piece, size_t* pieceBytes, void** kept) {
    // An exception must not pass through the library's C code; MHD_NO hangs up instead.
    try {
        const auto& rules = *static_cast<const WebListener::Rules*>(given);
        auto* arriving = static_cast<Arriving*>(*kept);
        if (!arriving) return BeginRequest(rules, connection, path, method, kept);
        if (const size_t bytes = std::exchange(*pieceBytes, 0)) {
            if ((arriving->bodyBytes += bytes) > mostBodyBytes) return MHD_NO;
            if (!arriving->isAdmitted) return MHD_YES;   // he gets his answer when he has said it all
            arriving->isBroken = arriving->isBroken || !arriving->form ||
                                 MHD_post_process(arriving->form.get(), piece, bytes) != MHD_YES;
            return MHD_YES;
        }
        // Only the end of the form tells whether its last field is whole.
        if (arriving->form && MHD_destroy_post_processor(arriving->form.release()) != MHD_YES)
            arriving->isBroken = true;
        if (arriving->isBroken) return Reply(connection, {400, "no form"});
        return Reply(connection, rules.answer(arriving->request));
    } catch (const std::exception& error) {
        rt::Log::Error("server: a web request failed: {0}", error.what());
        return MHD_NO;
    }
}

}   // namespace

WebListener::WebListener(int socket, const Identity& identity, std::chrono::seconds longestRequest,
                         Rules given)
    : rules(std::move(given)), longestRequest(longestRequest) {
    // The lambdas capture nothing, since the library takes plain function pointers; the listener
    // comes as `self`. Entries are erased here alone, so a loop over `callers` may send people
    // away as it goes.
    const MHD_NotifyConnectionCallback noteConnection = [](void* self, MHD_Connection* connection, void**,
                                                           MHD_ConnectionNotificationCode what) {
        auto& listener = *static_cast<WebListener*>(self);
        what == MHD_CONNECTION_NOTIFY_CLOSED ? void(listener.callers.erase(connection))
                                             : listener.Welcome(connection);
    };
    const MHD_RequestCompletedCallback endRequest = [](void* self, MHD_Connection* connection, void** kept,
                                                       MHD_RequestTerminationCode) {
        // Also runs for requests that broke off. The null left behind makes `Serve` begin afresh
        // when the same connection brings another request.
        delete static_cast<Arriving*>(std::exchange(*kept, nullptr));
        // The time for the next request starts here, the wait for it included.
        static_cast<WebListener*>(self)->callers[connection].since = Clock::now();
    };
    // clang-format off
    daemon = MHD_start_daemon(MHD_USE_EPOLL | MHD_USE_TLS, 0, nullptr, nullptr, Serve, &rules,
        MHD_OPTION_LISTEN_SOCKET, socket,
        MHD_OPTION_HTTPS_MEM_CERT, identity.certificate.c_str(),
        MHD_OPTION_HTTPS_MEM_KEY, identity.key.c_str(),
        MHD_OPTION_HTTPS_PRIORITIES, "NORMAL:-VERS-TLS1.0:-VERS-TLS1.1",
        MHD_OPTION_CONNECTION_LIMIT, mostConnections,
        MHD_OPTION_CONNECTION_TIMEOUT, longestIdle,
        MHD_OPTION_NOTIFY_CONNECTION, noteConnection, this,
        MHD_OPTION_NOTIFY_COMPLETED, endRequest, this,
        MHD_OPTION_END);
    // clang-format on
    if (!daemon) throw rt::Error("the web side does not start: do certificate and key belong together?");
}

// Stopping closes the open connections and so calls the two callbacks above, which need `callers`:
// it must happen before the members go.
WebListener::~WebListener() {
    MHD_stop_daemon(daemon);
}

int WebListener::Descriptor() const {
    return MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd;
}

/// Whoever has come takes the place of the oldest caller from his own machine when that has enough, else from
/// the most crowded one: bytes that trickle in keep nobody else out.
void WebListener::Welcome(MHD_Connection* newest) {
    const std::string address = AddressOf(newest);
    const std::string& machine = callers[newest].machine = MachineAt(address);
    callers[newest].since = Clock::now();
    std::map<std::string_view, std::vector<MHD_Connection*>> crowds;
    size_t all = 0;
    // One sent away already stays out of the count, or he would be picked again as the oldest and
    // nobody would make room.
    for (const auto& [connection, caller] : callers)
        if (!caller.isSentAway) crowds[caller.machine].push_back(connection), ++all;
    const auto size = [](const auto& crowd) { return crowd.second.size(); };
    // The newest is counted too: the 17th from one machine pushes out that machine's oldest. This
    // machine itself is spared that limit, but not the one for all.
    const bool isTooMany = crowds[machine].size() > mostCallersOfMachine && !rt::IsThisMachine(address);
    if (!isTooMany && all <= mostCallers) return;
    const auto& crowd = isTooMany ? crowds[machine] : std::ranges::max_element(crowds, {}, size)->second;
    SendAway(*std::ranges::min_element(crowd, {}, [this](auto* one) { return callers[one].since; }));
}

void WebListener::SendAway(MHD_Connection* caller) {
    callers[caller].isSentAway = true;
    // Not closed, for the library owns the descriptor: it notices the end when it runs, closes the
    // connection and has the entry erased.
    shutdown(SocketOf(caller), SHUT_RDWR);
}

/// The library minds only silence: a byte now and then would hold a connection for ever.
void WebListener::EndLongRequests() {
    const Clock::time_point latest = Clock::now() - longestRequest;
    for (const auto& [connection, caller] : callers)
        if (caller.since < latest) SendAway(connection);
}

bool WebListener::Work() {
    // Before the run, so that it already finds the sockets just shut down.
    EndLongRequests();
    MHD_run(daemon);
    MHD_UNSIGNED_LONG_LONG wait = 0;
    // Work may wait inside the library, such as bytes that TLS has decrypted already, and the
    // descriptor does not show that.
    return MHD_get_timeout(daemon, &wait) == MHD_YES && wait == 0;
}

}   // namespace server
