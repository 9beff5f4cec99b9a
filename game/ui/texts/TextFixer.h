#pragma once

#include "runtime/scene/Component.h"

/// An Arabic or Persian text that was broken into lines begins at the bottom: this turns the lines round.
class TextFixer : public rt::Component {
public:
    void FixText();

private:
    void Start() override;
};
