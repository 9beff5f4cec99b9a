/*
 * Turns scripted store answers into purchases that carry a signed receipt. Owned and Pay wrap the
 * caller's reply in WithReceipts, which fills in what the script left out and signs the receipt
 * text. The signing and the key from StoreKey both start from the secret in standInStore, so a
 * signature made here verifies under that key. IsSigned works from its arguments alone and can
 * check a receipt against another key too.
 */
#include "runtime/services/Billing.h"

#include <openssl/evp.h>

#include <memory>
#include <nlohmann/json.hpp>

#include "runtime/core/Digest.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace rt {

namespace {

using SigningKey = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Signing = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

const unsigned char* KeyBytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

// The 32 bytes are the whole Ed25519 private key; PairOf derives the public half from them
// whenever it is needed.
struct StandInStore {
    std::string secret = SecretBytes(32);
};
Static<StandInStore> standInStore;

SigningKey PairOf(std::string_view secret) {
    return {EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, KeyBytes(secret), secret.size()),
            EVP_PKEY_free};
}

// Ed25519 hashes within the signature scheme itself, so no digest is named and the data goes
// through in one call. The raw signature is 64 bytes long.
std::string SignatureOf(std::string_view data, std::string_view secret) {
    const Signing signing(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    std::string signature(64, 0);
    size_t size = signature.size();
    // The key object dies at the end of this statement; the context holds its own reference to it
    // for the signing below.
    EVP_DigestSignInit(signing.get(), nullptr, nullptr, nullptr, PairOf(secret).get());
    EVP_DigestSign(signing.get(), reinterpret_cast<unsigned char*>(signature.data()), &size, KeyBytes(data),
                   data.size());
    return ToBase64(signature);
}

/// Completes each answer that tells of a purchase. An answer that comes twice is the same purchase.
ServiceReply WithReceipts(std::string_view askedId, ServiceReply reply) {
    // The random part is drawn once for each request, not for each answer, so a repeated answer
    // gets the same token. The id is appended to keep two products of one request apart: "a" and
    // "b" get different tokens.
    return [asked = std::string(askedId), fresh = ToHex(SecretBytes(16)), secret = standInStore->secret,
            reply = std::move(reply)](const ServiceAnswer& answer) {
        if (answer.result != "paid" && answer.result != "owned") return reply(answer);
        const std::string id = answer.Text("id", asked), token = answer.Text("token", fresh + id);
        // The signature covers exactly this text, so the receiver must check it unparsed and
        // unchanged. Invalid UTF-8 in an id is replaced instead of throwing.
        const std::string data = nlohmann::json{
            {"productId", id},
            {"purchaseToken", token},
            {"purchaseState",
             answer.Int("state")}}.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
        reply({answer.result,
               {{"id", id},
                {"token", token},
                {"data", data},
                {"signature", answer.Text("signature", SignatureOf(data, secret))}}});
    };
}

}   // namespace

void Billing::Details(std::string_view ids, ServiceReply reply) {
    ServiceScript::Ask("billing.details", ids,
                       [asked = Split(ids, ';'), reply = std::move(reply)](const ServiceAnswer& answer) {
                           // For "a;b" an "all price=0.00" becomes product a, product b and then
                           // "done", both at 0.00. Other results pass through as they are.
                           if (answer.result != "all") return reply(answer);
                           for (const std::string& id : asked)
                               reply({"product", {{"id", id}, {"price", answer.Text("price")}}});
                           reply({"done"});
                       });
}
void Billing::Owned(ServiceReply reply) {
    // No id was asked here, so one that the script leaves out stays empty in the receipt.
    ServiceScript::Ask("billing.owned", {}, WithReceipts({}, std::move(reply)));
}
void Billing::Pay(std::string_view id, std::string_view /*offer*/, ServiceReply reply) {
    ServiceScript::Ask("billing.pay", id, WithReceipts(id, std::move(reply)));
}
/// The token proves a payment: it stays out of the record.
void Billing::Consume(std::string_view /*token*/, ServiceReply reply) {
    ServiceScript::Ask("billing.consume", {}, std::move(reply));
}

std::string Billing::StoreKey() {
    std::string key(32, 0);
    size_t size = key.size();
    EVP_PKEY_get_raw_public_key(PairOf(standInStore->secret).get(),
                                reinterpret_cast<unsigned char*>(key.data()), &size);
    return ToBase64(key);
}

bool Billing::IsSigned(std::string_view data, std::string_view signature, std::string_view key) {
    const auto signatureBytes = FromBase64(signature), keyBytes = FromBase64(key);
    if (!signatureBytes || !keyBytes) return false;
    const SigningKey known(
        EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, KeyBytes(*keyBytes), keyBytes->size()),
        EVP_PKEY_free);
    const Signing checking(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    // A key of the wrong length gives a null pointer, which is caught before it is used. OpenSSL
    // reports errors with values other than 1 as well, hence the exact comparison.
    return known && EVP_DigestVerifyInit(checking.get(), nullptr, nullptr, nullptr, known.get()) == 1 &&
           EVP_DigestVerify(checking.get(), KeyBytes(*signatureBytes), signatureBytes->size(), KeyBytes(data),
                            data.size()) == 1;
}

}   // namespace rt
