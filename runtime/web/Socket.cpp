/*
 * Gives a plain or TLS byte stream whose calls do not wait for the network. Each TcpSocket has a
 * thread that connects through curl and then moves bytes between the connection and the buffers in
 * Shared. Callers work on Shared under its lock and wake the thread when it has something new to
 * do. Exchange starts only after Connect has succeeded; a broken connection goes through End,
 * which sets the final state. OpenWith puts another kind of socket in the place of TcpSocket.
 */
#include "runtime/web/Socket.h"

#include <sys/socket.h>

#include <thread>
#include <utility>

#include "runtime/core/Format.h"
#include "runtime/core/Locked.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/web/Transfer.h"

namespace rt {

namespace {

constexpr size_t mostUnreadBytes = 1 << 20;   // then the peer has to wait
constexpr size_t mostUnsentBytes = 4 << 20;   // then the peer counts as gone
constexpr long longestConnect = 15;           // s

Socket::Fault FaultOf(CURLcode result) {
    if (result == CURLE_PEER_FAILED_VERIFICATION) return Socket::Fault::OtherCertificate;
    // These errors come once something at the other end has been reached, but without a working
    // TLS connection. A refused connection or a time-out gives NoAnswer.
    const bool hasAnswered =
        result == CURLE_SSL_CONNECT_ERROR || result == CURLE_RECV_ERROR || result == CURLE_SEND_ERROR;
    return hasAnswered ? Socket::Fault::NoTls : Socket::Fault::NoAnswer;
}

/// A thread of its own. curl looks the name up without blocking it, and brings the web's check of
/// certificates.
class TcpSocket : public Socket {
public:
    explicit TcpSocket(Peer peer)
        : peer(std::move(peer)),
          multi(curl_multi_init()),
          easy(curl_easy_init()),
          thread([this](std::stop_token stop) { Run(stop); }) {}
    ~TcpSocket() override {
        thread.request_stop();
        curl_multi_wakeup(multi);
        // The thread uses multi and frees easy itself, so it must have ended before multi goes.
        thread.join();
        curl_multi_cleanup(multi);
    }

    State Now() const override { return shared.Lock()->state; }
    std::string Error() const override { return shared.Lock()->error; }
    Fault FaultAtOpening() const override { return shared.Lock()->fault; }
    std::string Read() override {
        std::string bytes = std::exchange(shared.Lock()->unread, {});
        // Only a full buffer makes the thread stop listening for input; below that it needs no
        // waking.
        if (bytes.size() >= mostUnreadBytes) curl_multi_wakeup(multi);
        return bytes;
    }
    void Write(std::string_view bytes) override {
        shared.Lock()->unsent.append(bytes);
        curl_multi_wakeup(multi);
    }
    void CloseSending() override {
        shared.Lock()->isClosing = true;
        curl_multi_wakeup(multi);
    }

private:
    struct Shared {
        State state = State::Connecting;
        Fault fault = Fault::NoAnswer;
        std::string error;
        std::string unread, unsent;
        bool isClosing = false;
    };

    void Run(const std::stop_token& stop) {
        if (Connect(stop)) Exchange(stop);
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
    }

    bool Connect(const std::stop_token& stop) {
        const std::string address = WebClient::Origin(peer.usesTls ? "https" : "http", peer.host, peer.port);
        curl_easy_setopt(easy, CURLOPT_URL, address.c_str());
        // curl only connects, with TLS if asked; after that the bytes go through curl_easy_send
        // and curl_easy_recv.
        curl_easy_setopt(easy, CURLOPT_CONNECT_ONLY, 1L);
        curl_easy_setopt(easy, CURLOPT_PROXY, "");
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        // Ending does not wait for a name look-up that is still going on.
        curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
        curl_easy_setopt(easy, CURLOPT_SSL_ENABLE_ALPN, 0L);
        curl_easy_setopt(easy, CURLOPT_TCP_NODELAY, long(peer.noDelay));
        curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, longestConnect);
        peer.pin = ToLower(peer.pin);
        if (peer.usesTls && !peer.pin.empty()) TrustOnly(easy, peer.pin);
        curl_multi_add_handle(multi, easy);
        while (!stop.stop_requested()) {
            int left = 0;
            curl_multi_perform(multi, &left);
            if (const CURLMsg* done = curl_multi_info_read(multi, &left)) {
                if (done->data.result != CURLE_OK) {
                    // Set before the state, so that whoever sees Failed can rely on the fault.
                    shared.Lock()->fault = FaultOf(done->data.result);
                    return End(State::Failed, curl_easy_strerror(done->data.result));
                }
                // For waiting and for shutdown; it remains curl's to close.
                curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &descriptor);
                shared.Lock()->state = State::Open;
                return true;
            }
            curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
        return false;
    }

    void Exchange(const std::stop_token& stop) {
        for (;;) {
            const bool isLast = stop.stop_requested();   // what was written before still gets its chance
            if (!Send() || isLast || !Receive()) return;
            // With unread full, input is left in the system's buffers, which slows the peer. Room
            // to write is waited for only with bytes left over: an idle connection is nearly
            // always writable, and the poll would return at once.
            const int events = (HasRoom() ? CURL_WAIT_POLLIN : 0) | (sending.empty() ? 0 : CURL_WAIT_POLLOUT);
            curl_waitfd wait{descriptor, short(events), 0};
            curl_multi_poll(multi, &wait, events ? 1 : 0, 60000, nullptr);
        }
    }

    bool Send() {
        const bool isClosing = shared.Lock()->isClosing;   // before the bytes: none is left behind
        sending += std::exchange(shared.Lock()->unsent, {});
        // Tested before sending, so new bytes count too: exactly 4 MiB may wait, one byte more
        // ends the connection.
        if (sending.size() > mostUnsentBytes) return End(State::Lost, "the peer does not read");
        while (!sending.empty()) {
            size_t sent = 0;
            const CURLcode result = curl_easy_send(easy, sending.data(), sending.size(), &sent);
            if (result == CURLE_AGAIN) return true;
            if (result != CURLE_OK) return End(State::Lost, curl_easy_strerror(result));
            sending.erase(0, sent);
        }
        // Only with everything sent, and only once. Receiving goes on until the peer closes too.
        if (isClosing && !std::exchange(isHalfClosed, true)) shutdown(descriptor, SHUT_WR);
        return true;
    }

    bool Receive() {
        // Goes on until curl has nothing more, as bytes that TLS has already decrypted would not
        // wake the poll. Room is tested before each piece, so unread may reach 1048575 + 16384
        // bytes.
        while (HasRoom()) {
            char bytes[16384];
            size_t got = 0;
            const CURLcode result = curl_easy_recv(easy, bytes, sizeof bytes, &got);
            if (result == CURLE_AGAIN) break;
            if (result != CURLE_OK) return End(State::Lost, curl_easy_strerror(result));
            // An orderly end by the peer: Lost, but without an error text.
            if (got == 0) return End(State::Lost, "");
            shared.Lock()->unread.append(bytes, got);
        }
        return true;
    }

    bool HasRoom() const { return shared.Lock()->unread.size() < mostUnreadBytes; }

    // Sets both under one lock, so no caller sees the new state with the old error. Returns false
    // for the callers to pass on. What is in unread stays and can still be read.
    bool End(State state, const char* error) {
        const auto now = shared.Lock();
        now->state = state;
        now->error = error;
        return false;
    }

    mutable Locked<Shared> shared;
    // Of the thread
    Peer peer;
    CURLM* multi;
    CURL* easy;
    curl_socket_t descriptor = CURL_SOCKET_BAD;
    std::string sending;
    bool isHalfClosed = false;
    // Last, since Run starts at once and uses the members above.
    std::jthread thread;
};

Static<std::function<std::unique_ptr<Socket>(const Socket::Peer&)>> socketOpener;

}   // namespace

std::unique_ptr<Socket> Socket::Open(const Peer& peer) {
    return *socketOpener ? (*socketOpener)(peer) : std::make_unique<TcpSocket>(peer);
}

void Socket::OpenWith(std::function<std::unique_ptr<Socket>(const Peer&)> open) {
    *socketOpener = std::move(open);
}

}   // namespace rt
