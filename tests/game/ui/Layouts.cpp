/*
 * Lays out the shipped templates and scenes in various windows and languages and measures where
 * their boxes, words, buttons and plates come to stand. A tree is read from the content folder,
 * stripped of everything but layout, hung under a holder and stepped before it is measured. Window
 * size and language are global, so they are set before the step that is to show their effect. Two
 * tests use small trees written as JSON text instead, whose mirrored positions in Arabic can be
 * worked out by hand.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "game/ui/texts/AutoChangeFont.h"
#include "game/ui/texts/AutoChangeFontTMP.h"
#include "game/ui/texts/GrowWithText.h"
#include "game/ui/texts/LanguageSetting.h"
#include "game/ui/texts/ReadingDirection.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/TextFixer.h"
#include "runtime/assets/Files.h"
#include "runtime/device/Screen.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"
#include "runtime/ui/WideForm.h"
#include "runtime/ui/WindowSides.h"
#include "tests/game/OpenedGame.h"

namespace {

using Trees = std::vector<std::pair<std::string, std::shared_ptr<rt::Template>>>;

/// Every template and scene that ships. One that names an unknown class, field or node throws.
Trees ShippedTrees() {
    namespace fs = std::filesystem;
    Trees trees;
    for (const auto& file : fs::recursive_directory_iterator(BUILD_DIR "/content")) {
        if (file.path().extension() != ".json" ||
            file.path().string().find("/authoring/") != std::string::npos)
            continue;
        // The path below the content folder identifies the tree in the messages of the tests.
        const std::string name = file.path().lexically_relative(BUILD_DIR "/content");
        trees.emplace_back(name, rt::Template::Read(*rt::Files::Read(file.path()), name));
    }
    return trees;
}

template <class... Kinds>
bool IsOneOf(rt::Component* component) {
    // True if one of the casts succeeds. A cast also accepts derived classes, so naming a base
    // such as UiGraphic keeps all kinds of graphics.
    return (dynamic_cast<Kinds*>(component) || ...);
}

/// Leaves what decides where things stand. Behaviour would want a match, a save or a parameter.
void KeepOnlyLayout(rt::Object& tree) {
    // Takes in inactive objects too, as they are switched on later. It has to run before the tree
    // is active, or the behaviours removed here would already have started.
    for (rt::Component* part : tree.AllBelow<rt::Component>(true))
        if (!IsOneOf<rt::UiBox, rt::Canvas, rt::WideForm, rt::WindowSides, rt::UiGraphic, rt::Control,
                     rt::ScrollView, rt::LayoutSource, rt::LayoutController, StringID, AutoChangeFont,
                     AutoChangeFontTMP, TextFixer, ReadingDirection, GrowWithText>(part))
            part->DestroyNow();
}

/// Its window shows a world, or a page that goes on beside the screen.
class Window {
public:
    Window(int width, int height) { rt::Screen::SetWindow(width, height); }

private:
    // The wide mode lasts as long as this object, so a test keeps the Window in scope until it has
    // measured.
    rt::Screen::Widened widened;
};

// Allows one unit beyond each edge. Controls in a scroll view are left out because they can be
// scrolled into sight, and so are canvases in other modes, whose corners are not positions on the
// screen.
void ExpectButtonsOnTheScreen(rt::Object& tree) {
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    for (rt::Control* control : tree.AllBelow<rt::Control>()) {
        const rt::Canvas& canvas = *control->Owner().GetAbove<rt::Canvas>();
        if (control->Owner().GetAbove<rt::ScrollView>() || canvas.mode != rt::Canvas::Mode::Screen) continue;
        // Where the canvas or a WindowSides places things at the window's sides, a control may
        // also stand in the strip beside the screen, and the limits on the left and right move out
        // by its width.
        const bool isAtSides =
            canvas.beside == rt::Canvas::Beside::All || rt::WindowSides::Hold(control->Owner());
        const float beside = isAtSides ? rt::Screen::Current().Beside() : 0;
        for (const rt::Vec3& corner : rt::UiBox::Of(control->Owner()).WorldCorners())
            EXPECT_TRUE(corner.x > -1 - beside && corner.y > -1 && corner.x < screen.x + beside + 1 &&
                        corner.y < screen.y + 1)
                << control->Owner().Path() << " is off the screen";
    }
}

/// What goes on beside a wide screen keeps its slopes: two that meet there would end it.
void ExpectBandsToReachTheWindow(rt::Object& tree) {
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // The width missing on each side up to a window of 21:9, whichever window is open now. A
    // screen of 1920 x 1080 would become 2520 wide, so 300 are missing left and right.
    const float beside = (screen.y * 21 / 9 - screen.x) / 2;
    for (const rt::UiPlate* plate : tree.AllBelow<rt::UiPlate>()) {
        const auto [lowerLeft, lowerRight, upperRight, upperLeft] = plate->Outline();
        const float width = lowerRight.x - lowerLeft.x, atLeft = upperLeft.y - lowerLeft.y,
                    atRight = upperRight.y - lowerRight.y;
        // How long one unit of the plate is on the screen. It converts between the outline, which
        // is in the plate's own units, and the screen's size.
        const float pixels = Length(rt::TransformDirection(plate->Place().LocalToWorld(), {1, 0, 0}));
        if (!rt::Canvas::IsWide() || width * pixels < screen.x - 1 || rt::WindowSides::Hold(plate->Owner()))
            continue;
        // How far the plate must be prolonged at each end, as a share of its width. One of 1920 on
        // that screen needs 300 / 1920 = 0.156; one of 2520 already reaches the window and needs
        // nothing. With edges 100 and 40 high, the lower end then loses 60 * 0.156 = 9.4 of its 40
        // and the band goes on.
        const float more = (beside / pixels - (width - screen.x / pixels) / 2) / width;
        const float lost = std::abs(atLeft - atRight) * std::max(more, 0.f);
        EXPECT_GT(std::min(atLeft, atRight), lost) << plate->Owner().Path() << " ends beside the screen";
    }
}

/// A box at the window's sides counts from there, so what holds it must stand in the middle.
void ExpectWideBoxesAboutTheMiddle(rt::Object& tree) {
    for (const rt::WindowSides* sides : tree.AllBelow<rt::WindowSides>()) {
        const rt::Object& holder = *sides->Owner().Parent();
        if (!sides->Hangs() || rt::WindowSides::Hold(holder)) continue;
        const auto corners = rt::UiBox::Of(holder).WorldCorners();
        // Left and right edge add up to twice the middle, which equals the screen's width for a
        // centred holder: 460 + 1460 = 1920. The tolerance of 4 therefore lets the middle be off
        // by 2.
        EXPECT_NEAR(corners[0].x + corners[2].x, rt::Canvas::ScreenSize().x, 4)
            << holder.Path() << " stands aside, and holds a box that hangs on the window";
    }
}

// Compares the size of the laid out words with their box, with one unit to spare. A single line is
// held to the width alone.
void ExpectWordsInTheirBoxes(rt::Object& tree) {
    for (rt::UiText* label : tree.AllBelow<rt::UiText>()) {
        const rt::Vec2 words = label->LaidOut().Size(), box = label->Box().Size();
        const bool isOneLine =
            label->LaidOut().Lines().size() < 2;   // whose height includes room that it does not use
        EXPECT_TRUE(words.x <= box.x + 1 && (isOneLine || words.y <= box.y + 1))
            << label->Owner().Path() << ": no room for '" << label->Text() << "', which take "
            << words.x / box.x << " x " << words.y / box.y << " of it";
    }
}

/// Laid out for the screen as it is.
rt::Object& HangUp(OpenedGame& game, const rt::Template& tree) {
    rt::Object& holder = rt::Object::Create("Tried");
    // Stays off while the tree is copied and stripped, so that nothing in it wakes before the
    // unwanted parts are gone. Switching it on and stepping once then gives the layout. The caller
    // owns the result, and tests that walk the shipped trees destroy it before they hang up the
    // next.
    holder.SetActive(false);
    if (!tree.Tree().GetBelow<rt::Canvas>(true)) {   // a window
        holder.Add<rt::UiBox>();
        holder.Add<rt::Canvas>();
    }
    KeepOnlyLayout(tree.Copy(holder));
    holder.SetActive(true);
    game.Step();
    return holder;
}

/// A label, a picture or a control, with what hides it at first: only parts that show together can collide.
struct Part {
    rt::UiBox* box;
    const rt::Object* hiddenBy;
    const rt::Object* tab;        // of the main menu, which shows one at a time
    const rt::ScrollView* list;   // whose window cuts off what leaves it
    bool isPicture;
    rt::Rect onPhone, now;

    /// Nothing, while one cannot see it.
    rt::Rect Measure() const {
        // A fully transparent graphic measures as an empty rectangle, which can never collide. A
        // control is measured all the same, since it can be pressed even when it cannot be seen.
        if (const auto* graphic = box->Get<rt::UiGraphic>();
            graphic && graphic->Alpha() == 0 && !box->Get<rt::Control>())
            return {};
        const auto corners = box->WorldCorners();
        return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
    }
};

// Collects what a player would notice if it were covered. It has to run before hidden objects are
// switched on, because hiddenBy is read from their state at this moment.
std::vector<Part> PartsOf(rt::Object& tree) {
    std::vector<Part> parts;
    for (rt::UiBox* box : tree.AllBelow<rt::UiBox>(true)) {
        const auto* image = box->Get<rt::UiImage>();
        // An image with neither a sprite nor a fixed aspect is a plain area that others may lie
        // on, so it does not count as a picture.
        const bool isPicture = image && (image->Sprite() || image->keepsAspect);
        const auto* plate = box->Get<rt::UiPlate>();
        const bool isSlice = plate && plate->riseTop != 0;   // its box reaches beyond its slanted edge
        if (isSlice || (!isPicture && !box->Get<rt::UiText>() && !box->Get<rt::Control>())) continue;
        // Climbs to the nearest object that is switched off, starting with the box's own, and ends
        // at null if all are on. Two parts with the same result appear together.
        const rt::Object* hiddenBy = &box->Owner();
        while (hiddenBy && hiddenBy->IsActive()) hiddenBy = hiddenBy->Parent();
        // Climbs to the object directly below one named "Tabs", or to null for a part outside the
        // tabs.
        const rt::Object* tab = &box->Owner();
        while (tab && !(tab->Parent() && tab->Parent()->Name() == "Tabs")) tab = tab->Parent();
        parts.push_back({box, hiddenBy, tab, box->Owner().GetAbove<rt::ScrollView>(), isPicture});
    }
    return parts;
}

/// By more than the corners of two letters.
bool Collide(const rt::Rect& one, const rt::Rect& other, float slack) {
    return std::min(one.Right(), other.Right()) - std::max(one.x, other.x) > slack &&
           std::min(one.Top(), other.Top()) - std::max(one.y, other.y) > slack;
}

// Climbs from the inner object to the root. An object counts as within itself.
bool IsWithin(const rt::Object& inner, const rt::Object& outer) {
    for (const rt::Object* object = &inner; object; object = object->Parent())
        if (object == &outer) return true;
    return false;
}

void ExpectAllToFit(OpenedGame& game, const Trees& trees) {
    // Without this, a missing content folder's worth of trees would let the loop pass with nothing
    // measured.
    ASSERT_FALSE(trees.empty());
    for (const auto& [name, tree] : trees) {
        if (!tree->Tree().GetBelow<rt::UiBox>(true)) continue;
        SCOPED_TRACE(name);
        rt::Object& holder = HangUp(game, *tree);
        ExpectButtonsOnTheScreen(holder);
        ExpectBandsToReachTheWindow(holder);
        ExpectWideBoxesAboutTheMiddle(holder);
        // Buttons, bands and wide boxes were measured as the tree first appears. For the words
        // everything is switched on, so that labels in closed pages are laid out and measured as
        // well. The order matters, as nothing is switched off again.
        for (rt::UiBox* hidden : holder.AllBelow<rt::UiBox>(true)) hidden->Owner().SetActive(true);
        game.Step();
        ExpectWordsInTheirBoxes(holder);
        holder.DestroyNow();
    }
}

}   // namespace

TEST(Layouts, FitEveryScreenInALongAndARightToLeftLanguage) {
    // German stands for long words and Arabic for mirrored pages. The trees are read once for each
    // language and copied afresh for each window.
    for (const char* language : {"de", "ar"}) {
        OpenedGame game({.language = language});
        game.ReachStartPage();
        const Trees trees = ShippedTrees();
        for (const auto& [width, height] : {std::pair{1080, 2400}, {1536, 2048}, {1920, 1080}}) {
            SCOPED_TRACE(rt::Format("{0}, {1} x {2}", language, width, height));
            const Window window(width, height);
            ExpectAllToFit(game, trees);
        }
    }
}

// Measures every tree with a ReadingDirection in English, Arabic and English again. Mirroring that
// left a remainder behind would show as a difference between the two English rounds.
TEST(Layouts, StandAsBeforeWhenTheGameHasBeenInArabic) {
    OpenedGame game;
    game.ReachStartPage();
    const auto placesIn = [&](rt::Object& holder, LanguageSetting::eLanguage language) {
        LanguageSetting::SetLanguage(language);
        // The places are read two steps after the change, when the new language has been laid out.
        game.Step(2);
        std::vector<rt::Vec3> places;
        for (const rt::UiBox* box : holder.AllBelow<rt::UiBox>(true))
            places.push_back(box->WorldCorners()[0]);
        return places;
    };
    int turned = 0;
    for (const auto& [name, tree] : ShippedTrees()) {
        if (!tree->Tree().GetBelow<ReadingDirection>(true)) continue;
        rt::Object& holder = HangUp(game, *tree);
        for (rt::ScrollView* list : holder.AllBelow<rt::ScrollView>(true))
            list->DestroyNow();   // it springs back
        for (rt::UiBox* hidden : holder.AllBelow<rt::UiBox>(true)) hidden->Owner().SetActive(true);
        // Declarators of one declaration are initialised from left to right, so the language
        // really goes from English to Arabic and back.
        const auto before = placesIn(holder, LanguageSetting::EN),
                   arabic = placesIn(holder, LanguageSetting::AR),
                   after = placesIn(holder, LanguageSetting::EN);
        // Counts the trees that Arabic moved at all. If none did, places that never changed would
        // prove nothing about turning back.
        turned += arabic != before;
        for (size_t box = 0; box < before.size(); ++box)
            EXPECT_LT(Length(after[box] - before[box]), 1)
                << name << ": " << holder.AllBelow<rt::UiBox>(true)[box]->Owner().Path();
        holder.DestroyNow();
    }
    EXPECT_GT(turned, 0);
}

TEST(Layouts, KeepAThingOnTheSlantOfItsPlateInArabic) {
    OpenedGame game({.language = "ar"});
    game.ReachStartPage();
    const struct {
        // The thing stands at (-300, 80) before it is mirrored. On a straight plate only x changes
        // its sign. With edges rising by 0.1, they lie 30 lower at -300 and 30 higher at 300, so y
        // grows by 60 to 140. With a lean of 0.1, the ends are shifted by 8 at height 80, and
        // mirroring about x = 8 gives 316.
        std::string plate;
        rt::Vec2 there;
    } cases[] = {{R"("lean": 0)", {300, 80}},
                 {R"("lean": 0, "riseTop": 0.1, "riseBottom": 0.1)", {300, 140}},   // as far above its edges
                 {R"("lean": 0.1)", {316, 80}}};                                    // as far from its ends
    for (const auto& [plate, there] : cases) {
        SCOPED_TRACE(plate);
        const std::string tree = R"({"name": "Ground", "components": [{"type": "UiBox", "size": [1000, 400]},
            {"type": "ReadingDirection"}, {"type": "UiPlate", )" +
                                 plate + R"(}], "children": [
            {"name": "Thing", "components": [{"type": "UiBox", "position": [-300, 80]}]}]})";
        const rt::Object& hungUp = HangUp(game, *rt::Template::Read(tree, "plate"));
        const rt::Vec2 here = rt::UiBox::Of(*hungUp.FindBelow("Thing")).AnchoredPosition();
        EXPECT_LT(Length(here - there), 0.1f) << here.x << ", " << here.y;
    }
}

// Two components move the same box: WideForm swaps its position with the shape of the window,
// ReadingDirection mirrors it. The steps change shape and language in turn and return to earlier
// pairs, so a position mirrored twice or taken over from the other form would be noticed.
TEST(Layouts, HaveBothBoxesOfANodeMirroredInArabic) {
    OpenedGame game;
    game.ReachStartPage();
    const char* const tree = R"({"name": "Head", "components": [{"type": "UiBox", "size": [1242, 1000]},
        {"type": "UiPlate", "lean": 0, "riseBottom": 0.1}, {"type": "ReadingDirection", "rise": 20, "turnsSlope": true}], "children": [
            {"name": "Thing", "components": [{"type": "UiBox", "position": [-300, 0]},
            {"type": "WindowSides"}, {"type": "WideForm", "values": [{"field": "UiBox.position", "value": "[-1200, 0]"}]}]}]})";
    // Starts upright, so that the narrow position is in use before the first step asks for the
    // wide one.
    rt::Screen::SetWindow(1080, 1920);
    const rt::Object& head = *HangUp(game, *rt::Template::Read(tree, "head")).FindBelow("Head(Clone)");
    const rt::UiBox& thing = rt::UiBox::Of(*head.Find("Thing"));
    const struct {
        LanguageSetting::eLanguage language;
        int width, height;
        rt::Vec2 place;
        // The slope for steps that name none. It turns negative in the wide window in Arabic
        // alone; upright, the slope stays and the thing is raised by 20 instead.
        float slope = 0.1f;
    } steps[] = {{LanguageSetting::EN, 1920, 1080, {-1200, 0}},
                 {LanguageSetting::AR, 1920, 1080, {1200, 0}, -0.1f},   // the head turns: no need to rise
                 {LanguageSetting::AR, 1080, 1920, {300, 20}},
                 {LanguageSetting::AR, 1920, 1080, {1200, 0}, -0.1f},
                 {LanguageSetting::AR, 1080, 1920, {300, 20}},
                 {LanguageSetting::EN, 1080, 1920, {-300, 0}},
                 {LanguageSetting::EN, 1920, 1080, {-1200, 0}}};
    for (const auto& [language, width, height, place, slope] : steps) {
        SCOPED_TRACE(width);
        const Window window(width, height);
        LanguageSetting::SetLanguage(language);
        game.Step(2);
        EXPECT_LT(Length(thing.AnchoredPosition() - place), 0.1f) << thing.AnchoredPosition().x;
        EXPECT_EQ(head.Get<rt::UiPlate>()->riseBottom, slope);
    }
}

// Measures all parts upright and again in a wide window, and reports pairs that lie on each other
// only in the second. Comparing the two makes the upright layout the standard, so parts that
// overlap there by intent need no list of exceptions.
TEST(Layouts, NothingComesToLieOnAnotherPartInAWideWindow) {
    OpenedGame game;
    game.ReachStartPage();
    for (const auto& [name, tree] : ShippedTrees()) {
        if (!tree->Tree().GetBelow<rt::UiBox>(true)) continue;
        // The round before has left the window wide, so it is set back before each tree.
        rt::Screen::SetWindow(1080, 1920);
        rt::Object& holder = HangUp(game, *tree);
        // The parts are gathered first, while the tree still shows what is hidden at the start;
        // then all is switched on, so that hidden parts have a place to measure.
        std::vector<Part> parts = PartsOf(holder);
        for (rt::UiBox* hidden : holder.AllBelow<rt::UiBox>(true)) hidden->Owner().SetActive(true);
        game.Step();
        for (Part& part : parts) part.onPhone = part.Measure();
        // A picture whose shorter side exceeds 300 is dropped: one of 400 x 350 goes, one of 1000
        // x 200 stays.
        std::erase_if(parts, [](const Part& part) {   // others may lie on a backdrop
            return part.isPicture && std::min(part.onPhone.width, part.onPhone.height) > 300;
        });
        const Window wide(1920, 1080);
        game.Step(2);
        for (Part& part : parts) part.now = part.Measure();

        for (size_t first = 0; first < parts.size(); ++first)
            for (size_t second = 0; second < first; ++second) {
                const Part &one = parts[first], &other = parts[second];
                // Leaves out pairs that never show together or are cut off by different lists,
                // pairs of pictures, and parts of which one holds the other.
                if (one.hiddenBy != other.hiddenBy || one.tab != other.tab || one.list != other.list ||
                    (one.isPicture && other.isPicture) || IsWithin(one.box->Owner(), other.box->Owner()) ||
                    IsWithin(other.box->Owner(), one.box->Owner()))
                    continue;
                // The limits are lenient on both sides. An overlap of more than 2 upright already
                // excuses the pair, while a new one has to exceed 16 in both directions: 10
                // passes, 20 fails.
                EXPECT_TRUE(Collide(one.onPhone, other.onPhone, 2) || !Collide(one.now, other.now, 16))
                    << name << ": " << one.box->Owner().Path() << " lies on " << other.box->Owner().Path();
            }
        holder.DestroyNow();
    }
}

class InEachLanguage : public testing::TestWithParam<const char*> {};

// Sets no window of its own and so measures in the one that the opened game has. Each language is
// a test by itself, so one without room does not hide the others.
TEST_P(InEachLanguage, AllWordsHaveRoom) {
    OpenedGame game({.language = GetParam()});
    game.ReachStartPage();
    ExpectAllToFit(game, ShippedTrees());
}

std::vector<const char*> AllTags() {
    std::vector<const char*> tags;
    // Relies on the languages being numbered from 0 without gaps, and takes in a new one as soon
    // as TOTAL_COUNT grows. It runs while the tests are being registered, before a game is open,
    // so Tag has to work without one.
    for (int language = 0; language < LanguageSetting::TOTAL_COUNT; ++language)
        tags.push_back(LanguageSetting::Tag(LanguageSetting::eLanguage(language)));
    return tags;
}
INSTANTIATE_TEST_SUITE_P(Layouts, InEachLanguage, testing::ValuesIn(AllTags()));
