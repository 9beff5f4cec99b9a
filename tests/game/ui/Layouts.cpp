#include <gtest/gtest.h>

#include <filesystem>

#include "game/ui/texts/AutoChangeFont.h"
#include "game/ui/texts/AutoChangeFontTMP.h"
#include "game/ui/texts/GrowWithText.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/TextFixer.h"
#include "runtime/assets/Files.h"
#include "runtime/device/Screen.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiText.h"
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
        const std::string name = file.path().lexically_relative(BUILD_DIR "/content");
        trees.emplace_back(name, rt::Template::Read(*rt::Files::Read(file.path()), name));
    }
    return trees;
}

template <class... Kinds>
bool IsOneOf(rt::Component* component) {
    return (dynamic_cast<Kinds*>(component) || ...);
}

/// Leaves what decides where things stand. Behaviour would want a match, a save or a parameter.
void KeepOnlyLayout(rt::Object& tree) {
    for (rt::Component* part : tree.AllBelow<rt::Component>(true))
        if (!IsOneOf<rt::UiBox, rt::Canvas, rt::UiGraphic, rt::Control, rt::ScrollView, rt::LayoutSource,
                     rt::LayoutController, StringID, AutoChangeFont, AutoChangeFontTMP, TextFixer,
                     GrowWithText>(part))
            part->DestroyNow();
}

void ExpectButtonsOnTheScreen(rt::Object& tree) {
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    for (rt::Control* control : tree.AllBelow<rt::Control>()) {
        if (control->Owner().GetAbove<rt::ScrollView>() ||
            control->Owner().GetAbove<rt::Canvas>()->mode != rt::Canvas::Mode::Screen)
            continue;
        for (const rt::Vec3& corner : rt::UiBox::Of(control->Owner()).WorldCorners())
            EXPECT_TRUE(corner.x > -1 && corner.y > -1 && corner.x < screen.x + 1 && corner.y < screen.y + 1)
                << control->Owner().Path() << " is off the screen";
    }
}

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

void ExpectAllToFit(OpenedGame& game, const Trees& trees) {
    ASSERT_FALSE(trees.empty());
    for (const auto& [name, tree] : trees) {
        if (!tree->Tree().GetBelow<rt::UiBox>(true)) continue;
        SCOPED_TRACE(name);
        rt::Object& holder = rt::Object::Create("Tried");
        holder.SetActive(false);
        if (!tree->Tree().GetBelow<rt::Canvas>(true)) {   // a window
            holder.Add<rt::UiBox>();
            holder.Add<rt::Canvas>().wideMatch = game.Find("UIRoot/UICanvas").Get<rt::Canvas>()->wideMatch;
        }
        KeepOnlyLayout(tree->Copy(holder));
        holder.SetActive(true);
        game.Step();
        ExpectButtonsOnTheScreen(holder);
        for (rt::UiBox* hidden : holder.AllBelow<rt::UiBox>(true)) hidden->Owner().SetActive(true);
        game.Step();
        ExpectWordsInTheirBoxes(holder);
        holder.DestroyNow();
    }
}

}   // namespace

TEST(Layouts, FitEveryScreenInALongAndARightToLeftLanguage) {
    for (const char* language : {"de", "ar"}) {
        OpenedGame game({.language = language});
        game.ReachStartPage();
        const Trees trees = ShippedTrees();
        for (const auto& [width, height] : {std::pair{1080, 2400}, {1536, 2048}, {1920, 1080}}) {
            SCOPED_TRACE(rt::Format("{0}, {1} x {2}", language, width, height));
            rt::Screen::SetWindow(width, height);
            ExpectAllToFit(game, trees);
        }
    }
}

class InEachLanguage : public testing::TestWithParam<const char*> {};

TEST_P(InEachLanguage, AllWordsHaveRoom) {
    OpenedGame game({.language = GetParam()});
    game.ReachStartPage();
    ExpectAllToFit(game, ShippedTrees());
}

INSTANTIATE_TEST_SUITE_P(Layouts, InEachLanguage,
                         testing::Values("en", "fr", "it", "de", "es", "ja", "pt", "ru", "zh-CN", "zh-TW",
                                         "ko", "ar", "nl", "tr", "id", "th", "vi", "fa", "pl", "sv", "hi"));
