/*
 * Works the controls as a player would, by taps, drags, keys and typed text, and checks what they
 * hold and what they tell. Input goes in through UiWorld or InputFeed, the control handles it in a
 * game step, and delegates on Changed, Clicked, Ended or Moved note what comes out. Positions of
 * taps are in the same units as the boxes, from the lower left. Typed text and keys wait for the
 * next step, so several of them can be put into one frame.
 */
#include <gtest/gtest.h>

#include <optional>
#include <variant>

#include "runtime/device/Input.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiText.h"
#include "tests/runtime/ui/UiWorld.h"

TEST(UiControls, ButtonThatIsOffTakesNoClick) {
    UiWorld game;
    int clicks = 0;
    rt::Object& panel = game.Box("panel", {0, 0, 500, 500});
    auto& button = game.Make<rt::Button>("button", {0, 0, 100, 100}, &panel);
    button.Clicked.Add(rt::Delegate<>(nullptr, [&] { ++clicks; }));
    // The group sits on the parent and holds for the button below it. It stops a real tap as well
    // as a Click called by code.
    panel.Add<rt::UiGroup>().isInteractable = false;
    game.Tap({50, 50});
    button.Click();
    EXPECT_EQ(clicks, 0);
    panel.Get<rt::UiGroup>()->isInteractable = true;
    game.Tap({50, 50});
    EXPECT_EQ(clicks, 1);
}

TEST(UiControls, ToggleGroupChangesInOrder) {
    UiWorld game;
    Trace trace;
    auto& group = game.Root().Add<rt::ToggleGroup>();
    auto& a = game.Make<rt::Toggle>("a", {0, 0, 100, 100});
    auto& b = game.Make<rt::Toggle>("b", {200, 0, 100, 100});
    for (rt::Toggle* toggle : {&a, &b}) {
        toggle->SetGroup(&group);
        // The toggle is captured by value, since the loop's pointer changes. Noting whether b is
        // on in every call shows if the states were set before anyone was told.
        toggle->Changed.Add(rt::Delegate<bool>(nullptr, [&, toggle](bool on) {
            trace(toggle->Name() + (on ? "+" : "-") + (b.IsOn() ? "(b is on)" : ""));
        }));
    }
    a.SetOn(true);
    EXPECT_EQ(trace.Take(), "a+");
    game.Tap({250, 50});
    // The toggle that goes off tells it first, but b is already on by then: both states change
    // before the first callback runs.
    EXPECT_EQ(trace.Take(), "a-(b is on) b+(b is on)");
    game.Tap({250, 50});   // all off is forbidden
    EXPECT_EQ(trace.Take(), "");
    EXPECT_TRUE(b.IsOn());
}

TEST(UiControls, ADoubleClickTurnsASwitchOnceAndARowOfClicksTakesBackNoChoice) {
    UiWorld game;
    auto& group = game.Root().Add<rt::ToggleGroup>();
    group.allowsAllOff = true;
    auto& sound = game.Make<rt::Toggle>("sound", {0, 0, 100, 100});
    auto& club = game.Make<rt::Toggle>("club", {200, 0, 100, 100});
    club.SetGroup(&group);
    // Each digit is the state after one tap, and the pauses stand before the taps. The free switch
    // ignores the tap after 0.4 s and turns again after 0.7 s. The one in the group still ignores
    // that and goes off only after 1.6 s.
    for (const auto& [toggle, turns] : {std::pair(&sound, "1101"), {&club, "1110"}})
        for (int tap = 0; const double pause : {0.0, 0.4, 0.7, 1.6}) {
            SCOPED_TRACE(testing::Message() << toggle->Name() << " after " << pause);
            game.Wait(pause);
            game.Tap({toggle == &club ? 250.f : 50.f, 50});
            EXPECT_EQ(toggle->IsOn(), turns[tap++] == '1');
        }
}

TEST(UiControls, SliderTellsRealChangesOnly) {
    UiWorld game;
    std::vector<float> told;
    auto& slider = game.Make<rt::Slider>("slider", {100, 0, 200, 50});
    slider.Changed.Add(rt::Delegate<float>(nullptr, [&](float value) { told.push_back(value); }));
    // 0 is the value it has already, 7 is cut to 1 and told, and the 1 after that changes nothing.
    slider.SetValue(0);
    slider.SetValue(7);
    slider.SetValue(1);
    slider.SetDirection(rt::Slider::Direction::RightToLeft);
    // The tap is 50 of 200 from the left; with the direction turned round that is 1 - 0.25 = 0.75.
    // The turn itself tells nothing.
    game.Tap({150, 25});
    EXPECT_EQ(told, (std::vector<float>{1, 0.75f}));
}

TEST(UiControls, DropdownShowsWhatWasChosen) {
    UiWorld game;
    auto& dropdown = game.Make<rt::Dropdown>("dropdown", {0, 0, 200, 50});
    int told = -1;
    dropdown.Changed.Add(rt::Delegate<int>(nullptr, [&](int index) { told = index; }));
    dropdown.SetOptions({"easy", "hard"});
    // An index beyond the end becomes the last one, and the callback gets that index and not the
    // 5.
    dropdown.SetIndex(5);
    EXPECT_EQ(dropdown.ShownText(), "hard");
    EXPECT_EQ(told, 1);
}

TEST(UiControls, TextFieldCountsLettersAsTheServerDoes) {
    UiWorld game;
    Trace trace;
    auto& field = game.Make<rt::TextField>("field", {0, 0, 400, 100});
    game.Make<rt::Button>("Send", {500, 0, 100, 100});
    field.limit = 14;
    field.Changed.Add(rt::Delegate<std::string>(nullptr, [&](const std::string& text) { trace(text); }));
    field.Ended.Add(rt::Delegate<std::string>(nullptr, [&](const std::string&) { trace("end"); }));

    game.Tap({50, 50});
    rt::InputFeed::Text("ABCDEFGHIJKLM");
    game.Step();
    // 13 letters and the emoji's two UTF-16 units would be 15. The emoji is refused as a whole,
    // not cut in half, and Changed stays silent, as the trace below shows.
    rt::InputFeed::Text("\xF0\x9F\x98\x80");   // counts as two: does not fit
    game.Step();
    EXPECT_EQ(field.Text(), "ABCDEFGHIJKLM");
    rt::InputFeed::KeyDown(rt::Key::Backspace);
    game.Step();
    EXPECT_EQ(trace.Take(), "ABCDEFGHIJKLM ABCDEFGHIJKL");

    game.Tap({550, 50});
    EXPECT_EQ(trace.Take(), "end");
    EXPECT_EQ(rt::PointerEvents::Selected()->Name(), "Send");   // who took the focus can still be asked
}

namespace {

/// With a label and a cursor, at 0, 0.
rt::Object& MakeWrittenField(UiWorld& game) {
    // Leaves the list of components open, so that the caller can add more and has to close both
    // the list and the object.
    const auto box = [](const char* name) {
        return std::string(R"({"name": ")") + name +
               R"(", "components": [{"type": "UiBox", "anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "size": [400, 100]})";
    };
    const std::string tree =
        box("Field") +
        R"(, {"type": "TextField", "label": "Label", "cursor": "Cursor"}, {"type": "UiImage"}], "children": [)" +
        box("Label") + R"(, {"type": "UiText"}]}, )" + box("Cursor") + "]}]}";
    return rt::Template::Read(tree, "field")->Copy(game.Root());
}

}   // namespace

TEST(UiControls, AFieldTakesAllThatIsTypedInOneSlowFrame) {
    using enum rt::Key;
    UiWorld game;
    rt::Object& shown = MakeWrittenField(game);
    auto& field = *shown.Get<rt::TextField>();
    struct Case {
        std::vector<std::variant<rt::Key, const char*>> typed;   // Shift and Control hold for the next key
        // The text that must be marked at the end; empty if nothing is.
        const char *text, *marked = "";
    };
    // With Shift the caret's end of the mark moves and the other end stays. Shift+Home marks "Ann
    // Bob" from the end back to the start, Shift+Right takes the "A" out of the mark again, and
    // Delete leaves "A". Control+A has its moving end at the right, so Shift+Left drops the last
    // "b".
    for (const auto& [typed, text, marked] : {Case{{Backspace, Backspace, "d", Backspace, "e"}, "Ann Be"},
                                              {{Shift, Left, Shift, Left}, "Ann Bob", "ob"},
                                              {{Shift, Left, Shift, Left, "en"}, "Ann Ben"},
                                              {{Shift, Home, Shift, Right, Delete}, "A"},
                                              {{Control, A, Left, "J"}, "JAnn Bob"},
                                              {{Control, A, Shift, Left}, "Ann Bob", "Ann Bo"}}) {
        SCOPED_TRACE(text);
        // The focus is taken away and given back around SetText, so that each case starts anew
        // with the caret behind the last letter.
        rt::PointerEvents::Select(nullptr);
        field.SetText("Ann Bob");
        rt::PointerEvents::Select(&shown);
        std::optional<rt::Key> held;
        for (const auto& stroke : typed) {
            if (const auto* words = std::get_if<const char*>(&stroke)) {
                rt::InputFeed::Text(*words);
                continue;
            }
            const auto key = std::get<rt::Key>(stroke);
            rt::InputFeed::KeyDown(key);
            if (key == Shift || key == Control) {
                // A held key is not released here but after the next key, so both are down
                // together as on a real keyboard.
                held = key;
                continue;
            }
            rt::InputFeed::KeyUp(key);
            // The exchange also empties held, so the modifier is released once and doesn't reach
            // the stroke after the next.
            if (held) rt::InputFeed::KeyUp(*std::exchange(held, {}));
        }
        game.Step();
        EXPECT_EQ(field.Text(), text);
        float width = 0;
        const auto& label = *shown.GetBelow<rt::UiText>();
        // The mark is checked by its width: the marked fields together must be as wide as the
        // expected words, and 0 if there are none.
        for (const rt::Rect& part : label.MarkedFields()) width += part.width;
        EXPECT_EQ(width, rt::TextLayout::PreferredWidth(marked, label.Style()));
    }
}

TEST(UiControls, TheMouseSetsTheCaretAndMarks) {
    UiWorld game;
    rt::Object& shown = MakeWrittenField(game);
    auto& field = *shown.Get<rt::TextField>();
    const auto& label = *shown.GetBelow<rt::UiText>();
    // A point just behind the given words: their width and 2 more, at a height within the field.
    const auto behind = [&](const char* words) {
        return rt::Vec2{rt::TextLayout::PreferredWidth(words, label.Style()) + 2, 80};
    };
    const auto type = [&](const char* words) {
        rt::InputFeed::Text(words);
        game.Step();
    };
    field.SetText("Ann Bob");
    game.Tap(behind("Ann"));
    type("e");
    EXPECT_EQ(field.Text(), "Anne Bob");
    // The drag runs from before the "B" to behind the "o" and marks "Bo", which the typed "Ro"
    // replaces.
    game.Drag(behind("Anne "), behind("Anne Bo"), 3);
    type("Ro");
    EXPECT_EQ(field.Text(), "Anne Rob");
    // Keeps the drag apart from the double click that follows.
    game.Wait(1);
    // The second tap marks the whole word "Anne" and not just the place that was hit.
    for (int click = 0; click < 2; ++click) game.Tap(behind("An"));
    type("Eve");
    EXPECT_EQ(field.Text(), "Eve Rob");
}

TEST(UiControls, TheCaretStandsWhereArabicIsTyped) {
    UiWorld game;
    rt::Object& shown = MakeWrittenField(game);
    auto& field = *shown.Get<rt::TextField>();
    const auto& label = *shown.GetBelow<rt::UiText>();
    const auto& cursor = rt::UiBox::Of(*shown.Find("Cursor"));
    game.Tap({50, 50});
    // Sets the text, presses and releases one key, and returns where the cursor stands. Press and
    // release each get a step of their own.
    const auto at = [&](const char* text, rt::Key key) {
        field.SetText(text);
        rt::InputFeed::KeyDown(key);
        game.Step();
        rt::InputFeed::KeyUp(key);
        game.Step();
        return cursor.AnchoredPosition().x;
    };
    const float arabic = rt::TextLayout::PreferredWidth("محمد", label.Style()),
                latin = rt::TextLayout::PreferredWidth("Ali ", label.Style());
    EXPECT_EQ(at("محمد", rt::Key::End), 0);   // the next letter goes to the left end
    EXPECT_EQ(at("محمد", rt::Key::Home), arabic);
    const float afterOne = at("محمد", rt::Key::Left);
    EXPECT_TRUE(afterOne > 0 && afterOne < arabic) << "to the left is on";
    // The width is measured with the blank at the end, so the caret must stand behind the blank
    // too.
    EXPECT_EQ(at("Ali ", rt::Key::End), latin);
    // The Arabic word stands to the right of "Ali " and is read toward the left, so its end is its
    // left edge, right behind the blank.
    EXPECT_EQ(at("Ali محمد", rt::Key::End), latin);
    EXPECT_EQ(rt::Input::Caret().x, latin) << "an input method composes there";
}

TEST(UiControls, MarkedTextIsReplacedAlsoAfterATapBesideIt) {
    UiWorld game;
    auto& field = game.Make<rt::TextField>("field", {0, 0, 400, 100});
    game.Make<rt::Button>("Beside", {500, 0, 100, 100});
    game.Tap({50, 50});
    field.SetText("Offered");
    // The mark has to outlast both the loss of the focus and the tap that brings it back;
    // otherwise "Own" would be put into "Offered".
    field.MarkAll();
    game.Tap({550, 50});
    game.Tap({50, 50});
    rt::InputFeed::Text("Own");
    game.Step();
    EXPECT_EQ(field.Text(), "Own");
}

TEST(UiControls, ListMovesUnderAButton) {
    UiWorld game;
    rt::Object& window = game.Box("list", {0, 0, 400, 400});
    auto& list = window.Add<rt::ScrollView>();
    // The content is 1000 high in a window of 400, so it can move by 600. At -600 its upper edge
    // lies on the window's, which is position 1; position 0 has the lower edges together.
    rt::Object& content = game.Box("content", {0, -600, 400, 1000}, &window);
    list.content = &rt::UiBox::Of(content);
    list.movesAcross = false;
    int clicks = 0, moves = 0;
    // At 600 within the content the row starts at 0 in the window and covers all of it, so each
    // press below lands on the button.
    game.Make<rt::Button>("row", {0, 600, 400, 400}, &content).Clicked.Add(rt::Delegate<>(nullptr, [&] {
        ++clicks;
    }));
    game.Step();
    EXPECT_FLOAT_EQ(list.Position().y, 1);   // the top shows
    list.Moved.Add(rt::Delegate<rt::Vec2>(nullptr, [&](rt::Vec2) { ++moves; }));

    // 150 of the 600 would bring the position to 0.75; the limit of 0.85 leaves some play. The
    // press begins on the button but becomes a drag, so it must not click.
    game.Drag({100, 100}, {100, 250}, 3);
    EXPECT_EQ(clicks, 0);
    EXPECT_GE(moves, 3);
    EXPECT_LT(list.Position().y, 0.85f);
    // The list still glides after it was let go, which is what the first tap has to stop.
    EXPECT_GT(list.Velocity().y, 0);
    game.Tap({100, 150});
    EXPECT_EQ(clicks, 0) << "the first tap stops it";
    EXPECT_EQ(list.Velocity().y, 0);
    game.Tap({100, 150});
    EXPECT_EQ(clicks, 1);

    list.Stop();
    game.Step(2);
    // Counted anew, to show that a list at rest tells no moves, while SetPosition tells one at
    // once.
    moves = 0;
    game.Step();
    EXPECT_EQ(moves, 0);
    list.SetPosition({0, 0});
    EXPECT_EQ(moves, 1);
    EXPECT_FLOAT_EQ(rt::UiBox::Of(content).AnchoredPosition().y, 0);

    list.SetPosition({0, 1});
    game.Drag({100, 300}, {100, 50}, 3);   // beyond the edge: it comes back by itself
    game.Wait(2);
    EXPECT_NEAR(list.Position().y, 1, 0.001);
}
