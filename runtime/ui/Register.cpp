/*
 * Ties UI component types to the names by which templates know them, and adds the sprite loaders
 * at the end. It keeps nothing itself: what it registers lives in the registry, so it has to run
 * before templates that name these components are used.
 */
#include "runtime/ui/Register.h"

#include "runtime/scene/Registry.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"
#include "runtime/ui/WideForm.h"
#include "runtime/ui/WindowSides.h"
#include "runtime/ui/WrapLayout.h"

void rt::RegisterUi() {
    // The name is a string of its own: renaming a class leaves it as it was, and changing it here
    // cuts off templates that use the old one.
    Register<Canvas>("Canvas");
    Register<UiBox>("UiBox");
    Register<UiGroup>("UiGroup");
    Register<UiClip>("UiClip");
    Register<UiUnfilmed>("UiUnfilmed");
    Register<UiMask>("UiMask");
    Register<WideForm>("WideForm");
    Register<WindowSides>("WindowSides");
    Register<UiImage>("UiImage");
    Register<UiRawImage>("UiRawImage");
    Register<UiPlate>("UiPlate");
    Register<UiText>("UiText");
    Register<UiRichText>("UiRichText");

    Register<LayoutItem>("LayoutItem");
    Register<RowLayout>("RowLayout");
    Register<ColumnLayout>("ColumnLayout");
    Register<GridLayout>("GridLayout");
    Register<WrapLayout>("WrapLayout");
    Register<FitContent>("FitContent");
    Register<KeepAspect>("KeepAspect");

    Register<Button>("Button");
    Register<Toggle>("Toggle");
    Register<ToggleGroup>("ToggleGroup");
    Register<Slider>("Slider");
    Register<Dropdown>("Dropdown");
    Register<TextField>("TextField");
    Register<ScrollView>("ScrollView");

    AddSpriteLoaders();
}
