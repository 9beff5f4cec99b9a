/*
 * Builds a small sign, a name on a plate, spoils it in one way per case and checks what
 * TextFaults() reports about the texts on show. Harmless layouts stand between the faulty ones, so
 * the checker is also held to silence where a text merely looks out of place. Each case gets a new
 * Sign, which is spoiled, stepped for one frame and only then examined.
 */
#include "tools/look/scenes/proof/TextFaults.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>

#include "runtime/device/Screen.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"
#include "tests/runtime/ui/UiWorld.h"

namespace {

/// A name on its plate.
struct Sign : UiWorld {
    rt::Object& plate = rt::Object::Create("Plate", Root());
    // Must stay declared after plate, because Write hangs the new text below it.
    rt::UiText& name = Write("Tarrow", {50, 50, 450, 100});

    Sign() {
        Place(plate, {300, 900, 600, 200});
        plate.Add<rt::UiPlate>();
    }
    /// The window goes on beside the screen.
    void Widen() {
        rt::Screen::SetWindow(1920, 1080);
        // Held in an optional so that only the cases that ask for it are widened, and so that it
        // ends with its Sign.
        widened.emplace();
    }
    std::optional<rt::Screen::Widened> widened;

    // Anchors and pivot are all at zero, so x and y are the distance between the object's corner
    // and the same corner of its parent. It may be called again to move an object, hence GetOrAdd.
    static void Place(rt::Object& object, rt::Rect area) {
        auto& box = object.GetOrAdd<rt::UiBox>();
        box.SetAnchors({0, 0}, {0, 0});
        box.SetPivot({0, 0});
        box.SetSizeDelta({area.width, area.height});
        box.SetAnchoredPosition({area.x, area.y});
    }
    rt::UiText& Write(const char* words, rt::Rect area) {
        rt::Object& object = rt::Object::Create(words, plate);
        Place(object, area);
        auto& text = object.Add<rt::UiText>();
        text.SetText(words);
        return text;
    }
};

}   // namespace

TEST(TextFaults, ToldWhenPutInOnPurpose) {
    const struct {
        const char* fault;   // "": none
        void (*spoil)(Sign& sign);
    } cases[] = {
        {"", [](Sign&) {}},
        {"leaves its ground, Plate",
         [](Sign& sign) {
             // The name now reaches from 500 to 950 on a plate 600 wide.
             sign.Place(sign.name.Owner(), {500, 50, 450, 100});
         }},
        {"",   // a stripe of the plate
         [](Sign& sign) {
             rt::Object &lawn = rt::Object::Create("Lawn", sign.plate),
                        &stripe = rt::Object::Create("Stripe", lawn);
             // The name is already there, so without this the lawn would be drawn over it. The
             // name starts at 50 and runs past the stripe's end at 150, but the plate below still
             // carries it.
             lawn.SetAsFirstSibling();
             sign.Place(lawn, {0, 0, 600, 200});
             sign.Place(stripe, {0, 0, 150, 200});
             for (rt::Object* green : {&lawn, &stripe}) green->Add<rt::UiPlate>();
             lawn.Add<rt::UiClip>();
         }},
        {"leaves the screen",
         [](Sign& sign) {
             // The name starts at -100 + 50 = -50, left of the screen.
             sign.Place(sign.plate, {-100, 900, 600, 200});
         }},
        {"",
         [](Sign& sign) {
             sign.Widen();
             // Just as far out as a fault would be on a narrow screen, but here the window still
             // shows it.
             sign.Place(sign.plate, {-800, 900, 600, 200});
         }},
        {"leaves its ground, Plate",
         [](Sign& sign) {
             sign.Widen();
             sign.Place(sign.plate, {-800, 900, 600, 200});
             sign.Place(sign.name.Owner(), {500, 50, 450, 100});
         }},
        {"is cut off",
         [](Sign& sign) {
             sign.plate.Add<rt::UiClip>();
             // Starts at 620, wholly past the clipping plate's edge at 600.
             sign.Place(sign.name.Owner(), {620, 50, 450, 100});
         }},
        {"",   // another page
         [](Sign& sign) {
             rt::Object& pages = rt::Object::Create("Pages", sign.Root());
             sign.Place(pages, {0, 0, 250, 2208});
             pages.Add<rt::UiClip>();
             // The whole plate starts at 300, outside the 250 that the pages show, and a page out
             // of view is no fault.
             sign.plate.SetParent(pages);
         }},
        {"is smaller than its least size",
         [](Sign& sign) {
             sign.name.SetStyle({.size = 60, .smallestSize = 50});
             sign.Place(sign.name.Owner(), {50, 50, 90, 100});
         }},
        {"is cut",
         [](Sign& sign) {
             sign.plate.Add<rt::UiClip>();
             // Starts at 500 and is clipped at 600, so a part stays visible.
             sign.Place(sign.name.Owner(), {500, 50, 450, 100});
         }},
        {"is partly covered",
         [](Sign& sign) {
             // The name starts at 300 + 50 = 350 and the cover ends at 400, so its first 50 units
             // are hidden.
             sign.Box("Cover", {250, 800, 150, 400});
         }},
        {"",
         [](Sign& sign) {
             // Hides the name completely, which is what a window on top is meant to do.
             sign.Box("Another window", {0, 0, 1242, 2208});
         }},
        {"touches 'Kessler'",
         [](Sign& sign) {
             sign.Write("Kessler", {60, 50, 450, 100});
         }},
    };
    for (const auto& [fault, spoil] : cases) {
        SCOPED_TRACE(fault);
        Sign sign;
        spoil(sign);
        sign.Step();
        // Exactly one fault may be told, so a fault that is also reported under a second heading
        // fails the case.
        if (*fault)
            EXPECT_THAT(TextFaults(), testing::ElementsAre(testing::HasSubstr(fault)));
        else
            EXPECT_THAT(TextFaults(), testing::IsEmpty());
    }
}
