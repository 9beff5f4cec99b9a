#pragma once

#include <memory>

#include "runtime/scene/Component.h"

namespace rt {
class Texture;
}

/// Puts the hero's portrait on the tifo of its object, a frame or two after it is asked for.
class TifoPic : public rt::Component {
public:
    /// Pictures asked for so far; each shows the next of the hero's five poses.
    static int Index();

    /// `instance`: as he looks on the champion road.
    void Refresh(bool instance);
    void SetImage(std::shared_ptr<const rt::Texture> texture);

private:
    void Enabled() override { Refresh(false); }   // grounds stay loaded, and he may have changed
};
