#pragma once

#include <memory>

#include "runtime/scene/Component.h"

namespace rt {
class Texture;
}

/// Puts a portrait of whom the player plays on the tifo of its object, a frame or two after it is asked for.
class TifoPic : public rt::Component {
public:
    /// Pictures asked for so far; each shows the next of five poses.
    static int Index();

    /// `instance`: the heroine of the champion road, in place of the hero.
    void Refresh(bool instance);
    void SetImage(std::shared_ptr<const rt::Texture> texture);

private:
    void Enabled() override;   // grounds stay loaded, and the player may have changed
};
