#pragma once

#include <optional>
#include <string>

#include "server/world/World.h"

namespace server {

/// Copies of saves, under `/cloud` and `/auto`. A copy is found by its secret alone, never by a player's id,
/// and comes back byte for byte: whether it is sound, the game finds out.
class Copies : public Topic {
public:
    explicit Copies(World& world);

private:
    enum class Slot { Cloud, Automatic, Feedback, Corrupt };   // stored: never renumber

    void ServeCloud(const std::string& ending, const std::string& tokenField);
    void ServeAutomatic();
    WebAnswer Keep(Slot slot, const std::string& digest, const WebRequest& request);
    void TakeRoom(Slot slot, const std::string& digest, bool isNew, int64_t bytes, const Origin& from);
    std::optional<std::string> Find(Slot slot, const std::string& secret) const;
    WebAnswer Delete(Slot slot, const std::string& secret);
    void LearnAboutPlayer(const WebRequest& request);

    World& world;
};

}   // namespace server
