#pragma once

#include <string>

#include "runtime/scene/Component.h"

namespace rt {
class TextMesh;
}

namespace PZ {

/// A word of the commentator that rises over a player or the ball, faces the camera and ends by itself.
class FloatingComment : public rt::Component {
public:
    static void Describe(rt::Fields<FloatingComment>& saved);
    void Play(const std::string& text, bool overPlayer);

private:
    void LateUpdate() override;

    rt::Ref<rt::TextMesh> label;   // its parent rises and grows
};

}   // namespace PZ
