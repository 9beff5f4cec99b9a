#include "game/foundation/start/StartError.h"

#include <string>

#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/AppLife.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"

namespace Common {
namespace {

using rt::Color;

rt::Static<std::string> shownReason;

rt::Object& Add(const char* name, rt::Object& parent, rt::Vec2 place, rt::Vec2 size) {
    rt::Object& object = rt::Object::Create(name, parent);
    rt::UiBox& box = object.Add<rt::UiBox>();
    box.SetAnchoredPosition(place);
    box.SetSizeDelta(size);
    return object;
}

rt::UiPlate& AddPlate(rt::Object& object, Color ink, float lean) {
    rt::UiPlate& plate = object.Add<rt::UiPlate>();
    plate.SetColor(ink);
    plate.lean = lean;
    return plate;
}

void AddText(rt::Object& object, std::string_view text, std::string_view font, float size,
             rt::TextAlign align) {
    rt::UiText& label = object.Add<rt::UiText>();
    rt::TextStyle style;
    style.font = font;
    style.size = size;
    style.align = align;
    style.anchor = rt::TextAnchor::Middle;
    style.smallestSize = size * 0.7f;
    style.upperCase = font == rt::Fonts::Headline;
    label.SetStyle(style);
    label.SetText(text);
    label.SetColor(Color::Hex(0x1B1A3A));
}

}   // namespace

bool HasStartError() {
    return !shownReason->empty();
}

void ThrowStartError() {
    if (HasStartError()) throw rt::Error(*shownReason);
}

void ShowStartError(std::string_view reason) {
    *shownReason = reason;
    rt::Log::Error("the game cannot start: {0}", reason);
    rt::Object& root = rt::Object::Create("StartError");
    root.Persist();   // a scene may be on its way
    root.Add<rt::UiBox>();
    rt::Canvas& canvas = root.Add<rt::Canvas>();
    canvas.order = 1000;
    canvas.wideMatch = 1;

    rt::Object& cover = Add("Cover", root, {}, {});
    rt::UiBox::Of(cover).Fill();
    cover.Add<rt::UiImage>().SetColor(Color::Hex(0x1B1A3A, 0.78f));

    rt::Object& sheet = Add("Sheet", root, {}, {1050, 980});
    rt::UiPlate& paper = AddPlate(sheet, Color::Hex(0xF6E6C8), 0);
    paper.riseTop = rt::UiPlate::Slope;
    paper.drop = 20;
    paper.shadow = Color::Hex(0x0F0F28);
    rt::UiPlate& slice = AddPlate(Add("Slice", sheet, {0, 345}, {1050, 290}), Color::Hex(0xEE3F24), 0);
    slice.riseTop = slice.riseBottom = rt::UiPlate::Slope;

    AddText(Add("Title", sheet, {0, 110}, {940, 130}), "The game cannot start", rt::Fonts::Headline, 92,
            rt::TextAlign::Left);
    AddText(Add("Reason", sheet, {0, -100}, {940, 280}), reason, rt::Fonts::Words, 48, rt::TextAlign::Left);
    rt::Object& quit = Add("Quit", sheet, {0, -360}, {470, 132});
    AddPlate(quit, Color::Hex(0xFFC01E), rt::UiPlate::Slope).drop = 12;
    AddText(Add("Text", quit, {}, {400, 132}), "Quit", rt::Fonts::Headline, 84, rt::TextAlign::Center);
    quit.Add<rt::Button>().Clicked.Add(rt::Delegate<>(nullptr, [] { rt::AppLife::Quit(); }));
}

}   // namespace Common
