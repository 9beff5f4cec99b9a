/*
 * Shows a long list of lines through a few rows and writes what is typed back into the list. Edit
 * takes the lines, ApplyAbFilter collects the places of those that match, and ShowPage fills the
 * rows from there. A row therefore reaches its line in two steps, from firstShown plus its own
 * number to `fitting`, and from there to `lines`.
 */
#include "game/devtools/panel/LineEditor.h"

#include <algorithm>

#include "runtime/core/Text.h"
#include "runtime/ui/UiText.h"

void LineEditor::Describe(rt::Fields<LineEditor>& saved) {
    saved("_abFilter", &LineEditor::_abFilter);
    saved("earlier", &LineEditor::earlier);
    saved("later", &LineEditor::later);
    saved("rows", &LineEditor::rows);
}

void LineEditor::Created() {
    _abFilter->Changed.Add(this, &LineEditor::ApplyAbFilter);
    const int page = static_cast<int>(rows.size());
    earlier->Clicked.Add({this, [=, this] { ShowPage(firstShown - page); }});
    later->Clicked.Add({this, [=, this] { ShowPage(firstShown + page); }});
    // Each handler keeps only its row number and looks up the line when the text changes. With
    // firstShown 10, row 2 writes to the line at fitting[12].
    for (int row = 0; const auto& object : rows)
        object->Find("Value")->Get<rt::TextField>()->Changed.Add(
            {this, [this, own = row++](const std::string& text) {
                 lines[fitting.at(static_cast<size_t>(firstShown + own))].second = text;
             }});
}

void LineEditor::Edit(Lines edited) {
    lines = std::move(edited);
    ApplyAbFilter(_abFilter->Text());
}

void LineEditor::ApplyAbFilter(const std::string& filter) {
    fitting.clear();
    for (size_t place = 0; const auto& [key, text] : lines) {
        if (rt::ToLower(key.empty() ? text : key).find(rt::ToLower(filter)) != std::string::npos)
            fitting.push_back(place);
        ++place;
    }
    ShowPage(0);
}

void LineEditor::ShowPage(int first) {
    // A page beyond the end is refused, so the last one stays. Page 0 always passes, because a
    // filter without matches must still hide the rows.
    if (first > 0 && first >= std::ssize(fitting)) return;
    // Set before the rows are filled, as their handlers use it to find the line they write to.
    firstShown = std::max(first, 0);
    for (auto place = static_cast<size_t>(firstShown); const auto& row : rows) {
        row->SetActive(place < fitting.size());
        if (place >= fitting.size()) continue;
        // A copy, so the text given to the box is not the very string its handler assigns to.
        const auto [key, text] = lines[fitting[place++]];
        row->Find("Key")->Get<rt::UiText>()->SetText(key);
        rt::Object& value = *row->Find("Value");
        // Without a key the box takes the full width, otherwise the right half.
        rt::UiBox::Of(value).SetAnchors({key.empty() ? 0 : 0.5f, 0}, {1, 1});
        value.Get<rt::TextField>()->SetText(text);
    }
}
