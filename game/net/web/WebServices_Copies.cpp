/*
 * Moves copies of the save between the disk and the server: the cloud copy, opened by a sign-in's
 * token, and the automatic one, opened by an id. Each routine builds a form request, lets
 * `AskServer` fill a local answer and then acts on it. Uploads of the current save pass through
 * `UploadSave`, which sends the bytes of the written file and not the state in memory. A cloud
 * upload and a cloud download end in the same local file, `PlayerSetting::pathbackupOL()`, and one
 * shared mark keeps a second cloud download from starting meanwhile.
 */
#include <nlohmann/json.hpp>

#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/web/WebServices.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Image.h"
#include "runtime/draw/Texture.h"
#include "runtime/web/Client.h"

namespace Common::Util {

namespace {

/// Set for as long as a routine holds it, however that ends.
class DownloadMark {
public:
    // The caller gets the only strong pointer and the mark keeps a weak one, so the mark clears
    // itself when the routine's frame goes, finished or stopped. Ask `IsSet` first: a second call
    // replaces `holder`, and the first holder no longer counts.
    std::shared_ptr<void> Hold() {
        const auto held = std::make_shared<bool>();
        holder = held;
        return held;
    }
    bool IsSet() const { return !holder.expired(); }

private:
    std::weak_ptr<void> holder;
};
rt::Static<DownloadMark> downloadingCloud;

rt::WebRequest Form(std::string path, std::string field, std::string value) {
    return {.address = std::move(path), .form = {{std::move(field), std::move(value)}}};
}

/// `secret` opens a copy.
rt::WebRequest Opening(std::string path, std::string field, std::string_view secret) {
    return Form(std::move(path), std::move(field), ServerAddress::SecretForIt(secret));
}

rt::WebRequest WithFile(rt::WebRequest request, std::string bytes) {
    request.form.push_back({"fileContent", std::move(bytes), "player.dat"});
    return request;
}

/// Empty when the reply has no such text.
std::string TextIn(const std::string& reply, const char* key) {
    // With `false` a broken reply throws nothing but gives a discarded value, for which `contains`
    // is false. The key must be tested before `[]`, which may not be used for a missing key on a
    // constant object.
    const auto object = nlohmann::json::parse(reply, nullptr, false);
    return object.contains(key) && object[key].is_string() ? object[key].get<std::string>() : "";
}

/// Only the server's own refusal is an error; one that is away is the player's everyday life.
void LogFailure(std::string_view what, const rt::WebAnswer& answer) {
    if (answer.IsOk()) return;
    if (answer.status == 0)
        rt::Log::Warning("{0}{1}", what, answer.error);
    else
        rt::Log::Error("{0}{1} {2}", what, answer.status, answer.body.substr(0, 200));
}

/// `sent` stays empty when the disk does not hold the save as it is now.
rt::Routine UploadSave(rt::WebRequest request, std::string* sent, rt::WebAnswer* answer) {
    // Waits for writes under way before reading, so that the file is not older than the game. If
    // writing fails or is stopped the file is not read at all, and nothing is sent.
    co_await PlayerSetting::UntilWritten();
    if (!PlayerSetting::IsWriteFailing() && !PlayerSetting::IsStopped())
        *sent = rt::Files::Read(PlayerSetting::Paths().Main()).value_or("");
    // Set before the early return, so that a caller finds a reason when `AskServer` was never
    // reached.
    answer->error = "the save is not on the disk";
    if (sent->empty()) co_return;
    // A copy goes into the request, because `SaveToCloud` needs the same bytes again after the
    // upload.
    request = WithFile(std::move(request), *sent);
    co_await AskServer(request, answer);
}

// Parameters come by value: the routine lives longer than the call in `SaveFile` that made them.
rt::Routine SaveToCloud(rt::WebRequest request, rt::Delegate<> onSuccess, rt::Delegate<> onFailed) {
    std::string sent;
    rt::WebAnswer answer;
    co_await UploadSave(request, &sent, &answer);
    // Writes `sent` and does not read the save again, which may have changed during the upload. A
    // failed write here does not turn the upload into a failure.
    if (answer.IsOk()) (void)::SaveFile::SafeWriteFile(PlayerSetting::pathbackupOL(), sent);   // logged
    (answer.IsOk() ? onSuccess : onFailed)();
}

rt::Routine LoadFromCloud(rt::WebRequest request) {
    // Nothing is awaited between the test and `Hold`, so two downloads cannot both get through.
    // The mark then lasts until the file is written.
    if (downloading()) co_return;
    const auto mark = downloadingCloud->Hold();
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    // The flag follows the write, so whoever sees it set finds the downloaded file in place.
    if (answer.IsOk() && ::SaveFile::SafeWriteFile(PlayerSetting::pathbackupOL(), answer.body))
        SaveOnServer::DownloadedBackup() = true;
}

}   // namespace

// --- The cloud copy

rt::Routine SaveFile(std::string tocken, rt::Delegate<> onSuccess, rt::Delegate<> onFailed) {
    return SaveToCloud(Opening("/cloud/save", "userToken", tocken), onSuccess, onFailed);
}
rt::Routine SaveFileIOS(std::string tocken, rt::Delegate<> onSuccess, rt::Delegate<> onFailed) {
    return SaveToCloud(Opening("/cloud/save-ios", "refreshToken", tocken), onSuccess, onFailed);
}
rt::Routine LoadFile(std::string tocken) {
    return LoadFromCloud(Opening("/cloud/load", "userToken", tocken));
}
rt::Routine LoadFileIOS(std::string tocken) {
    return LoadFromCloud(Opening("/cloud/load-ios", "refreshToken", tocken));
}
bool downloading() {
    return downloadingCloud->IsSet();
}

rt::Routine DelFile(std::string id, rt::Delegate<bool> onDone) {
    const rt::WebRequest request = Opening("/cloud/delete", "id", id);
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    rt::Log::Info("result: {0}", answer.body);
    // Called after a refusal too, with false.
    onDone(answer.IsOk());
}

rt::Routine LoadFacebookProfile(std::string tocken, ProfileResult OnGetResult, rt::Delegate<> OnFailed) {
    const rt::WebRequest request = Opening("/cloud/profile", "userToken", tocken);
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    if (!answer.IsOk()) co_return OnFailed();
    // A missing picture and one that is not valid Base64 both end up empty here, and then neither
    // callback runs.
    const std::string file = rt::FromBase64(TextIn(answer.body, "picture")).value_or("");
    if (file.empty()) co_return;
    auto picture = rt::DecodeImage(std::as_bytes(std::span(file)), "the account's picture");
    // Bytes that are no image still give a result, with name and e-mail but a null texture.
    OnGetResult(TextIn(answer.body, "name"), TextIn(answer.body, "email"),
                picture ? std::make_shared<rt::Texture>(std::move(*picture)) : nullptr);
}

rt::Routine LoginIOS(std::string authorizationCode, rt::Delegate<> onSuccess) {
    const rt::WebRequest request = Form("/cloud/login-ios", "authorizationCode", authorizationCode);
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    if (!answer.IsOk()) co_return;
    const std::string token = TextIn(answer.body, "msg");
    // Stored before `onSuccess`, which can thus already read it. An empty text does not overwrite
    // an earlier token.
    if (!token.empty()) rt::ProtectedStore::Set(RefreshTokenKey, token);
    onSuccess();
}

rt::Routine RefreshLoginIOS(std::string tocken, rt::Delegate<std::string> onSuccess,
                            rt::Delegate<> onFailed) {
    const rt::WebRequest request = Opening("/cloud/refresh-ios", "refreshToken", tocken);
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    if (!answer.IsOk()) co_return;
    // The verdict is in the body and not in the status: an answer that is ok but has another `msg`
    // counts as a refusal.
    if (TextIn(answer.body, "msg") == "success")
        onSuccess(TextIn(answer.body, "email"));
    else
        onFailed();
}

// --- The automatic copy

rt::Routine SaveFileAuto(std::string id, bool feedback) {
    // Leaves before `UploadSave`, which would wait for the disk and then log a failure although
    // there is nobody to send to.
    if (!ServerAddress::Current()) co_return;
    const rt::WebRequest request = Opening(feedback ? "/auto/save_feedback" : "/auto/save", "id", id);
    std::string sent;
    rt::WebAnswer answer;
    co_await UploadSave(request, &sent, &answer);
    LogFailure("save failed: ", answer);
}

rt::Routine SaveFileCorrupt(std::string id, std::string path) {
    if (!rt::Files::Exists(path)) co_return;
    // Does not use `UploadSave`, which would send the current save in place of the file at `path`.
    const rt::WebRequest request =
        WithFile(Form("/auto/save_corrupt", "id", id), rt::Files::Read(path).value_or(""));
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    LogFailure("save failed: ", answer);
}

rt::Routine LoadFileAuto(std::string id, std::optional<std::string>* copy) {
    const rt::WebRequest request = Opening("/auto/load", "id", id);
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    // Only a 404 says that there is no copy. Any other failure, such as 500 or status 0, leaves
    // `copy` as the caller passed it.
    if (answer.IsOk())
        *copy = std::move(answer.body);
    else if (answer.status == 404)
        copy->emplace();
}

rt::Routine DelFileAuto(std::string id) {
    const rt::WebRequest request = Opening("/auto/delete", "id", id);
    rt::WebAnswer answer;
    co_await AskServer(request, &answer);
    LogFailure("delete failed: ", answer);
}

}   // namespace Common::Util
