#pragma once

#include <array>
#include <string_view>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"

/// Tries the patterns of coat, shorts and socks on a turning man. One box narrows the three lists.
class UI_ClothViewer : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ClothViewer>& saved);

private:
    struct Garment {
        rt::Dropdown& list;
        rt::TextField& info;   // the path of what he wears, to copy
        Cloth& cloth;
        std::string_view folder;
    };

    void Start() override;
    void Update() override;
    std::array<Garment, 3> Garments();
    void Search(const std::string& text);
    void Dress();

    rt::Ref<rt::TextField> search;
    rt::Ref<rt::Dropdown> coatSerchDropDwon, shortSearchDropDown, sockSearchDropDown;   // sic
    rt::Ref<rt::TextField> coatCurrentInfo, shortCurrentInfo, sockCurrentInfo;
    rt::Ref<rt::Button> switchSockShortBtn;   // the two containers take turns
    rt::Ref<rt::Object> shortsContainer, sockContainer;
    rt::Ref<rt::Object> player;   // where he stands; then the man himself

    PlayerKitPathInfo kit;
    PlayerAppearancePathInfo look;
};
