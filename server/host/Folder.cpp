/*
 * Keeps a server's folder to one host and loads what identifies the server. `FolderLock` holds a
 * locked descriptor of the folder for as long as it lives. `Identity::Load` reads the settings,
 * makes a key and certificate where none are given, reads them back from disk and takes the pin
 * from what it read; outside a game it adds the word. It looks for files before it makes them, so
 * the lock should be held first.
 */
#include "server/host/Folder.h"

#include <fcntl.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <memory>

#include "game/protocol/ServerWord.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Error.h"
#include "runtime/core/FileLock.h"
#include "runtime/core/Text.h"
#include "server/world/Settings.h"

namespace server {

namespace {

// Makes a deleter type out of a C function, so that the pointers below carry no extra state.
template <auto free>
struct Freeing {
    void operator()(auto* thing) const { free(thing); }
};
using Certificate = std::unique_ptr<X509, Freeing<X509_free>>;
using Memory = std::unique_ptr<BIO, Freeing<BIO_free>>;

std::string ReadText(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw rt::Error("cannot read " + path);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// Whole or not at all, and from its first byte for this user only.
void WriteSecret(const std::string& path, std::string_view text) {
    const std::string unfinished = path + ".tmp";
    unlink(unfinished.c_str());   // one that a kill has left, or that somebody else has laid there to read
    const int file = open(unfinished.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    // A short write counts as a failure. The `fsync` comes before the rename, else a power cut
    // could leave the final name on content that never reached the disk.
    const bool isSafe =
        file >= 0 && write(file, text.data(), text.size()) == ssize_t(text.size()) && fsync(file) == 0;
    if (file >= 0) close(file);
    if (!isSafe || rename(unfinished.c_str(), path.c_str()) != 0) throw rt::Error("cannot write " + path);
}

/// Key and certificate in one file, so that a kill cannot part them. Games trust its digest, not its name.
void MakeIdentity(const std::string& path) {
    const std::unique_ptr<EVP_PKEY, Freeing<EVP_PKEY_free>> key(EVP_EC_gen("P-256"));
    const Certificate made(X509_new());
    X509_set_version(made.get(), X509_VERSION_3);
    ASN1_INTEGER_set(X509_get_serialNumber(made.get()), 1);
    X509_gmtime_adj(X509_getm_notBefore(made.get()), 0);
    // 36500 days, about a hundred years: a renewed certificate would have another digest, and
    // whoever holds the old pin would refuse it.
    X509_time_adj_ex(X509_getm_notAfter(made.get()), 36500, 0, nullptr);
    X509_NAME* name = X509_get_subject_name(made.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const uint8_t*>("Goalrush"), -1, -1,
                               0);
    // Issuer and subject are the same, as the certificate is signed with its own key. `name`
    // belongs to the certificate and is not freed here.
    X509_set_issuer_name(made.get(), name);
    const Memory pem(BIO_new(BIO_s_mem()));
    // The signature covers all fields, so the public key and everything above must be set before
    // it.
    if (!key || !X509_set_pubkey(made.get(), key.get()) || !X509_sign(made.get(), key.get(), EVP_sha256()) ||
        !PEM_write_bio_X509(pem.get(), made.get()) ||
        !PEM_write_bio_PrivateKey(pem.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr))
        throw rt::Error("cannot make a certificate");
    char* bytes = nullptr;
    const long length = BIO_get_mem_data(pem.get(), &bytes);
    WriteSecret(path, {bytes, size_t(length)});
}

std::string LoadWord(const std::string& path) {
    // A byte gives two hex digits, so half as many bytes as digits are drawn.
    if (!std::filesystem::exists(path)) WriteSecret(path, rt::ToHex(rt::SecretBytes(ServerWord::Digits / 2)));
    const std::string word(rt::Trim(ReadText(path)));
    if (!ServerWord::IsOne(word)) throw rt::Error(path + " is damaged. Delete it, and give all the new line");
    return word;
}

// Hashes the binary form of the first certificate in the text, the same bytes that `CheckPin`
// hashes on the other side. A key or further certificates behind it do not count.
std::string PinOf(const std::string& pem) {
    const Memory text(BIO_new_mem_buf(pem.data(), int(pem.size())));
    const Certificate read(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr));
    unsigned char digest[32];
    if (!read || !X509_digest(read.get(), EVP_sha256(), digest, nullptr))
        throw rt::Error("the server's certificate is damaged");
    return rt::ToHex({reinterpret_cast<char*>(digest), sizeof digest});
}

}   // namespace

FolderLock::FolderLock(const std::string& folder) {
    // True only when the folder was made just now; one that existed keeps its permissions.
    if (std::filesystem::create_directories(folder)) chmod(folder.c_str(), 0700);
    descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) throw rt::Error("cannot open " + folder);
    if (rt::LockFile(descriptor)) return;
    // No destructor runs after a constructor has thrown, so the descriptor is closed by hand.
    close(descriptor);
    throw rt::Error("another server uses " + folder);
}

FolderLock::~FolderLock() {
    close(descriptor);
}

Identity Identity::Load(const Host::Options& options) {
    const Settings settings = Settings::Read(options.folder);
    const std::string own = options.folder + "/identity.pem";
    const bool isOwn = settings.certificate.empty();
    if (isOwn && (options.isEmbedded || !std::filesystem::exists(own))) MakeIdentity(own);
    Identity identity{ReadText(isOwn ? own : settings.certificate), ReadText(isOwn ? own : settings.key)};
    identity.pin = PinOf(identity.certificate);
    if (!options.isEmbedded) identity.word = LoadWord(options.folder + "/word.txt");
    return identity;
}

}   // namespace server
