// The cells below a tab.

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/ChestSources.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/lockerroom/LockerScreen.h"
#include "game/foundation/log/EventLog.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/assets/Settings.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"
#include "runtime/ui/WindowShape.h"

namespace {

// Fills the grid below the open tab with items or colours and answers taps on them. ThirdMenu
// lists items, and the two colour menus go through ShowSwatches; both begin with BeginGrid, which
// reuses the cells, and draw them with ShowCell from a CellFace. Each cell has one listener that
// marks it and one that acts: it wears the item or colour, or tells where a locked item comes
// from. Since a choice can be refused, the save and not the tap decides which item ends up marked.
struct CellFace {
    std::shared_ptr<rt::Sprite> icon;
    // ShowSwatches fills icon, tint and ground by position, so their order matters. It leaves the
    // rest alone and needs the defaults to mean owned and not new.
    rt::Color tint{1, 1, 1}, ground = inks::Paper.shade;   // white boots show on it
    bool isOwned = true, isNew = false;
    int pieces = 0, piecesNeeded = 0;   // of what is not owned yet
};

// Cells are reused, so each part is set both ways; something only ever switched on would stay from
// the last tab.
void ShowCell(rt::Button& button, const CellFace& face) {
    const rt::Object& cell = button.Owner();
    auto& icon = *cell.Find("content/icon")->Get<rt::UiImage>();
    icon.SetSprite(face.icon);
    icon.SetColor(face.tint);
    icon.isGrey = !face.isOwned;
    auto& plate = *cell.Find("content")->Get<rt::UiPlate>();
    // VIP items are known by their sprite's name alone. A face without a sprite is allowed and
    // counts as plain.
    const bool isVip = face.icon && face.icon->Name().find("vip") != std::string::npos;
    plate.SetColor(!face.isOwned ? inks::Stone.shade : isVip ? inks::Straw.color : face.ground);
    // With 3 of 10 pieces the cell shows a bar at 0.3 and "3/10" and no lock; with none it shows
    // the lock alone.
    const bool isBegun = !face.isOwned && face.pieces > 0;
    cell.Find("notification")->SetActive(face.isNew);
    cell.Find("locker")->SetActive(!face.isOwned && !isBegun);
    for (const char* part : {"progress", "quantity"}) cell.Find(part)->SetActive(isBegun);
    if (!isBegun) return;
    // At least 1, so that an item with no known number of pieces doesn't divide by zero.
    cell.Find("progress")
        ->Get<rt::Slider>()
        ->SetValue(float(face.pieces) / float(std::max(face.piecesNeeded, 1)));
    cell.Find("quantity")
        ->GetBelow<rt::UiText>()
        ->SetText(rt::Format("{0}/{1}", face.pieces, face.piecesNeeded));
}

/// What he owns, then what he has pieces of, then perhaps the rest. Where there is no map, nothing pays
/// those.
AvatarManager::List<BaseInfo> ListedItems(Srv::AvatarParts part) {
    const AvatarManager& items = AvatarManager::Instance();
    // Parts that need no unlocking list the whole catalogue.
    if (!AvatarManager::IsNeedUnLockItem(part)) return items.GetAllInfoByType(part);
    // Has to come before the lists are read, because it can change what is unlocked.
    if (CareerRewards::Now().cards.isEnabled())
        for (const auto& item : items.GetAllInfoByType(part))
            ChestSources::Now().unlockWholeCardItem(item->Id);
    auto listed = items.GetUnLockedInfo(part, false);
    if (!PZ::ABTest::SimpleStyle()) return listed;
    const auto append = [&listed](const auto& more) {
        listed.insert(listed.end(), more.begin(), more.end());
    };
    // The order of these calls is the order on screen. ThirdMenu also relies on owned items coming
    // first when it looks at the last one.
    if (PZ::ABTest::CollectionAvatarJigsaw()) append(items.GetJigsawInfo(part, false));
    if (PZ::ABTest::LockerPlan() == 1) append(items.GetWholeLockedInfo(part, false));
    return listed;
}

CellFace FaceOfItem(int id) {
    const AvatarManager& items = AvatarManager::Instance();
    // With cheats on, each item counts as owned and can be worn, whatever is unlocked.
    CellFace face{.icon = items.GetSpriteById(id),
                  .isOwned = items.IsItemUnLocked(id, false) || LocalDataBase::Data().cheated(),
                  .isNew = rt::Settings::Has(AvatarManager::NewMark(id))};
    if (face.isOwned) return face;
    face.pieces = AvatarManager::PiecesCollected(id);
    face.piecesNeeded = AvatarManager::PiecesNeeded(id);
    // While the album runs, the card's quantity replaces the usual number of pieces. Items without
    // a card keep theirs.
    if (CareerRewards::Now().cards.isEnabled())
        if (const CollectionConfig* item = ChestSources::Now().cardItem(id))
            face.piecesNeeded = item->Quantity;
    return face;
}

/// The text that names what pays it. While an album runs, it pays all that lies in its pools, in place of the
/// career's bags.
std::string SourceOf(int itemId) {
    const bool isInAlbum = ChestSources::Now().cardItem(itemId) != nullptr;
    const std::string album = PZ::ABTest::CardCollectionUIPlan() + "_collection";
    if (isInAlbum && CareerRewards::Now().cards.isEnabled()) return album;
    // The first match wins, so the order decides for an item that several events pay. The titles
    // are text ids, which TellSource looks up.
    constexpr std::pair<ChestType, const char*> events[] = {
        {ChestType::DailyChallenge, "chest_of_challenge"},
        {ChestType::DailyChallengeBasic, "chest_of_challenge"},
        {ChestType::Activity, "chest_of_jigsaw"},
        {ChestType::ActivityBasic, "chest_of_jigsaw"},
        {ChestType::Instance, "chest_of_road"},
        {ChestType::InstanceRotation, "chest_of_road"},
        {ChestType::PvPSpecial, "chest_of_duel"},
        {ChestType::Minigame, "chest_of_minigame"},
        {ChestType::OuterBuild, "chest_of_building"}};
    const TourChestManager& chests = TourChestManager::Instance();
    for (const auto& [type, title] : events)
        if (chests.CollectionOf(type).Find(itemId)) return title;
    if (std::ranges::count(chests.VIPAvatars, itemId) > 0) return "vip_title";
    // The album is named here though it isn't running, but only for items the main collection
    // doesn't have. Whatever matched nothing at all ends at "chest_title".
    return isInAlbum && !TourChestManager::GetMainCollectionConfig(itemId) ? album : "chest_title";
}

/// The floor has room for two rows of four, and the wall beside him for six of five. A few cells fill it too.
rt::Vec2 CellFor(size_t count, bool isBeside) {
    // Each width fills about 1500: two of 748, three of 501, four of 377 or five of 303. So 9
    // cells make three rows of three, and a tenth moves on to four in a row.
    if (isBeside)
        return count <= 4    ? rt::Vec2{748, 460}
               : count <= 9  ? rt::Vec2{501, 380}
               : count <= 20 ? rt::Vec2{377, 283}
                             : rt::Vec2{303, 226};
    // A row comes to about 1120, as two of 560, three of 374 or four of 280. Up to four cells
    // stand in one row 400 high; from five on there are rows of 212.
    return {count <= 2 ? 560.f : count == 3 ? 374.f : 280.f, count <= 4 ? 400.f : 212.f};
}

}   // namespace

LockerScreen::Buttons LockerScreen::BeginGrid(size_t count) {
    // Must come before the position is reset, or the old tab's listener would store the top as the
    // place where it was left.
    items->Moved.Clear();
    // A list still gliding would carry the new grid away from its top.
    items->Stop();
    items->content->SetAnchoredPosition({});
    const Buttons cells = ResetChild(count, items->content->Owner());
    FitCells();
    for (rt::Button* cell : cells) cell->Clicked.Add({this, [this, cell] { ItemSelect(&cell->Owner()); }});
    // Reused cells may still show the marks of the last grid.
    ItemSelect(nullptr);
    return cells;
}

void LockerScreen::FitCells() {
    rt::Object& content = items->content->Owner();
    // Hidden leftovers don't count, or a short list would get the small cells of a long one.
    const auto cells = std::ranges::count_if(content.Children(), &rt::Object::IsActive);
    content.Get<rt::GridLayout>()->cell = CellFor(size_t(cells), rt::WindowShape::HasSides());
    rt::Layout::Changed(content);
}

// Compares addresses, so at most one cell is marked, and null clears them all.
void LockerScreen::ItemSelect(const rt::Object* chosen) {
    for (const rt::Object* cell : items->content->Owner().Children())
        for (const char* mark : {"content/selected", "checkMark"})
            cell->Find(mark)->SetActive(cell == chosen);
}

void LockerScreen::ThirdMenu(Srv::AvatarParts avatarType) {
    const auto listed = ListedItems(avatarType);
    // One cell for each item, in the same order, so both share an index below.
    const Buttons cells = BeginGrid(listed.size());
    const int wornId = AvatarSave::GetAvatarID(avatarType, false);
    const rt::Object *worn = nullptr, *firstNew = nullptr;
    for (size_t place = 0; place < cells.size(); ++place) {
        const BaseInfo* item = listed[place];
        rt::Object* cell = &cells[place]->Owner();
        const CellFace face = FaceOfItem(item->Id);
        cell->SetName(std::to_string(item->Id));
        ShowCell(*cells[place], face);
        // Ownership is fixed when the grid is built; an item unlocked later is wearable once the
        // tab is opened again. The item is held by pointer and must outlive the grid.
        cells[place]->Clicked.Add({this, [this, item, cell, isOwned = face.isOwned] {
                                       isOwned ? Choose(*item, *cell) : TellSource(item->Id);
                                   }});
        if (item->Id == wornId) worn = cell;
        if (face.isNew && !firstNew) firstNew = cell;
    }
    ItemSelect(worn);
    // If nothing in the list is worn, the last item is put on by a click, which saves it like a
    // tap. It has to be owned; with locked items at the end, nothing is put on.
    if (!worn && !cells.empty() && FaceOfItem(listed.back()->Id).isOwned) cells.back()->Click();
    // Without this test value grids start at the top, and no positions are remembered.
    if (PZ::ABTest::ListAutoLocate() == 1) Locate(avatarType, firstNew ? firstNew : worn);
    EventLog::LogEvent("accessory_tab", "type", avatarType);
}

/// Scrolls to where this grid was left, else to that cell.
void LockerScreen::Locate(Srv::AvatarParts part, const rt::Object* cell) {
    rt::UiBox& content = *items->content;
    // The sizes and places read below are those of the new cells only once the layout has run.
    rt::Layout::RebuildNow(content.Owner());
    if (const auto left = ThirdMenuCache.find(part); left != ThirdMenuCache.end()) {
        content.SetAnchoredPosition(left->second);
    } else if (cell) {
        // Heights fall going down the list, so the difference is how far the cell lies below the
        // first. With the first at -100 and the cell at -700 that is 600; content of 1000 in a
        // window of 600 can scroll only 400, so 400 is used. Content shorter than its window stays
        // at 0.
        const float depth =
            content.Owner().Child(0).Place().LocalPosition().y - cell->Place().LocalPosition().y;
        content.SetAnchoredPosition(
            {0, std::min(depth, std::max(content.Size().y - items->window->Size().y, 0.f))});
    }
    // Colour grids don't come through here, so they start at the top each time.
    items->Moved.Add(
        {this, [this, part](rt::Vec2) { ThirdMenuCache[part] = items->content->AnchoredPosition(); }});
}

void LockerScreen::Choose(const BaseInfo& item, rt::Object& cell) {
    hero->OnChangeItem(item, false);
    // A refused one must not look worn.
    const int wornId = AvatarSave::GetAvatarID(item.GetAvatarType(), false);
    // Cells are named after their item's id, which is how the worn one is found again. For a beard
    // refused under the pumpkin head, the mark goes back to what the save holds.
    ItemSelect(items->content->Owner().Find(std::to_string(wornId)));
    cell.Find("notification")->SetActive(false);
    // Logged before the mark is deleted, as red_dot tells whether it was still there.
    EventLog::LogEvent(
        "accessory_select",
        {{"id", item.Id}, {"red_dot", int{rt::Settings::Has(AvatarManager::NewMark(item.Id))}}});
    rt::Settings::Delete(AvatarManager::NewMark(item.Id));
    RefreshNotifications();
}

void LockerScreen::TellSource(int itemId) {
    const BaseInfo* item = AvatarManager::Instance().GetInfoById(itemId);
    const int wornId = AvatarSave::GetAvatarID(item->GetAvatarType(), false);
    // The tap has already marked the locked cell, and this moves the mark back to what he wears.
    ItemSelect(items->content->Owner().Find(std::to_string(wornId)));
    auto& words = *source->GetBelow<StringID>(true);
    words.SetString("locker_from", {StringLoader::Instance().GetString(SourceOf(itemId))});
    source->SetActive(true);
    // Each tap starts the time afresh: with taps at 0 and 2 seconds the text goes at 5, not at 3.
    CancelSchedule(&LockerScreen::HideSource);
    Schedule(&LockerScreen::HideSource, 3);
}

void LockerScreen::HideSource() {
    source->SetActive(false);
}

void LockerScreen::ThirdMenuHairColor() {
    AvatarManager& look = AvatarManager::Instance();
    const HairInfo* hair = look.GetMyHairInfo(false);
    std::vector<Swatch> swatches;
    // Without a cut there are no swatches. Colours and highlights are paired by place, so the
    // second list must be at least as long; a shorter one throws.
    for (size_t place = 0; hair && place < hair->MaleHairColors.size(); ++place) {
        const int color = hair->MaleHairColors[place], highlight = hair->MaleSpecHairColors.at(place);
        // The listener takes the two numbers by value and doesn't need the cut any more.
        swatches.push_back({TeamAvatarHelper::GetHairColorByIndex(color)[0],
                            color == look.GetMyHairColorIndex(false),
                            [=, this] { hero->OnChangeHairColor(color, highlight, false); }});
    }
    ShowSwatches(swatches);
}

void LockerScreen::ThirdMenuBeardColor() {
    const AvatarManager& look = AvatarManager::Instance();
    const BeardInfo* beard = look.GetMyBeard(false);
    std::vector<Swatch> swatches;
    for (size_t place = 0; beard && place < beard->BeardColorIndexes.size(); ++place) {
        // The first list sets how many swatches there are, and a shorter second or third one gives
        // index 0. With four colours and two second colours, the last two swatches use 0.
        const auto of = [place](const std::vector<int>& list) {
            return place < list.size() ? list[place] : 0;
        };
        const int color = of(beard->BeardColorIndexes), second = of(beard->BeardColorIndexes1),
                  third = of(beard->BeardColorIndexes2);
        swatches.push_back({BeardInfo::ColorAt(color), color == look.GetMyBeardColorIndex(false),
                            [=, this] { hero->OnChangeBeardColor(color, second, third, false); }});
    }
    ShowSwatches(swatches);
}

void LockerScreen::ShowSwatches(const std::vector<Swatch>& swatches) {
    const Buttons cells = BeginGrid(swatches.size());
    for (size_t place = 0; place < cells.size(); ++place) {
        cells[place]->Owner().SetName(rt::Format("colour {0}", place + 1));
        // One white picture serves for all colours, each time tinted with the swatch's own.
        ShowCell(*cells[place], {FlagHelper::GetSprite(AvatarManager::IconAtlas, "White"),
                                 swatches[place].color, inks::Chalk.shade});
        cells[place]->Clicked.Add({this, swatches[place].choose});
    }
    // Only the first match is marked, as two swatches may share a colour and differ in highlight.
    // If none is worn, the first is clicked and so saved and worn; an empty grid is left as it is.
    if (const auto worn = std::ranges::find(swatches, true, &Swatch::isWorn); worn != swatches.end())
        ItemSelect(&cells[worn - swatches.begin()]->Owner());
    else if (!cells.empty())
        cells.front()->Click();
}
