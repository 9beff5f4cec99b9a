// The two groups and their tabs.

#include "game/avatar/lockerroom/LockerScreen.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/controls/PlateButton.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Settings.h"
#include "runtime/draw/View.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/WindowShape.h"

// Runs the locker room from its two groups down to the open tab. A group button hands its tabs to
// SecondMenu, which builds the row and opens the first; OpenTab picks the camera, fills the grid
// and redraws the marks for new items. The tabs and the open place outlive a visit, so that
// Enabled can have Furnish open the same tab again. Whether an item is new is a mark in the
// settings, and the buttons' marks are worked out from those each time.
static bool HasNewItem(Srv::AvatarParts part) {
    return std::ranges::any_of(AvatarManager::Instance().GetAllInfoByType(part), [](const BaseInfo* item) {
        return rt::Settings::Has(AvatarManager::NewMark(item->Id));
    });
}

// Returns what it shows, so that RefreshNotifications can tell when nothing new is left.
static bool MarkNews(const rt::Object& button, std::initializer_list<Srv::AvatarParts> parts) {
    const bool hasNews = std::ranges::any_of(parts, HasNewItem);
    button.Find("notification")->SetActive(hasNews);
    return hasNews;
}

void LockerScreen::Describe(rt::Fields<LockerScreen>& saved) {
    saved("hero", &LockerScreen::hero);
    saved("styleBtn", &LockerScreen::styleBtn);
    saved("addOnsBtn", &LockerScreen::addOnsBtn);
    saved("closeBtn", &LockerScreen::closeBtn);
    saved("tabRow", &LockerScreen::tabRow);
    saved("source", &LockerScreen::source);
    saved("items", &LockerScreen::items);
    saved("canvasGroup", &LockerScreen::canvasGroup);
    saved("nearCamera", &LockerScreen::nearCamera);
    saved("stage", &LockerScreen::stage);
    saved("spot", &LockerScreen::spot);
    saved("cameras", &LockerScreen::cameras);
}

void LockerScreen::Start() {
    ui::OnClick(styleBtn, this, &LockerScreen::OnStyleBtnClick);
    ui::OnClick(addOnsBtn, this, &LockerScreen::OnAddOnClick);
    ui::OnClick(closeBtn, this, &LockerScreen::OnExit);
    rt::WindowShape::Changed().Add(this, &LockerScreen::FitWindow);
    OnStyleBtnClick();
}

void LockerScreen::Enabled() {
    // OnExit locked the controls, and the kept scene would come back locked.
    canvasGroup->isInteractable = true;
    // Asked now and not after the wait: on a first visit the tabs are still empty, and the one
    // that Start opens isn't opened twice.
    StartCoroutine(Furnish(!tabs.empty()));
}

/// Once his stage has its size: window and language may have changed while the room was shut. He may own more
/// than at his last visit.
rt::Routine LockerScreen::Furnish(bool isOpenAgain) {
    co_await rt::NextFrame();
    PlaceHero();
    if (isOpenAgain) OpenTab(activeSecondMenu);
}

/// In the middle of his stage. Beside the list he looks towards it.
void LockerScreen::PlaceHero() {
    constexpr float ownTurn = 14;   // in the scene: to the left of who sees him
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    const auto corners = stage->WorldCorners();
    // Two opposite corners give the stage's middle. On a screen 2000 wide, a stage from 0 to 1200
    // gives -400, left of the centre.
    const float pixels = (corners[0].x + corners[2].x - screen.x) / 2;   // from the screen's middle
    for (const auto& camera : cameras) {
        const rt::View view{.fieldOfView = camera->fieldOfView, .size = screen};
        // The camera moves the other way: -400 at 200 pixels per metre shifts it 2 metres right,
        // and he appears on the left. Each camera does its own sum, as distance and field of view
        // differ. Less than a pixel counts as centred, or rounding could set off the extra turn
        // below.
        camera->offset.x = std::abs(pixels) < 1 ? 0 : -pixels / view.PixelsPerMetre(-camera->offset.z);
    }
    // The first camera stands for all, so there has to be one.
    const rt::Vec3 from = cameras.front()->offset;
    const float seenFrom = std::atan2(from.x, -from.z) * 180 / std::numbers::pi_v<float>;
    // First he is turned to face the camera, then, if he stands left of the centre, by 28 degrees
    // more, from 14 on one side to 14 on the other. A camera 2 metres right and 4 back sees him
    // from 26.6 degrees, which makes -54.6.
    spot->Place().SetLocalRotation(rt::Quat::Euler(0, -seenFrom - (seenFrom > 0 ? 2 * ownTurn : 0), 0));
}

// Changes sizes and places only. The open grid keeps its cells and what is marked in them.
void LockerScreen::FitWindow() {
    PlaceHero();
    FitCells();
}

void LockerScreen::Update() {
    // The order matters: while a window is open the back key isn't asked for here.
    if (Common::ViewManager::Instance().WindowCount() == 0 && Common::TakeBackBelow()) OnExit();
}

void LockerScreen::OnExit() {
    // Lets one call through per visit, as the button and the back key can both come here.
    if (!std::exchange(canvasGroup->isInteractable, false)) return;
    rt::Settings::SetInt("flag_back_from_locker", 1);
    SoundEffect::Instance().Play(SoundID::cancel);
    // Before the cache is emptied, or a list still gliding could write its position back into it.
    // The next visit then starts without old positions.
    items->Moved.Clear();
    ThirdMenuCache.clear();
    PlayerAppearanceTool::ClearTexCache();   // one for everything that he has tried on
    SceneHelper::SwitchToMainMenu();
}

void LockerScreen::OnStyleBtnClick() {
    styleBtn->Get<PlateButton>()->SetChosen(true);
    addOnsBtn->Get<PlateButton>()->SetChosen(false);
    std::vector<Tab> menu{{"hair", Srv::hair},
                          {"haircolor", Srv::haircolor_index},
                          {"beard", Srv::beard},
                          {"beardcolor", Srv::beardcolor_index}};
    if (PZ::ABTest::PlayerSkinUIDisplay()) menu.push_back({"heroskin", Srv::hero_skin});
    SecondMenu(std::move(menu));
}

void LockerScreen::OnAddOnClick() {
    styleBtn->Get<PlateButton>()->SetChosen(false);
    addOnsBtn->Get<PlateButton>()->SetChosen(true);
    std::vector<Tab> menu{
        {"shoe", Srv::shoe}, {"sleeve", Srv::sleeve_type}, {"glove", Srv::glove}, {"glasses", Srv::glasses}};
    // At most one of these two tabs shows, and the ball goes first.
    if (PZ::ABTest::BallAvatar())
        menu.push_back({"ball", Srv::ball});
    else if (PZ::ABTest::BallTrailAvatar() > 0)
        menu.push_back({"ball_trail", Srv::ball_trail});
    if (PZ::ABTest::BodyVFXAvatar()) menu.push_back({"body_vfx", Srv::body_vfx});
    SecondMenu(std::move(menu));
}

void LockerScreen::SecondMenu(std::vector<Tab> menu) {
    // Stored before the buttons are built, since OpenTab looks up its part here.
    tabs = std::move(menu);
    for (size_t place = 0; rt::Button * button : ResetChild(tabs.size(), *tabRow)) {
        button->Owner().SetName(tabs[place].key);
        button->Owner().GetBelow<rt::UiImage>()->SetSprite(GetSpriteByName(tabs[place].key));
        // The place is captured by value, so each button keeps its own. ResetChild has removed the
        // listeners of the group before.
        button->Clicked.Add({this, [this, place] { OpenTab(place); }});
        ++place;
    }
    OpenTab(0);
}

void LockerScreen::OpenTab(size_t place) {
    activeSecondMenu = place;
    // Tab and child share an index. Children past the last tab are hidden leftovers of a longer
    // row and are not touched.
    for (size_t tab = 0; tab < tabs.size(); ++tab)
        tabRow->Child(static_cast<int>(tab)).Get<PlateButton>()->SetChosen(tab == place);
    const Srv::AvatarParts part = tabs.at(place).part;
    nearCamera->SetActive(part == Srv::hair || part == Srv::haircolor_index || part == Srv::beard ||
                          part == Srv::beardcolor_index || part == Srv::hero_skin || part == Srv::glasses);
    // The colour parts hold an index and not an item, so they get swatches in place of a list from
    // the catalogue.
    if (part == Srv::haircolor_index)
        ThirdMenuHairColor();
    else if (part == Srv::beardcolor_index)
        ThirdMenuBeardColor();
    else
        ThirdMenu(part);
    // After the grid, because filling it may put an item on and so use up its mark.
    RefreshNotifications();
}

void LockerScreen::RefreshNotifications() {
    for (int place = 0; const Tab& tab : tabs) MarkNews(tabRow->Child(place++), {tab.part});
    const bool inAddOns = MarkNews(addOnsBtn->Owner(), {Srv::glove, Srv::shoe, Srv::sleeve_type, Srv::ball,
                                                        Srv::ball_trail, Srv::body_vfx, Srv::glasses});
    // Skins count only while they have a tab; otherwise the button would point to something that
    // can't be opened.
    const bool inStyle = PZ::ABTest::PlayerSkinUIDisplay()
                             ? MarkNews(styleBtn->Owner(), {Srv::hair, Srv::beard, Srv::hero_skin})
                             : MarkNews(styleBtn->Owner(), {Srv::hair, Srv::beard});
    // The overall mark goes when the last new item of both groups has been seen.
    if (!inAddOns && !inStyle) rt::Settings::Delete(AvatarManager::AnyNewMark);
}

LockerScreen::Buttons LockerScreen::ResetChild(size_t count, rt::Object& parent) {
    const rt::Object& pattern = *parent.Parent()->Find("pattern");
    while (parent.Children().size() < count) pattern.Copy(parent);
    Buttons buttons;
    for (rt::Object* child : parent.Children()) {
        // The number of buttons gathered so far serves as the index. With a count of 3 and 5
        // children, the first three show and the other two are hidden, kept for a longer list.
        child->SetActive(buttons.size() < count);
        // A reused child still has the listeners of its last use, and a tap would run those as
        // well.
        if (child->IsActive()) buttons.emplace_back(child->Get<rt::Button>())->Clicked.Clear();
    }
    return buttons;
}

std::shared_ptr<rt::Sprite> LockerScreen::GetSpriteByName(std::string_view spriteName) {
    return FlagHelper::GetSprite("LockRoomTabs", "tab_" + std::string(spriteName));
}
