#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Routine.h"

namespace rt {
class Texture;
struct WebAnswer;
struct WebRequest;
}   // namespace rt

/// What the game asks of its server's web side. Each sends one request and never tries again. A routine that
/// is stopped, with its window for example, stores nothing and calls nobody. Every callback may be empty.
namespace Common::Util {

/// `request.address` is a path of the server. `answer` stays where it is until the routine ends. Without a
/// server nothing is sent, and the answer has an error.
rt::Routine AskServer(rt::WebRequest request, rt::WebAnswer* answer);

// The cloud copy, by the token of a sign-in. "IOS": by the refresh token of the other kind of sign-in.

/// Uploads the save as it is now, and keeps what was sent as the cloud copy.
rt::Routine SaveFile(std::string tocken, rt::Delegate<> onSuccess, rt::Delegate<> onFailed);   // sic
rt::Routine SaveFileIOS(std::string tocken, rt::Delegate<> onSuccess, rt::Delegate<> onFailed);
/// Sets `SaveOnServer::DownloadedBackup`. After a failure a copy that came earlier stays. Nothing happens
/// while another one is `downloading`.
rt::Routine LoadFile(std::string tocken);
rt::Routine LoadFileIOS(std::string tocken);
bool downloading();
rt::Routine DelFile(std::string id, rt::Delegate<bool> onDone = {});

/// Name, e-mail, picture. An answer without a picture calls neither.
using ProfileResult = rt::Delegate<std::string, std::string, std::shared_ptr<rt::Texture>>;
rt::Routine LoadFacebookProfile(std::string tocken, ProfileResult OnGetResult, rt::Delegate<> OnFailed);

/// Its key in `rt::ProtectedStore`: it must never reach a save.
inline constexpr const char* RefreshTokenKey = "ios_refresh_token";
rt::Routine LoginIOS(std::string authorizationCode, rt::Delegate<> onSuccess);
/// `onSuccess` gets the e-mail. `onFailed`: the token is refused. No answer calls neither.
rt::Routine RefreshLoginIOS(std::string tocken, rt::Delegate<std::string> onSuccess, rt::Delegate<> onFailed);

// The automatic copy, by `rt::Profile::DeviceId`

/// `feedback`: into the slot for the support, which cannot be loaded.
rt::Routine SaveFileAuto(std::string id, bool feedback);
/// Sends the damaged file that lies at `path`.
rt::Routine SaveFileCorrupt(std::string id, std::string path);
/// `copy`: empty when the server has none, nothing when it has not answered.
rt::Routine LoadFileAuto(std::string id, std::optional<std::string>* copy);
rt::Routine DelFileAuto(std::string id);

// Look-ups. A game without a server asks `rt::TimeAndPlace`.

/// Country, city, latitude, longitude and perhaps the country's code; no call for anything less.
void TryGetCity(rt::Delegate<std::vector<std::string>> OnGetResult, bool getIso);
/// Exactly one call; 1970 stands for a failure. A server that does not answer leaves it to the device.
void TryGetTime(rt::Delegate<std::chrono::sys_seconds> OnGetResult);
/// Sends nothing: no address outside is ever asked unless the player names it.
inline void CheckNetwork() {}

// Any address

rt::Routine AccessUrl(std::string url);
/// `onSuccess` gets where a 302 leads.
rt::Routine AccessRedirectUrl(std::string url, rt::Delegate<std::string> onSuccess);
/// Passes on a downloaded text unless it is empty.
void Client_DownloadStringCompleted_AdUnit(const rt::WebAnswer& answer,
                                           const rt::Delegate<std::string>& callback);

}   // namespace Common::Util
