#pragma once

#include <memory>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Sprite.h"
#include "runtime/ui/UiImage.h"

/// Shows one of several sprites.
class ImagePicker : public rt::Component {
public:
    static void Describe(rt::Fields<ImagePicker>& saved) { saved("sprites", &ImagePicker::sprites); }

    /// An index outside the list changes nothing.
    void DisplayIndex(int index);

private:
    void Created() override { image = Get<rt::UiImage>(); }

    std::vector<std::shared_ptr<rt::Sprite>> sprites;
    rt::Ref<rt::UiImage> image;
};
