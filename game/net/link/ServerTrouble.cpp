/*
 * Remembers why the named server cannot be reached and turns that into log lines and text ids.
 * Reports end in Note, some by way of HasTurnedAway, HasNotInvited or HasRefusedLogin, and share
 * one state. HasAnswered clears the reason, while TryAgain lifts it only if another machine took
 * over. Now reads the state and, with no reason noted, asks ServerLink how long the current
 * attempt has lasted.
 */
#include "game/net/link/ServerTrouble.h"

#include <utility>

#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/protocol/KickReason.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

constexpr double patience = 5;   // s, until an attempt counts as silence

struct TroubleState {
    std::optional<ServerTrouble::Kind> kind;
    bool isWebLogged = false, hasToldWhy = false;
    // Outlives a reset of `kind`, but is shown only while `kind` is OtherMachine.
    std::string otherMachine;
};
rt::Static<TroubleState> trouble;

bool IsServerNamed() {
    return ServerAddress::Current() && ServerAddress::Current()->isNamed;
}

std::string PlaceOf(int ServerAddress::*port) {
    const ServerAddress* server = ServerAddress::Current();
    return server ? rt::Format("{0}:{1}", server->host, server->*port) : "";
}

}   // namespace

void ServerTrouble::Note(Kind kind, std::string_view reason) {
    // An unreadable file passes without a named server, as it is the very reason why none is
    // known.
    if (kind != Kind::FileUnreadable && !IsServerNamed()) return;
    // The newest kind is stored even when nothing is logged. After Silent and then Full, the log
    // has the line for Silent, but Now returns "server_full".
    if (std::exchange(trouble->kind, kind)) return;
    if (kind == Kind::FileUnreadable)
        rt::Log::Error("no server, the game plays offline: {0}", reason);
    else
        rt::Log::Error("the server {0} cannot be reached: {1}", PlaceOf(&ServerAddress::port), reason);
}

void ServerTrouble::NoteWeb(std::string_view reason) {
    if (IsServerNamed() && !std::exchange(trouble->isWebLogged, true))
        rt::Log::Error("the web side of the server, {0}, cannot be reached: {1}",
                       PlaceOf(&ServerAddress::webPort), reason);
}

void ServerTrouble::HasAnswered() {
    trouble->kind.reset();
    trouble->hasToldWhy = false;
}

void ServerTrouble::HasTurnedAway(const Srv::KickOutMessage& told) {
    constexpr int longestAddress = 45;
    // Tells HasRefusedLogin that the reason is known; otherwise the closing of the link could
    // replace it with OtherProgram.
    trouble->hasToldWhy = true;
    switch (static_cast<KickReason>(told.reason_code())) {
        case KickReason::OtherMachine:
            trouble->otherMachine = rt::CleanText(told.ip(), longestAddress);
            return Note(Kind::OtherMachine, trouble->otherMachine + " has logged in with the same id");
        case KickReason::TooManyNew:
            return Note(Kind::TooManyNew, "too many new players from this network");
        case KickReason::ServerFailed:
            return Note(Kind::HasFault, "it has a fault");
        case KickReason::NotInvited:
            return HasNotInvited();
        case KickReason::Full:
            break;
    }
    // Full ends up here, and so does a reason code that no case above names.
    Note(Kind::Full, "it is full");
}

void ServerTrouble::HasNotInvited() {
    Note(Kind::NotInvited, "it lets in only whoever has its whole line");
}

void ServerTrouble::HasRefusedLogin() {
    // The flag is used up by the test, so one explanation covers one closed link; the next one
    // without a word from the server counts as OtherProgram.
    if (!std::exchange(trouble->hasToldWhy, false)) Note(Kind::OtherProgram, "it refuses the login");
}

bool ServerTrouble::IsSentAway() {
    return trouble->kind == Kind::OtherMachine;
}

void ServerTrouble::TryAgain() {
    if (IsSentAway()) trouble->kind.reset();
}

std::optional<ServerTrouble::Words> ServerTrouble::Now() {
    // Has to come before the table below, which has no entry for OtherMachine. The place is the
    // other machine here, not the server.
    if (IsSentAway()) return Words{"server_other_machine", trouble->otherMachine};
    if (!trouble->kind) {   // nothing has failed yet, but a machine that drops what it gets is tried for long
        const auto connecting = ServerLink::SecondsConnecting();
        if (!IsServerNamed() || !connecting) return std::nullopt;
        // At 4.9 s the text is still "server_connecting", from 5 s on it is "server_silent".
        return Words{*connecting < patience ? "server_connecting" : "server_silent",
                     PlaceOf(&ServerAddress::port)};
    }
    // Indexed by Kind, so both must keep the same order: Silent is 0, NotInvited is 7. A new kind
    // needs its id at the same position, ahead of OtherMachine.
    constexpr const char* ids[] = {"server_silent",          "server_other_key",  "server_other_program",
                                   "server_file_unreadable", "server_full",       "server_too_many_new",
                                   "server_has_fault",       "server_not_invited"};
    return Words{ids[static_cast<int>(*trouble->kind)], PlaceOf(&ServerAddress::port)};
}
