#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "runtime/scene/Component.h"

class HeroAvatarConfig;
struct BaseInfo;
namespace Srv {
enum AvatarParts : int;
}
namespace rt {
class Button;
class ScrollView;
class Sprite;
class UiBox;
class UiGroup;
class VirtualCamera;
}   // namespace rt

/// The locker room's controls: two groups, each with a row of tabs, each tab with a grid of items or colours.
/// A tap on a cell is saved and worn at once. The scene is hidden, not unloaded, on the way back to the map.
class LockerScreen : public rt::Component {
public:
    static void Describe(rt::Fields<LockerScreen>& saved);

    void OnStyleBtnClick();
    void OnAddOnClick();
    void OnExit();

private:
    struct Tab {
        const char* key;   // also names its icon
        Srv::AvatarParts part;
    };
    struct Swatch {
        rt::Color color;
        bool isWorn;
        std::function<void()> choose;
    };
    using Buttons = std::vector<rt::Button*>;

    void Start() override;
    void Enabled() override;
    void Update() override;
    rt::Routine Furnish(bool isOpenAgain);
    void FitWindow();
    void PlaceHero();

    // Tabs
    void SecondMenu(std::vector<Tab> menu);
    void OpenTab(size_t place);
    void RefreshNotifications();
    /// So many children show, without listeners. More are copied from "pattern", which lies beside `parent`.
    static Buttons ResetChild(size_t count, rt::Object& parent);
    static std::shared_ptr<rt::Sprite> GetSpriteByName(std::string_view spriteName);

    // Grids
    void ThirdMenu(Srv::AvatarParts avatarType);
    void ThirdMenuHairColor();
    void ThirdMenuBeardColor();
    void ShowSwatches(const std::vector<Swatch>& swatches);
    Buttons BeginGrid(size_t count);
    void FitCells();
    void Choose(const BaseInfo& item, rt::Object& cell);
    void ItemSelect(const rt::Object* chosen);
    void TellSource(int itemId);   // of one that he doesn't own, for some seconds
    void HideSource();
    void Locate(Srv::AvatarParts part, const rt::Object* cell);

    rt::Ref<HeroAvatarConfig> hero;
    rt::Ref<rt::Button> styleBtn, addOnsBtn, closeBtn;
    rt::Ref<rt::Object> tabRow, source;
    rt::Ref<rt::ScrollView> items;
    rt::Ref<rt::UiGroup> canvasGroup;
    rt::Ref<rt::Object> nearCamera;   // on for his face, and what he wears on his head
    rt::Ref<rt::UiBox> stage;         // what the controls leave to him, but for the floor
    rt::Ref<rt::Object> spot;         // on which he stands
    std::vector<rt::Ref<rt::VirtualCamera>> cameras;

    std::vector<Tab> tabs;
    size_t activeSecondMenu = 0;
    std::map<int, rt::Vec2> ThirdMenuCache;   // where each part's grid was scrolled to, in this visit
};
