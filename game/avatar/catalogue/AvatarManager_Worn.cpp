// What the heroes wear.

#include <algorithm>
#include <cmath>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"

// An index outside the table is pulled to its nearest end: with eight colours a stored 12 reads as
// 7, and the -1 of a save without an entry as 0. The size counts as at least 1, so that the upper
// bound never falls below the lower one, which `std::clamp` requires.
static int WornBeardColor(Srv::AvatarParts part, bool instance) {
    const int last = std::max<int>(BeardInfo::BeardColors().size(), 1) - 1;
    return std::clamp(AvatarSave::GetAvatarID(part, instance), 0, last);
}

// For a type with an id and two trail colours; whatever else the item has keeps its default.
template <class Item>
static Item PlainTrailItem(int id) {
    Item plain;
    plain.Id = id;
    plain.TrailStartColor = rt::Color::Hex(0xFFF6E4);
    plain.TrailEndColor = rt::Color::Hex(0xFFF6E4, 0);
    return plain;
}

// Hero skin and head go through their own setters because they change further parts too. The other
// parts are stored as given, without a look at whether the id is known or owned.
void AvatarManager::SetAvatar(Srv::AvatarParts part, int id, bool instance) {
    if (part == Srv::hero_skin) return SetMyHeroSkin(id, instance);
    if (part == Srv::head) return SetMyHead(id, instance);
    AvatarSave::SetAvatar(part, id, instance);
}

// The head has to be stored first: the skin is then derived from the head that the save names, and
// in the other order it would be that of the old head. An id that names no head is replaced on the
// way by `GetMyHeadInfo`, and the skin follows the replacement.
void AvatarManager::SetMyHead(int id, bool instance) {
    AvatarSave::SetAvatar(Srv::head, id, instance);
    AvatarSave::SetAvatar(Srv::skin, GetMySkinInfo(instance).Id, instance);
}

// An unknown id changes nothing, so no half of a person is ever put on. A known one overwrites
// face, build, height, head and, through `SetMyHead`, the skin; hair, beard and clothes stay.
void AvatarManager::SetMyHeroSkin(int id, bool instance) {
    const HeroSkinInfo* person = GetHeroSkinInfo(id);
    if (!person) return;
    AvatarSave::SetAvatar(Srv::hero_skin, id, instance);
    AvatarSave::SetAvatar(Srv::face, person->FaceInfo->Id, instance);
    SetMyBodyType(person->BodyType, instance);
    SetMyHeight(person->Height, instance);
    SetMyHead(person->HeadInfo->Id, instance);
}

void AvatarManager::SetMyBodyType(BodyType body, bool instance) {
    AvatarSave::SetAvatar(Srv::body_type, static_cast<int>(body), instance);
}

void AvatarManager::SetMySleeveType(SleeveType sleeveType, bool instance) {
    AvatarSave::SetAvatar(Srv::sleeve_type, static_cast<int>(sleeveType), instance);
}

// Indexes past the end wrap round: with eight colours 10 is stored as 2. Counting at least one
// colour keeps the remainder from dividing by zero when the table is empty.
void AvatarManager::SetMyBeardColors(int first, int second, int third, bool instance) {
    const int count = std::max<int>(BeardInfo::BeardColors().size(), 1);
    AvatarSave::SetAvatar(Srv::beardcolor_index, first % count, instance);
    AvatarSave::SetAvatar(Srv::beardcolor1_index, second % count, instance);
    AvatarSave::SetAvatar(Srv::beardcolor2_index, third % count, instance);
}

void AvatarManager::WearFirstBeardColors(bool instance) {
    // Without a beard the stored colours stay as they are.
    if (const BeardInfo* beard = GetMyBeard(instance))
        SetMyBeardColors(beard->FirstOf(beard->BeardColorIndexes), beard->FirstOf(beard->BeardColorIndexes1),
                         beard->FirstOf(beard->BeardColorIndexes2), instance);
}

// The table is in metres and the save in centimetres. Rounding matters, since a float product may
// end just below the whole number and a plain cast would then turn 180 into 179. A type that the
// table lacks leaves the height alone.
void AvatarManager::SetMyHeight(HeightType heightType, bool instance) {
    for (const HeightInfo& height : GetAllHeightInfo())
        if (height.HeightType == heightType)
            SetMyHeight(static_cast<int>(std::lround(height.Height * 100)), instance);
}

void AvatarManager::SetMyHeight(int centimetres, bool instance) {
    AvatarSave::SetAvatar(Srv::hero_height, centimetres, instance);
}

// When the stored id names no head, the first owned one takes its place, or the first of the table
// if none is owned. The choice is written back, so the next call finds it at once. Only the head
// is written here, not the stored skin.
const HeadInfo& AvatarManager::GetMyHeadInfo(bool instance) {
    if (const auto* worn = Worn<HeadInfo>(instance)) return *worn;
    const std::vector<int>& owned = Owned(Srv::head, instance);
    const HeadInfo& head = ByIdOrFirst<HeadInfo>(owned.empty() ? 0 : owned.front());
    AvatarSave::SetAvatar(Srv::head, head.Id, instance);
    return head;
}

// A face fits only a head of its own skin type. After a change to a head of another type the
// stored face no longer counts, and the default of that head is stored instead. The head is
// fetched first because it may itself need repair, and the comparison depends on it.
const FaceInfo& AvatarManager::GetMyFace(bool instance) {
    const HeadInfo& head = GetMyHeadInfo(instance);
    const auto* worn = Worn<FaceInfo>(instance);
    if (worn && worn->BelongedSkin == head.SkinInfo->SkinType) return *worn;
    const FaceInfo& face = GetDefaultFaceByHead(head.Id);
    AvatarSave::SetAvatar(Srv::face, face.Id, instance);
    return face;
}

// Only a missing entry is filled, with the first hair owned. A stored id that names no hair stays
// in the save and gives null, as does a hero who owns none, so callers must check the result.
const HairInfo* AvatarManager::GetMyHairInfo(bool instance) {
    const std::vector<int>& owned = Owned(Srv::hair, instance);
    if (AvatarSave::GetAvatarID(Srv::hair, instance) == -1 && !owned.empty())
        AvatarSave::SetAvatar(Srv::hair, owned.front(), instance);
    return Worn<HairInfo>(instance);
}

std::string AvatarManager::GetMyShoe(bool instance) const {
    const ShoeInfo* shoe = GetMyShoeInfo(instance);
    return (shoe ? *shoe : First<ShoeInfo>()).Name;
}

const BallInfo& AvatarManager::GetMyBallInfo(bool instance) const {
    // Static because the caller receives a reference, which must outlive this call. It is built
    // once, on first use, and is the same for both heroes.
    static const auto plain = PlainTrailItem<BallInfo>(AvatarIds::PlainBall);
    const auto* worn = Worn<BallInfo>(instance);
    return worn ? *worn : plain;
}

const BallTrailInfo& AvatarManager::GetMyBallTrailInfo(bool instance) const {
    static const auto plain = PlainTrailItem<BallTrailInfo>(AvatarIds::PlainTrail);
    const auto* worn = Worn<BallTrailInfo>(instance);
    return worn ? *worn : plain;
}

BodyType AvatarManager::GetMyBodyType(bool instance) const {
    return static_cast<BodyType>(AvatarSave::GetAvatarID(Srv::body_type, instance));
}

SleeveType AvatarManager::GetMySleeveType(bool instance) const {
    const int worn = AvatarSave::GetAvatarID(Srv::sleeve_type, instance);
    // `place` is the distance from `NoSleeve`, whichever way the save counts. A stored 2 and a
    // stored `NoSleeve` + 2 both give 2. Whatever lies outside 0 to 2, such as the -1 of an empty
    // save, becomes 0 and so `NoSleeve`.
    const int place =
        worn < AvatarIds::NoSleeve ? worn : worn - AvatarIds::NoSleeve;   // old saves count from 0
    return static_cast<SleeveType>(AvatarIds::NoSleeve + (place >= 0 && place <= 2 ? place : 0));
}

// Hands on the -1 of a save without an entry, where `GetMyHairSpecColorIndex` turns it into 0.
int AvatarManager::GetMyHairColorIndex(bool instance) const {
    return AvatarSave::GetAvatarID(Srv::haircolor_index, instance);
}

int AvatarManager::GetMyHairSpecColorIndex(bool instance) const {
    return std::max(AvatarSave::GetAvatarID(Srv::hairspeccolor_index, instance), 0);
}

int AvatarManager::GetMyBeardColorIndex(bool instance) const {
    return WornBeardColor(Srv::beardcolor_index, instance);
}

int AvatarManager::GetMyBeardColor1Index(bool instance) const {
    return WornBeardColor(Srv::beardcolor1_index, instance);
}

int AvatarManager::GetMyBeardColor2Index(bool instance) const {
    return WornBeardColor(Srv::beardcolor2_index, instance);
}

float AvatarManager::GetMyHeight(bool instance, bool integer) const {
    return static_cast<float>(AvatarSave::GetAvatarID(Srv::hero_height, instance)) / (integer ? 1.f : 100.f);
}

// The first two calls are made for their repairs alone: the face call mends head and face, the
// other the hair. They must come before the map is copied, or the appearance would be built from
// the unrepaired look.
PlayerAppearancePathInfo AvatarManager::GetMyAppearance(bool instance) {
    GetMyFace(instance);
    GetMyHairInfo(instance);
    return AppearanceOf(AvatarSave::GetMyAllAvatar(instance));
}

// An id of 0 means that he plays as himself. The pointer leads into the collections of
// `TourChestManager`, so it holds only as long as they do.
const PlayerAppearancePathInfo* AvatarManager::CurrentCollectionPlayerAppearance() {
    const int id = LocalDataBase::CurrentCollectionPlayer();
    const CollectionConfig* player = id == 0 ? nullptr : TourChestManager::Instance().Collections.Find(id);
    // With another flag the same table holds items, which have no face.
    return player && !player->PathInfo.second.FaceTexturePaths.empty() ? &player->PathInfo.second : nullptr;
}

// Works from the map alone and neither reads nor repairs the save, so it suits the look of
// anybody. The skin comes from the head's record; a separate skin entry in the map is ignored.
PlayerAppearancePathInfo AvatarManager::AppearanceOf(const AvatarMap& look) const {
    using Helper = TeamAvatarHelper;
    // A missing part counts as 0 unless the caller names another value, as the build does: without
    // an entry it is 2, while a stored -1 is clamped to 0.
    const auto of = [&look](Srv::AvatarParts part, int missing = 0) {
        const auto found = look.find(part);
        return found == look.end() ? missing : found->second;
    };
    const HeadInfo& head = ByIdOrFirst<HeadInfo>(of(Srv::head));
    const FaceInfo* face = GetFaceInfo(of(Srv::face));
    const ShoeInfo& shoe = ByIdOrFirst<ShoeInfo>(of(Srv::shoe));
    const auto [hair, darkHair] = Helper::GetHairColorByIndex(of(Srv::haircolor_index));
    PlayerAppearancePathInfo appearance{
        .SkinPath = Helper::GetSkinPathByName(head.SkinInfo->Name),
        .GlassesPath = Helper::GetGlassesPathByName(ByIdOrFirst<GlassesInfo>(of(Srv::glasses)).Name),
        .GlovePath = Helper::GetGlovePathByName(ByIdOrFirst<GloveInfo>(of(Srv::glove)).Name),
        .ShoePath = Helper::GetShoePathByName(shoe.Name),
        .FaceTexturePaths = {Helper::GetFacePathByName((face ? *face : GetDefaultFaceByHead(head.Id)).Name)},
        .HairColor = hair,
        .HairDarkColor = darkHair,
        .HairSpecColor = Helper::GetHairSpecColorByIndex(std::max(of(Srv::hairspeccolor_index), 0)),
        .BeardColor = BeardInfo::ColorAt(of(Srv::beardcolor_index)),
        .BeardColor1 = BeardInfo::ColorAt(of(Srv::beardcolor1_index)),
        .BeardColor2 = BeardInfo::ColorAt(of(Srv::beardcolor2_index)),
        .HairMeshName = ByIdOrFirst<HairInfo>(of(Srv::hair)).Name,
        .BodyType = static_cast<BodyType>(std::clamp(of(Srv::body_type, 2), 0, 2)),
        .HeroHeight = of(Srv::hero_height),
        .HeadMeshInfo = head.HeadMeshPara,
        .HighHeel = shoe.HighHeel,
        .UV2 = shoe.UV2};
    if (const BeardInfo* beard = GetBeardInfo(of(Srv::beard)))
        appearance.FaceTexturePaths.push_back(Helper::GetBeardPathByName(beard->Name));
    return appearance;
}
