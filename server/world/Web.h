#pragma once

#include <map>
#include <string>

#include "game/protocol/KickReason.h"
#include "runtime/core/Error.h"

namespace server {

/// Thrown by a handler for what no game would send: the web answers 400, the link closes.
struct BadRequest : rt::Error {
    using rt::Error::Error;
};
/// The same for who asks too much: 429.
struct TooManyRequests : BadRequest {
    using BadRequest::BadRequest;
};
/// He has done nothing wrong, and hears why the link closes.
struct NoRoom : TooManyRequests {
    NoRoom(const std::string& why, KickReason told) : TooManyRequests(why), told(told) {}

    KickReason told;
};

/// He does not know the server's word.
struct NotInvited : BadRequest {
    NotInvited() : BadRequest("it came without the server's word") {}
};

struct WebRequest {
    std::string method;   // "GET", "POST"
    std::string path;
    std::map<std::string, std::string> fields;   // of query and form, files too
    std::string address = "127.0.0.1";           // of the asker
    std::string word;                            // that he has given

    const std::string& Field(const std::string& name) const {
        const auto found = fields.find(name);
        if (found == fields.end()) throw BadRequest("no field " + name);
        return found->second;
    }
};

struct WebAnswer {
    int status = 200;
    std::string body;
};

}   // namespace server
