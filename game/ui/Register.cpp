/*
 * Ties component classes to the string names they are known by, and hands the start-up sequence a
 * set of named callbacks. RegisterGameUi is the single entry: it runs the group functions one
 * after another, then provides the start steps. The groups only sort the list for readers, since
 * each one is called unconditionally. Registration happens at once, while the managers' Init calls
 * sit inside lambdas and wait until a callback is run.
 */
#include "game/ui/Register.h"

#include "game/foundation/start/StartSteps.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/controls/AutoVibrate.h"
#include "game/ui/controls/ClickExtension.h"
#include "game/ui/controls/CopyableInput.h"
#include "game/ui/controls/DetectEnableEvent.h"
#include "game/ui/controls/FromTheEdge.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/ParentClickBlocker.h"
#include "game/ui/controls/PlateButton.h"
#include "game/ui/controls/SelectThis.h"
#include "game/ui/controls/SimpleABtest.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/dialogs/Win_BlockLoading.h"
#include "game/ui/dialogs/Win_ExitGame.h"
#include "game/ui/dialogs/Win_Fade.h"
#include "game/ui/dialogs/Win_Hint.h"
#include "game/ui/dialogs/Win_Loading.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "game/ui/dialogs/Win_Subpackege.h"
#include "game/ui/dialogs/Win_SubpackegeTip.h"
#include "game/ui/dialogs/WindowCloseSelf.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "game/ui/graphics/FastDepthOfField.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "game/ui/graphics/SetMinGraphicsLevel.h"
#include "game/ui/images/ColorPaletteImage.h"
#include "game/ui/images/JigsawThemeElement.h"
#include "game/ui/images/LayoutAdapters.h"
#include "game/ui/images/LightImage.h"
#include "game/ui/images/RayFilters.h"
#include "game/ui/images/SliceScaleCornerImage.h"
#include "game/ui/images/Themed.h"
#include "game/ui/images/TilingOffsetImage.h"
#include "game/ui/images/UIJersey.h"
#include "game/ui/images/UI_ChallengeCoin.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/images/Underlines.h"
#include "game/ui/lists/MoreBelow.h"
#include "game/ui/lists/NestedScrollDragForwarder.h"
#include "game/ui/lists/ScrollRectStripped.h"
#include "game/ui/lists/ScrollViewNevigation.h"
#include "game/ui/lists/SearchDropDown.h"
#include "game/ui/pictures/ImagePicker.h"
#include "game/ui/pictures/LocalizedImage.h"
#include "game/ui/pictures/LocalizedImageDisplay.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/AutoChangeFont.h"
#include "game/ui/texts/AutoChangeFontTMP.h"
#include "game/ui/texts/AutoChangeFontTextMesh.h"
#include "game/ui/texts/EvenLetters.h"
#include "game/ui/texts/FontSizeSelector.h"
#include "game/ui/texts/GrowWithText.h"
#include "game/ui/texts/RainbowGlowBehindText.h"
#include "game/ui/texts/ReadingDirection.h"
#include "game/ui/texts/StringIDTMP.h"
#include "game/ui/texts/StringLoader.h"
#include "game/ui/texts/TextFixer.h"
#include "game/ui/tweens/OnFade.h"
#include "game/ui/tweens/Tween_Breathing.h"
#include "game/ui/tweens/Tween_Close.h"
#include "game/ui/tweens/Tween_CloseMatchInfo.h"
#include "game/ui/tweens/Tween_Prompt.h"
#include "game/ui/tweens/Tween_PromptButton.h"
#include "game/ui/tweens/Tween_PromptMatchInfo.h"
#include "game/ui/tweens/Tween_Wheeling.h"
#include "runtime/scene/Registry.h"

namespace {

// The name is a separate string that leaves out the namespace: Common::RainbowGlowBehindText goes
// in as plain "RainbowGlowBehindText". Renaming a class therefore does not change its registered
// name, and two classes that differ only by namespace would ask for the same one.
void RegisterTexts() {
    rt::Register<Common::RainbowGlowBehindText>("RainbowGlowBehindText");
    rt::Register<StringID>("StringID");
    rt::Register<AutoChangeFont>("AutoChangeFont");
    rt::Register<AutoChangeFontTMP>("AutoChangeFontTMP");
    rt::Register<GrowWithText>("GrowWithText");
    rt::Register<EvenLetters>("EvenLetters");
    rt::Register<TextFixer>("TextFixer");
    rt::Register<ReadingDirection>("ReadingDirection");
    rt::Register<LocalizedImage>("LocalizedImage");
    // Called directly rather than provided as a start step, so it runs during registration, before
    // any of the Init callbacks below are even handed over.
    AddFontLoaders();
}

// The spelling of each string is part of the contract with whatever was saved under it. Correcting
// "Subpackege" in the class alone would compile, but correcting it in the string would give the
// component a different name.
void RegisterWindows() {
    rt::Register<StandInSheet>("StandInSheet");
    // Runs immediately, straight after the class gets its name and before the other windows are
    // registered. Keep the pair together when reordering this list.
    StandInSheet::Install();
    rt::Register<Win_AlertBox>("Win_AlertBox");
    rt::Register<Win_MessageBox>("Win_MessageBox");
    rt::Register<Win_NoConnection>("Win_NoConnection");
    rt::Register<Win_Hint>("Win_Hint");
    rt::Register<Win_Fade>("Win_Fade");
    rt::Register<Win_Loading>("Win_Loading");
    rt::Register<Win_BlockLoading>("Win_BlockLoading");
    rt::Register<Win_Subpackege>("Win_Subpackege");   // sic
    rt::Register<Win_SubpackegeTip>("Win_SubpackegeTip");
    rt::Register<Win_ExitGame>("Win_ExitGame");
    rt::Register<Common::DummyWindow>("DummyWindow");
    rt::Register<WindowCloseSelf>("WindowCloseSelf");
}

// Tween_PromptMatchInfo is not here beside Tween_CloseMatchInfo; it is registered in
// RegisterSleeping.
void RegisterMotions() {
    rt::Register<Tween_Close>("Tween_Close");
    rt::Register<Tween_CloseMatchInfo>("Tween_CloseMatchInfo");
    rt::Register<Tween_Prompt>("Tween_Prompt");
    rt::Register<Tween_PromptButton>("Tween_PromptButton");
    rt::Register<Tween_Breathing>("Tween_Breathing");
    rt::Register<Tween_Wheeling>("Tween_Wheeling");
}

// Holds more than buttons: AutoGraphicQuality and MeasureFrameTime are registered here too. Moving
// an entry to another group changes only the order of registration, but an entry dropped on the
// way leaves its class without a name, and nothing in this file would notice.
void RegisterButtons() {
    rt::Register<PlateButton>("PlateButton");
    rt::Register<ClickExtension>("ClickExtension");
    rt::Register<ParentClickBlocker>("ParentClickBlocker");
    rt::Register<LoadClickhint>("LoadClickhint");
    rt::Register<DetectEnableEvent>("DetectEnableEvent");
    rt::Register<Common::AutoGraphicQuality>("AutoGraphicQuality");
    rt::Register<MeasureFrameTime>("MeasureFrameTime");
}

// JigsawThemeElement belongs to this group, while the plain ThemeElement is registered in
// RegisterSleeping. The two are separate names, and neither stands in for the other.
void RegisterImages() {
    rt::Register<LightImage>("LightImage");
    rt::Register<UI_Confetti>("UI_Confetti");
    rt::Register<UI_ChallengeCoin>("UI_ChallengeCoin");
    rt::Register<JigsawThemeElement>("JigsawThemeElement");
    rt::Register<NoDrawGraphic>("NoDrawGraphic");
    rt::Register<UIRaycastPassThrough>("UIRaycastPassThrough");
}

// ScrollRectStripped lives in namespace PZ but is named without it, by the same convention as the
// Common classes.
void RegisterListsAndAdapters() {
    rt::Register<MoreBelow>("MoreBelow");
    rt::Register<ScrollViewNevigation>("ScrollViewNevigation");
    rt::Register<PZ::ScrollRectStripped>("ScrollRectStripped");
    rt::Register<NestedScrollDragForwarder>("NestedScrollDragForwarder");
    rt::Register<NotchAdapter>("NotchAdapter");
    rt::Register<FromTheEdge>("FromTheEdge");
}

/// On no template that ships, and added by no code but a tool's.
void RegisterSleeping() {
    // RegisterGameUi calls this group like the others, so these names are known in every run and
    // not just when a tool is at work. Several have near twins above, such as StringID and
    // StringIDTMP, or LocalizedImage and LocalizedImageDisplay, so compare the full name before
    // moving or removing one.
    rt::Register<Common::FastDepthOfField>("FastDepthOfField");
    rt::Register<StringIDTMP>("StringIDTMP");
    rt::Register<AutoChangeFontTextMesh>("AutoChangeFontTextMesh");
    rt::Register<FontSizeSelector>("FontSizeSelector");
    rt::Register<LocalizedImageDisplay>("LocalizedImageDisplay");
    rt::Register<Tween_PromptMatchInfo>("Tween_PromptMatchInfo");
    rt::Register<OnFade>("OnFade");
    rt::Register<SelectThis>("SelectThis");
    rt::Register<AutoVibrate>("AutoVibrate");
    rt::Register<ImagePicker>("ImagePicker");
    rt::Register<SetMinGraphicsLevel>("SetMinGraphicsLevel");
    rt::Register<CopyableInput>("CopyableInput");
    rt::Register<SimpleABtest>("SimpleABtest");
    rt::Register<ThemeElement>("ThemeElement");
    rt::Register<CompetitionTheme>("CompetitionTheme");
    rt::Register<BGColorSetting>("BGColorSetting");
    rt::Register<ButtonColor>("ButtonColor");
    rt::Register<ColorPaletteImage>("ColorPaletteImage");
    rt::Register<TilingOffsetImage>("TilingOffsetImage");
    rt::Register<SliceScaleCornerImage>("SliceScaleCornerImage");
    rt::Register<MultiLineUnderline>("MultiLineUnderline");
    rt::Register<UnderLineText>("UnderLineText");
    rt::Register<UIJersey>("UIJersey");
    rt::Register<UISpriteOpaqueRaycastFilter>("UISpriteOpaqueRaycastFilter");
    rt::Register<AddRectOverlayOccluder>("AddRectOverlayOccluder");
    rt::Register<SearchDropDown>("SearchDropDown");
    rt::Register<AutoHeight>("AutoHeight");
    rt::Register<SetAspect>("SetAspect");
    rt::Register<GridlayoutAutoCellSize>("GridlayoutAutoCellSize");
    rt::Register<RenderTextureAdjust>("RenderTextureAdjust");
    rt::Register<LoadUIComponent>("LoadUIComponent");
    rt::Register<AutoResizeImage>("AutoResizeImage");
}

}   // namespace

// Components are registered before the start steps are provided, so by the time this function
// returns both the names and the callbacks are in place.
void RegisterGameUi() {
    RegisterTexts();
    RegisterWindows();
    RegisterMotions();
    RegisterButtons();
    RegisterImages();
    RegisterListsAndAdapters();
    RegisterSleeping();
    // One callback serves two events, the start step and a change of the SoundEffectPlan flag, so
    // SoundEffect::Init has to cope with being run again in the middle of a game. The lambda
    // captures nothing and can outlive this function.
    const auto forgetSounds = [] { SoundEffect::Instance().Init(); };
    Common::StartSteps::Provide("SoundEffect::Init", forgetSounds);
    PZ::ABTest::OnChanged(PZ::ABTest::CONFIG_NAME::SoundEffectPlan, forgetSounds);
    // Instance() is called inside the lambda, not here, so registering the step does not touch the
    // manager. The steps that follow use the same form.
    Common::StartSteps::Provide("Common::FastDepthOfFieldManager::Init",
                                [] { Common::FastDepthOfFieldManager::Instance().Init(); });
    Common::StartSteps::Provide("StringLoader::Init", [] { StringLoader::Instance().Init(); });
    // ThemeManager::Init puts the effective theme back to Common. Running this step after
    // SetEffectiveTheme would discard the theme chosen there.
    Common::StartSteps::Provide("ThemeManager::Init", [] { ThemeManager::Instance().Init(); });
    Common::StartSteps::Provide("JigsawThemeManager::Init", [] { JigsawThemeManager::Instance().Init(); });
}
