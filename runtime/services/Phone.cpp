/*
 * Maps the phone's features to operations of the service script and does the desktop's share of
 * the work where an answer asks for it: opening an address, copying a picture, keeping a login
 * token or reading the clock. Calls that need a value at once use AskNow; the others reply later,
 * during a frame. Only the login keeps state, in ProtectedStore under `cloud_token` and
 * `cloud_signed_in`.
 */
#include "runtime/services/Phone.h"

#include <SDL2/SDL.h>

#include <filesystem>

#include "runtime/assets/Files.h"
#include "runtime/assets/Home.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace rt {

void Phone::Vibrate(int64_t milliseconds) {
    ServiceScript::Ask("phone.vibrate", ToText(milliseconds));
}
void Phone::Toast(std::string_view text) {
    ServiceScript::Ask("phone.toast", text);
}

// SDL hands over memory that must go back through SDL_free, so the text is copied first. A null
// result becomes an empty string.
std::string Phone::Clipboard() {
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Phone::SetClipboard(std::string_view text) {
    SDL_SetClipboardText(std::string(text).c_str());
}

// Mail goes to "phone.mail" whatever `service` says. An address with another beginning is logged
// and never reaches the script.
void Phone::OpenAddress(std::string_view address, std::string_view service) {
    const bool isMail = address.starts_with("mailto:");
    if (!isMail && !address.starts_with("https://") && !address.starts_with("http://")) {
        Log::Warning("not a web address: {0}", address);
        return;
    }
    // The answer comes after this method has returned, so the address is captured as a string of
    // its own and not as a view.
    ServiceScript::Ask(isMail ? "phone.mail" : service, address,
                       [whole = std::string(address)](const ServiceAnswer& answer) {
                           if (answer.result == "browser" && SDL_WasInit(SDL_INIT_VIDEO))
                               SDL_OpenURL(whole.c_str());
                       });
}

bool Phone::IsCutOutKnown() {
    return ServiceScript::AskNow("phone.cut-out").result == "known";
}
int Phone::CutOutHeight() {
    return ServiceScript::AskNow("phone.cut-out").Int("height");
}

// The result depends on the copy as well as on the script: "shared" turns into "failed" when the
// picture cannot be read or written. The copy keeps the file name, so a later picture of the same
// name goes to the same path.
void Share::Picture(std::string_view path, std::string_view title, ServiceReply reply) {
    const std::filesystem::path source(path);
    ServiceScript::Ask("share.picture", title, [source, reply = std::move(reply)](ServiceAnswer answer) {
        if (answer.result == "shared") {
            const std::string copy = Folders::Persistent() + "/shared/" + source.filename().string();
            const auto picture = Files::Read(source.string());
            if (picture && Files::Write(copy, *picture)) {
                Log::Info("the shared picture lies in {0}", copy);
                ServiceScript::Ask("share.saved", FolderShown(copy));
                answer.values.emplace_back("path", copy);
            } else {
                answer.result = "failed";
            }
        }
        if (reply) reply(answer);
    });
}

bool Permissions::Has(std::string_view name) {
    return ServiceScript::AskNow("permission.has", name).result == "yes";
}
void Permissions::Ask(std::string_view name, ServiceReply reply) {
    ServiceScript::Ask("permission.ask", name, std::move(reply));
}

void Review::Ask(ServiceReply reply) {
    ServiceScript::Ask("review.ask", {}, std::move(reply));
}

// Under "local" the stored mark decides; otherwise only the word "signed-in" counts.
bool SocialLogin::IsSignedIn() {
    const std::string state = ServiceScript::AskNow("login.state").result;
    return state == "local" ? !ProtectedStore::Get("cloud_signed_in").empty() : state == "signed-in";
}
// An outside login supplies the token in its answer, so "signed-in token=abc" gives "abc". Under
// "local" the script is asked a second time through IsSignedIn, which moves it on by one more
// answer.
std::string SocialLogin::Token() {
    const ServiceAnswer state = ServiceScript::AskNow("login.state");
    if (state.result != "local") return state.Text("token");
    return IsSignedIn() ? ProtectedStore::Get("cloud_token") : "";
}
void SocialLogin::SignIn(ServiceReply reply) {
    ServiceScript::Ask("login.sign-in", {}, [reply = std::move(reply)](ServiceAnswer answer) {
        if (answer.result == "local") {
            // A token is made only when none is stored, as 32 hex digits from 16 bytes. Signing
            // out and in again thus leads back to the same cloud copy.
            if (ProtectedStore::Get("cloud_token").empty())
                ProtectedStore::Set("cloud_token", ToHex(SecretBytes(16)));
            ProtectedStore::Set("cloud_signed_in", "yes");
            answer.result = "signed-in";
        }
        if (reply) reply(answer);
    });
}
// The mark is removed at once, without waiting for the script's answer.
void SocialLogin::SignOut() {
    ServiceScript::Ask("login.sign-out", {});
    ProtectedStore::Delete("cloud_signed_in");   // the token stays: it is the only key to the copy
}

// "system" is replaced by this computer's clock; a "time utc=" line in the script reaches the
// caller unchanged, which lets a test choose the time.
void TimeAndPlace::Time(ServiceReply reply) {
    ServiceScript::Ask("time.ask", {}, [reply = std::move(reply)](const ServiceAnswer& answer) {
        if (answer.result == "system")
            reply({"time", {{"utc", ToText(Clock::UtcSeconds())}}});
        else
            reply(answer);
    });
}
void TimeAndPlace::Place(ServiceReply reply) {
    ServiceScript::Ask("place.ask", {}, std::move(reply));
}

}   // namespace rt
