// A page of widgets: plates and labels under one canvas, laid out by hand as on a design sheet.

#include "runtime/device/Profile.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Register.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"

namespace {

// Builds a page of plates and texts by hand and runs one frame, so that the picture is finished
// when the call returns. `Add` makes one object with a box and a graphic under the shared `page`;
// `Plate` and `Words` style it, and the other helpers combine those two. `ShowWidgets` has to set
// `page` before the first helper runs. A text is added after the plate whose rectangle it shares.
constexpr rt::Color Paper = rt::Color::Hex(0xF6E6C8), Chalk = rt::Color::Hex(0xFFF6E4);
constexpr rt::Color Dusk = rt::Color::Hex(0xB9A9B0), Night = rt::Color::Hex(0x1B1A3A);
constexpr rt::Color Sun = rt::Color::Hex(0xFFC01E), Flare = rt::Color::Hex(0xEE3F24),
                    Red = rt::Color::Hex(0xB82B2C);

rt::Object* page = nullptr;

/// Units of the sheet, counted from its top left.
template <class Graphic>
Graphic& Add(float x, float y, float width, float height, rt::Color color) {
    auto& object = rt::Object::Create("Part", page);
    rt::UiBox& box = object.Add<rt::UiBox>();
    // Both anchors are the parent's top left corner, so the box keeps its own size whatever the
    // size of the page.
    box.SetAnchors({0, 1}, {0, 1});
    box.SetPivot({0, 1});
    // The sheet counts y downwards and the box upwards: a y of 60 on the sheet becomes -60.
    box.SetAnchoredPosition({x, -y});
    box.SetSize({width, height});
    auto& graphic = object.Add<Graphic>();
    graphic.SetColor(color);
    return graphic;
}

// Returns the plate so that a caller can set further fields, such as `shadow` or `line`, before
// the frame runs.
rt::UiPlate& Plate(float x, float y, float width, float height, rt::Color color, float drop = 0,
                   float lean = rt::UiPlate::Slope) {
    auto& plate = Add<rt::UiPlate>(x, y, width, height, color);
    plate.lean = lean;
    plate.drop = drop;
    return plate;
}

void Words(float x, float y, float width, float height, const char* text, float size, rt::Color color,
           rt::TextAlign align = rt::TextAlign::Left, std::string_view font = rt::Fonts::Words) {
    auto& label = Add<rt::UiText>(x, y, width, height, color);
    label.SetStyle(
        {.font = std::string(font), .size = size, .align = align, .anchor = rt::TextAnchor::Middle});
    label.SetText(text);
}

void Switch(float x, float y, bool isOn) {
    Plate(x, y, 176, 88, isOn ? Night : Dusk);
    // The knob is 16 lower than the track, which leaves 8 above and below. Switched on at x 72 it
    // spans 152 to 240, 8 short of the track's end at 248; switched off it starts 10 inside the
    // left end.
    Plate(isOn ? x + 80 : x + 10, y + 8, 88, 72, isOn ? Sun : Chalk);
}

void Row(float y, const char* name, const char* value) {
    Words(96, y, 600, 132, name, 56, Night);
    // The two boxes overlap from 560 to 696. As one text is aligned left and the other right, they
    // meet only when both are long.
    Words(560, y, 540, 132, value, 48, Night, rt::TextAlign::Right);
    // The rule ends at y + 134. Rows are placed 136 apart, so the one of the row at 880 ends at
    // 1014, 2 above the next row.
    Plate(72, y + 130, 1098, 4, Night, 0, 0);
}

void Button(float x, float y, float width, const char* text, rt::Color color, rt::Color letters) {
    Plate(x, y, width, 132, color, 12);
    Words(x, y, width, 132, text, 84, letters, rt::TextAlign::Center, rt::Fonts::Headline);
}

}   // namespace

void ShowWidgets() {
    // The same size as the offscreen target that `main` makes.
    rt::Profile::Current().screenWidth = 720;
    rt::Profile::Current().screenHeight = 1280;
    rt::StartDrawing();
    rt::RegisterUi();
    rt::Ui::Start();
    page = &rt::Object::Create("Page");
    page->Add<rt::UiBox>();
    page->Add<rt::Canvas>();

    // Reaches 10 beyond the sheet's left and top, and has neither slope nor drop, so no slanted
    // edge shows there.
    Plate(-10, -10, 1262, 2228, Paper, 0, 0);
    Words(72, 60, 900, 160, "PARTS", 142, Night, rt::TextAlign::Left, rt::Fonts::Headline);
    Plate(74, 242, 250, 112, Sun);
    Words(74, 242, 250, 112, "Players", 64, Night, rt::TextAlign::Center);
    // The list takes its type from the first pair, which is why that one is spelt out; the second
    // is converted to it.
    for (const auto& [x, name] : {std::pair{326.f, "Guilds"}, {588.f, "Friends"}}) {
        Plate(x, 232, 250, 112, Night, 10).shadow = rt::Color::Hex(0x0F0F28);
        Words(x, 232, 250, 112, name, 64, Chalk, rt::TextAlign::Center);
    }
    Plate(-20, 388, 240, 64, Night);
    Words(72, 388, 200, 64, "HOME", 50, Chalk, rt::TextAlign::Left, rt::Fonts::Headline);
    Words(250, 388, 800, 64, "Edge tab 64 high, words 50", 44, Red);
    Switch(72, 484, true);
    Switch(272, 484, false);
    Plate(72, 690, 340, 24, Sun);
    // Begins at 400 while the left part ends at 412, so the two overlap under the knob.
    Plate(400, 690, 290, 24, Night);
    Plate(404, 656, 72, 88, Chalk, 10);
    Plate(72, 790, 620, 56, Chalk);
    // Inset by 8 on each side, which leaves 604 to fill; 360 of that is about the 6/10 written
    // over it.
    Plate(80, 798, 360, 40, Sun);
    Words(72, 790, 620, 56, "6/10", 50, Night, rt::TextAlign::Center, rt::Fonts::Headline);
    Row(880, "Language", "English");
    Row(1016, "Łódź, Москва", "ไทย हिन्दी 日本語");
    Plate(36, 1180, 1170, 132, Sun, 14);
    Words(72, 1180, 200, 132, "218", 64, Night, rt::TextAlign::Left, rt::Fonts::Headline);
    Words(200, 1180, 600, 132, "Tarrow", 56, Night);
    Words(700, 1180, 440, 132, "1,204", 64, Night, rt::TextAlign::Right, rt::Fonts::Headline);
    Plate(72, 1360, 470, 176, Night, 0, 0);
    Words(104, 1360, 420, 176, "Win three in a row\nfor a free boost.", 44, Chalk);
    Plate(610, 1360, 560, 132, Chalk, 0, 0);
    Words(638, 1360, 500, 120, "Tarro|", 64, Night);
    // Begins at 1480, where the text's box ends, and closes flush with the plate at 1492.
    Plate(610, 1480, 560, 12, Sun, 0, 0);
    Button(72, 1600, 524, "LEAVE", Chalk, Night);
    Button(630, 1600, 524, "PLAY ON", Sun, Night);
    Button(72, 1772, 524, "DELETE", Flare, Chalk);
    Plate(630, 1772, 524, 132, Dusk).line = 8;
    Words(630, 1772, 524, 132, "NOT NOW", 84, Dusk, rt::TextAlign::Center, rt::Fonts::Headline);
    Plate(72, 1950, 1060, 164, Sun, 16);
    Words(72, 1950, 1060, 164, "KICK OFF", 136, Night, rt::TextAlign::Center, rt::Fonts::Headline);
    // Starts, layout and cameras all run inside this one frame, so everything has to be added
    // before it.
    rt::Frame::Run(0.02);
}
