/*
 * Checks a recycling list, scroll helpers and image components by building small scenes and
 * reading back positions, meshes and pixels. The list tests share one fixture: a window with a box
 * in it, a content box inside that and a scroll view. On these ListOf fills a list, JumpTo moves
 * the content and ExpectShown compares the items with their cells. The image tests set up their
 * own game and ask the component for its borders, vertices or pixels. The game is made before the
 * boxes, and a frame passes after a jump before the items are read.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/ui/ThemeManager.h"
#include "game/ui/images/ColorPaletteImage.h"
#include "game/ui/images/LightImage.h"
#include "game/ui/images/SliceScaleCornerImage.h"
#include "game/ui/images/TilingOffsetImage.h"
#include "game/ui/lists/NestedScrollDragForwarder.h"
#include "game/ui/lists/ScrollCircleHelper.h"
#include "game/ui/lists/ScrollRectStripped.h"
#include "game/ui/lists/ScrollViewNevigation.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Registry.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Canvas.h"
#include "tests/TestGame.h"
#include "tests/game/OpenedGame.h"

namespace {

rt::UiBox& AddBox(rt::Object* parent, rt::Vec2 size) {
    auto& box = rt::Object::Create("Box", parent).Add<rt::UiBox>();
    box.SetSizeDelta(size);
    return box;
}

std::shared_ptr<rt::Sprite> SpriteOfSize(int width, int height) {
    // The rect covers the whole texture, so the sprite is exactly as large as its picture.
    return std::make_shared<rt::Sprite>("x", std::make_shared<rt::Texture>(rt::Image(width, height)),
                                        rt::Rect{0, 0, float(width), float(height)});
}

/// Is named after the entry that it shows.
struct NamedItem : ItemBase {
    void InitComponents() override {}
    void UpdateView(const std::any& data) override {
        // The cast throws unless the entry was added as an int, as ListOf does. ExpectShown turns
        // the name back into the number.
        self->SetName(std::to_string(std::any_cast<int>(data)));
    }
};

/// A window of 300 x 500 on a grid of 100 x 100.
class Lists : public testing::Test, public TestGame {
protected:
    Lists() {
        // Stretched across its parent and hung from the top: with a size delta of 0 the content is
        // as wide as the window, 300, which gives three columns.
        content.SetAnchors({0, 1}, {1, 1});
        content.Owner().Add<rt::GridLayout>();
        view.content = content;
    }

    // The caller must hold on to the result, because the list stops following the scroll view once
    // it is destroyed. Entry n is simply the number n.
    std::unique_ptr<ScrollCircleHelper> ListOf(int entries) {
        auto list = std::make_unique<ScrollCircleHelper>(scroll, AddBox(nullptr, {100, 100}).Owner(),
                                                         [] { return std::make_unique<NamedItem>(); });
        for (int entry = 0; entry < entries; ++entry) list->Add(entry);
        list->Start();
        return list;
    }

    void JumpTo(float y) {
        // A positive y pushes the content up, so y is the distance scrolled from the top. The
        // frame after it gives the list time to react.
        content.SetAnchoredPosition({0, y});
        Step();
    }

    /// Each must stand in the cell of its entry.
    void ExpectShown(int first, int last) const {
        std::set<int> shown;
        for (const rt::Object* item : content.Owner().Children()) {
            // An item without an entry is hidden by a scale of 0 and still bears an old name, so
            // it must not be counted.
            if (item->Place().LocalScale().x == 0) continue;
            const int entry = *shown.insert(std::stoi(item->Name())).first;
            // Three columns of 100: entry 44 belongs in column 2 and row 14, at (200, -1400).
            EXPECT_EQ(rt::UiBox::Of(*item).AnchoredPosition(),
                      (rt::Vec2{float(entry % 3 * 100), float(entry / 3 * -100)}));
        }
        // Distinct numbers with the right count and the right ends can only be the unbroken run
        // from first to last. An entry shown twice is counted once in the set and so makes the
        // count too small.
        ASSERT_EQ(int(shown.size()), last - first + 1);
        EXPECT_EQ(*shown.begin(), first);
        EXPECT_EQ(*shown.rbegin(), last);
    }

    // The order of these members matters: content is created below scroll, and view is added to
    // it. All three exist before the constructor's body uses them.
    rt::Object& scroll = AddBox(nullptr, {300, 500}).Owner();
    rt::UiBox& content = AddBox(&AddBox(&scroll, {300, 500}).Owner(), {0, 0});
    rt::ScrollView& view = scroll.Add<rt::ScrollView>();
};

}   // namespace

TEST_F(Lists, ShowTheRightEntriesAfterAJump) {
    auto list = ListOf(60);
    std::pair<int, int> told;
    list->OnRefresh = [&](int head, int items) { told = {head, items}; };
    // Seven rows of three items serve all 60 entries, though only five rows fit in the window. The
    // content is still as high as all 20 rows.
    EXPECT_EQ(content.Owner().ChildCount(), 21);
    EXPECT_EQ(content.Size().y, 2000);

    JumpTo(1500);
    // At 1500 the first row in view is 15, and the list starts one row earlier: 14 * 3 = 42. Only
    // 18 entries are left from there, so three of the 21 items are hidden.
    EXPECT_EQ(told, std::pair(42, 21));
    ExpectShown(42, 59);
    // Being shown is not being seen: 44 has an item in the spare row above the window, while 45
    // opens the first visible row.
    EXPECT_TRUE(!list->IsSeen(44) && list->IsSeen(45) && list->IsSeen(59));
    JumpTo(0);
    ExpectShown(0, 20);
    EXPECT_TRUE(list->IsSeen(14) && !list->IsSeen(15));

    list.reset();   // its listener goes with it
    JumpTo(1500);
    // The items outlive the list and keep the entries of the last refresh, although the content
    // has moved.
    ExpectShown(0, 20);
}

/// With more columns, and when it lies across from the right.
TEST_F(Lists, GoOnWithTheSameEntryInAnotherWindow) {
    const auto list = ListOf(60);
    JumpTo(1000);
    // Tells whether the entry touches the top corner where reading starts: the left one while the
    // list moves up, the right one when it runs across from the right. World corners are used
    // because the two layouts anchor the content differently.
    const auto isFirst = [&](int entry) {
        const auto corners = rt::UiBox::Of(*content.Owner().Find(std::to_string(entry))).WorldCorners();
        const auto window = content.ParentBox()->WorldCorners();
        const bool isAtTop = std::abs(corners[2].y - window[2].y) < 1;
        return isAtTop &&
               std::abs(view.movesUp ? corners[0].x - window[0].x : corners[2].x - window[2].x) < 1;
    };
    EXPECT_TRUE(isFirst(30));
    // Both boxes must grow: the content takes its width from the inner one, not from the scroll
    // object. Six columns then fit, and entry 30 moves from row 10 to the start of row 5.
    for (rt::UiBox* box : {&rt::UiBox::Of(scroll), content.ParentBox()}) box->SetSizeDelta({600, 500});
    Step();
    EXPECT_TRUE(isFirst(30));
    EXPECT_TRUE(content.Owner().Find("35") &&
                rt::UiBox::Of(*content.Owner().Find("35")).AnchoredPosition().x == 500);

    // Pinned to the right edge and stretched in height, the content can now only run sideways.
    content.SetAnchors({1, 0}, {1, 1});
    Step();
    EXPECT_TRUE(view.movesAcross && !view.movesUp);
    EXPECT_TRUE(isFirst(30));
}

TEST_F(Lists, CentreAnItemAndLeaveTheAxisAloneThatCannotMove) {
    const auto list = ListOf(20);
    scroll.Add<ScrollViewNevigation>().NevigateImmed(rt::UiBox::Of(*content.Owner().Find("9")));
    // Entry 9 is in row 3, so its centre lies 350 below the top. Half the window is 250, which
    // leaves 100 to scroll. Across, content and window are equally wide, so x stays 0.
    EXPECT_NEAR(content.AnchoredPosition().y, 100, 0.01);
    EXPECT_EQ(content.AnchoredPosition().x, 0);
}

TEST(MapStrip, AJumpEndsTheFlingOfItsAxisAlone) {
    TestGame game;
    rt::Object& window = AddBox(nullptr, {300, 500}).Owner();
    auto& strip = window.Add<PZ::ScrollRectStripped>();
    strip.content = AddBox(&window, {300, 1500});
    EXPECT_TRUE(strip.vScrollingNeeded() && !strip.hScrollingNeeded());
    strip.SetVelocity({40, 80});

    strip.SetVerticalNormalizedPosition(0.5f);   // it stands there
    strip.SetHorizontalNormalizedPosition(1);    // no room
    EXPECT_EQ(strip.Velocity(), rt::Vec2(40, 80));
    // The strip has 1500 - 500 = 1000 of travel and starts in the middle, so going to the top
    // moves it by 500. Only this real move clears a speed, and only the vertical one.
    strip.SetVerticalNormalizedPosition(1);
    EXPECT_EQ(strip.content->AnchoredPosition(), rt::Vec2(0, -500));
    EXPECT_EQ(strip.Velocity(), rt::Vec2(40, 0));
}

TEST(Images, KeepTheShapeOfSlicedEnds) {
    TestGame game;
    const auto pill = SpriteOfSize(100, 100);
    pill->border = {50, 50, 50, 50};
    const auto& image = AddBox(nullptr, {}).Owner().Add<SliceScaleCornerImage>();
    // Two borders of 50 need a height of 100 and get 50, so they are halved. The ones across are
    // halved too, despite the room, which keeps the ends round.
    EXPECT_EQ(image.GetAdjustedBorders(*pill, {400, 50}), (rt::SpriteBorder{25, 25, 25, 25}));
    // When only the width is short, the borders across shrink to 20 and the others keep their 50.
    EXPECT_EQ(image.GetAdjustedBorders(*pill, {40, 100}), (rt::SpriteBorder{20, 50, 20, 50}));
}

TEST(Images, TileALawnAndCutTheLastTile) {
    TestGame game;
    auto& lawn = AddBox(nullptr, {250, 100}).Owner().Add<LightImage>();
    lawn.SetSprite(SpriteOfSize(100, 100));
    rt::UiMesh mesh;
    lawn.FillMesh(mesh, 1);
    // Two whole tiles and one of half the width, four vertices for each. The last one therefore
    // ends at u = 0.5.
    ASSERT_EQ(mesh.vertices.size(), 12u);
    EXPECT_FLOAT_EQ(mesh.vertices.back().uv.x, 0.5f);

    mesh.Clear();
    // A box without width must give no vertices at all.
    lawn.Box().SetSizeDelta({0, 100});
    lawn.FillMesh(mesh, 1);
    EXPECT_TRUE(mesh.vertices.empty());
}

TEST(Images, ShowThePieceOfTheReferenceThatLiesUnderThem) {
    TestGame game;
    auto& reference = AddBox(nullptr, {100, 100}).Owner().Add<rt::UiImage>();
    reference.SetSprite(SpriteOfSize(200, 100));
    reference.keepsAspect = true;   // a band of 100 x 50
    auto& piece = AddBox(&reference.Owner(), {50, 100}).Owner().Add<TilingOffsetImage>();
    piece.SourceMode = TilingOffsetImage::UvSourceMode::ReferenceImageCoverage;
    // The piece now covers 25 to 75 from the centre of the reference, whose picture ends at 50.
    // Only the left half of the piece, local x from -25 to 0, has something to show.
    piece.Box().SetAnchoredPosition({50, 0});
    game.Step();
    rt::UiMesh mesh;
    piece.FillMesh(mesh, 1);
    ASSERT_EQ(mesh.vertices.size(), 4u);
    for (const rt::BatchVertex& vertex : mesh.vertices) {
        EXPECT_NEAR(std::abs(vertex.position.y), 25, 0.01);
        // At local x = -25 this is 0.75 and at 0 it is 1, the right edge of the picture.
        EXPECT_NEAR(vertex.uv.x, 1 + vertex.position.x / 100, 0.001);
        EXPECT_LE(vertex.position.x, 0.01);
    }
}

TEST(Images, FadeOnFromTheNearerPalette) {
    // The fade takes 0.5 s, so it is broken off at 40 % and at 60 %, on either side of the middle.
    for (const auto& [seconds, redAtStart] : {std::pair{0.2, 0}, {0.3, 200}}) {
        TestGame game;
        rt::Image palette(1, 3);
        // Palettes are counted from the top row down, while y = 0 is the bottom row.
        for (int index = 0; index < 3; ++index) palette.SetPixel(0, 2 - index, {uint8_t(index * 100), 0, 0});
        const rt::TextureOptions readable{.readable = true};
        auto& image = AddBox(nullptr, {}).Owner().Add<rt::UiImage>();
        auto& printer = image.Owner().Add<ColorPaletteImage>();
        printer.SetPaletteTexture(std::make_shared<rt::Texture>(palette, readable));
        printer.SetMaskSprite(std::make_shared<rt::Sprite>(
            "mask", std::make_shared<rt::Texture>(rt::Image(1, 1), readable), rt::Rect{0, 0, 1, 1}));
        const auto red = [&] { return image.Sprite()->Picture()->Pixels()->Pixel(0, 0).r; };

        // Index 7 is beyond the three palettes and leads to the last one, whose red is 200.
        printer.SetPaletteIndex(7, 0.5f);
        game.Step(1, seconds);
        printer.SetPaletteIndex(1, 0.5f);
        EXPECT_EQ(red(), redAtStart);
        game.Wait(0.6);
        EXPECT_EQ(red(), 100);
    }
}

TEST(Images, WithoutAMaskRecolourTheirOwnSpriteAndGiveItBack) {
    TestGame game;
    const rt::TextureOptions readable{.readable = true};
    rt::Image palette(2, 2);
    palette.SetPixel(0, 1, {200, 0, 0});   // read as a mask, this would pick the second column
    palette.SetPixel(0, 0, {50, 0, 0});
    const auto own = std::make_shared<rt::Sprite>(
        "own", std::make_shared<rt::Texture>(rt::Image(1, 1), readable), rt::Rect{0, 0, 1, 1});
    auto& image = AddBox(nullptr, {}).Owner().Add<rt::UiImage>();
    image.SetSprite(own);
    auto& printer = image.Owner().Add<ColorPaletteImage>();
    printer.SetPaletteTexture(std::make_shared<rt::Texture>(palette, readable));
    // Index 1 is the lower of the two rows, so the sprite's pixel becomes 50.
    printer.SetPaletteIndex(1);
    EXPECT_EQ(image.Sprite()->Picture()->Pixels()->Pixel(0, 0).r, 50);
    printer.SetEnabled(false);
    EXPECT_EQ(image.Sprite(), own);
}

TEST_F(Lists, HandASteepDragToTheListAroundThem) {
    auto& inner = AddBox(&content.Owner(), {300, 100}).Owner().Add<NestedScrollDragForwarder>();
    content.SetHeight(2000);
    scroll.SetParent(AddBox(nullptr, {}).Owner().Add<rt::Canvas>().Owner(), false);
    Step();
    // The drag that must not be passed on comes first, so the content is still at rest when the
    // second one starts. The limit lies between slopes of 100 / 90 and 100 / 80.
    for (const auto& [across, follows] : {std::pair{90.f, false}, {80.f, true}}) {
        rt::PointerEvent finger;
        inner.BeginDrag(finger);
        for (const float share : {1.f, 2.f}) {
            finger.position = rt::Vec2{across, 100} * share;
            inner.Drag(finger);
        }
        inner.EndDrag(finger);
        EXPECT_EQ(content.AnchoredPosition().y > 50, follows) << across;
    }
}

TEST(Images, TakeTheirThemeWhenTheyStart) {
    using Theme = ThemeManager::Theme;
    const struct {
        Theme theme;
        bool isFeatureShown, hasMainColor;
    } cases[] = {{Theme::Common, false, false}, {Theme::DailyChallenge, true, true}};
    for (const auto& [theme, isFeatureShown, hasMainColor] : cases) {
        OpenedGame game;
        game.ReachStartPage();
        // The theme has to be set before the template is copied, since the elements read it when
        // they start.
        ThemeManager::Instance().SetEffectiveTheme(theme);
        // The theme's number is put in from the enum, so the text stays right if the enum is
        // reordered.
        const rt::Object& themed =
            rt::Template::Read(rt::Replace(R"({"children": [
            {"name": "Main", "components": [{"type": "UiImage"}, {"type": "ThemeElement", "element": 0}]},
            {"name": "Feature", "components": [{"type": "ThemeElement", "element": 6, "featureTheme": DAILY}]}]})",
                                           "DAILY", std::to_string(int(Theme::DailyChallenge))),
                               "themed")
                ->Copy();
        game.Step(2);
        EXPECT_EQ(themed.Child(0).Get<rt::UiImage>()->Alpha() > 0, hasMainColor);
        EXPECT_EQ(themed.Child(1).IsActive(), isFeatureShown);
    }
}
