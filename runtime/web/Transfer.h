#pragma once

#include <curl/curl.h>

#include <chrono>
#include <cstdio>
#include <map>
#include <memory>

#include "runtime/web/Client.h"

namespace rt {

struct CloseFile {
    void operator()(std::FILE* file) const { std::fclose(file); }
};

/// The certificate with this SHA-256 alone decides. `pin` is in lower case and must outlive the handle.
void TrustOnly(CURL* easy, const std::string& pin);

/// One request while it is on the wire. Lives on the web thread.
class Transfer {
public:
    Transfer(WebRequest request, std::shared_ptr<WebCall> call, std::map<std::string, std::string> pins)
        : request(std::move(request)), call(std::move(call)), pins(std::move(pins)), easy(curl_easy_init()) {}
    ~Transfer() {
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
        curl_mime_free(mime);
    }
    Transfer(const Transfer&) = delete;

    /// Ready for `curl_multi_add_handle`; false when it can't be sent at all.
    bool Prepare();
    /// What came of it. True when a redirect has to be followed.
    bool Finish(CURLcode result);

    WebRequest request;
    std::shared_ptr<WebCall> call;
    std::map<std::string, std::string> pins;   // host to digest
    WebAnswer answer;

    CURL* easy;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();

private:
    void PrepareBody();
    void PrepareTrust();

    size_t headerBytes = 0;
    bool isTooLong = false;
    std::string pin;
    std::string form;
    curl_slist* headers = nullptr;
    curl_mime* mime = nullptr;
    std::unique_ptr<std::FILE, CloseFile> file;

    static size_t TakeBody(char* data, size_t size, size_t count, void* user);
    static size_t TakeHeader(char* data, size_t size, size_t count, void* user);
    static size_t GiveFile(char* data, size_t size, size_t count, void* user);
};

}   // namespace rt
