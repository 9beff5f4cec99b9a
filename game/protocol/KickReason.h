#pragma once

/// Why a server closes a link: the `reason_code` of the `KickOutMessage` that goes first.
enum class KickReason {
    OtherMachine,   // the same id has logged in elsewhere; all that older servers tell
    Full,           // no place is free
    TooManyNew,     // ids that the server has never seen, from one machine within an hour
    ServerFailed,   // its database, say
    NotInvited,     // the login came without the server's word
};
