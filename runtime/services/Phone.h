#pragma once

#include "runtime/services/Script.h"

namespace rt {

/// What a phone offers beside the screen. On the desktop most of it is only recorded.
class Phone {
public:
    static void Vibrate(int64_t milliseconds);
    static void Toast(std::string_view text);
    static std::string Clipboard();
    static void SetClipboard(std::string_view text);
    /// Web and mail addresses only. The desktop opens one when the script answers "browser": by library call,
    /// never through a shell.
    static void OpenAddress(std::string_view address, std::string_view service = "phone.open");

    /// Turns true, or start-up waits for ever. Height in pixels.
    static bool IsCutOutKnown();
    static int CutOutHeight();
};

/// A picture handed to other apps. "shared path=", "cancelled". The desktop keeps a copy in the pictures
/// folder.
class Share {
public:
    static void Picture(std::string_view path, std::string_view title, ServiceReply reply = {});
};

/// What the system lets the game do.
class Permissions {
public:
    static bool Has(std::string_view name);
    static void Ask(std::string_view name, ServiceReply reply);   // "allowed", "denied", "never"
};

/// The store's own rating form. "done", "refused text=" (it offers none), "failed text=".
class Review {
public:
    static void Ask(ServiceReply reply);
};

/// The account of the cloud copy. Where the script answers "local" there is no outside service: the token is
/// 128 random bits that this device keeps as `cloud_token`.
class SocialLogin {
public:
    static bool IsSignedIn();
    static std::string Token();               // empty when not signed in; never log it
    static void SignIn(ServiceReply reply);   // "signed-in", "cancelled", "failed text="
    static void SignOut();
};

/// Time and place as outside services see them.
class TimeAndPlace {
public:
    static void Time(ServiceReply reply);    // "time utc=" seconds since 1970; "failed"
    static void Place(ServiceReply reply);   // "place latitude= longitude= country= city="; "none"
};

}   // namespace rt
