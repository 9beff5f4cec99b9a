/*
 * Builds a message screen with a quit button directly from objects, without loading a template.
 * ShowStartError stores the English reason, which HasStartError and ThrowStartError read
 * afterwards, then prepares the texts and puts the screen together with the small helpers above
 * it. The log and the exception get the English words, the screen gets the translated ones where
 * the loader has them.
 */
#include "game/foundation/start/StartError.h"

#include <string>

#include "game/ui/texts/StringLoader.h"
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

// The text is looked up in Shown and not when the constant is made, so these tables can exist
// before the loader has read anything.
struct Words {
    const char* id;
    const char* english;   // for a game without texts

    std::string Shown() const {
        const StringLoader& texts = StringLoader::Instance();
        return texts.Has(id) ? texts[id] : english;
    }
};
constexpr Words title{"start_failed", "The game cannot start"}, leave{"exit_leave", "Leave"};
// Indexed by the value of StartTrouble, so the order here must follow that enum.
constexpr Words reasons[] = {
    {"start_running", "The game is already running in another window."},
    {"start_no_save", "Your save cannot be opened. It was left as it is."},
    {"start_no_files", "The game's files cannot be opened."},
};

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

enum class Side { Start, Middle };   // where reading starts

void AddText(rt::Object& object, std::string_view text, std::string_view font, float size, Side side) {
    rt::UiText& label = object.Add<rt::UiText>();
    rt::TextStyle style;
    style.font = font;
    style.size = size;
    style.rightToLeft = LanguageSetting::IsRightToLeft();
    // Start means the right edge in a right-to-left language; Middle is the same in both
    // directions.
    style.align = side == Side::Middle ? rt::TextAlign::Center
                  : style.rightToLeft  ? rt::TextAlign::Right
                                       : rt::TextAlign::Left;
    style.anchor = rt::TextAnchor::Middle;
    // The lower limit goes with the size: 48 gives 33.6.
    style.smallestSize = size * 0.7f;
    style.upperCase = font == rt::Fonts::Headline;
    label.SetStyle(style);
    label.SetText(text);
    label.SetColor(Color::Hex(0x1B1A3A));
}

}   // namespace

bool HasStartError() {
    // No English reason is empty, so the stored text is filled from the first ShowStartError on.
    return !shownReason->empty();
}

void ThrowStartError() {
    // Without a shown error this returns and the caller goes on.
    if (HasStartError()) throw rt::Error(*shownReason);
}

void ShowStartError(StartTrouble trouble, std::string_view detail) {
    const Words& words = reasons[static_cast<size_t>(trouble)];
    *shownReason = detail.empty() ? words.english : std::string(words.english) + "\n" + std::string(detail);
    rt::Log::Error("the game cannot start: {0}", *shownReason);
    // Has to come before the first Shown, which asks the loader. The reason is stored and logged
    // by now, so trouble in here cannot lose it.
    StringLoader::Instance().InitBeforeSave();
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
    // Tied to the sheet's size: the same width of 1050, and 345 + 290 / 2 = 490 is half of 980.
    // Change these numbers together.
    rt::UiPlate& slice = AddPlate(Add("Slice", sheet, {0, 345}, {1050, 290}), Color::Hex(0xEE3F24), 0);
    slice.riseTop = slice.riseBottom = rt::UiPlate::Slope;

    AddText(Add("Title", sheet, {0, 110}, {940, 130}), title.Shown(), rt::Fonts::Headline, 92, Side::Start);
    // Same form as the stored reason, but in the player's words; the line break is there only when
    // a detail follows.
    const std::string reason = words.Shown() + (detail.empty() ? "" : "\n") + std::string(detail);
    AddText(Add("Reason", sheet, {0, -100}, {940, 280}), reason, rt::Fonts::Words, 48, Side::Start);
    rt::Object& quit = Add("Quit", sheet, {0, -360}, {470, 132});
    AddPlate(quit, Color::Hex(0xFFC01E), rt::UiPlate::Slope).drop = 12;
    AddText(Add("Text", quit, {}, {400, 132}), leave.Shown(), rt::Fonts::Headline, 84, Side::Middle);
    quit.Add<rt::Button>().Clicked.Add(rt::Delegate<>(nullptr, [] { rt::AppLife::Quit(); }));
}

}   // namespace Common
