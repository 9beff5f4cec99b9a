#pragma once

#include <optional>

#include "game/avatar/collection/ChestRecords.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class StringID;

/// The plate of one reward: a picture, what it is, and below that a bar of pieces or a number. A piece in
/// flight is one too, with only its pictures.
class UI_CollectionCell : public rt::Component {
public:
    static void Describe(rt::Fields<UI_CollectionCell>& saved);

    /// Names what it is: "Boots".
    static const char* KindOfItem(int avatarId);

    /// Each begins anew, without bar and number.
    void ShowItem(int avatarId);
    void ShowThing(const std::shared_ptr<rt::Sprite>& icon, const char* nameId);
    void ShowTicket();
    void ShowPicture(const std::shared_ptr<rt::Sprite>& picture, const char* nameId);   // in its own colours
    void ShowBadge(int badgeId, const std::shared_ptr<rt::Sprite>& medal);              // without the plate

    /// The bar of `Config`; true when it is full.
    bool ShowPieces(int held);
    void ShowCount(const std::string& count);

    /// It flies out of a bag to this place in 0.3 s, after the delay. A row of them climbs the slope.
    void FlyIn(rt::Vec2 from, rt::Vec2 to, bool showsItself, float delay = 0.4f, float scale = 1);
    /// Where the cell with this number stands in a row of so many, and how large: one or two fill the sheet.
    static rt::Vec2 PlaceInRow(int index, int count);
    static float ScaleInRow(int count) { return count == 1 ? 1.75f : count == 2 ? 1.4f : 1; }
    void Play(const char* clip);

    std::optional<CollectionConfig> Config;   // none: no item that is collected
    rt::Ref<rt::UiGraphic> bg;                // behind the picture

private:
    void Reset(const std::shared_ptr<rt::Sprite>& picture, const char* nameId);
    void ShowPlate(bool isShown);

    rt::Ref<rt::Object> face;
    rt::Ref<rt::UiImage> icon_avatar, icon_cardbag;   // an item in its own colours; an icon in Sun
    rt::Ref<rt::Object> icon_avatar_jigsaw;
    rt::Ref<StringID> title;
    rt::Ref<rt::Slider> progress;
    rt::Ref<rt::UiText> progressText, countText;
    rt::Ref<rt::Object> fullVFX;
    rt::Ref<rt::Object> badgeView;
};
