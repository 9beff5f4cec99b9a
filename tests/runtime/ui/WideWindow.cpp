/*
 * Puts the upright screen into windows that are wider than it and checks what fills the room
 * beside it, where boxes are laid out there and which taps reach them. The screen has the shape
 * 3:4 and stands in the middle, so the points beside it have a negative x or one beyond its width.
 * A camera, or an explicit wish, makes the window wide. Boxes on the window's sides then take
 * other values and give them back when it gets narrow. Most tests step twice to let the layout
 * settle; a single step means that the very first frame has to be right.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <optional>

#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"
#include "runtime/ui/WideForm.h"
#include "runtime/ui/WindowShape.h"
#include "runtime/ui/WindowSides.h"
#include "tests/runtime/ui/UiWorld.h"

namespace {

// The tests either clear the count before their taps or compare it with the one before.
struct Taps : rt::Component, rt::PointerClickHandler {
    int count = 0;
    void PointerClick(rt::PointerEvent&) override { ++count; }
};

// Takes bare component objects with commas between them, as the brackets are added here. The
// template is gone after this line, but its copy stays below the parent.
rt::Object& AddNode(rt::Object& parent, const std::string& components) {
    return rt::Template::Read(R"({"components": [)" + components + "]}", "node")->Copy(parent);
}

}   // namespace

/// A green world, below a red shade from edge to edge of the screen and a button that reaches one of them.
TEST(WideWindow, ShowsTheWorldAndWhatCoversItFromEdgeToEdge) {
    const auto gpu = rt::Gpu::Offscreen(800, 400);   // the screen fills its middle, 300 wide
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    UiWorld game;
    rt::Screen::SetWindow(800, 400);
    auto& camera = rt::Object::Create("Eye").Add<rt::Camera>();
    camera.background = {0, 1, 0};
    Taps& shade = game.Make<Taps>("Shade", {});
    shade.Get<rt::UiBox>()->Fill();
    shade.Get<rt::UiImage>()->SetColor({1, 0, 0, 0.5f});
    Taps& button = game.Make<Taps>("Button", {0, 0, 300, 2000});
    button.Get<rt::UiImage>()->SetColor({0, 0, 1});

    std::optional<rt::Screen::Upright> film;
    std::optional<rt::Screen::Widened> widened;
    const struct {
        const char* what;
        std::function<void()> change;
        bool isWide, isGreen;
    } cases[] = {{"a camera films the screen", [] {}, true, true},
                 {"a film of the screen is made", [&] { film.emplace(); }, false, true},
                 {"it is over", [&] { film.reset(); }, true, true},
                 {"the camera goes", [&] { camera.SetEnabled(false); }, false, false},
                 {"somebody wants it wide all the same", [&] { widened.emplace(); }, true, false}};
    for (const auto& [what, change, isWide, isGreen] : cases) {
        SCOPED_TRACE(what);
        change();
        game.Step(2);
        const rt::Image seen = *gpu->WholeWindow().Read();
        EXPECT_EQ(seen.width, 800);
        const auto at = [&](int x) { return seen.Pixel(x, 200); };
        // Half red over green gives 128 for both. Without a camera the ground below has no green,
        // and when the window isn't wide its sides stay black.
        for (const int side : {2, 797}) {   // neither the button nor its ink
            EXPECT_NEAR(at(side).r, isWide ? 128 : 0, 2);
            EXPECT_NEAR(at(side).g, isWide && isGreen ? 128 : 0, 2);
        }
        // The screen's left edge is at pixel 250, so 260 lies on the button, and 500 to the right
        // of it on the shade.
        EXPECT_EQ(at(260).b, 255);
        EXPECT_NEAR(at(500).r, 128, 2);

        shade.count = button.count = 0;
        // The screen's 1080 units take 300 pixels, so 400 units to the left are about 111 pixels
        // beside it. The shade may hear of that only while it is shown there.
        game.Tap({-400, 700});
        EXPECT_EQ(shade.count, isWide);
        game.Tap({100, 700});
        EXPECT_EQ(button.count, 1);
        // 1080 * 800 / 300 = 2880. This depends on the film alone: even after the camera is
        // switched off it reports the wide size.
        EXPECT_FLOAT_EQ(camera.PictureSize().x, film ? 1080 : 2880);
    }
}

/// Its plates end where they do, and its buttons hang on the window's sides.
TEST(WideWindow, IsFilledByACanvasThatReachesBeside) {
    const auto gpu = rt::Gpu::Offscreen(800, 400);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    UiWorld game;
    rt::Screen::SetWindow(800, 400);
    auto& canvas = *game.Root().Get<rt::Canvas>();
    canvas.beside = rt::Canvas::Beside::All;
    canvas.SetEnabled(false);
    canvas.SetEnabled(true);
    Taps& button = game.Make<Taps>("Button", {0, 0, 100, 100});
    rt::UiBox& box = *button.Get<rt::UiBox>();
    box.SetAnchors({0, 0.5f}, {0, 0.5f});
    box.SetAnchoredPosition({0, -50});
    button.Get<rt::UiImage>()->SetColor({0, 0, 1});
    game.Step(2);
    // Anchored to the canvas's left side the button now stands at the window's edge. Pixel 250,
    // where the screen begins, must be free of it.
    EXPECT_EQ(gpu->WholeWindow().Read()->Pixel(3, 200).b, 255);
    EXPECT_LT(gpu->WholeWindow().Read()->Pixel(250, 200).b, 255);
    // 20 units in from the window's left edge, at about half the height.
    game.Tap({-rt::Screen::Current().Beside() + 20, 720});
    EXPECT_EQ(button.count, 1);
}

/// A button in each lower corner of a box that has them, before a shade from edge to edge of the screen.
TEST(WideWindow, HasSidesOnWhichButtonsHang) {
    UiWorld game;
    rt::Object::Create("Eye").Add<rt::Camera>();
    Taps& shade = game.Make<Taps>("Shade", {});
    shade.Get<rt::UiBox>()->Fill();
    rt::Object& sides =
        AddNode(game.Root(), R"({"type": "UiBox", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
        {"type": "WindowSides"}, {"type": "WideForm", "room": 0, "values": [{"field": "UiBox.size", "value": "[0, 0]"}]})");
    rt::WindowSides& hangers = *sides.Get<rt::WindowSides>();
    std::array<Taps*, 2> buttons{};
    for (const int right : {0, 1}) {
        buttons[right] = &game.Make<Taps>(right ? "Right" : "Left", {0, 0, 100, 100}, &sides);
        rt::UiBox& box = *buttons[right]->Get<rt::UiBox>();
        // As pivot and anchor are the same corner, each button touches the side with its own outer
        // edge and lies wholly inside.
        const rt::Vec2 corner{float(right), 0};
        box.SetAnchors(corner, corner);
        box.SetPivot(corner);
        box.SetAnchoredPosition({});
    }
    const struct {
        int width, height;
        // Half of what the window is wider than 3:4. 1280 by 800 is 1.6, which leaves (1.6 - 0.75)
        // / 2 = 0.425 heights on each side. The first window is narrower than the screen's shape
        // and leaves nothing.
        float beside;   // the screen's edge, in heights
        float widest = 16.f / 9;
    } windows[] = {{540, 960, 0},
                   {1280, 800, (1.6f - 0.75f) / 2},
                   {1920, 1080, (16.f / 9 - 0.75f) / 2},
                   {2560, 1080, (16.f / 9 - 0.75f) / 2},   // from farther out one would miss them
                   {2592, 1080, (2.4f - 0.75f) / 2, 2.4f}};
    for (const auto& [width, height, heights, widest] : windows) {
        SCOPED_TRACE(width * widest);
        // Set before the window changes, so that the new shape is laid out with this limit. 2560
        // by 1080 is about 2.37 and is held at 16:9, while the last window may use its full 2.4.
        hangers.widest = widest;
        rt::Screen::SetWindow(width, height);
        game.Step(2);
        const rt::Vec2 screen = rt::Canvas::ScreenSize();
        const float beside = heights * screen.y;
        // Corner 0 is the lower left one and corner 2 the one opposite, so these are the outer
        // edges of the two buttons.
        EXPECT_NEAR(buttons[0]->Get<rt::UiBox>()->WorldCorners()[0].x, -beside, 2);
        EXPECT_NEAR(buttons[1]->Get<rt::UiBox>()->WorldCorners()[2].x, screen.x + beside, 2);
        for (Taps* taps : {&shade, buttons[0], buttons[1]}) taps->count = 0;
        game.Tap({20 - beside, 20});
        game.Tap({screen.x + beside - 20, 20});
        // Above the left button there is only the box that holds them. It has no graphic, so the
        // tap falls through to the shade.
        game.Tap({20 - beside, screen.y - 20});
        EXPECT_EQ(buttons[0]->count, 1);
        EXPECT_EQ(buttons[1]->count, 1);
        EXPECT_EQ(shade.count, 1);
    }
}

/// A page that fills the window without a camera gives way to the world, and back. Its first picture already
/// has the button at the window's side, also one that was made between the two.
TEST(WideWindow, IsLaidOutForThePictureThatItShowsInTheSameFrame) {
    const auto gpu = rt::Gpu::Offscreen(800, 400);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    UiWorld game;
    rt::Screen::SetWindow(800, 400);
    auto& camera = rt::Object::Create("Eye").Add<rt::Camera>();
    std::optional<rt::Screen::Widened> page;
    const struct {
        bool isFilmed, isPage;
    } cases[] = {{false, false}, {true, false}, {false, true}, {true, false}, {false, false}};
    for (const auto& [isFilmed, isPage] : cases) {
        SCOPED_TRACE(testing::Message() << isFilmed << isPage);
        page.reset();
        camera.SetEnabled(isFilmed);
        rt::Object& button = AddNode(
            game.Root(),
            R"({"type": "UiBox", "anchorMin": [0, 0.5], "anchorMax": [0, 0.5], "pivot": [0, 0.5]}, {"type": "UiImage"},
            {"type": "WindowSides", "widest": 2.4}, {"type": "WideForm", "values": [{"field": "UiBox.size", "value": "[100, 100]"}]})");
        button.Get<rt::UiImage>()->SetColor({0, 0, 1});
        // Comes after the button on purpose: in a round with a page the button was made while
        // neither the page nor a camera filled the window.
        if (isPage) page.emplace();
        game.Step();
        // After a single step the button must be 3 pixels in from the left edge that counts: the
        // window's when it is wide, else the screen's, which is at 250.
        EXPECT_EQ(gpu->WholeWindow().Read()->Pixel(isFilmed || isPage ? 3 : 253, 200).b, 255);
        // The next round needs a new button, and this one would cover its place.
        button.Destroy();
    }
}

/// In the middle of a page, or at its window's left side, twice as large and elsewhere in its group.
TEST(WideWindow, GivesANodeOtherValuesWhileItIsWide) {
    UiWorld game;
    rt::Object::Create("Eye").Add<rt::Camera>();
    rt::Object& page = rt::Object::Create("Page", game.Root());   // narrower than the screen
    page.Add<rt::UiBox>().SetSizeDelta({1000, 1000});
    rt::Object& node =
        AddNode(page, R"({"type": "UiBox"}, {"type": "UiImage"}, {"type": "RowLayout", "align": [0, 1]},
        {"type": "UiText", "text": "Next", "takesRays": false, "style": {"size": 30}},
        {"type": "WindowSides"}, {"type": "WideForm", "values": [
            {"field": "UiBox.anchorMin", "value": "[0, 0.5]"}, {"field": "UiBox.anchorMax", "value": "[0, 0.5]"},
            {"field": "UiBox.pivot", "value": "[0, 0.5]"}, {"field": "UiBox.position", "value": "[72, 0]"},
            {"field": "RowLayout.align", "value": "[1, 1]"}, {"field": "UiText.style.size", "value": "20"}, {"field": "scale", "value": "[2, 2, 1]"}]})");
    const Taps& taps = node.Add<Taps>();
    const rt::UiBox& box = rt::UiBox::Of(node);
    const struct {
        int width, height;
        bool isWide;
    } windows[] = {
        {540, 960, false}, {1280, 800, true}, {1200, 800, false}, {2560, 1080, true}, {540, 960, false}};
    // 1200 by 800 is 1.5 and not yet wide, 1280 by 800 is 1.6 and is. The narrow windows between
    // and after the wide ones show that the node gets its first values back.
    for (const auto& [width, height, isWide] : windows) {
        SCOPED_TRACE(width);
        rt::Screen::SetWindow(width, height);
        game.Step(2);
        const rt::Vec2 screen = rt::Canvas::ScreenSize();
        // The breadth that may be used, in the screen's units. For 1280 by 800 it is 1.6 heights,
        // which puts the left side at (0.75 - 1.6) / 2 = -0.425 heights; the widest window is held
        // at 16:9.
        const float scale = game.Root().Get<rt::Canvas>()->Scale(),
                    most = std::min(float(width) / float(height), 16.f / 9) * screen.y;
        const rt::Vec3 corner = box.WorldCorners()[0];
        // When narrow, the node stands in the middle with its usual breadth of 100, so its left
        // edge is 50 before the centre. When wide, it is 72 in from the side, and the scale of 2
        // makes it 200 broad.
        EXPECT_NEAR(corner.x, isWide ? (screen.x - most) / 2 + 72 * scale : screen.x / 2 - 50 * scale, 1);
        EXPECT_NEAR(box.WorldCorners()[2].x - corner.x, (isWide ? 200 : 100) * scale, 0.1f);
        EXPECT_EQ(node.Get<rt::RowLayout>()->align.x, isWide);
        EXPECT_EQ(node.Get<rt::UiText>()->LaidOut().FontSize(), isWide ? 20 : 30);
        // The node hangs on the window's side, not on the page's, so a narrower page must not take
        // it along. In a narrow window both are centred, and the page's breadth makes no
        // difference.
        rt::UiBox::Of(page).SetWidth(isWide ? 800 : 1000);   // it follows what holds it, too
        game.Step();
        EXPECT_NEAR(box.WorldCorners()[0].x, corner.x, 0.1f);
        const int before = taps.count;
        game.Tap({corner.x + 10, corner.y + 10});
        EXPECT_EQ(taps.count, before + 1);
    }
}

/// A list as wide as the window has a cell of its own for each width.
TEST(WideWindow, TellsOfItsNewShapeOnceTheBoxesHaveTheirSizes) {
    UiWorld game;
    rt::Object::Create("Eye").Add<rt::Camera>();
    rt::Object& list =
        AddNode(game.Root(), R"({"type": "UiBox", "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
        {"type": "GridLayout", "columns": 1},
        {"type": "WindowSides"}, {"type": "WideForm", "room": 0, "values": [{"field": "UiBox.size", "value": "[0, 0]"}]})");
    const rt::UiBox& cell = rt::UiBox::Of(game.Box("Cell", {}, &list));
    int told = 0;
    // Reads the list's size during the call, so the list must have its new one by then. The cell's
    // breadth is a plain field, hence the explicit word to the layout that it has changed.
    rt::WindowShape::Changed().Add({&list, [&] {
                                        ++told;
                                        list.Get<rt::GridLayout>()->cell.x = rt::UiBox::Of(list).Size().x;
                                        rt::Layout::Changed(list);
                                    }});
    game.Step(2);
    for (const auto& [width, height] : {std::pair{1280, 800}, {540, 960}, {1920, 1080}}) {
        SCOPED_TRACE(width);
        told = 0;
        rt::Screen::SetWindow(width, height);
        game.Step();
        const float scale = game.Root().Get<rt::Canvas>()->Scale();
        // The screen and the room on both sides of it, in the screen's units; the division by the
        // scale turns it into the canvas's.
        const float shown = rt::Canvas::ScreenSize().x + 2 * rt::Screen::Current().Beside();
        EXPECT_NEAR(cell.Size().x, shown / scale, 1);
        // The list was laid out again by its own listener. These steps show that this doesn't
        // count as another new shape.
        game.Step(2);
        EXPECT_EQ(told, 1);
    }
}

/// Else a shelf as wide as the screen would run off.
TEST(WideWindow, HasEndsOfInksOnAPageThatUsesIt) {
    const auto gpu = rt::Gpu::Offscreen(800, 400);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    UiWorld game;
    rt::Screen::SetWindow(800, 400);
    rt::Object::Create("Eye").Add<rt::Camera>();
    rt::Object& page = AddNode(game.Root(), R"({"type": "UiBox"},
        {"type": "WindowSides"}, {"type": "WideForm", "values": [{"field": "UiBox.size", "value": "[2400, 100]"}]})");
    rt::Object& shelf = rt::Object::Create("Shelf", page);
    shelf.Add<rt::UiBox>().Fill();
    shelf.Add<rt::UiImage>().SetColor({1, 0, 0});
    game.Step(2);
    const rt::Image seen = *gpu->WholeWindow().Read();
    // The screen's 1242 units take 300 pixels, so the page's 2400 take about 580, from 110 to 690.
    // Pixel 180 is beside the screen but on the shelf; at 100 the shelf must have ended.
    EXPECT_EQ(seen.Pixel(180, 200).r, 255);
    EXPECT_LT(seen.Pixel(100, 200).r, 255);
}

/// The screen's lower half is red; its edge rises by a seventh of the way, also beside the screen.
TEST(WideWindow, GoesOnWithASlantAtItsSlope) {
    const auto gpu = rt::Gpu::Offscreen(960, 400);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    UiWorld game;
    rt::Screen::SetWindow(960, 400);
    rt::Object::Create("Eye").Add<rt::Camera>();
    rt::Object& sheet = rt::Object::Create("Sheet", game.Root());
    rt::UiBox& box = sheet.Add<rt::UiBox>();
    box.SetAnchors({0, 0}, {1, 0.5f});
    box.SetOffsets({}, {});
    auto& plate = sheet.Add<rt::UiPlate>();
    plate.lean = 0;
    plate.riseTop = 1.f / 7;
    plate.SetColor({1, 0, 0});
    game.Step(2);
    const rt::Image seen = *gpu->WholeWindow().Read();
    // Counts the red pixels of a column from the bottom up, which gives the height of the edge
    // there. The check of the height ends the count in a column that is red throughout.
    const auto edgeAt = [&](int x) {
        int y = 0;
        while (y < seen.height && seen.Pixel(x, y).r > 128) ++y;
        return y;
    };
    const int middle = edgeAt(480);
    // The screen takes the columns 330 to 630, so all four lie beside it and only the middle is on
    // it. At 5 the edge has to be 475 / 7, about 68 pixels, lower than in the middle.
    for (const int x : {5, 200, 700, 955}) EXPECT_NEAR(edgeAt(x), middle + (x - 480) / 7.f, 2) << x;
}

/// A red slice, whose right part is green and has a blue crowd, while it slides in.
TEST(WideWindow, HasNoEndOfASlicesPartBesideTheScreen) {
    const auto gpu = rt::Gpu::Offscreen(960, 400);   // the screen fills its middle, 300 wide
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    UiWorld game;
    rt::Screen::SetWindow(960, 400);
    rt::Object::Create("Eye").Add<rt::Camera>();
    const auto addPlate = [](rt::Object& above, const rt::Color& ink) -> rt::Object& {
        rt::Object& part = rt::Object::Create("Part", above);
        part.Add<rt::UiBox>().Fill();
        auto& plate = part.Add<rt::UiPlate>();
        plate.lean = 0;
        plate.SetColor(ink);
        // Cuts what lies inside the part to its shape, so the crowd is bounded by the green half,
        // and that by the slice.
        part.Add<rt::UiClip>();
        return part;
    };
    rt::Object& slice = addPlate(game.Root(), {1, 0, 0});
    rt::Object& half = addPlate(slice, {0, 1, 0});
    half.Get<rt::UiBox>()->SetAnchors({0.5f, 0}, {1, 1});
    half.Get<rt::UiPlate>()->goesOn = true;
    rt::Object& crowd = addPlate(half, {0, 0, 1});
    // Reaches far past the window's right edge, so that where the crowd ends is decided by the
    // parts around it and not by its own size.
    crowd.Get<rt::UiBox>()->SetOffsets({}, {5000, 0});
    for (const float aside : {0.f, -200.f}) {
        slice.Get<rt::UiBox>()->SetAnchoredPosition({aside, 0});
        game.Step(2);
        const rt::Image seen = *gpu->WholeWindow().Read();
        const auto isCrowd = [&](int x) { return seen.Pixel(x, 200).b == 255; };
        // Pixel 600 is in the right half both times. The half begins in the middle, at 480, and
        // 200 units to the left are about 48 pixels, so its edge goes to 432 and pixel 400 stays
        // free of the crowd.
        EXPECT_TRUE(isCrowd(600)) << aside;
        EXPECT_EQ(isCrowd(955), aside == 0);   // else the slice itself ends before it
        EXPECT_FALSE(isCrowd(400)) << aside;
    }
}
