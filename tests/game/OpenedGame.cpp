/*
 * Sets screen, language and content folder, then opens the game, and afterwards steps it until a
 * wanted scene or node exists. Drawing is decided at construction: without GOALRUSH_PICTURES there
 * is no `gpu`, and `Picture` returns at once.
 */
#include "tests/game/OpenedGame.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "game/app/Start.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Image.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/UiText.h"

OpenedGame::OpenedGame(const Device& device) {
    if (std::getenv("GOALRUSH_PICTURES")) gpu = rt::Gpu::Offscreen(device.width, device.height);
    if (gpu) gpu->isWatched = false;
    rt::Profile& profile = rt::Profile::Current();
    rt::Screen::SetWindow(device.width, device.height);
    profile.languageTag = device.language;
    // "en-US" gives "en"; a tag without a hyphen, such as "th", stays whole because `find` then
    // returns npos.
    profile.languageName = device.language.substr(0, device.language.find('-'));
    rt::Folders::SetData(device.content.empty() ? BUILD_DIR "/content" : device.content);
    OpenGame();
}

bool OpenedGame::Reach(std::string_view path) {
    return WaitUntil([&] { return rt::Object::FindInScenes(path); });
}

void OpenedGame::ReachStartPage() {
    ASSERT_TRUE(WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }))
        << "the game stays in its splash";
    // Progress is only raised, so a save that is already further on keeps its value.
    if (GameProgress::RawProgress() < 2) GameProgress::SetProgress(2);
    SyncIntData::SetInt(Srv::select_role, 1);
    ASSERT_TRUE(Reach("StartPage")) << "the game stays in its loading screen";
    Step(2);
}

std::string OpenedGame::TextOf(std::string_view path) const {
    // A node without a label gives an empty string, which a caller can't tell from an empty label.
    const auto* label = Find(path).GetBelow<rt::UiText>();
    return label ? label->Text() : std::string();
}

void OpenedGame::Picture(const std::string& name) {
    const char* folder = std::getenv("GOALRUSH_PICTURES");
    if (!gpu || !folder) return;
    gpu->isWatched = true;
    // One frame with a tiny time step draws the current state and hardly moves animations on.
    Step(1, 1e-6);
    gpu->isWatched = false;
    const auto picture = gpu->WholeWindow().Read();
    ASSERT_TRUE(picture);
    EXPECT_TRUE(rt::SavePng(*picture, std::string(folder) + "/" + name + ".png"));
}
