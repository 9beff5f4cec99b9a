#pragma once

#include <optional>

#include "game/app/DirectMatch.h"
#include "game/app/Start.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Random.h"
#include "runtime/device/Screen.h"
#include "runtime/scene/Frame.h"

/// A game of its own, in a folder of its own, before its first frame. Its luck is the same in each run.
struct OwnGame {
    explicit OwnGame(const std::optional<DirectMatch>& match = {}, int width = 1080, int height = 1920) {
        rt::Random::FixSeedForTest(1);
        rt::Folders::UseRoot(folder.path);
        rt::Screen::SetWindow(width, height);
        if (match) match->Ask();
        OpenGame();
    }
    ~OwnGame() { rt::Frame::End(); }
    OwnGame(const OwnGame&) = delete;

    const rt::TemporaryFolder folder;
};
