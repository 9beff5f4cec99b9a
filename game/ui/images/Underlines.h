#pragma once

#include "runtime/ui/UiText.h"

/// A bar under each line of the label beside it.
class MultiLineUnderline : public rt::Component {
public:
    static void Describe(rt::Fields<MultiLineUnderline>& saved);
    /// Once by itself; again after the text has changed.
    void GenerateUnderlines();

private:
    void Start() override { GenerateUnderlines(); }

    float scaleX = 1, offset = 3, thickness = 2;
    rt::Color underlineColor;
};

/// One bar under, or through, a label of one line.
class UnderLineText : public rt::Component {
public:
    enum class UnderLineType { Bottom, Center };
    enum class UnderLinePosType { Center, Left, Right };

    static void Describe(rt::Fields<UnderLineText>& saved);
    void CreateLink(const rt::UiText& linkText);

private:
    void Start() override;

    UnderLineType underLineType = UnderLineType::Bottom;
    UnderLinePosType underLinePosType = UnderLinePosType::Center;
};
