#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene/Asset.h"
#include "runtime/scene/Fields.h"

namespace rt {

/// A movement of named nodes with a length, and calls at certain moments of it.
///
///     {"length": 0.6,
///      "tracks": [{"node": "Cover", "property": "UiGroup.alpha", "keys": [[0, 0], [0.3, 1], [0.6, 0]]},
///                 {"node": "Cover/Logo", "property": "rotation", "keys": [[0, 0, 0, 0], [0.6, 0, 0, 360]]}],
///      "events": [{"time": 0.3, "method": "Covered"}, {"time": 0.6, "method": "Over", "number": 1}]}
///
/// A key is its time and the value's numbers. Properties: position, rotation (degrees), scale, active, or a
/// saved field of a component. Shared by everybody who plays it.
class Clip : public Asset {
public:
    struct Track {
        std::string node;   // path from the player's object; empty: that object
        std::string property;
        std::vector<std::vector<float>> keys;
        bool isSmooth = false;   // level at every key, else straight between them
        static void Describe(Fields<Track>& saved);

        int Width() const { return keys.empty() ? 0 : static_cast<int>(keys[0].size()) - 1; }
        std::array<float, 4> At(float time) const;
    };
    /// Calls this method on every component beside the player that has it.
    struct Event {
        float time = 0;
        std::string method;
        Value argument;
        int number = 0;   // given by `AddEvent`
    };

    /// Throws `rt::DataError`.
    static std::shared_ptr<Clip> Read(std::string_view text, std::string_view file);

    float Length() const { return length; }
    bool Loops() const { return loops; }
    const std::vector<Track>& Tracks() const { return tracks; }
    const std::vector<Event>& Events() const { return events; }
    size_t Bytes() const override;

    /// Returns a number to remove it with. It reaches all who play this clip, so the argument should tell
    /// whose event it is.
    int AddEvent(float time, std::string_view method, Value argument);
    void RemoveEvent(int number);

private:
    float length = 0;
    bool loops = false;
    std::vector<Track> tracks;
    std::vector<Event> events;   // by time, then by adding
    int lastNumber = 0;
};

}   // namespace rt
