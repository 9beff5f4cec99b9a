/*
 * Turns the service script's answers into the state of a request that the caller polls, and opens
 * the delivered pack as a bundle. The callbacks share ownership of what they fill, so it outlives
 * a caller who lets go.
 */
#include "runtime/assets/Packs.h"

#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Routine.h"
#include "runtime/services/Script.h"

namespace rt {

void PackRequest::Cancel() {
    // A finished request keeps its result.
    if (!IsDone()) status = Status::Cancelled;
}

std::shared_ptr<PackBundle> PackRequest::LoadBundle() {
    auto load = std::make_shared<PackBundle>();
    StartRoutine(Open(load, Folders::Data() + "/packs/" + name + ".package"));
    return load;
}

// Both parameters are values because the routine goes on after the caller's variables are gone.
Routine PackRequest::Open(std::shared_ptr<PackBundle> load, std::string file) {
    co_await NextFrame();
    load->bundle = Bundle::Open(file);
    load->isDone = true;
}

std::shared_ptr<PackRequest> Packs::Fetch(std::string_view name) {
    auto request = std::make_shared<PackRequest>();
    request->name = name;
    ServiceScript::Ask("packs.fetch", name, [request](const ServiceAnswer& answer) {
        // Answers after a cancel or an end change nothing.
        if (request->IsDone()) return;
        using Status = PackRequest::Status;
        // Without a share the progress stays where it was.
        request->progress = float(answer.Number("share", request->progress));
        if (answer.result == "waiting")
            request->status = Status::WaitingForWifi;
        else if (answer.result == "progress")
            request->status = Status::Downloading;
        else if (answer.result == "done") {
            request->status = Status::Done;
            request->progress = 1;
        } else {
            request->status = Status::Failed;
            // An answer without a code gives -1, since 0 means no error.
            request->error = answer.Int("code", -1);
        }
    });
    return request;
}

std::shared_ptr<bool> Packs::ConfirmMobileData() {
    auto isAnswered = std::make_shared<bool>(false);
    ServiceScript::Ask("packs.confirm", {}, [isAnswered](const ServiceAnswer&) { *isAnswered = true; });
    return isAnswered;
}

}   // namespace rt
