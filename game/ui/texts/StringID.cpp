/*
 * Turns a string id into localized text on the object's label. An id comes from code, the template
 * or the label's own text; `Created`, `SetString` and `SetParam` all lead to `Refresh`, which asks
 * `StringLoader` for the text, formats it and writes it. The loader keeps a pointer to each
 * registered label and calls `Refresh` again after a change of language. `shown` remembers the
 * last text written, so that a text set by other code is not overwritten.
 */
#include "game/ui/texts/StringID.h"

#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Text.h"

void StringID::Describe(rt::Fields<StringID>& saved) {
    saved("stringid", &StringID::stringid);
    saved("textBG", &StringID::textBG);   // on no template
    saved("UpperCaseDisplay", &StringID::UpperCaseDisplay);
}

// The loader holds plain pointers, so what `Created` enters `Destroyed` has to take out again.
// Virtual, because a subclass belongs in another list.
void StringID::Register(bool isAlive) {
    StringLoader& loader = StringLoader::Instance();
    isAlive ? loader.RegisterString(*this) : loader.UnregisterString(*this);
}

void StringID::Created() {
    Register(true);
    if (!stringid.empty()) return;   // set by code or by the template: shown when that was set, or here below
    const rt::UiText* label = Get<rt::UiText>();
    if (!label || label->Text().empty()) return;   // waits for `SetString`
    stringid = label->Text();
    Refresh();
}

void StringID::Destroyed() {
    Register(false);
}

void StringID::SetString(std::string_view id, std::vector<StringArg> values) {
    stringid = id;
    args = std::move(values);
    // A new id wins even over a text that other code has written; without this `Refresh` would
    // stop at its comparison.
    shown.reset();
    // `Refresh` returns early for an empty id, so the old text has to be removed here.
    if (auto* label = Get<rt::UiText>(); label && id.empty()) label->SetText({});
    Refresh();
}

void StringID::SetParam(std::vector<StringArg> values) {
    const rt::UiText* label = Get<rt::UiText>();
    // May come before `Created`: the label's text then still serves as the id.
    SetString(stringid.empty() && label ? label->Text() : stringid, std::move(values));
}

void StringID::Refresh() {
    rt::UiText* label = Get<rt::UiText>();
    if (!label || stringid.empty()) return;
    if (shown && *shown != label->Text()) return;   // somebody has written a text of his own since
    std::vector<rt::FormatValue> values;
    for (const StringArg& arg : args)
        values.push_back(std::visit([](const auto& value) { return rt::FormatValue(value); }, arg));
    const StringLoader& texts = StringLoader::Instance();
    // Without values the text is not formatted at all.
    const std::string text = values.empty() ? texts.GetString(stringid) : texts.GetString(stringid, values);
    // Remembered in its final form, since it is compared with the label. Were "Play" kept while
    // the label holds "PLAY", the next `Refresh` would take that for a foreign text.
    shown = UpperCaseDisplay ? rt::ToUpper(text) : text;
    label->SetText(*shown);
    // Measured after `SetText`, with 50 to spare in both directions: a text of 200 by 40 gets a
    // background of 250 by 90.
    if (textBG) textBG->Box().SetSize({label->PreferredWidth() + 50, label->PreferredHeight() + 50});
    SetEnabled(false);   // no work until the next change
}
