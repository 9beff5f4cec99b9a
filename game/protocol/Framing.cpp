/*
 * Builds frames with a length in front and cuts a stream back into them. After a Reader::Add, Next
 * can be called until it gives none; taken marks how far it has come.
 */
#include "game/protocol/Framing.h"

#include <utility>

namespace Framing {

namespace {

uint16_t NumberAt(std::string_view bytes, size_t place) {
    return static_cast<uint16_t>(uint8_t(bytes[place]) + 256 * uint8_t(bytes[place + 1]));
}

}   // namespace

std::optional<std::string> Pack(uint16_t op, std::string_view body) {
    if (body.size() > LongestBody) return std::nullopt;
    // The op counts too: a body of 3 bytes gives length 5 and a frame of 7.
    const size_t length = body.size() + 2;
    std::string frame = {char(length), char(length >> 8), char(op), char(op >> 8)};
    return frame.append(body);
}

void Reader::Add(std::string_view bytes) {
    // Used bytes go only here, which keeps the bodies from Next readable until then.
    if (!isBroken) buffer.erase(0, std::exchange(taken, 0)).append(bytes);
}

std::optional<Reader::Frame> Reader::Next() {
    const std::string_view rest = std::string_view(buffer).substr(taken);
    if (rest.size() < 2) return std::nullopt;
    const size_t length = NumberAt(rest, 0);
    isBroken = length < 2;
    if (isBroken || rest.size() < length + 2) return std::nullopt;
    taken += length + 2;
    return Frame{NumberAt(rest, 2), rest.substr(4, length - 2)};
}

}   // namespace Framing
