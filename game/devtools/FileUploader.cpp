/*
 * Uploads one file as a coroutine and reports through the callback. A missing file ends it at
 * once; otherwise the request is sent, awaited without blocking, and its answer turned into one
 * success flag and one text.
 */
#include "game/devtools/FileUploader.h"

#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Format.h"
#include "runtime/web/Client.h"

// The parameters are taken by value, since the routine outlives the call that started it and still
// needs them after the wait.
rt::Routine PZ::FileUploader::Upload(std::string path, std::function<void(bool, const std::string&)> done,
                                     Headers headers) {
    if (!rt::Files::Exists(path)) {
        done(false, "上传文件不存在或无法访问：" + path);
        co_return;
    }
    const std::string service = rt::Settings::GetString("upload_service");
    // Stands as the outcome if no request is made, so both cases share the report at the end.
    rt::WebAnswer answer{.error = "the setting upload_service names no https address"};
    if (service.starts_with("https://")) {
        headers.insert(headers.begin(), {"Content-Type", "application/octet-stream"});
        // Only the file name goes into the address: "logs/run 1.txt" is sent as "run%201.txt". A
        // path without a slash is used whole.
        const auto call = rt::WebClient::Send(
            {.address =
                 service + "/upload/" + rt::PercentEncode(path.substr(path.rfind('/') + 1)) + "?overwrite",
             .headers = std::move(headers),
             .putFile = path,
             .seconds = 300});
        co_await rt::Until([&] { return call->IsDone(); });
        answer = call->Answer();
    }
    done(answer.IsOk(), answer.IsOk() ? answer.body
                                      : rt::Format("上传失败，HTTP {0}：{1}\n{2}", answer.status,
                                                   answer.error, answer.body));
}
