/*
 * Reads the item tables into typed records, checks them row by row and answers look-ups over the
 * result. Load drives it: people first, then things, each item table passing through ReadTable,
 * which files a record under its id and, celebrations aside, in the list of its part. Later tables
 * refer to records of earlier ones, so the order of reading matters. The catalogue in use is
 * replaced only once the new one is complete.
 */
#include "game/avatar/catalogue/AvatarCatalogue.h"

#include <algorithm>
#include <charconv>

#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/data/TableRow.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/ui/Sprite.h"

using Common::Util::TableFile;
using Common::Util::TableRow;

namespace {

// The order must follow SkinType, as a name's place here is cast to it: "skin_asian" is at 3, and
// so is SkinType::skin_asian.
constexpr std::string_view skinNames[] = {"skin_southeuropean", "skin_northeuropean", "skin_metis",
                                          "skin_asian", "skin_african"};
// A name's place is added to AvatarIds::NoSleeve, so "ShowLongSleeve" at 2 gives 14003; another
// order here would give other sleeve types.
constexpr std::string_view sleeveNames[] = {"NoneSleeve", "ShowSleeve", "ShowLongSleeve"};
constexpr std::string_view buildNames[] = {"thin", "strong", "normal"};
#define EFFECT_NAME(name) #name,
// The place of a name is cast to EffectID, which needs that enum to count from 0 without gaps in
// the order of EFFECT_IDS.
constexpr std::string_view bodyEffectNames[] = {EFFECT_IDS(EFFECT_NAME)};
#undef EFFECT_NAME

int PlaceAmong(std::span<const std::string_view> names, std::string_view name, const TableRow& row,
               int column) {
    const auto found = std::ranges::find(names, name);
    if (found == names.end()) row.Fail(column, "is no known name");
    return static_cast<int>(found - names.begin());
}

rt::Color HexCell(const TableRow& row, int column, bool withAlpha) {
    std::string_view digits = row.Text(column);
    if (digits.starts_with("0x")) digits.remove_prefix(2);
    uint32_t value = 0;
    // from_chars accepts no "0x", hence the cut above. An empty cell or a value of more than 32
    // bits sets the error; a trailing character, as in "FF00G", shows in `end`.
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), value, 16);
    if (error != std::errc() || end != digits.end()) row.Fail(column, "is no colour");
    return TeamAvatarHelper::int2Color(value, withAlpha);
}

/// Five cells "colour|highlight", up to the first empty one.
void ReadHairColors(const TableRow& row, int from, std::vector<int>& colors, std::vector<int>& highlights) {
    for (int column = from; column < from + 5 && !row.Text(column).empty(); ++column) {
        // A cell "3|5" gives colour 3 and highlight 5, and a lone "3" serves as both, so the two
        // lists stay equally long.
        const std::vector<int> indexes = row.NeedInts(column);
        colors.push_back(indexes.front());
        highlights.push_back(indexes.back());
    }
}

/// Five cells of one to three colours, which count from 1.
void ReadBeardColors(const TableRow& row, BeardInfo& beard) {
    std::vector<int>* lists[] = {&beard.BeardColorIndexes, &beard.BeardColorIndexes1,
                                 &beard.BeardColorIndexes2};
    for (int column = 2; column < 7 && !row.Text(column).empty(); ++column) {
        const std::vector<int> numbers = row.NeedInts(column);
        // A cell "4|2" puts 3 in the first list and 1 in the second and leaves the third alone, so
        // the lists can differ in length. A fourth number would be ignored.
        for (size_t part = 0; part < std::min(numbers.size(), std::size(lists)); ++part)
            lists[part]->push_back(numbers[part] - 1);
    }
}

template <class Item>
const Item* NeedItem(const Item* item, const TableRow& row, int column) {
    // Callers dereference the result or store it unchecked, so Fail has to leave the function.
    if (!item) row.Fail(column, "names nothing in the catalogue");
    return item;
}

void ReadItemName(BaseInfo& item, const TableRow& row) {
    item.Name = row.Text(1);
}

}   // namespace

template <class Item, class Reader>
void AvatarCatalogue::ReadTable(std::string_view name, bool beginsWithKey, Reader read) {
    // Celebration items are kept in `allInfos` only: they are found by id, but not in the list of
    // a part.
    constexpr bool isCelebration = Item::part >= Srv::cele_motion && Item::part <= Srv::cele_glove;
    const TableFile file(rt::Format("heroAvatar/{0}.csv", name));
    for (const TableRow row : file) {
        const int id = row.NeedInt(0);
        // Row 2 supplies Key for the type. In tables that begin with a key this row is no item
        // itself; in the others it is read as an item too.
        if (row.Number() == 2) Item::Key = id;
        if (row.Number() == 2 && beginsWithKey) continue;
        // An id must belong to this table and be unused: 3047 / 1000 = 3 fits HairInfo and would
        // be refused in the table of heads.
        if (BaseInfo::GetTypeById(id) != Item::part || GetInfoById(id))
            row.Fail(0, "is no free id of this part");
        auto item = std::make_unique<Item>();
        item->Id = id;
        read(*item, row);
        // The plain pointer has to be taken before the move below empties `item`. It stays valid
        // afterwards, because the record itself does not move when `allInfos` grows.
        if (!isCelebration) avatarIDs[Item::part].push_back(item.get());
        allInfos.push_back(std::move(item));
    }
    // First relies on this check. A table that holds nothing but its key row fails here as well.
    if (!isCelebration && avatarIDs[Item::part].empty()) throw rt::DataError(file.Name(), "has no items");
}

// The order is fixed: faces and heads look up their skin, the check of a head looks up faces, and
// hero skins need both a face and a head.
void AvatarCatalogue::ReadPeople() {
    ReadTable<SkinInfo>("complexionConfig", true, [](SkinInfo& skin, const TableRow& row) {
        skin.Name = row.Text(1);
        skin.SkinType = static_cast<SkinType>(PlaceAmong(skinNames, skin.Name, row, 1));
    });
    ReadTable<FaceInfo>("face", true, [this](FaceInfo& face, const TableRow& row) {
        face.Name = row.Text(1);
        face.BelongedSkin = NeedItem(GetSkinInfo(row.NeedInt(2)), row, 2)->SkinType;
    });
    ReadTable<HeadInfo>("headConfigs", true, [this](HeadInfo& head, const TableRow& row) {
        head.Name = "Sb";
        head.SkinInfo = NeedItem(GetSkinInfo(row.NeedInt(1)), row, 1);
        // GetDefaultFaceByHead takes the first face of the head's skin without looking, so a skin
        // with no face is refused here.
        if (GetAllFaceInfoBySkinType(head.SkinInfo->SkinType).empty()) row.Fail(1, "has no face");
        head.HeadMeshPara.param = TeamAvatarHelper::ParseHeadMorph(row.Text(2));
    });
    ReadTable<HairInfo>("hairConfig", true, [](HairInfo& hair, const TableRow& row) {
        hair.Name = row.Text(1);
        ReadHairColors(row, 2, hair.MaleHairColors, hair.MaleSpecHairColors);
        ReadHairColors(row, 7, hair.FemaleHairColors, hair.FemaleSpecHairColors);
        hair.IsHeadwear = row.NeedBoolIfAny(12);
    });
    ReadTable<BeardInfo>("beardConfig", true, [](BeardInfo& beard, const TableRow& row) {
        beard.Name = row.Text(1);
        ReadBeardColors(row, beard);
        beard.Available = row.NeedInt(7) == 1;
    });
    ReadTable<HeroSkinInfo>("heroSkinConfig", false, [this](HeroSkinInfo& person, const TableRow& row) {
        person.FaceInfo = NeedItem(GetFaceInfoByName(row.Text(1)), row, 1);
        person.BodyType = static_cast<BodyType>(PlaceAmong(buildNames, rt::ToLower(row.Text(2)), row, 2));
        person.Height = row.NeedInt(3);
        person.HeadInfo = NeedItem(GetHeadInfo(row.NeedInt(4)), row, 4);
    });
}

void AvatarCatalogue::ReadThings() {
    ReadTable<GlassesInfo>("glassesConfig", false, ReadItemName);
    ReadTable<GloveInfo>("gloveConfig", false, ReadItemName);
    ReadTable<ShoeInfo>("shoeConfig", true, [](ShoeInfo& shoe, const TableRow& row) {
        shoe.Name = row.Text(1);
        shoe.HighHeel = row.NeedBool(2);
        shoe.UV2 = row.NeedBool(3);
    });
    ReadTable<SleeveInfo>("sleeveConfig", true, [](SleeveInfo& sleeve, const TableRow& row) {
        sleeve.Name = row.Text(1);
        sleeve.SleevType =
            static_cast<SleeveType>(AvatarIds::NoSleeve + PlaceAmong(sleeveNames, sleeve.Name, row, 1));
    });
    ReadTable<BallInfo>("ballConfig", true, [](BallInfo& ball, const TableRow& row) {
        ball.TrailStartColor = HexCell(row, 1, true);
        ball.TrailEndColor = HexCell(row, 2, true);
    });
    ReadTable<BallTrailInfo>("ballTrailConfig", true, [](BallTrailInfo& trail, const TableRow& row) {
        trail.TrailStartColor = HexCell(row, 1, true);
        trail.TrailEndColor = HexCell(row, 2, true);
        trail.EnableTrailRendererType = static_cast<BallTrailInfo::EnableTrailRenderer>(row.NeedInt(3));
    });
    ReadTable<BodyVFXInfo>("bodyVFXConfig", true, [](BodyVFXInfo& effect, const TableRow& row) {
        effect.EffectId = static_cast<EffectID>(PlaceAmong(bodyEffectNames, row.Text(1), row, 1));
    });
    ReadTable<Cele_Glove>("celebrate/celeGloveConfig", true, ReadItemName);
    ReadTable<Cele_Hat>("celebrate/celeHatConfig", true, ReadItemName);
    ReadTable<Cele_Jacket>("celebrate/celeJacketConfig", true, ReadItemName);
    ReadTable<Cele_Mask>("celebrate/celeMaskConfig", true, ReadItemName);
    ReadTable<Cele_Motion>("celebrate/celeMotionConfig", true, ReadItemName);
}

// The records are read into a separate catalogue, so an error thrown on the way leaves those in
// use untouched. The assignment at the end frees the earlier records, and pointers to them must
// not be kept past it.
void AvatarCatalogue::Load() {
    AvatarCatalogue read;
    read.ReadPeople();
    read.ReadThings();
    std::vector<rt::Color> beardColors;
    for (const TableRow row : TableFile("heroAvatar/beardColorConfig.csv"))
        beardColors.push_back(HexCell(row, 1, false));
    TeamAvatarHelper::InitHairColor(Common::Util::ReadCsv("heroAvatar/hairColorConfig.csv", true));
    TeamAvatarHelper::InitHairSpecColor(Common::Util::ReadCsv("heroAvatar/hairSpecColorConfig.csv", true));
    BeardInfo::BeardColors() = std::move(beardColors);
    *this = std::move(read);
}

const BaseInfo* AvatarCatalogue::GetInfoById(int id) const {
    const auto found = std::ranges::find(allInfos, id, &BaseInfo::Id);
    return found == allInfos.end() ? nullptr : found->get();
}

const AvatarCatalogue::List<BaseInfo>& AvatarCatalogue::GetAllInfoByType(Srv::AvatarParts part) const {
    // The result is a reference, so an impossible part such as -1 or 35 needs a real, empty list
    // to point at.
    return avatarIDs[part >= 0 && part < PartCount ? part : Srv::haircolor_index];   // that one has no items
}

AvatarCatalogue::List<HeadInfo> AvatarCatalogue::GetHeadInfoBySkin(SkinType skin) const {
    List<HeadInfo> heads = All<HeadInfo>();
    std::erase_if(heads, [skin](const HeadInfo* head) { return head->SkinInfo->SkinType != skin; });
    return heads;
}

AvatarCatalogue::List<FaceInfo> AvatarCatalogue::GetAllFaceInfoBySkinType(SkinType skin) const {
    List<FaceInfo> faces = All<FaceInfo>();
    std::erase_if(faces, [skin](const FaceInfo* face) { return face->BelongedSkin != skin; });
    return faces;
}

const FaceInfo& AvatarCatalogue::GetDefaultFaceByHead(int headId) const {
    // An unknown head falls back to the first in the table. The list of faces cannot be empty
    // after loading, since ReadPeople refuses heads whose skin has none.
    return *GetAllFaceInfoBySkinType(ByIdOrFirst<HeadInfo>(headId).SkinInfo->SkinType).front();
}

AvatarCatalogue::List<HeroSkinInfo> AvatarCatalogue::GetAllHeroSkinInfoByFace(int faceId) const {
    List<HeroSkinInfo> people = All<HeroSkinInfo>();
    std::erase_if(people, [faceId](const HeroSkinInfo* person) { return person->FaceInfo->Id != faceId; });
    return people;
}

std::array<HeightInfo, 3> AvatarCatalogue::GetAllHeightInfo() {
    return {{{HeightType::Normal, 1.8f}, {HeightType::Short, 1.7f}, {HeightType::Tall, 1.9f}}};
}

std::shared_ptr<rt::Sprite> AvatarCatalogue::GetSpriteById(int id) const {
    if (id < 0) {
        rt::Log::Error(" avatar get sprite id<0,id is:{0}", id);
        return nullptr;
    }
    const auto atlas = Common::ResourcesManager::Instance().GetSpriteAtlas(IconAtlas, false);
    if (!atlas) return nullptr;
    std::string name = rt::ToText(id);
    // Small numbers are indexes of hair colours, not ids. With 20 colours, 0 to 19 end here; item
    // ids start in the thousands and go on.
    if (id < TeamAvatarHelper::HairColorCount()) return atlas->Find(name);
    if (!GetInfoById(id)) {
        rt::Log::Error("GetSpriteById  get info is null,id is:{0}", id);
        return nullptr;
    }
    // A picture ending in "_vip" comes first, but a missing one is no error: the code goes on to
    // the ordinary choice.
    if (LocalIntSave::GetInt(Srv::subscription) == 1 &&
        std::ranges::count(TourChestManager::Instance().VIPAvatars, id) > 0)
        if (auto gilded = atlas->Find(name + "_vip")) return gilded;
    // The "_new" picture wins over the shared "8001_1", so under this plan NoGlasses shows
    // "22001_new" when the atlas has it.
    if (PZ::ABTest::LockerPlan() == 3 && atlas->Find(name + "_new"))
        name += "_new";
    else if (id == AvatarIds::NoGlasses || id == AvatarIds::NoGlove)
        name = "8001_1";
    return atlas->Find(name);
}
