#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Messages on the link between game and server: u16 length (body + 2), u16 op, body; low bytes first.
namespace Framing {

inline constexpr size_t LongestBody = 65533;

/// None for a body that the length cannot tell.
std::optional<std::string> Pack(uint16_t op, std::string_view body);

/// Cuts a stream into frames, however its bytes arrive.
class Reader {
public:
    struct Frame {
        uint16_t op;
        std::string_view body;   // until the next `Add`
    };

    void Add(std::string_view bytes);
    /// None while the next one is not whole, and for good once the stream is broken.
    std::optional<Frame> Next();
    /// A frame was too short for its op.
    bool IsBroken() const { return isBroken; }

private:
    std::string buffer;
    size_t taken = 0;
    bool isBroken = false;
};

}   // namespace Framing
