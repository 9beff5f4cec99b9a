#include "runtime/ui/TextField.h"

#include <algorithm>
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
        const TextCharacter& letter =
            layout.Characters()[isFirst ? line.first : std::min(character, line.first + line.count) - 1];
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
    saved("marking", &TextField::marking);
}

void TextField::SetText(std::string_view value) {
    std::string next = limit > 0 ? CutText(value, limit) : ValidUtf8(value);
    if (next == text) return;
    text = std::move(next);
    isMarked = false;
    caret = std::min(caret, text.size());
    while (IsInsideLetter(text, caret)) --caret;
    Show();
    Changed.RaiseGuarded(text);
}

void TextField::MarkAll() {
    isMarked = isWriting;
    caret = text.size();
    Show();
}

void TextField::Selected() {
    if (isReadOnly || !IsInteractable()) return;
    isWriting = true;
    caret = text.size();
    Show();
}

void TextField::Deselected() {
    if (!std::exchange(isWriting, false)) return;
    Show();
    Ended.RaiseGuarded(text);
}

void TextField::Insert(std::string_view typed) {
    std::string fitting = ValidUtf8(typed);
    std::erase_if(fitting, [](unsigned char byte) { return byte < ' ' || byte == 0x7F; });   // it is one line
    if (fitting.empty()) return;
    std::string next = std::exchange(isMarked, false) ? "" : text;
    if (limit > 0) fitting = CutText(fitting, std::max(0, limit - TextLength(next)));
    caret = std::min(caret, next.size());
    next.insert(caret, fitting);
    caret += fitting.size();
    SetText(next);
}

void TextField::ReadKeys() {
    const auto cut = [&](size_t from, size_t to) {
        caret = isMarked ? 0 : from;
        SetText(isMarked ? "" : std::string(text).erase(from, to - from));
    };
    const auto moveTo = [&](size_t place) {
        caret = place;
        isMarked = false;
    };
    Insert(Input::TypedText());
    if (Input::IsTyped(Key::Backspace)) cut(Before(text, caret), caret);
    if (Input::IsTyped(Key::Delete)) cut(caret, Behind(text, caret));
    if (Input::IsTyped(Key::Left)) moveTo(Before(text, caret));
    if (Input::IsTyped(Key::Right)) moveTo(Behind(text, caret));
    if (Input::WentDown(Key::Home)) moveTo(0);
    if (Input::WentDown(Key::End)) moveTo(text.size());
    const auto isShortcut = [](Key key) { return Input::WentDown(key) && Input::IsHeld(Key::Control); };
    if (isMarked && !isSecret && (isShortcut(Key::C) || isShortcut(Key::X))) Phone::SetClipboard(text);
    if (isMarked && !isSecret && isShortcut(Key::X)) cut(0, 0);
    if (isShortcut(Key::V)) Insert(Phone::Clipboard());
    if (isShortcut(Key::A)) MarkAll();
    if (Input::WentDown(Key::Return)) PointerEvents::Select(nullptr);
}

void TextField::Update() {
    if (!isWriting) return;
    ReadKeys();
    Show();
}

void TextField::Show() {
    const std::string_view before = std::string_view(text).substr(0, caret);
    if (label) label->SetText(isSecret ? std::string(ToCodepoints(text).size(), '*') : text);
    if (placeholder) placeholder->SetActive(text.empty() && !isWriting);
    if (marking) marking->Owner().SetActive(isMarked && isWriting && label);
    if (marking && isMarked && label) {
        marking->SetWidth(label->PreferredWidth());
        marking->SetAnchoredPosition(
            {label->Box().OffsetMin().x + label->LaidOut().Bounds().x, marking->AnchoredPosition().y});
    }
    if (!cursor) return;
    const bool isLit = isWriting && Clock::UnscaledTime() - static_cast<int64_t>(Clock::UnscaledTime()) < 0.6;
    cursor->Owner().SetActive(isLit);
    if (!label) return;
    const int letters = isSecret ? static_cast<int>(ToCodepoints(before).size()) : TextLength(before);
    Vec2 place = isWriting ? PlaceOf(letters, *label) : Vec2{};
    if (!label->Style().wrap) place.y = cursor->AnchoredPosition().y;
    cursor->SetAnchoredPosition(place);
    if (Get<UiClip>()) KeepCaretInSight(place.x);
}

void TextField::KeepCaretInSight(float caretAt) {
    UiBox& box = UiBox::Of(label->Owner());
    const float aside = std::max(0.f, caretAt - std::max(box.Size().x, 0.f));
    box.SetAnchoredPosition(box.AnchoredPosition() + Vec2{std::exchange(movedAside, aside) - aside, 0});
}

}   // namespace rt
