#pragma once

#include <string>

#include "runtime/draw/Camera.h"
#include "runtime/ui/UiImage.h"

// Components that size or place their object by the screen, the device or its contents.

/// A message as high as its labels "bg/name" and "bg/content". It grows at once and shrinks reluctantly.
class AutoHeight : public rt::Component {
public:
    static void Describe(rt::Fields<AutoHeight>& saved);

private:
    void Update() override;

    int ExtraSpace = 30;
};

/// Gives the pictures of all cameras below it the shape 9 : 11, whatever the screen's is.
class SetAspect : public rt::Component {
private:
    void Enabled() override;
};

/// Lowers its upper edge below a camera in the display.
class NotchAdapter : public rt::Component {
private:
    void Created() override;
};

/// Makes the grid beside it one column, as wide as itself.
class GridlayoutAutoCellSize : public rt::Component {
public:
    enum class Mode { OneColumnExpandChild, None };
    static void Describe(rt::Fields<GridlayoutAutoCellSize>& saved);

private:
    void Created() override;

    Mode mode = Mode::OneColumnExpandChild;
};

/// Lets a camera draw into a picture as large as the screen.
class RenderTextureAdjust : public rt::Component {
public:
    static void Describe(rt::Fields<RenderTextureAdjust>& saved);

private:
    void Created() override;

    rt::Ref<rt::Camera> camera;
    rt::Ref<rt::UiRawImage> texture;   // shows it; may be none
};

/// Puts a copy of another template below `dummy`.
class LoadUIComponent : public rt::Component {
public:
    static void Describe(rt::Fields<LoadUIComponent>& saved);

private:
    void Created() override;

    std::string path;
    rt::Ref<rt::Object> dummy;
};

/// Gives the image beside it the size of its sprite.
class AutoResizeImage : public rt::Component {
private:
    void Created() override;
};

struct SpriteInfo {
    std::string atlas, sprite;
};
