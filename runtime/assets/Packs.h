#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "runtime/assets/Bundle.h"
#include "runtime/scene/Routine.h"

namespace rt {

/// Loads the bundle inside a delivered pack. Done one frame later.
class PackBundle {
public:
    bool IsDone() const { return isDone; }
    float Progress() const { return isDone ? 1 : 0; }
    const std::shared_ptr<Bundle>& Result() const { return bundle; }   // none when it is broken

private:
    friend class PackRequest;
    std::shared_ptr<Bundle> bundle;
    bool isDone = false;
};

/// A pack being fetched.
class PackRequest {
public:
    enum class Status { Downloading, WaitingForWifi, Done, Failed, Cancelled };

    Status State() const { return status; }
    bool IsDone() const { return status >= Status::Done; }
    int Error() const { return error; }   // 0 = none
    float Progress() const { return progress; }
    void Cancel();
    std::shared_ptr<PackBundle> LoadBundle();

private:
    friend class Packs;
    static Routine Open(std::shared_ptr<PackBundle> load, std::string file);

    std::string name;
    Status status = Status::Downloading;
    int error = 0;
    float progress = 0;
};

/// The store's delivery service. Here packs lie in the folder `packs` of the shipped files, and the service
/// script tells how long they take and what goes wrong: `packs.fetch: progress share=0.5 after 1; waiting
/// after 2; done after 3` or `failed code=-2`.
class Packs {
public:
    static std::shared_ptr<PackRequest> Fetch(std::string_view name);
    /// Asks the player whether mobile data may be used. True once he has answered, whatever he said.
    static std::shared_ptr<bool> ConfirmMobileData();
};

}   // namespace rt
