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
    static void Forget();
    /// The purposes that adverts need are allowed.
    static bool AllowsPurposes();
};

/// What the store knows of the player's age.
class AgeSignals {
public:
    /// "age status= lower= upper= approval= approved= install=", "unsupported", "failed text=".
    static void Ask(ServiceReply reply);
};

}   // namespace rt
