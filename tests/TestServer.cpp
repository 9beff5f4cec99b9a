/*
 * Runs a small HTTP or HTTPS server on the loopback address that records requests and answers them
 * by path. `Run` accepts on one thread and gives each connection its own, where `Serve` handles a
 * single request and closes. The test and these threads share `replies` and `requests`, so both
 * are reached through `Lock`. One stop token ends them all, and the destructor joins before it
 * frees what they use.
 */
#include "tests/TestServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>

#include "runtime/core/Digest.h"
#include "runtime/core/Error.h"

namespace {

/// One connection, plain or with TLS.
class Stream {
public:
    // Owns the socket from here on; `tls` stays the caller's, and null means plain HTTP.
    Stream(int socket, SSL_CTX* tls) : socket(socket), ssl(tls ? SSL_new(tls) : nullptr) {
        if (ssl) SSL_set_fd(ssl, socket);
    }
    ~Stream() {
        // This leaves the socket open, since `SSL_set_fd` does not hand it over.
        if (ssl) SSL_free(ssl);
        close(socket);
    }
    bool Accept() const { return !ssl || SSL_accept(ssl) == 1; }
    int Read(char* data, int size) const {
        return ssl ? SSL_read(ssl, data, size) : int(read(socket, data, size_t(size)));
    }
    bool Write(std::string_view data) const {
        while (!data.empty()) {
            // `SSL_write` takes an `int`, so a piece is at most 1 MiB. Either call may send less,
            // and the loop goes on behind what was sent.
            const int count = int(std::min<size_t>(data.size(), 1 << 20));
            const int sent = ssl ? SSL_write(ssl, data.data(), count)
                                 : int(send(socket, data.data(), size_t(count), MSG_NOSIGNAL));
            if (sent <= 0) return false;
            data.remove_prefix(size_t(sent));
        }
        return true;
    }

private:
    int socket;
    SSL* ssl;
};

size_t LengthOfBody(const std::string& headers) {
    const size_t place = headers.find("Content-Length: ");
    // 16 is the length of the searched text. `stoul` stops at the first character that is no
    // digit, so the headers behind the number do not matter.
    return place == std::string::npos ? 0 : std::stoul(headers.substr(place + 16));
}

TestServer::Request ReadRequest(const Stream& stream) {
    std::string text;
    char data[4096];
    size_t end = std::string::npos;
    // Headers of 100 bytes and a body of 20 are complete at 124, with 4 for the blank line.
    while (end == std::string::npos || text.size() < end + 4 + LengthOfBody(text.substr(0, end))) {
        const int count = stream.Read(data, sizeof data);
        if (count <= 0) break;
        text.append(data, size_t(count));
        end = text.find("\r\n\r\n");
        // Such a client holds its body back until it hears this. It goes out only while nothing of
        // the body has come.
        if (end != std::string::npos && text.find("Expect: 100") < end && text.size() == end + 4)
            stream.Write("HTTP/1.1 100 Continue\r\n\r\n");
    }
    // A connection that ends within the headers gives an empty request, which `Serve` drops; one
    // that ends within the body gives what has come.
    if (end == std::string::npos) return {};
    // In "POST /score HTTP/1.1" the spaces are at 4 and 11, so the path is the 6 characters from
    // 5. A query stays part of it.
    const size_t method = text.find(' '), path = text.find(' ', method + 1);
    return {text.substr(0, method), text.substr(method + 1, path - method - 1), text.substr(0, end),
            text.substr(end + 4)};
}

}   // namespace

TestServer::TestServer(bool isSafe) {
    std::signal(SIGPIPE, SIG_IGN);   // TLS writes to a closed connection
    if (isSafe) MakeCertificate();
    listening = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port is still 0 here, so the system picks a free one, and `getsockname` tells which.
    if (bind(listening, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listening, 16) != 0 ||
        getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw rt::Error("the test server gets no port");
    port = ntohs(address.sin_port);
    // Last, because the thread uses `listening` and `tls`.
    thread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
}

TestServer::~TestServer() {
    thread.request_stop();
    // `Run` joins its connections before it returns, so afterwards nobody uses the socket or the
    // context.
    thread.join();
    close(listening);
    SSL_CTX_free(tls);
}

void TestServer::MakeCertificate() {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    // An hour either way by the machine's clock, not by the manual one of `TestGame`.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                               -1, -1, 0);
    // Its own issuer, so self-signed. This copies the name, which must be filled by now, and the
    // signature comes last because it covers all fields.
    X509_set_issuer_name(certificate, name);
    X509_sign(certificate, key, EVP_sha256());

    unsigned char* bytes = nullptr;
    // Given a null pointer, this allocates the buffer itself, hence the `OPENSSL_free`.
    const int length = i2d_X509(certificate, &bytes);
    certificateDigest = rt::Sha256Hex({reinterpret_cast<char*>(bytes), size_t(length)});
    OPENSSL_free(bytes);

    tls = SSL_CTX_new(TLS_server_method());
    SSL_CTX_use_certificate(tls, certificate);
    SSL_CTX_use_PrivateKey(tls, key);
    // The context keeps references of its own to both.
    X509_free(certificate);
    EVP_PKEY_free(key);
}

// Replaces an earlier reply for this path; a request already being answered keeps its copy.
void TestServer::Answer(const std::string& path, Reply reply) {
    (*replies.Lock())[path] = std::move(reply);
}

std::string TestServer::Address(const std::string& path) const {
    return (tls ? "https://localhost:" : "http://localhost:") + std::to_string(port) + path;
}

std::vector<TestServer::Request> TestServer::Requests() {
    return *requests.Lock();
}

void TestServer::Run(const std::stop_token& stop) {
    std::vector<std::jthread> connections;   // each ends with the server
    while (!stop.stop_requested()) {
        pollfd ready{listening, POLLIN, 0};
        // Wakes every 20 ms to look at `stop`, which a blocking accept would not notice.
        if (poll(&ready, 1, 20) <= 0) continue;
        const int connection = accept4(listening, nullptr, nullptr, SOCK_CLOEXEC);
        // Captures the server's token, not the one of the new `jthread`, so a single stop reaches
        // every connection.
        if (connection >= 0) connections.emplace_back([this, connection, stop] { Serve(connection, stop); });
    }
}

void TestServer::Serve(int connection, const std::stop_token& stop) {
    // Declared before `wake` and so destroyed after it: no callback can shut down a socket number
    // that is closed and perhaps in use again.
    const Stream stream(connection, tls);
    // Nothing here waits longer than the test
    const std::stop_callback wake(stop, [connection] { shutdown(connection, SHUT_RDWR); });
    if (!stream.Accept()) return;
    const Request request = ReadRequest(stream);
    if (request.method.empty()) return;
    // Before the reply, so a test that has its answer also finds the request.
    requests.Lock()->push_back(request);

    // The lock ends with this lambda, so waits and slow writes below do not block the test or
    // other connections.
    const Reply reply = [&] {
        const auto known = replies.Lock();
        const auto found = known->find(request.path);
        return found == known->end() ? Reply{.status = 404} : found->second;
    }();
    while (reply.isSilent && !stop.stop_requested())
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // A claim of 100 with a body of 40 ends the connection 60 bytes early.
    const size_t length = reply.claimedLength ? reply.claimedLength : reply.body.size();
    std::string head =
        "HTTP/1.1 " + std::to_string(reply.status) + " X\r\nConnection: close\r\n" + reply.headers;
    // Without a length, the body lasts until the connection closes.
    if (!reply.isEndless) head += "Content-Length: " + std::to_string(length) + "\r\n";
    if (!stream.Write(head + "\r\n")) return;
    // A body of 10 bytes with 4 at once goes as 4, 4 and 2, with a pause after each; 0 sends it
    // whole.
    const size_t piece = reply.bytesAtOnce ? reply.bytesAtOnce : std::max<size_t>(reply.body.size(), 1);
    do {
        for (size_t place = 0; place < reply.body.size() && !stop.stop_requested(); place += piece) {
            if (!stream.Write(std::string_view(reply.body).substr(place, piece))) return;
            std::this_thread::sleep_for(reply.pause);
        }
    } while (reply.isEndless && !stop.stop_requested());
}
