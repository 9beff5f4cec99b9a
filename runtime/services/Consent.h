#pragma once

#include "runtime/services/Script.h"

namespace rt {

/// The player's consent to data use.
class Consent {
public:
    enum class Status { Unknown, NotRequired, Required, Obtained };

    static Status Current();
    static void Update(ServiceReply reply);     // "updated", "failed text="; then ask `Current`
    static void ShowForm(ServiceReply reply);   // "closed", "failed text="
    /// The form in which he changes an earlier answer. Answers like `ShowForm`.
    static void ShowOptions(ServiceReply reply);
    static void Forget();
    /// The purposes that adverts need are allowed.
    static bool AllowsPurposes();
};

/// What the store knows of the player's age.
class AgeSignals {
public:
    /// "row" with a value for each column that is set, "empty", "unsupported" or "failed text=".
    static ServiceAnswer Query(std::string_view address);
};

}   // namespace rt
