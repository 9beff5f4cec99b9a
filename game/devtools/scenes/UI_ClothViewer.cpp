/*
 * Lets a tester pick patterns for coat, shorts and socks and see them on a turning figure.
 * Garments ties each list to its info box, its cloth in the shared kit and its folder, so that
 * Search and Dress treat the three alike. Typing runs Search, which refills the lists and then
 * calls Dress; choosing from a list calls Dress directly.
 */
#include "game/devtools/scenes/UI_ClothViewer.h"

#include <filesystem>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Fields.h"

namespace {

// Gives the names without extension of the .png files that contain the searched text. Case counts,
// and an empty text matches every name.
std::vector<std::string> PatternsIn(std::string_view folder, const std::string& searched) {
    std::vector<std::string> names;
    for (const std::filesystem::path file :
         rt::Files::List(rt::Format("{0}/{1}", rt::Folders::Data(), folder)))
        if (const std::string name = file.stem();
            file.extension() == ".png" && name.find(searched) != name.npos)
            names.push_back(name);
    return names;
}

}   // namespace

void UI_ClothViewer::Describe(rt::Fields<UI_ClothViewer>& saved) {
    saved("search", &UI_ClothViewer::search);
    saved("coatSerchDropDwon", &UI_ClothViewer::coatSerchDropDwon);
    saved("shortSearchDropDown", &UI_ClothViewer::shortSearchDropDown);
    saved("sockSearchDropDown", &UI_ClothViewer::sockSearchDropDown);
    saved("coatCurrentInfo", &UI_ClothViewer::coatCurrentInfo);
    saved("shortCurrentInfo", &UI_ClothViewer::shortCurrentInfo);
    saved("sockCurrentInfo", &UI_ClothViewer::sockCurrentInfo);
    saved("switchSockShortBtn", &UI_ClothViewer::switchSockShortBtn);
    saved("shortsContainer", &UI_ClothViewer::shortsContainer);
    saved("sockContainer", &UI_ClothViewer::sockContainer);
    saved("player", &UI_ClothViewer::player);
}

// The entries are references, so writing to `cloth` changes the kit itself. The array can be built
// anew for each use, as it holds no state.
std::array<UI_ClothViewer::Garment, 3> UI_ClothViewer::Garments() {
    return {{{*coatSerchDropDwon, *coatCurrentInfo, kit.Coat, TeamAvatarHelper::coatFolder},
             {*shortSearchDropDown, *shortCurrentInfo, kit.Shorts, TeamAvatarHelper::shortsFolder},
             {*sockSearchDropDown, *sockCurrentInfo, kit.Sock, TeamAvatarHelper::sockFolder}}};
}

void UI_ClothViewer::Start() {
    // Kit and figure must both be there before the first Search, because it ends by dressing him.
    std::tie(kit, look) =
        TeamAvatarHelper::ParsePlayerInfo(TeamAvatarHelper::ReadTeamRows(1001).at(1), {}, false, -1, 1);
    player = MenuFigure::Create(*player);
    // Runs before the handlers are attached, so filling the lists here does not dress him once for
    // each list.
    Search("");
    search->Changed.Add(this, &UI_ClothViewer::Search);
    for (const Garment& garment : Garments()) garment.list.Changed.Add({this, [this](int) { Dress(); }});
    switchSockShortBtn->Clicked.Add({this, [this] {
                                         // The socks take over the state of the shorts, then the
                                         // shorts get the opposite. Exactly one is on afterwards,
                                         // even if both were on at first.
                                         sockContainer->SetActive(shortsContainer->IsActive());
                                         shortsContainer->SetActive(!sockContainer->IsActive());
                                     }});
}

void UI_ClothViewer::Update() {
    // Taken from the clock, not added up frame by frame: 40 degrees a second, a full turn in 9
    // seconds.
    player->Place().SetLocalEuler({0, 40 * static_cast<float>(rt::Clock::RealTime()), 0});
}

void UI_ClothViewer::Search(const std::string& text) {
    for (const Garment& garment : Garments())
        if (auto names = PatternsIn(garment.folder, text); !names.empty())
            garment.list.SetOptions(std::move(names));
    Dress();
}

void UI_ClothViewer::Dress() {
    for (const auto& [list, info, cloth, folder] : Garments()) {
        // While a list is empty the kit keeps the path it was parsed with, and that path is what
        // the box shows.
        if (!list.Options().empty())
            cloth.ClothPath = TeamAvatarHelper::GetClothPathByName(list.ShownText(), folder);
        info.SetText(cloth.ClothPath);
    }
    MenuFigure::Dress(*player, kit, look);
    MenuFigure::Strike(*player, "hips");
}
