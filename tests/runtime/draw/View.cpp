/*
 * Checks the mapping between world and pixels in both directions, against a picking ray and
 * against the clip matrix, and then the culling of bounds. The views are plain values built in
 * place, with no game or driver behind them.
 */
#include "runtime/draw/View.h"

#include <gtest/gtest.h>

namespace rt {

TEST(View, FindsPixelsAndComesBack) {
    View view{.position = {1, 3, -2},
              .rotation = Quat::Euler(10, 90, 0),
              .fieldOfView = 50,
              .size = {720, 1280},
              .left = -90};
    // A size of 0 leaves the perspective from fieldOfView in force, 8 switches to orthographic.
    for (const float orthographicSize : {0.f, 8.f}) {
        view.orthographicSize = orthographicSize;
        for (const Vec3 world : {Vec3{9, 1, -3}, Vec3{30, 5, 4}}) {
            const Vec3 pixel = view.ToPixels(world);
            EXPECT_LT(Length(view.ToWorld({pixel.x, pixel.y}, pixel.z) - world), 0.001f);
            const Ray ray = view.PixelRay({pixel.x, pixel.y});
            // The cross product is zero when the point lies on the ray's line, however far along.
            EXPECT_LT(Length(Cross(world - ray.origin, ray.direction)), 0.002f);
            // What the driver would do with the same numbers.
            const Vec4 clip = view.WorldToClip() * Vec4{world.x, world.y, world.z, 1};
            EXPECT_NEAR((clip.x / clip.w / 2 + 0.5f) * 720 - 90, pixel.x, 0.05f);
            EXPECT_NEAR((clip.y / clip.w / 2 + 0.5f) * 1280, pixel.y, 0.05f);
            // Half the size and no left offset, so pixel.x = small.x * 2 - 90.
            const Vec3 small = view.In({360, 640}).ToPixels(world);
            EXPECT_NEAR(small.x * 2 - 90, pixel.x, 0.05f);
        }
    }
}

TEST(View, LooksAlongXWithMinusZOnTheRight) {
    const View view{.rotation = Quat::Euler(0, 90, 0), .size = {100, 100}};
    EXPECT_GT(view.ToPixels({10, 0, -1}).x, 50);
    EXPECT_GT(view.ToPixels({10, 1, 0}).y, 50);
    EXPECT_NEAR(view.ToPixels({10, 0, 0}).z, 10, 1e-4f);
    EXPECT_LT(view.ToPixels({-10, 0, 0}).z, 0);
}

TEST(View, SeesWhatIsInThePicture) {
    const View view{.near = 1, .far = 100, .size = {100, 100}};
    const auto box = [](Vec3 center) { return Bounds{center - Vec3{1, 1, 1}, center + Vec3{1, 1, 1}}; };
    EXPECT_TRUE(view.Sees(box({0, 0, 10})));
    EXPECT_TRUE(view.Sees(box({6, 0, 10})));   // half of it
    EXPECT_FALSE(view.Sees(box({12, 0, 10})));
    EXPECT_FALSE(view.Sees(box({0, 0, -10})));
    EXPECT_FALSE(view.Sees(box({0, 0, 200})));
    // All eight corners lie outside the view, those in front at z = 500 past far = 100, so testing
    // corners alone would miss it.
    EXPECT_TRUE(view.Sees({{-500, -1, -500}, {500, 0, 500}}));   // the ground it stands on
    EXPECT_FALSE(view.Sees(Bounds{}));
}

}   // namespace rt
