#pragma once

#include <memory>
#include <string>

#include "runtime/draw/gpu/Gpu.h"
#include "tests/TestGame.h"

/// The whole game with all that ships, opened as a player opens it.
///
/// With the environment variable GOALRUSH_PICTURES set to a folder it also draws, and `Picture` writes what
/// the player sees there.
class OpenedGame : public TestGame {
public:
    struct Device {
        int width = 1080, height = 1920;
        std::string language = "en-US";
        std::string content;   // another folder than the shipped one
    };
    OpenedGame() : OpenedGame(Device{}) {}
    explicit OpenedGame(const Device& device);

    /// Steps until the start page is there, as a player who has won the first match: a new one never sees it.
    void ReachStartPage();
    /// Steps until a node is there.
    [[nodiscard]] bool Reach(std::string_view path);
    std::string TextOf(std::string_view path) const;
    void Picture(const std::string& name);

private:
    std::unique_ptr<rt::Gpu> gpu;
};
