#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Value of one place in a localized text; kept, because the text is rendered again in another language.
using StringArg = std::variant<int, float, std::string>;

/// Shows a text of the string table on the label of its object, in the current language.
///
/// Without an id of its own it takes the label's text in the template as the id.
class StringID : public rt::Component {
public:
    static void Describe(rt::Fields<StringID>& saved);

    void SetString(std::string_view id) { SetString(id, {}); }
    void SetString(std::string_view id, std::vector<StringArg> args);
    void SetParam(std::vector<StringArg> args);
    void Refresh();
    const std::string& Id() const { return stringid; }

protected:
    void Created() override;
    void Destroyed() override;
    virtual void Register(bool isAlive);

private:
    std::string stringid;
    std::vector<StringArg> args;
    std::optional<std::string> shown;   // what it last gave to the label
    rt::Ref<rt::UiGraphic> textBG;      // grows with the text
    bool UpperCaseDisplay = false;
};
