/*
 * Carries one HTTP request through a curl easy handle and collects its answer. `Prepare` resets
 * the handle and sets address, time left, headers, body and trust; while curl runs, it passes
 * bytes to the static callbacks, which find their `Transfer` through the user pointer. `Finish`
 * then reads status and redirect, and when it returns true it has already rewritten `request` for
 * the next hop, so `Prepare` has to run again. Curl keeps bare pointers to several members, so the
 * object must stay in place until the transfer is over.
 */
#include "runtime/web/Transfer.h"

#include <openssl/ssl.h>
#include <openssl/x509.h>

#include <algorithm>

#include "runtime/core/Address.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Text.h"

namespace rt {

namespace {

// Counted from one `Prepare` to the next: an interim answer clears the list of headers, but not
// this count.
constexpr size_t mostHeaderBytes = 256 * 1024;

std::string HostOf(const std::string& address) {
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
    char* host = nullptr;
    curl_url_set(parts.get(), CURLUPART_URL, address.c_str(), 0);
    curl_url_get(parts.get(), CURLUPART_HOST, &host, 0);
    const std::string text = host ? ToLower(host) : "";
    curl_free(host);
    return text.starts_with('[') ? text.substr(1, text.size() - 2) : text;
}

/// The pinned certificate alone decides: neither its chain, date nor host is looked at.
int CheckPin(X509_STORE_CTX* chain, void* pin) {
    // With a null pointer `i2d_X509` allocates the buffer itself, hence the `OPENSSL_free` below.
    // A negative length means failure and never reaches the digest.
    unsigned char* bytes = nullptr;
    const int length = i2d_X509(X509_STORE_CTX_get0_cert(chain), &bytes);
    const bool isRight = length > 0 && Sha256Hex({reinterpret_cast<char*>(bytes), size_t(length)}) ==
                                           *static_cast<const std::string*>(pin);
    OPENSSL_free(bytes);
    // This callback replaces OpenSSL's whole verification. The stored result is what the
    // connection reports afterwards, so it has to agree with the value returned.
    X509_STORE_CTX_set_error(chain, isRight ? X509_V_OK : X509_V_ERR_CERT_REJECTED);
    return isRight;
}

CURLcode SetTrust(CURL*, void* context, void* pin) {
    SSL_CTX_set_cert_verify_callback(static_cast<SSL_CTX*>(context), CheckPin, pin);
    return CURLE_OK;
}

}   // namespace

void TrustOnly(CURL* easy, const std::string& pin) {
    curl_easy_setopt(easy, CURLOPT_SSL_VERIFYHOST, 0L);   // `CheckPin` decides instead
    // A resumed session shows no certificate: it would be trusted for what another check said of it
    curl_easy_setopt(easy, CURLOPT_SSL_SESSIONID_CACHE, 0L);
    curl_easy_setopt(easy, CURLOPT_CAINFO,
                     nullptr);   // reading the system's roots takes longer than all else
    curl_easy_setopt(easy, CURLOPT_SSL_CTX_FUNCTION, SetTrust);
    // Only the address is stored. `CheckPin` reads the text during the handshake, after this
    // function has returned, so a temporary must not be passed.
    curl_easy_setopt(easy, CURLOPT_SSL_CTX_DATA, &pin);
}

size_t Transfer::TakeBody(char* data, size_t size, size_t count, void* user) {
    auto& self = *static_cast<Transfer*>(user);
    const size_t length = size * count;
    // Tested before appending, so the body never exceeds the limit: with 900 bytes held, a limit
    // of 1000 and 200 more arriving, it stays at 900. Curl reports this as a mere write error; the
    // flag lets `Finish` name the cause.
    self.isTooLong = self.answer.body.size() + length > self.request.mostBytes;
    if (self.isTooLong) return 0;   // ends the transfer
    self.answer.body.append(data, length);
    return length;
}

size_t Transfer::TakeHeader(char* data, size_t size, size_t count, void* user) {
    auto& self = *static_cast<Transfer*>(user);
    const std::string_view line(data, size * count);
    self.headerBytes += line.size();
    if (self.headerBytes > mostHeaderBytes) return 0;
    if (line.starts_with("HTTP/")) self.answer.headers.clear();   // a new answer, after "100 Continue"
    const size_t colon = line.find(':');
    if (colon != std::string_view::npos)
        self.answer.headers.emplace_back(ToLower(line.substr(0, colon)),
                                         std::string(Trim(line.substr(colon + 1))));
    return line.size();
}

size_t Transfer::GiveFile(char* data, size_t size, size_t count, void* user) {
    return std::fread(data, size, count, static_cast<std::FILE*>(user));
}

bool Transfer::Prepare() {
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    // Counted from construction, so all hops share one allowance: if the first used 12 of 30
    // seconds, the next gets 18000 ms.
    const double left = request.seconds - passed.count();
    answer = {};
    headerBytes = 0;
    // Nothing of the last hop may carry over, such as an upload or a pin. It also makes the handle
    // forget the old header list and form before these are freed below. Open connections survive
    // it.
    curl_easy_reset(easy);
    curl_easy_setopt(easy, CURLOPT_URL, request.address.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    if (IsThisMachine(HostOf(request.address))) curl_easy_setopt(easy, CURLOPT_PROXY, "");
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);   // a name look-up that hangs holds up nobody
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    // At least 1, because curl takes 0 as no limit at all.
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, std::max(long(left * 1000), 1L));
    curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, TakeBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, TakeHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);

    curl_slist_free_all(std::exchange(headers, nullptr));
    for (const auto& [name, value] : request.headers)
        headers = curl_slist_append(headers, (name + ": " + value).c_str());
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
    PrepareBody();
    PrepareTrust();
    if (request.putFile.empty() || file) return true;
    answer.error = "cannot read " + request.putFile;
    return false;
}

// A file to put goes before a form. A form goes as one encoded text, or in parts as soon as one
// field has a file name; with neither, the request stays a GET. A file that won't open is noticed
// by `Prepare`, through the empty `file`.
void Transfer::PrepareBody() {
    if (!request.putFile.empty()) {
        file.reset(std::fopen(request.putFile.c_str(), "rb"));
        if (!file) return;
        std::fseek(file.get(), 0, SEEK_END);
        curl_easy_setopt(easy, CURLOPT_UPLOAD, 1L);
        curl_easy_setopt(easy, CURLOPT_INFILESIZE_LARGE, static_cast<curl_off_t>(std::ftell(file.get())));
        curl_easy_setopt(easy, CURLOPT_READFUNCTION, GiveFile);
        curl_easy_setopt(easy, CURLOPT_READDATA, file.get());
        std::rewind(file.get());
        return;
    }
    if (request.form.empty()) return;
    const auto& fields = request.form;
    if (std::none_of(fields.begin(), fields.end(),
                     [](const FormField& field) { return !field.fileName.empty(); })) {
        form.clear();
        for (const FormField& field : fields)
            form += (form.empty() ? "" : "&") + PercentEncode(field.name) + '=' + PercentEncode(field.value);
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(form.size()));
        // Curl does not copy this text, which is why `form` is a member. Fields a=1 and b=2 make
        // "a=1&b=2".
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, form.c_str());
        return;
    }
    curl_mime_free(mime);
    mime = curl_mime_init(easy);
    for (const FormField& field : fields) {
        curl_mimepart* part = curl_mime_addpart(mime);
        curl_mime_name(part, field.name.c_str());
        curl_mime_data(part, field.value.data(), field.value.size());
        if (field.fileName.empty()) continue;
        curl_mime_filename(part, field.fileName.c_str());
        curl_mime_type(part, "application/octet-stream");
    }
    curl_easy_setopt(easy, CURLOPT_MIMEPOST, mime);
}

// Looked up anew for each hop, by host without port. A host that has no pin keeps curl's usual
// check.
void Transfer::PrepareTrust() {
    const auto found = pins.find(HostOf(request.address));
    if (found == pins.end()) return;
    pin = found->second;
    TrustOnly(easy, pin);
    // A connection that was checked otherwise must not be used again, nor the other way round
    curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
    curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
}

bool Transfer::Finish(CURLcode result) {
    long status = 0;
    const char* redirect = nullptr;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(easy, CURLINFO_REDIRECT_URL, &redirect);
    answer.status = int(status);
    answer.redirect = redirect ? redirect : "";
    if (result != CURLE_OK) answer.error = isTooLong ? "the answer is too long" : curl_easy_strerror(result);
    // Once the redirects are used up, the redirecting answer itself is the result, with its target
    // in `answer.redirect`.
    if (result != CURLE_OK || answer.redirect.empty() || request.redirects <= 0) return false;

    --request.redirects;
    if (HostOf(request.address) != HostOf(answer.redirect)) request.headers.clear();   // may hold a token
    request.address = answer.redirect;
    // 307 and 308 ask for the same request again. After the others, such as 303, the next hop has
    // no body and so becomes a GET.
    if (status != 307 && status != 308) {
        request.form.clear();
        request.putFile.clear();
    }
    return true;
}

}   // namespace rt
