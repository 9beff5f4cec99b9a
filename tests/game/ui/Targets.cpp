/*
 * Draws into real render targets and checks what comes out: the shared pool that lends targets and
 * takes them back, a coloured glow baked behind a headline, and depth of field in a poster view.
 * The tests draw or step the game first and then read pool counts or pixels. The pool is one
 * shared instance that the portraits and the glow's masks also use, so its counts show whether a
 * target was given back or a bake was repeated.
 */
#include "game/avatar/portrait/PortraitStudio.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/ui/graphics/AutoRecycleRenderTexturePool.h"
#include "game/ui/texts/RainbowGlowBehindText.h"
#include "runtime/draw/Camera.h"
#include "runtime/ui/Canvas.h"
#include "tests/game/avatar/DressingRoom.h"
#include "tools/look/scenes/Scenes.h"

namespace {

using PooledTargets = DrawnDressingRoom;

TEST_F(PooledTargets, ComeBackOnceUpToALimitAlsoWhenTheirOwnerGoes) {
    auto& pool = Common::CommonAutoRecycleRenderTexturePool::Instance();
    const rt::TargetShape shape{8, 8};
    std::vector<std::shared_ptr<rt::RenderTarget>> lent(13);
    for (auto& target : lent) target = pool.GetRenderTextureManual(shape);
    // Released here and again in the loop, yet it takes up one place. The pool keeps 12 of a
    // shape: if lent[0] counted twice, lent[11] would be turned away too, and not just lent[12].
    pool.Release(lent[0]);
    for (const auto& target : lent) pool.Release(target);
    EXPECT_EQ(pool.GetPoolSize(shape), 12);
    EXPECT_TRUE(lent[11]->IsCreated());
    EXPECT_FALSE(lent[12]->IsCreated());

    rt::Object& owner = rt::Object::Create("Owner");
    pool.GetRenderTexture(4, 4, owner);
    // Nobody releases this target by hand: with its owner gone, Update drops the binder and takes
    // it back. The 30 steps make 6 s.
    owner.DestroyNow();
    game.Step(30, 0.2);
    pool.Update();
    EXPECT_EQ(std::pair(pool.BinderCount(), pool.TotalRenderTextureCount()), std::pair(0, 1));
    EXPECT_FALSE(lent[11]->IsCreated());   // the others have waited too long
}

TEST_F(PooledTargets, TwentyPortraitsShareOne) {
    auto& pool = Common::CommonAutoRecycleRenderTexturePool::Instance();
    // Each portrait must give its target back before the next one asks, or the total would rise
    // above one.
    for (int body = 0; body < 20; ++body) PortraitStudio::Take({16, 32}, [](rt::Object&) {});
    EXPECT_EQ(std::pair(pool.BinderCount(), pool.TotalRenderTextureCount()), std::pair(0, 1));
}

using HeadlineBands = DrawnDressingRoom;

TEST_F(HeadlineBands, AreBakedOnceAndAgainForAnotherText) {
    rt::Object& page = game.Add<rt::UiBox>().Owner();
    page.Add<rt::Canvas>();
    rt::Object& headline = rt::Object::Create("Headline", page);
    headline.Add<rt::UiBox>().SetSize({600, 100});
    auto& label = headline.Add<rt::UiText>();
    label.SetStyle({.align = rt::TextAlign::Center, .anchor = rt::TextAnchor::Middle});
    label.SetText("Winner");
    auto& glow = headline.Add<Common::RainbowGlowBehindText>();
    glow.glowMaterial = rt::Assets::Load<rt::Material>("Assets/Models/ui/rainbow_glow.mat");
    glow.horizontalBlur = 30;   // beyond the margin
    game.Step(2);
    // The glow's picture is the page's first child, ahead of the headline, so it is drawn behind
    // the letters.
    const auto baked = page.Child(0).Get<rt::UiRawImage>()->ShownTexture();
    const rt::Image pixels = PixelsOf(*baked);
    EXPECT_GT(pixels.Pixel(pixels.width / 5, pixels.height / 2).b, 240);
    EXPECT_GT(pixels.Pixel(pixels.width * 4 / 5, pixels.height / 2).g, 220);

    const auto mask = rt::TargetShape{baked->Width(), baked->Height(), {.depth = false}};
    auto& pool = Common::CommonAutoRecycleRenderTexturePool::Instance();
    pool.ReleaseAll();   // each bake leaves its mask there
    // Five frames with an unchanged text must not bake again, or a mask would be back in the pool.
    game.Step(5);
    EXPECT_EQ(pool.GetPoolSize(mask), 0);

    label.SetText("Winner of the cup");
    game.Step();
    EXPECT_GT(page.Child(0).Get<rt::UiRawImage>()->ShownTexture()->Width(), baked->Width() * 3 / 2);
    // The blur is too wide for both bakes, but the warning comes once.
    EXPECT_EQ(game.Log().Count("larger than marginX"), 1);
}

using DepthOfField = DrawnDressingRoom;

TEST_F(DepthOfField, SoftensTheCrowdButNotTheScorerAndIsOffAtQuality1) {
    StagedGame::SetQuality(2);
    Moment moment("close", {270, 480});
    // Grain would differ from take to take and spoil the exact comparison below.
    moment.stage.Lens().Get<PosterCamera>()->grain = 0;
    const auto take = [&] { return *moment.stage.Take(moment.view)->Read(); };
    const rt::Image sharp = take();
    Common::FastDepthOfField& blur = moment.FocusOnHero();
    const rt::Image soft = take();

    // Sums the squared steps in red between horizontal neighbours in a square of 16 by 16 pixels;
    // reds of 100 and 90 add 100. It reads one column further right, so the middle must lie well
    // inside the picture.
    const auto contrast = [](const rt::Image& picture, rt::Vec3 middle) {
        int sum = 0;
        for (int y = int(middle.y) - 8; y < int(middle.y) + 8; ++y)
            for (int x = int(middle.x) - 8; x < int(middle.x) + 8; ++x) {
                const int step = picture.Pixel(x, y).r - picture.Pixel(x + 1, y).r;
                sum += step * step;
            }
        return sum;
    };
    const rt::Vec3 scorer = moment.men[0]->Place().Position();
    // At the scorer's feet and higher up the picture must stay exactly as it was.
    for (const float height : {0.f, 1.2f}) {
        const rt::Vec3 pixel = moment.view.ToPixels(scorer + rt::Vec3{0, height, 0});
        EXPECT_EQ(contrast(soft, pixel), contrast(sharp, pixel)) << height;
    }
    const rt::Vec3 crowd = moment.view.ToPixels({68, 6, 3});
    EXPECT_LT(contrast(soft, crowd) * 3, contrast(sharp, crowd));

    StagedGame::SetQuality(1);
    EXPECT_FALSE(blur.IsEnabled());
    EXPECT_FALSE(moment.FocusOnHero().IsEnabled());
    EXPECT_EQ(moment.stage.Lens().effects.size(), 1u);
}

}   // namespace
