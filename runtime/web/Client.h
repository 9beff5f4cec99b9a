#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "runtime/core/Delegate.h"

namespace rt {

struct FormField {
    std::string name;
    std::string value;
    std::string
        fileName;   // set: a file of this name with `value` as its bytes; the form is sent as multipart
};

struct WebRequest {
    std::string address;
    std::vector<std::pair<std::string, std::string>> headers;

    /// Any field makes it a POST: URL-encoded, or multipart when a field is a file.
    std::vector<FormField> form;
    /// Set: PUT, streamed from this file.
    std::string putFile;

    int redirects = 5;              // 0 gives the 302 itself; its address is in `WebAnswer::redirect`
    double seconds = 30;            // for the whole request, name look-up and body included
    size_t mostBytes = 64u << 20;   // a longer answer fails
};

struct WebAnswer {
    int status = 0;      // 0 when there was no answer at all
    std::string error;   // empty when the whole answer arrived, whatever its status
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;   // names in lower case
    std::string redirect;

    bool IsOk() const { return error.empty() && status >= 200 && status < 300; }
    std::string Header(std::string_view lowerCaseName) const;
};

/// A request on its way.
class WebCall {
public:
    bool IsDone() const { return isDone; }
    const WebAnswer& Answer() const { return answer; }   // once done
    void Cancel() { isCancelled = true; }                // no answer will come

private:
    friend class WebThread;
    friend class WebClient;
    void Finish(WebAnswer given);

    Delegate<WebAnswer> reply;
    WebAnswer answer;
    bool isDone = false;
    bool isCancelled = false;
};

/// HTTP and HTTPS. Certificates are always checked (chain, date, host), with one exception: for a pinned host
/// the SHA-256 of the certificate's raw bytes alone decides.
class WebClient {
public:
    /// Never blocks. Exactly one answer comes, in a later frame, on the main thread:
    ///
    ///     rt::WebClient::Send({.address = url}, {this, &Win_Ranking::Show});
    ///     const auto call = rt::WebClient::Send({.address = url});   // in a routine
    ///     co_await rt::Until([&] { return call->IsDone(); });
    static std::shared_ptr<WebCall> Send(WebRequest request, Delegate<WebAnswer> reply = {});

    /// `sha256` in hexadecimal, 64 digits; empty removes the pin.
    static void Pin(std::string_view host, std::string_view sha256);

    /// "https://example.org:1236"; `host` may be an IPv6 address.
    static std::string Origin(std::string_view scheme, std::string_view host, int port);

    /// Tests and tools put something else in the network's place: it calls `done` once, in a later frame.
    /// Lasts until the game ends.
    using Carrier = std::function<void(WebRequest request, std::function<void(WebAnswer)> done)>;
    static void SendWith(Carrier carrier);
};

}   // namespace rt
