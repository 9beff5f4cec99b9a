#pragma once

#include <string>
#include <utility>
#include <vector>

#include "runtime/ui/ScrollView.h"
#include "runtime/ui/TextField.h"

/// A long list of lines that can be changed, each with a key beside it or without, and a box that narrows it
/// down. Only as many rows exist as fit; the buttons page through the rest.
class LineEditor : public rt::Component {
public:
    using Lines = std::vector<std::pair<std::string, std::string>>;   // key, text
    static void Describe(rt::Fields<LineEditor>& saved);

    void Edit(Lines edited);
    const Lines& Edited() const { return lines; }   // also those that the filter hides
    /// Leaves the lines whose key has that text, whatever its case; for a line without a key its own text
    /// counts.
    void ApplyAbFilter(const std::string& filter);

private:
    void Created() override;
    void ShowPage(int first);

    rt::Ref<rt::TextField> _abFilter;
    rt::Ref<rt::Button> earlier, later;
    std::vector<rt::Ref<rt::Object>> rows;   // each has a label "Key" and a box "Value"

    Lines lines;
    std::vector<size_t> fitting;   // places in `lines`
    int firstShown = 0;            // place in `fitting`
};
