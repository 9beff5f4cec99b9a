/*
 * Places boxes under a canvas and compares their sizes and corners with numbers worked out by
 * hand. A UiWorld supplies the canvas, and Box puts an object at x, y, width and height, counted
 * from the lower left. Changes to a box itself can be read at once, while layouts do their work in
 * the next step or when Layout::RebuildNow is called. That is why the layout tests step the game
 * between a change and its check.
 */
#include <gtest/gtest.h>

#include "runtime/tween/Tween.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/WrapLayout.h"
#include "tests/runtime/ui/UiWorld.h"

namespace {

// Writes each child as "name:x,y widthxheight" in whole units, in the order of the children.
// Corner 0 is the lower left and corner 2 the upper right one. Two blanks follow each entry, also
// the last, so the expected texts end with them.
std::string Areas(const rt::Object& parent) {
    std::string text;
    for (const rt::Object* child : parent.Children()) {
        const auto corners = rt::UiBox::Of(*child).WorldCorners();
        text += rt::Format("{0}:{1:F0},{2:F0} {3:F0}x{4:F0}  ", child->Name(), corners[0].x, corners[0].y,
                           corners[2].x - corners[0].x, corners[2].y - corners[0].y);
    }
    return text;
}

}   // namespace

TEST(UiCanvas, FitsEveryScreen) {
    struct Case {
        const char* what;
        int width, height;
        float canvasWidth, canvasHeight;
    };
    // The tall phone takes its scale from the width alone: 1080 / 1242 = 0.87, and 2400 / 0.87
    // gives 2760. The tablet and the wide window fit a mix of both ratios as powers. For the
    // tablet, 1536 / 1242 = 1.237 and 2048 / 2208 = 0.928 give 1.237^0.4 * 0.928^0.6 = 1.041, and
    // 1536 / 1.041 is about 1476.
    const Case cases[] = {
        {"the design's own", 1242, 2208, 1242, 2208},
        {"tall phone", 1080, 2400, 1242, 2760},
        {"tablet", 1536, 2048, 1476, 1968},   // 0.6 of the height counts
        {"wide window", 1600, 1200, 2084, 1563},
    };
    for (auto [what, width, height, canvasWidth, canvasHeight] : cases) {
        SCOPED_TRACE(what);
        UiWorld game(width, height);
        game.Step();
        const rt::Vec2 size = rt::UiBox::Of(game.Root()).Size();
        EXPECT_NEAR(size.x, canvasWidth, 1);
        EXPECT_NEAR(size.y, canvasHeight, 1);
        // A point of the canvas is the pixel it is drawn at.
        const auto corners = rt::UiBox::Of(game.Root()).WorldCorners();
        EXPECT_NEAR(corners[0].x, 0, 0.1);
        EXPECT_NEAR(corners[2].y, height, 0.1);
    }
}

TEST(UiBox, FollowsItsAnchors) {
    UiWorld game;
    rt::Object& panel = game.Box("panel", {100, 100, 400, 200});
    rt::UiBox& box = rt::UiBox::Of(game.Box("part", {0, 0, 50, 20}, &panel));
    const auto lowerLeft = [&] { return box.WorldCorners()[0]; };

    // Anchors and pivot at the upper right: the panel's corner is at 500, 300, the offset leads to
    // 490, 290, and less the size of 50 x 20 the lower left corner is at 440, 270.
    box.SetAnchors({1, 1}, {1, 1});
    box.SetPivot({1, 1});
    box.SetAnchoredPosition({-10, -10});
    EXPECT_EQ(lowerLeft(), (rt::Vec3{440, 270, 0}));

    box.Fill();
    // With anchors on all sides the size follows the panel less 10 at each edge: 400 - 20 = 380,
    // and later 600 - 20 = 580.
    box.SetOffsets({10, 10}, {-10, -10});
    EXPECT_EQ(box.Size(), (rt::Vec2{380, 180}));
    rt::UiBox::Of(panel).SetSize({600, 300});
    EXPECT_EQ(box.Size(), (rt::Vec2{580, 280}));
    box.SetSize({100, 100});   // whatever the anchors are
    EXPECT_EQ(box.Size(), (rt::Vec2{100, 100}));
    box.SetAnchors({0, 0}, {0, 0});
    // The big step from one width to another may leave a small rounding error in the result. What
    // counts is that asking for the same width again changes nothing more.
    for (const float width : {3355.55f, 1098.f}) box.SetSize({width, 1});
    const rt::Vec2 settled = box.Size();
    box.SetSize({1098, 1});
    EXPECT_EQ(box.Size(), settled) << "each of a layout's passes would bring another one";
}

TEST(UiBox, TakesOverWhatATweenMoved) {
    UiWorld game;
    rt::Object& object = game.Box("part", {100, 50, 50, 20});
    rt::UiBox& box = rt::UiBox::Of(object);
    // The tween moves the object's place and not the box, so the box has to work out its anchored
    // position from there: 100 + 30 = 130.
    rt::MoveTo(object, object.Place().LocalPosition() + rt::Vec3{30, 0, 0}, 0.1f);
    game.Wait(0.2);
    EXPECT_NEAR(box.AnchoredPosition().x, 130, 0.01);
    // If the box still held the old 100, setting the size would throw the object back.
    box.SetSizeDelta({60, 20});   // a later change builds on it
    EXPECT_NEAR(box.AnchoredPosition().x, 130, 0.01);
}

TEST(UiBox, NewParentKeepsLocalOrWorldPlace) {
    UiWorld game;
    rt::Object& a = game.Box("a", {100, 100, 400, 400});
    rt::Object& b = game.Box("b", {300, 300, 400, 400});
    rt::Object& part = game.Box("part", {10, 10, 50, 50}, &a);
    // Without keeping the world place, the 10, 10 are now counted from b, which puts the part at
    // 310, 310.
    part.SetParent(b, false);
    EXPECT_EQ(rt::UiBox::Of(part).AnchoredPosition(), (rt::Vec2{10, 10}));
    // Keeping the world place: 310 less the 100 of the new parent is 210.
    part.SetParent(a, true);
    EXPECT_EQ(rt::UiBox::Of(part).AnchoredPosition(), (rt::Vec2{210, 210}));
}

// Gives a, b and c a layout item with the wanted widths, in that order, and a height of 50. It
// takes the widths from the back, which is why the names run backwards; there must be at least
// three of them. The vector is a copy that is used up here.
static void AskForSizes(rt::Object& group, std::vector<float> widths) {
    for (const char* name : {"c", "b", "a"}) {
        group.Find(name)->Add<rt::LayoutItem>().preferred = {widths.back(), 50};
        widths.pop_back();
    }
}

TEST(UiLayout, PutsItemsInOrder) {
    struct Case {
        const char* what;
        std::function<void(rt::Object&)> add;
        const char* areas;
    };
    // The group is 300 x 400 and y counts upward, so an item of 50 at the top starts at 350.
    const Case cases[] = {
        {"row, from the left", [](rt::Object& group) { group.Add<rt::RowLayout>().spacing = 10; },
         "a:0,350 50x50  b:60,350 50x50  c:120,350 50x50  "},
        {"row in the middle, items as wide as the room",
         [](rt::Object& group) {
             auto& row = group.Add<rt::RowLayout>();
             // The room is shared evenly, 300 / 3 = 100 each. In the middle of the height an item
             // starts at (400 - 50) / 2 = 175.
             row.setsWidth = row.expandsWidth = true;
             row.align = {0.5f, 0.5f};
         },
         "a:0,175 100x50  b:100,175 100x50  c:200,175 100x50  "},
        {"column from the top, with padding",
         [](rt::Object& group) {
             // 5 is kept free at the left and 20 at the top, so the first item starts at 400 - 20
             // - 50 = 330.
             group.Add<rt::ColumnLayout>().padding = {5, 0, 0, 20};
         },
         "a:5,330 50x50  b:5,280 50x50  c:5,230 50x50  "},
        {"grid of two columns",
         [](rt::Object& group) {
             auto& grid = group.Add<rt::GridLayout>();
             grid.cell = {80, 40};
             grid.columns = 2;
         },
         "a:0,360 80x40  b:80,360 80x40  c:0,320 80x40  "},
        {"grid that fills columns first",
         [](rt::Object& group) {
             auto& grid = group.Add<rt::GridLayout>();
             grid.cell = {80, 40};
             grid.rows = 2;
         },
         "a:0,360 80x40  b:0,320 80x40  c:80,360 80x40  "},
        {"full lines, as even as they can be",
         [](rt::Object& group) {
             // Filling line by line would put 130 and 90 together and leave 100 alone. The even
             // way is 130 alone, widened to 300, and 90 with 100, where each gets half of the 110
             // left over: 145 and 155.
             group.Add<rt::WrapLayout>().spacing = {0, 10};
             AskForSizes(group, {130, 90, 100});
         },
         "a:0,350 300x50  b:0,290 145x50  c:145,290 155x50  "},
        {"lines like the first",
         [](rt::Object& group) {
             // Two items of 130 fit and share the 40 left over, which makes 150 each. The third
             // keeps that width instead of filling its line.
             group.Add<rt::WrapLayout>().isEven = false;
             AskForSizes(group, {130, 130, 130});
         },
         "a:0,350 150x50  b:150,350 150x50  c:0,300 150x50  "},
        {"grid as high as its box",
         [](rt::Object& group) {
             // Two rows share the height less one gap, (400 - 20) / 2 = 190, and the cell's own
             // height of 40 gives way.
             auto& grid = group.Add<rt::GridLayout>();
             grid.cell = {80, 40};
             grid.spacing = {0, 20};
             grid.columns = 2;
             grid.fillsHeight = true;
         },
         "a:0,210 80x190  b:80,210 80x190  c:0,0 80x190  "},
    };
    for (const auto& [what, add, areas] : cases) {
        SCOPED_TRACE(what);
        UiWorld game;
        rt::Object& group = game.Box("group", {0, 0, 300, 400});
        // The hidden box stands between a and b, so a layout that counted it would leave a gap
        // there.
        for (const char* name : {"a", "hidden", "b", "c"}) game.Box(name, {0, 0, 50, 50}, &group);
        group.Find("hidden")->SetActive(false);
        add(group);
        game.Step();
        // Only removed after the step, so that the layout had to pass over it; Areas would list it
        // otherwise.
        group.Find("hidden")->DestroyNow();
        EXPECT_EQ(Areas(group), areas);
    }
}

TEST(UiLayout, BoxGrowsWithItsContentOnceAFrame) {
    UiWorld game;
    rt::Object& group = game.Box("group", {0, 0, 10, 10});
    group.Add<rt::ColumnLayout>().spacing = 10;
    group.Add<rt::FitContent>().height = rt::FitContent::Fit::Preferred;
    game.Box("a", {0, 0, 50, 50}, &group);
    game.Step();
    rt::Object& b = game.Box("b", {0, 0, 50, 50}, &group);
    EXPECT_EQ(rt::UiBox::Of(group).Size().y, 50);   // final only after the frame ...
    game.Step();
    // Two items of 50 and the gap of 10.
    EXPECT_EQ(rt::UiBox::Of(group).Size().y, 110);
    b.SetActive(false);
    rt::Layout::RebuildNow(group);   // ... or when forced
    EXPECT_EQ(rt::UiBox::Of(group).Size().y, 50);
}

TEST(UiLayout, PictureKeepsItsShapeInAParentOfAnotherSize) {
    UiWorld game;
    rt::Object& room = game.Box("room", {0, 0, 300, 100});
    rt::Object& picture = game.Box("picture", {0, 0, 10, 10}, &room);
    auto& shape = picture.Add<rt::KeepAspect>();
    shape.ratio = 2;
    shape.mode = rt::KeepAspect::Mode::FitInParent;
    // The ratio is width to height. In 300 x 100 the height is the limit and gives 200 x 100, in
    // 100 x 300 the width is and gives 100 x 50.
    for (const auto& [size, fitting] :
         {std::pair{rt::Vec2{300, 100}, rt::Vec2{200, 100}}, {{100, 300}, {100, 50}}}) {
        rt::UiBox::Of(room).SetSize(size);
        game.Step(2);
        EXPECT_EQ(rt::UiBox::Of(picture).Size(), fitting);
    }
}

TEST(UiLayout, GridThatIsSwitchedOffKeepsItsPlaces) {
    UiWorld game;
    rt::Object& group = game.Box("group", {0, 0, 300, 400});
    game.Box("a", {0, 0, 50, 50}, &group);
    auto& grid = group.Add<rt::GridLayout>();
    game.Step();
    // The grid has placed the item once by now. Switched off, it must not pull it back when the
    // next frames are laid out.
    grid.SetEnabled(false);
    rt::UiBox::Of(*group.Find("a")).SetAnchoredPosition({200, -200});
    game.Step(2);
    EXPECT_EQ(rt::UiBox::Of(*group.Find("a")).AnchoredPosition(), (rt::Vec2{200, -200}));
}
