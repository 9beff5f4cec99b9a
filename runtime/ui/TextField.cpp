/*
 * Keeps an edited UTF-8 string with a caret and a mark, both as byte offsets between letters, and
 * shows them through a label. Strokes and presses act only while the field is being written in;
 * edits go through Replace and SetText, caret moves through MoveTo. Show then brings label,
 * placeholder and cursor in line, in each frame of writing too. ShownBefore converts a byte offset
 * to a count of the label's letters, and PlaceNear finds the offset for a point on the label.
 */
#include "runtime/ui/TextField.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"
#include "runtime/scene/Fields.h"
#include "runtime/services/Phone.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiText.h"

namespace rt {
namespace {

// UTF-8 marks the later bytes of a letter as 10xxxxxx: é is C3 A9, so offset 1 is inside it. The
// end of the text is not inside, which stops the loops that step forward.
bool IsInsideLetter(std::string_view text, size_t at) {
    return at < text.size() && (static_cast<unsigned char>(text[at]) & 0xC0) == 0x80;
}

size_t Before(std::string_view text, size_t at) {
    if (at == 0) return 0;
    do --at;
    while (at > 0 && IsInsideLetter(text, at));
    return at;
}

size_t Behind(std::string_view text, size_t at) {
    if (at >= text.size()) return text.size();
    do ++at;
    while (IsInsideLetter(text, at));
    return at;
}

/// Behind the letter before it, which in Arabic is on that one's left: the middle of its line, from the
/// label's lower left corner.
Vec2 PlaceOf(int character, const UiText& label) {
    const TextLayout& layout = label.LaidOut();
    Vec2 place{layout.Bounds().x, layout.Bounds().y + layout.Bounds().height / 2};
    for (const TextLine& line : layout.Lines()) {
        if (line.first > character) break;
        place.y = line.top - line.height / 2;
        if (line.count == 0) continue;
        const bool isFirst = character == line.first;
        // The letter before the caret, or at the start of a line its first letter. In a line that
        // begins at 5 with 3 letters, 7 takes letter 6, and 20 is held to letter 7.
        const TextCharacter& letter =
            layout.Characters()[isFirst ? line.first : std::min(character, line.first + line.count) - 1];
        // Behind a letter that runs right this is its right edge, in front of it the left one; for
        // a letter that runs left it is the other way round.
        place.x = letter.runsLeft == isFirst ? letter.Right() : letter.Left();
    }
    return place;
}

}   // namespace

void TextField::Describe(Fields<TextField>& saved) {
    saved.Inherit<Control>();
    saved("text", &TextField::text);
    saved("limit", &TextField::limit);
    saved("isReadOnly", &TextField::isReadOnly);
    saved("isSecret", &TextField::isSecret);
    saved("label", &TextField::label);
    saved("placeholder", &TextField::placeholder);
    saved("cursor", &TextField::cursor);
}

void TextField::SetText(std::string_view value) {
    std::string next = limit > 0 ? CutText(value, limit) : ValidUtf8(value);
    if (next == text) return;
    text = std::move(next);
    // A shorter text can leave the caret past the end or inside a letter, so it goes back to a
    // letter's start. MoveTo then drops the mark, whose other end could be out of range too.
    caret = std::min(caret, text.size());
    while (IsInsideLetter(text, caret)) --caret;
    MoveTo(caret, false);
    Show();
    // Raised last, when label and caret already fit the new text. An equal text has returned above
    // and raises nothing.
    Changed.RaiseGuarded(text);
}

void TextField::MarkAll() {
    if (!isWriting) return;
    Mark(0, text.size());
    // Set after Mark, because MoveTo clears it.
    isOffered = true;
    Show();
}

void TextField::Selected() {
    if (isReadOnly || !IsInteractable()) return;
    isWriting = true;
    if (!isOffered) MoveTo(text.size(), false);
    Show();
}

void TextField::Deselected() {
    // The exchange lets Ended come once for each time of writing. isOffered is left alone, so
    // Selected can keep the mark.
    if (!std::exchange(isWriting, false)) return;
    Show();
    Ended.RaiseGuarded(text);
}

// --- The mouse

void TextField::PointerDown(PointerEvent& event) {
    constexpr double doubleClick = 0.4;   // s
    Control::PointerDown(event);
    // The first press after MarkAll only uses up the offer and leaves the mark; the next one moves
    // the caret.
    if (!isWriting || !label || std::exchange(isOffered, false)) return;
    const size_t place = PlaceUnder(event.position), before = caret;
    const double now = Clock::UnscaledTime();
    // Presses at 10.0 and 10.3 s mark a word if the second falls where the caret already is.
    const bool isSecond = now - std::exchange(pressedAt, now) < doubleClick && place == before;
    MoveTo(place, Input::IsHeld(Key::Shift));
    if (isSecond) MarkWord();
}

void TextField::BeginDrag(PointerEvent& event) {
    // Marks from where the press began, not from where the pointer is by now.
    if (isWriting && label) MoveTo(PlaceUnder(event.pressPosition), false);
}

void TextField::Drag(PointerEvent& event) {
    if (isWriting && label) MoveTo(PlaceUnder(event.position), true);
}

void TextField::MarkWord() {
    const auto isBlank = [&](size_t at) { return at >= text.size() || text[at] == ' '; };
    // In "one two" with the caret at 5, the start goes back to 4 and the end on to 7. Only a space
    // ends a word.
    size_t from = caret, to = caret;
    while (from > 0 && !isBlank(Before(text, from))) from = Before(text, from);
    while (!isBlank(to)) to = Behind(text, to);
    Mark(from, to);
}

/// Letters of the label in front of a place in the text.
int TextField::ShownBefore(size_t place) const {
    // A star stands for a whole code point, while plain text counts UTF-16 units: an emoji of four
    // bytes counts 1 when secret and 2 otherwise.
    const std::string_view before = std::string_view(text).substr(0, place);
    return isSecret ? static_cast<int>(ToCodepoints(before).size()) : TextLength(before);
}

/// On the nearest line that nearest to it, from the label's lower left corner.
size_t TextField::PlaceNear(Vec2 point) const {
    // Pairs compare the height first, so the nearest line wins before the nearest place on it.
    const auto distance = [&](size_t place) {
        const Vec2 way = PlaceOf(ShownBefore(place), *label) - point;
        return std::pair(std::abs(way.y), std::abs(way.x));
    };
    size_t nearest = 0;
    for (size_t place = 0; place < text.size();)
        if (place = Behind(text, place); distance(place) < distance(nearest)) nearest = place;
    return nearest;
}

size_t TextField::PlaceUnder(Vec2 pixel) const {
    const Rect area = label->Box().Area();
    return PlaceNear(label->Box().PixelToLocal(pixel) - Vec2{area.x, area.y});
}

// --- The keyboard

void TextField::MoveTo(size_t place, bool marks) {
    caret = place;
    if (!marks) markedFrom = place;
    isOffered = false;
}

void TextField::Mark(size_t from, size_t to) {
    MoveTo(from, false);
    MoveTo(to, true);
}

void TextField::Replace(size_t from, size_t to, std::string_view typed) {
    std::string next = text;
    next.erase(from, to - from);
    // Room is counted after the marked part is gone: with limit 5 and "ell" marked in "hello", 2
    // units stay and 3 of the typed ones fit.
    const std::string fitting =
        limit > 0 ? CutText(typed, std::max(0, limit - TextLength(next))) : std::string(typed);
    next.insert(from, fitting);
    // Comes before SetText, which keeps a caret that fits and returns early if the text is the
    // same.
    MoveTo(from + fitting.size(), false);
    SetText(next);
}

void TextField::Insert(std::string_view typed) {
    std::string line = ValidUtf8(typed);
    std::erase_if(line, [](unsigned char byte) { return byte < ' ' || byte == 0x7F; });   // it is one line
    // If nothing printable is left, the marked text stays instead of being deleted.
    if (!line.empty()) Replace(std::min(caret, markedFrom), std::max(caret, markedFrom), line);
}

void TextField::Press(const Stroke& stroke) {
    const size_t from = std::min(caret, markedFrom), to = std::max(caret, markedFrom);
    const bool isMarked = from < to, marks = stroke.withShift;
    const auto step = [&](bool isBack) {
        // Without Shift an arrow only leaves the mark: with 2 to 6 marked, back goes to 2 and
        // forward to 6.
        if (isMarked && !marks) return MoveTo(isBack ? from : to, false);
        MoveTo(isBack ? Before(text, caret) : Behind(text, caret), marks);
    };
    const auto changeLine = [&](float lines) {
        if (!label) return;
        const float height = label->LaidOut().Lines().front().height;
        // Heights grow upwards, so the line above is +1. The point may lie outside the text;
        // PlaceNear still gives the nearest place.
        MoveTo(PlaceNear(PlaceOf(ShownBefore(caret), *label) + Vec2{0, lines * height}), marks);
    };
    const bool beginsRight = label && label->LaidOut().BeginsRight();
    switch (*stroke.key) {
        case Key::Backspace:
            // Without a mark both ends are the caret, so one whole letter goes; at the start of
            // the text the range is empty.
            return Replace(isMarked ? from : Before(text, from), to, "");
        case Key::Delete:
            return Replace(from, isMarked ? to : Behind(text, to), "");
        case Key::Left:
            // In a line that begins at the right, Left leads forward in the text.
            return step(!beginsRight);
        case Key::Right:
            return step(beginsRight);
        case Key::Up:
            return changeLine(1);
        case Key::Down:
            return changeLine(-1);
        case Key::Home:
            return MoveTo(0, marks);
        case Key::End:
            return MoveTo(text.size(), marks);
        case Key::Return:
            return Input::WentDown(Key::Return) ? PointerEvents::Select(nullptr) : void();
        default:
            break;
    }
    if (!stroke.withControl) return;
    if (stroke.key == Key::A) Mark(0, text.size());
    if (stroke.key == Key::V) Insert(Phone::Clipboard());
    if (!isMarked || isSecret || (stroke.key != Key::C && stroke.key != Key::X)) return;
    Phone::SetClipboard(text.substr(from, to - from));
    if (stroke.key == Key::X) Replace(from, to, "");
}

void TextField::Update() {
    if (!isWriting) return;
    // Asked again for each stroke: Return can end the writing, and the strokes after it must not
    // be typed.
    for (const Stroke& stroke : Input::Strokes())
        if (isWriting) stroke.key ? Press(stroke) : Insert(stroke.text);
    Show();
}

void TextField::Show() {
    if (placeholder) placeholder->SetActive(text.empty() && !isWriting);
    if (label) {
        label->SetText(isSecret ? std::string(ToCodepoints(text).size(), '*') : text);
        const auto [from, to] = std::minmax({ShownBefore(caret), ShownBefore(markedFrom)});
        isWriting ? label->Mark(from, to) : label->Mark(0, 0);
    }
    if (!cursor) return;
    // Lit for the first 0.6 s of each second: at 12.3 it shows, at 12.75 it does not.
    const bool isLit = isWriting && Clock::UnscaledTime() - static_cast<int64_t>(Clock::UnscaledTime()) < 0.6;
    cursor->Owner().SetActive(isLit);
    if (!label) return;
    Vec2 place = isWriting ? PlaceOf(ShownBefore(caret), *label) : Vec2{};
    if (!label->Style().wrap) place.y = cursor->AnchoredPosition().y;
    cursor->SetAnchoredPosition(place);
    if (Get<UiClip>()) KeepCaretInSight(place.x);
    if (!isWriting) return;
    // Read after the label has moved aside, in case the cursor moves with it. Corner 0 is the
    // lower left one, corner 2 the upper right.
    const auto corners = cursor->WorldCorners();
    Input::SetCaret({corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y});
}

void TextField::KeepCaretInSight(float caretAt) {
    UiBox& box = UiBox::Of(label->Owner());
    // With a box 200 wide and the caret at 260, the label goes 60 to the left; when the caret
    // returns to 230, it comes back by 30. Only the difference is applied, so the label's own
    // position is kept.
    const float aside = std::max(0.f, caretAt - std::max(box.Size().x, 0.f));
    box.SetAnchoredPosition(box.AnchoredPosition() + Vec2{std::exchange(movedAside, aside) - aside, 0});
}

}   // namespace rt
