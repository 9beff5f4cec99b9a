/*
 * Fills the plate of a reward and moves it. The methods that show content go through Reset first,
 * which wipes what the last reward left and hides the optional parts, and then switch on the one
 * picture they need. Bar and number are added afterwards by ShowPieces and ShowCount. Reset clears
 * `Config` too, so set it after the content and before ShowPieces.
 */
#include "game/rewards/chests/UI_CollectionCell.h"

#include <utility>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/effects/CardCollectionBadgeFx.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/motion/ClipPlayer.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiPlate.h"

// The result is a text id for the title, not the text itself. Hair and gloves need a look at the
// item, as headwear and wristbands share their types; an item that is not found gets the general
// id.
const char* UI_CollectionCell::KindOfItem(int avatarId) {
    switch (BaseInfo::GetTypeById(avatarId)) {
        case int(HairInfo::part): {
            const HairInfo* worn = AvatarManager::Instance().GetHairInfo(avatarId);
            return worn && worn->IsHeadwear ? "reward_headwear" : "reward_hair";
        }
        case int(BeardInfo::part):
            return "reward_beard";
        case int(GloveInfo::part): {
            const GloveInfo* worn = AvatarManager::Instance().GetGloveInfo(avatarId);
            return worn && worn->Name.starts_with("wrist_band") ? "reward_wristbands" : "reward_gloves";
        }
        case int(ShoeInfo::part):
            return "reward_boots";
        case int(SleeveInfo::part):
            return "reward_sleeves";
        case int(GlassesInfo::part):
            return "reward_glasses";
        case int(BallTrailInfo::part):
            return "reward_trail";
        case int(HeroSkinInfo::part):
            return "reward_hero";
        default:
            return "reward_look";
    }
}

void UI_CollectionCell::Describe(rt::Fields<UI_CollectionCell>& saved) {
    saved("face", &UI_CollectionCell::face);
    saved("bg", &UI_CollectionCell::bg);
    saved("icon_avatar", &UI_CollectionCell::icon_avatar);
    saved("icon_cardbag", &UI_CollectionCell::icon_cardbag);
    saved("icon_avatar_jigsaw", &UI_CollectionCell::icon_avatar_jigsaw);
    saved("title", &UI_CollectionCell::title);
    saved("progress", &UI_CollectionCell::progress);
    saved("progressText", &UI_CollectionCell::progressText);
    saved("countText", &UI_CollectionCell::countText);
    saved("fullVFX", &UI_CollectionCell::fullVFX);
}

void UI_CollectionCell::Reset(const std::shared_ptr<rt::Sprite>& picture, const char* nameId) {
    Config.reset();
    // The badge was made by ShowBadge for the last reward. The reference is emptied in the same
    // step, so it is not destroyed twice.
    if (badgeView) std::exchange(badgeView, {})->Destroy();
    icon_avatar->SetEnabled(true);
    icon_avatar->Place().SetLocalScale({1, 1, 1});
    ShowPlate(true);
    icon_avatar->SetSprite(picture);
    // Both images get the picture, but both are switched off below; the caller decides which of
    // them is seen.
    icon_cardbag->SetSprite(picture);
    if (title) title->SetString(nameId);
    // The clip is stopped before the face is set straight, so that it does not turn it again.
    if (auto* clips = Get<rt::ClipPlayer>()) clips->Stop();
    if (face) face->Place().SetLocalEuler({});
    if (face) face->Place().SetLocalScale({1, 1, 1});
    for (const auto& part : {ui::ObjectOf(progress), ui::ObjectOf(countText), fullVFX.Get(),
                             icon_avatar_jigsaw.Get(), ui::ObjectOf(icon_avatar), ui::ObjectOf(icon_cardbag)})
        if (part) part->SetActive(false);
}

void UI_CollectionCell::ShowItem(int avatarId) {
    Reset(AvatarManager::Instance().GetSpriteById(avatarId), KindOfItem(avatarId));
    // Reset puts the scale back to 1, so the smaller size does not stay for the next item.
    if (BaseInfo::GetTypeById(avatarId) == int(ShoeInfo::part))
        icon_avatar->Place().SetLocalScale(
            {0.8f, 0.8f, 1});   // it is as wide as its picture, and the plate slants
    ui::Show(icon_avatar, icon_avatar->Sprite() != nullptr);
}

void UI_CollectionCell::ShowThing(const std::shared_ptr<rt::Sprite>& icon, const char* nameId) {
    Reset(icon, nameId);
    ui::Show(icon_cardbag, icon != nullptr);
}

void UI_CollectionCell::ShowPicture(const std::shared_ptr<rt::Sprite>& picture, const char* nameId) {
    Reset(picture, nameId);
    ui::Show(icon_avatar, picture != nullptr);
}

void UI_CollectionCell::ShowBadge(int badgeId, const std::shared_ptr<rt::Sprite>& medal) {
    // This comes first because its Reset turns the plate on and destroys an older badge; the other
    // way round the plate would be back.
    ShowPicture(medal, "");
    ShowPlate(false);
    badgeView = CardCollectionBadgeFx::InstantiateBadge(badgeId, *icon_avatar);
}

// Switches components, not objects, so whatever hangs below face and bg stays active. A cell
// without a face has no plate to switch.
void UI_CollectionCell::ShowPlate(bool isShown) {
    if (!face) return;
    face->Get<rt::UiPlate>()->SetEnabled(isShown);
    bg->SetEnabled(isShown);
    bg->Get<rt::UiClip>()->SetEnabled(isShown);
}

void UI_CollectionCell::ShowTicket() {
    ShowThing(Common::ResourcesManager::Instance().GetSprite("Rewards", "rewind_ticket"), "reward_tickets");
}

bool UI_CollectionCell::ShowPieces(int held) {
    // Throws when `Config` is empty, so this is only for items that are collected.
    const int needed = Config.value().Quantity;
    const bool isFull = held >= needed;
    ui::Show(progress, true);
    ui::Show(icon_avatar_jigsaw, !isFull);
    // The cast keeps the fraction: 3 of 4 gives 0.75, where whole numbers would give 0.
    progress->SetValue(float(held) / needed);
    progressText->SetText(isFull ? rt::ToUpper(StringLoader::Instance().GetString("reward_complete"))
                                 : rt::Format("{0}/{1}", held, needed));
    // A later call with a full bar does not start the confetti again while it is active; Reset
    // makes it ready for the next reward.
    if (isFull && !fullVFX->IsActive()) fullVFX->Get<UI_Confetti>()->Play();
    return isFull;
}

void UI_CollectionCell::ShowCount(const std::string& count) {
    ui::Show(countText, true);
    countText->SetText(count);
}

// Centres the row on x = 0: three cells stand at -440, 0 and 440, two at -285 and 285, one at 0.
// The height is the same for all, as FlyIn adds the slope.
rt::Vec2 UI_CollectionCell::PlaceInRow(int index, int count) {
    const float step = count == 2 ? 570 : 440;
    return {step * static_cast<float>(index) - step / 2 * static_cast<float>(count - 1), 300};
}

void UI_CollectionCell::FlyIn(rt::Vec2 from, rt::Vec2 to, bool showsItself, float delay, float scale) {
    rt::UiBox& box = rt::UiBox::Of(Owner());
    // Ends an earlier flight, which would otherwise pull the cell towards its old place. SetTarget
    // below ties the new one to the same object, so it can be found here next time.
    rt::Tweens::KillOf(Owner());
    box.SetAnchoredPosition(from);
    Place().SetLocalScale({0.2f, 0.2f, 0.2f});
    // The face is shifted inside the box from the start, in proportion to the final x, while the
    // box itself flies to the plain place.
    rt::UiBox::Of(*face).SetAnchoredPosition({0, to.x * rt::UiPlate::Slope});
    rt::Sequence flight;
    flight.SetTarget(Owner());
    // Without `showsItself` the caller has to make the cell active.
    if (showsItself) flight.InsertCallback(delay, [this] { Owner().SetActive(true); });
    flight.Insert(delay,
                  rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition, to, 0.3f));
    flight.Insert(delay, rt::ScaleTo(Owner(), scale, 0.3f));
}

void UI_CollectionCell::Play(const char* clip) {
    Get<rt::ClipPlayer>()->Play(clip);
}
