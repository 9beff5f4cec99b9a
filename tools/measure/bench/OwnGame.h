#pragma once

#include <unistd.h>

#include <filesystem>
#include <optional>

#include "game/app/DirectMatch.h"
#include "game/app/Start.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Format.h"
#include "runtime/device/Screen.h"
#include "runtime/scene/Frame.h"

/// A game of its own, in a folder of its own, before its first frame.
struct OwnGame {
    explicit OwnGame(const std::optional<DirectMatch>& match = {}, int width = 1080, int height = 1920)
        : folder(std::filesystem::temp_directory_path() / rt::Format("goalrush-bench-{0}", getpid())) {
        rt::Folders::UseRoot(folder);
        rt::Screen::SetWindow(width, height);
        if (match) match->Ask();
        OpenGame();
    }
    ~OwnGame() {
        rt::Frame::End();
        std::filesystem::remove_all(folder);
    }
    OwnGame(const OwnGame&) = delete;

    std::string folder;
};
