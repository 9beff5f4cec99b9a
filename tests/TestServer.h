#pragma once

#include <chrono>
#include <map>
#include <string>
#include <thread>
#include <vector>

#include "runtime/core/Locked.h"

struct ssl_ctx_st;
struct ssl_st;

/// A web server on this machine that behaves as badly as the test wants.
///
///     TestServer server;
///     server.Answer("/slow", {.body = "ok", .bytesAtOnce = 1, .pause = 20ms});
///     rt::WebClient::Send({.address = server.Address("/slow")});
class TestServer {
public:
    struct Reply {
        int status = 200;
        std::string headers;   // "Location: /b\r\n"
        std::string body;
        size_t claimedLength = 0;             // instead of the body's
        size_t bytesAtOnce = 0;               // 0 = all
        std::chrono::milliseconds pause{0};   // between the pieces
        bool isSilent = false;                // accepts and never answers
        bool isEndless = false;               // repeats the body until the other side has enough
    };
    struct Request {
        std::string method, path, headers, body;
    };

    /// With TLS it makes a certificate of its own, for "localhost".
    explicit TestServer(bool isSafe = false);
    ~TestServer();

    void Answer(const std::string& path, Reply reply);
    std::string Address(const std::string& path) const;
    std::vector<Request> Requests();
    /// SHA-256 of the certificate's raw bytes.
    const std::string& CertificateDigest() const { return certificateDigest; }
    int Port() const { return port; }

private:
    void MakeCertificate();
    void Run(const std::stop_token& stop);
    void Serve(int connection, const std::stop_token& stop);

    ssl_ctx_st* tls = nullptr;
    std::string certificateDigest;
    int listening = -1;
    int port = 0;
    rt::Locked<std::map<std::string, Reply>> replies;
    rt::Locked<std::vector<Request>> requests;
    std::jthread thread;
};
