/*
 * Loads sprites before their atlas has come, then hands the atlas over and checks that each
 * waiting sprite gets its own part. The late handler only stores the answers, so the test decides
 * when they are given. A broken atlas must fail with an error that names it.
 */
#include "runtime/ui/Sprite.h"

#include <gtest/gtest.h>

#include "runtime/core/Error.h"
#include "runtime/draw/Texture.h"
#include "runtime/scene/Asset.h"
#include "tests/runtime/ui/UiWorld.h"

namespace {

std::shared_ptr<rt::SpriteAtlas> MakeAtlas(const char* sprites) {
    return rt::SpriteAtlas::Read(sprites, "Icons", std::make_shared<rt::Texture>(rt::Image(64, 32)));
}

}   // namespace

TEST(UiSprites, AllThatWaitShowWhenTheirAtlasArrives) {
    UiWorld game;
    rt::AddSpriteLoaders();
    std::string asked;
    std::vector<rt::SpriteAtlas::Answer> answers;
    rt::SpriteAtlas::SetLateHandler([&](const std::string& tag, rt::SpriteAtlas::Answer answer) {
        asked += tag + " ";
        answers.push_back(std::move(answer));
    });
    auto& first = game.Make<rt::UiImage>("first", {0, 0, 100, 100});
    auto& second = game.Make<rt::UiImage>("second", {0, 0, 100, 100});
    first.SetSprite(rt::Assets::Load<rt::Sprite>("Packs/Tour.spriteatlas#cup"));
    second.SetSprite(rt::Assets::Load<rt::Sprite>("Packs/Tour.spriteatlas#ball"));
    // Its answer is still called later, with nobody left to receive the sprite and no such name in
    // the atlas.
    rt::Assets::Load<rt::Sprite>("Packs/Tour.spriteatlas#gone");   // nobody holds it any more
    EXPECT_EQ(asked, "Tour Tour Tour ");
    game.Step();
    EXPECT_FALSE(first.Sprite()->IsThere());

    const auto atlas =
        MakeAtlas(R"({"sprites": {"cup": {"area": [0, 0, 32, 32]}, "ball": {"area": [32, 0, 32, 16]}}})");
    for (const auto& answer : answers) answer(atlas);
    game.Step();
    EXPECT_EQ(first.Sprite()->Size(), (rt::Vec2{32, 32}));
    EXPECT_EQ(second.Sprite()->Area(), (rt::Rect{32, 0, 32, 16}));
    // The area divided by the texture's 64 by 32: 32/64, 0/32, 32/64 and 16/32.
    EXPECT_EQ(second.Sprite()->Uv(), (rt::Rect{0.5f, 0, 0.5f, 0.5f}));
}

TEST(UiSprites, BrokenAtlasNamesItsFile) {
    try {
        MakeAtlas(R"({"sprites": {"cup": {}}})");
        FAIL();
    } catch (const rt::DataError& error) {
        EXPECT_TRUE(std::string(error.what()).starts_with("Icons")) << error.what();
    }
}
