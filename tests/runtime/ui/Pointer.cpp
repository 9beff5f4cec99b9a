/*
 * Sends taps, drags and wheel notches through a one-canvas world and checks which objects hear of
 * them. Small components write each call into a shared trace, whose text shows both who was
 * reached and in what order. Boxes made later lie in front of earlier ones, so the order in which
 * a test makes them decides what a touch meets first. The later tests are about time: a tap counts
 * only if what lies under it can have been noticed, so their waits are part of what is tested.
 */
#include <gtest/gtest.h>

#include "runtime/ui/ScrollView.h"
#include "tests/runtime/ui/UiWorld.h"

namespace {

/// Notes what reaches it.
class Ear : public rt::Component,
            public rt::PointerDownHandler,
            public rt::PointerUpHandler,
            public rt::PointerClickHandler {
public:
    // Has to be set before the first touch, as the handlers use it without a check. They write the
    // object's name, so two of these on one object leave the same word twice.
    Trace* trace = nullptr;
    void PointerDown(rt::PointerEvent&) override { (*trace)(Name() + ":down"); }
    void PointerUp(rt::PointerEvent&) override { (*trace)(Name() + ":up"); }
    void PointerClick(rt::PointerEvent&) override { (*trace)(Name() + ":click"); }
};

/// Lets touches through one rectangle.
class Hole : public rt::Component, public rt::UiRayFilter {
public:
    rt::Rect area;
    // Refusing the ray inside the area makes the cover transparent to touches there; everywhere
    // else its image catches them.
    bool AcceptsRay(rt::Vec2 point) const override { return !area.Contains(point); }
};

class DragEar : public rt::Component, public rt::DragHandler {
public:
    Trace* trace = nullptr;
    void BeginDrag(rt::PointerEvent&) override { (*trace)("begin"); }
    void Drag(rt::PointerEvent&) override { (*trace)("drag"); }
    void EndDrag(rt::PointerEvent&) override { (*trace)("end"); }
};

}   // namespace

TEST(UiPointer, ReachesEveryHandlerOfTheNearestObject) {
    UiWorld game;
    Trace trace;
    rt::Object& panel = game.Box("panel", {0, 0, 800, 800});
    panel.Add<Ear>().trace = &trace;
    panel.Add<Ear>().trace = &trace;
    game.Box("picture", {100, 100, 100, 100}, &panel);   // has no handler of its own
    game.Make<Ear>("button", {300, 100, 100, 100}, &panel).trace = &trace;

    // The picture lies in front but has no handler, so the touch climbs to the panel, where both
    // components hear each event. The button has its own handler, so there the climb ends and the
    // panel hears nothing.
    game.Tap({150, 150});
    EXPECT_EQ(trace.Take(), "panel:down panel:down panel:up panel:up panel:click panel:click");
    game.Tap({350, 150});
    EXPECT_EQ(trace.Take(), "button:down button:up button:click");
}

TEST(UiPointer, HoleInACoverLetsOnlyThatButtonThrough) {
    UiWorld game;
    Trace trace;
    game.Make<Ear>("a", {100, 100, 100, 100}).trace = &trace;
    game.Make<Ear>("b", {300, 100, 100, 100}).trace = &trace;
    game.Make<Hole>("cover", {0, 0, 1242, 2208}).area = {100, 100, 100, 100};

    game.Tap({150, 150});
    // This one meets the cover's image outside the hole. The cover has no handler for it, but the
    // button behind it still hears nothing.
    game.Tap({350, 150});
    EXPECT_EQ(trace.Take(), "a:down a:up a:click");
}

TEST(UiPointer, TellsWhatLiesAtAPointFrontFirst) {
    UiWorld game;
    game.Box("low", {0, 0, 500, 500});
    rt::Object& high = game.Box("high", {0, 0, 500, 500});
    game.Box("inside", {0, 0, 500, 500}, &high);
    game.Box("open", {0, 0, 500, 500}).Get<rt::UiImage>()->takesRays = false;
    game.Box("ghost", {0, 0, 500, 500}).Add<rt::UiGroup>().blocksRays = false;

    std::string names;
    for (const rt::UiGraphic* hit : rt::PointerEvents::HitsAt({50, 50})) names += hit->Name() + " ";
    // A child lies in front of its parent. The two newest boxes would come first, but one takes no
    // rays and the other's group lets them pass.
    EXPECT_EQ(names, "inside high low ");

    // The box does reach over x = -50, but that point is off the screen, so nothing is hit.
    game.Box("half outside", {-100, 0, 200, 200});
    EXPECT_TRUE(rt::PointerEvents::HitsAt({-50, 50}).empty());
}

TEST(UiPointer, DragThatBeganElsewhereIsNoClick) {
    UiWorld game;
    Trace trace;
    rt::Object& list = game.Box("list", {0, 0, 800, 800});
    list.Add<DragEar>().trace = &trace;
    game.Make<Ear>("row", {0, 0, 800, 200}, &list).trace = &trace;

    // The row takes the press and the list the drag. Once the drag begins the row gets its up
    // without a click, and only then does the list hear of the beginning.
    game.Drag({100, 100}, {100, 160}, 2);
    EXPECT_EQ(trace.Take(), "row:down row:up begin drag drag end");
    game.Tap({100, 100});
    EXPECT_EQ(trace.Take(), "row:down row:up row:click");
}

TEST(UiPointer, AButtonThatSinksFromUnderTheFingerIsClickedButNotThroughWhatHasCome) {
    UiWorld game;
    Trace trace;
    game.Make<Ear>("sheet", {0, 0, 800, 800}).trace = &trace;
    rt::Object& button = game.Box("button", {100, 100, 400, 100});
    button.Add<Ear>().trace = &trace;
    for (const bool isCovered : {false, true}) {
        // The touch is at the button's upper left corner, 2 units from the left and 5 below the
        // top. The move to (112, 88) leaves it outside on both sides although the finger has
        // stayed, and the click must count all the same, unless something new now lies under the
        // finger.
        rt::InputFeed::TouchDown(0, {102, 195});
        game.Step();
        rt::UiBox::Of(button).SetAnchoredPosition({112, 88});
        if (isCovered) game.Make<Ear>("news", {0, 0, 800, 800}).trace = &trace;
        game.Step();
        rt::InputFeed::TouchUp(0, {102, 195});
        game.Step();
        EXPECT_EQ(trace.Take(), isCovered ? "button:down button:up" : "button:down button:up button:click");
        rt::UiBox::Of(button).SetAnchoredPosition({100, 100});
        game.Wait(1);
    }
}

TEST(UiPointer, ANotchOfTheWheelScrollsAndPressesNothing) {
    UiWorld game;
    Trace trace;
    auto& list = game.Make<rt::ScrollView>("list", {0, 0, 800, 800});
    rt::Object& rows = game.Box("rows", {0, 0, 800, 2000}, &list.Owner());
    list.content = rt::UiBox::Of(rows);
    game.Make<Ear>("button", {300, 300, 200, 200}, &rows).trace = &trace;
    auto& row = game.Make<rt::ScrollView>("row", {600, 300, 200, 200}, &rows);   // moves only across
    row.content = rt::UiBox::Of(game.Box("cards", {0, 0, 500, 200}, &row.Owner()));
    // As this row can't move up or down, a notch above it has to go on to the list around it.
    row.movesUp = false;
    game.Step();
    for (const float x : {400.f, 550.f, 700.f}) {   // on it, beside it and on the row
        rt::InputFeed::MouseMove({x, 400});
        const float before = rows.Get<rt::UiBox>()->AnchoredPosition().y;
        rt::InputFeed::MouseWheel(1);
        game.Step(30);
        // The list isn't set back between the notches, so each is measured from where the one
        // before has left it.
        EXPECT_NE(rows.Get<rt::UiBox>()->AnchoredPosition().y, before);
        EXPECT_TRUE(rt::Input::Pointers().empty());
    }
    EXPECT_EQ(trace.Take(), "");
}

TEST(UiPointer, ARowOfTapsDoesNotPressWhatTheFirstHasShown) {
    UiWorld game;
    Trace trace;
    game.Make<Ear>("sign", {100, 100, 400, 100}).trace = &trace;
    game.Make<Ear>("neighbour", {600, 100, 400, 100}).trace = &trace;
    auto& refresh = game.Make<rt::Button>("refresh", {100, 100, 400, 100});
    refresh.Clicked.Add({nullptr, [&] { refresh.Owner().SetActive(false); }});

    game.Tap({150, 150});
    game.Step(1, 2);   // what it has shown took long to load, and the next tap waited for that
    // All three taps land where the first one hit, on the sign that was uncovered there, and none
    // may press it. The long frame before them doesn't count as time in which it was seen.
    for (const double pause : {0.0, 0.2, 0.1}) {   // he goes on and on, and sees it only now
        game.Wait(pause);
        game.Tap({155, 150});
    }
    EXPECT_EQ(trace.Take(), "");
    // 595 lies in the gap between the sign, which ends at 500, and the neighbour, which begins at
    // 600. The quick second tap is only 10 units away and still counts.
    game.Tap({595, 150});
    game.Tap({605, 150});   // missed at first: nothing has changed there
    EXPECT_EQ(trace.Take(), "neighbour:down neighbour:up neighbour:click");
    game.Wait(0.3);
    // By now the sign has been seen, so even two taps in quick succession both press it.
    game.Tap({150, 150});
    game.Tap({150, 150});
    EXPECT_EQ(trace.Take(), "sign:down sign:up sign:click sign:down sign:up sign:click");
}

TEST(UiPointer, OnlyWhatCanHaveBeenSeenIsPressedAtTheSamePlace) {
    UiWorld game;
    int presses = 0;
    auto& next = game.Make<rt::Button>("next", {100, 100, 400, 100});
    auto& sign = game.Make<rt::Button>("sign", {100, 100, 400, 100});
    next.Clicked.Add({nullptr, [&] { next.Owner().SetActive(false); }});
    sign.Clicked.Add({nullptr, [&] { ++presses; }});
    const struct {
        // `comesAfter` is the time from the first tap until the sign shows, `seenFor` the time
        // from then to the second tap. A sign that comes at once needs between 0.7 and 0.85 s; one
        // that comes 1.2 s later needs only between 0.4 and 0.6 s.
        double comesAfter, seenFor;
        bool counts;
    } cases[] = {{0, 0.15, false}, {0, 0.7, false}, {0, 0.85, true}, {1.2, 0.4, false}, {1.2, 0.6, true}};
    for (const auto& [comesAfter, seenFor, counts] : cases) {
        SCOPED_TRACE(testing::Message() << comesAfter << " s, " << seenFor << " s");
        presses = 0;
        next.Owner().SetActive(true);
        sign.Owner().SetActive(false);
        // Long enough that the taps of the case before have no say in this one.
        game.Wait(4);
        game.Tap({150, 150});
        game.Wait(comesAfter);
        sign.Owner().SetActive(true);
        game.Wait(seenFor);
        game.Tap({155, 150});
        EXPECT_EQ(presses, counts);
    }
}

TEST(UiPointer, TwoClicksASecondCloseThePagesThatLieBelowEachOther) {
    UiWorld game;
    std::vector<rt::Ref<rt::Object>> pages;
    const auto open = [&](const char* name) {
        rt::Object& page = game.Box(name, {0, 0, 1242, 2208});
        auto& close = game.Make<rt::Button>("Close", {100, 100, 100, 100}, &page);
        close.closes = true;
        // Whichever button is hit, the last page goes. That is the front one, as pages are added
        // in the order in which they are opened.
        close.Clicked.Add({nullptr, [&] {
                               pages.back()->SetActive(false);
                               pages.pop_back();
                           }});
        pages.emplace_back(page);
    };
    // A closing button that lay ready beneath needs less time than the sign of the test above: 0.5
    // s is enough, 0.3 s is not.
    for (const auto& [pause, left] : {std::pair(0.3, 1u), {0.5, 0u}}) {
        for (const char* name : {"album", "binder"}) open(name);
        game.Wait(4);
        game.Tap({150, 150});
        game.Wait(pause);
        game.Tap({150, 150});
        EXPECT_EQ(pages.size(), left) << pause;
        for (const auto& page : pages) page->Destroy();
        pages.clear();
    }
    open("album");
    game.Wait(4);
    game.Tap({150, 150});
    // This page comes only after the tap, so the short time for closing doesn't hold for it: 0.5 s
    // later its button must still ignore the finger.
    open("announcement");
    game.Wait(0.5);
    game.Tap({150, 150});
    EXPECT_EQ(pages.size(), 1) << "nobody has read it";
}

TEST(UiPointer, WhatCostsSomethingIsDarkUntilTheHandHasRestedOrTheEyeHasSeenIt) {
    UiWorld game;
    int paid = 0;
    auto& next = game.Make<rt::Button>("next", {100, 100, 400, 100});
    auto& buy = game.Make<rt::Button>("buy", {100, 100, 400, 100});
    buy.costs = true;
    buy.Clicked.Add({nullptr, [&] { ++paid; }});
    next.Clicked.Add({nullptr, [&] {
                          next.Owner().SetActive(false);
                          buy.Owner().SetActive(true);
                      }});
    const auto offer = [&] {
        paid = 0;
        next.Owner().SetActive(true);
        buy.Owner().SetActive(false);
        game.Wait(4);
        game.Tap({150, 150});
    };
    offer();
    // After both waits it has been there for about 2.4 s and is still dark, because the tap
    // between them broke the hand's rest. Neither tap pays, wherever on the button it lands.
    for (const float x : {155.f, 300.f}) {   // he clicks on, and it has hardly been there
        game.Wait(1.2);
        EXPECT_TRUE(buy.IsDark());
        game.Tap({x, 150});
    }
    EXPECT_EQ(paid, 0);
    // The hand has rested for only 0.7 s, less than the 1.2 s that weren't enough before. What
    // lights the button now is the whole time it has been in sight, about 3.1 s.
    game.Wait(0.7);
    EXPECT_FALSE(buy.IsDark()) << "whoever clicks on still means it";
    game.Tap({150, 150});
    EXPECT_EQ(paid, 1);

    offer();
    // Without taps in between, a rest of 1.6 s is enough.
    game.Wait(1.6);
    EXPECT_FALSE(buy.IsDark());
    game.Tap({150, 150});
    game.Tap({150, 150});
    EXPECT_EQ(paid, 1) << "a double click pays once";
    game.Wait(0.6);
    game.Tap({150, 150});
    EXPECT_EQ(paid, 2);
}

TEST(UiPointer, FailingHandlerStopsNobodyElse) {
    UiWorld game;
    game.ExpectError("broken listener");
    int clicks = 0;
    auto& button = game.Make<rt::Button>("button", {0, 0, 100, 100});
    button.Clicked.Add(rt::Delegate<>(nullptr, [] { throw rt::Error("broken listener"); }));
    button.Clicked.Add(rt::Delegate<>(nullptr, [&] { ++clicks; }));
    game.Tap({50, 50});
    // The counting listener was added after the one that throws, so it is reached only if the call
    // goes on past the error. The log shows that the error was still reported, and once.
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(game.Log().Count("broken listener"), 1);
}
