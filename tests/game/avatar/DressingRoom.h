/*
 * The fixtures that the avatar tests share. SetUp fills the two records, kit and look; a test
 * changes them, loads a man with NewMan, puts the records on him with Dress and asks Drawn what
 * can be seen. The second fixture adds a driver and skips its tests where there is none.
 */
#pragma once

#include <gtest/gtest.h>

#include <set>

#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tests/TestGame.h"
#include "tools/look/scenes/Stage.h"

/// The game with all that ships and no scene, and the records of one plain man.
struct DressingRoom : testing::Test {
    // The driver comes before the game in the order of the members, so it exists before the game
    // starts and outlives it. It may be null even when drawing was asked for.
    explicit DressingRoom(bool draws = false) : gpu(draws ? rt::Gpu::Offscreen(64, 64) : nullptr) {}

    std::unique_ptr<rt::Gpu> gpu;
    TestGame game;
    PlayerKitPathInfo kit;
    PlayerAppearancePathInfo look;

    void SetUp() override {
        StagedGame::Prepare();
        kit = TeamAvatarHelper::GetTeamKitPathInfo(1001);
        kit.SleeveType = SleeveType::NoneSleeve;
        // Fields not named here keep their defaults, so he has no beard, glasses or gloves.
        look = {.SkinPath = TeamAvatarHelper::GetSkinPathByName("skin_asian"),
                .FaceTexturePaths = {TeamAvatarHelper::GetFacePathByName("face/skin_asian")},
                .HairColor = rt::Color::Hex(0x5A2F2A),
                .HairDarkColor = rt::Color::Hex(0x2B1724),
                .HairSpecColor = rt::Color::Hex(0x7E4A2E),
                .HairMeshName = "hair_short",
                .BodyType = BodyType::Normal,
                .HeadMeshInfo = {TeamAvatarHelper::ParseHeadMorph("")}};
    }

    // A fresh copy for each call. The caller gets a reference and does not own the man.
    static rt::Object& NewMan(const char* form = "skin") {
        return rt::Template::Load(std::string("Assets/GameData/Player/") + form)->Copy();
    }
    void Dress(rt::Object& man, bool inMatch = true) const {
        // Set from the look each time, so that a man dressed as a woman before turns back with the
        // next look.
        PlayerAppearanceTool::GetPlayerRenders(man).female = look.IsFemale();
        PlayerAppearanceTool::ApplyAllInfo(man, kit, look, inMatch, {}, true, false);
    }

    using Names = std::set<std::string>;
    static Names Drawn(const rt::Object& man) {
        Names names;
        // A set holds a name once, so two enabled renderers of the same name count as one.
        for (const rt::Renderer* renderer : man.AllBelow<rt::Renderer>())
            if (renderer->IsEnabled()) names.insert(renderer->Name());
        return names;
    }
};

/// The same with a driver.
struct DrawnDressingRoom : DressingRoom {
    DrawnDressingRoom() : DressingRoom(true) {}
    void SetUp() override {
        // The skip also returns, so the base is not set up and the body of the test does not run.
        if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
        DressingRoom::SetUp();
    }

    /// Row 0 is the top row.
    static rt::Image PixelsOf(const rt::Texture& texture) {
        // Drawing into a target first makes any texture readable, compressed ones too. Reading
        // gives the bottom row first, hence the flip.
        rt::RenderTarget copy(texture.Width(), texture.Height());
        rt::PixelDrawing(copy, {0, 0, 1, 1}).Add(texture, {0, 0, 1, 1});
        rt::Image image = *copy.Read();
        image.FlipRows();
        return image;
    }
};
