/*
 * Keeps one record per item and offers it by id, by name or in a list. `allInfos` owns the
 * records, while `avatarIDs` points to them by part, in table order. Look-ups by name and the item
 * lists use the latter, so celebration items, which are absent from it, can be had only by id. The
 * templates do the work, and the named getters mostly just fix the type. Load must have run before
 * First, ByIdOrFirst or GetDefaultFaceByHead is used.
 */
#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "game/avatar/catalogue/AvatarItems.h"
#include "game/avatar/catalogue/HeightInfo.h"

namespace rt {
class Sprite;
}

/// Everything that a hero can wear, from the tables in "heroAvatar/". Look-ups give none for what is missing.
/// A record stays where it is until the next `Load`.
class AvatarCatalogue {
public:
    // One more than the highest part that has an item type, 34 for HeroSkinInfo. It sizes
    // `avatarIDs`, which ReadTable indexes by part, so an item type with a higher part needs a
    // higher count.
    static constexpr int PartCount = 35;
    static constexpr const char* IconAtlas = "LockRoom";
    template <class Item>
    using List = std::vector<const Item*>;

    /// Throws `rt::DataError` with file and row; the catalogue is as before then.
    void Load();

    const BaseInfo* GetInfoById(int id) const;
    const SkinInfo* GetSkinInfo(int id) const { return ById<SkinInfo>(id); }
    const HeadInfo* GetHeadInfo(int id) const { return ById<HeadInfo>(id); }
    const HairInfo* GetHairInfo(int id) const { return ById<HairInfo>(id); }
    const BeardInfo* GetBeardInfo(int id) const { return ById<BeardInfo>(id); }
    const FaceInfo* GetFaceInfo(int id) const { return ById<FaceInfo>(id); }
    const GlassesInfo* GetGlassesInfo(int id) const { return ById<GlassesInfo>(id); }
    const GloveInfo* GetGloveInfo(int id) const { return ById<GloveInfo>(id); }
    const ShoeInfo* GetShoeInfo(int id) const { return ById<ShoeInfo>(id); }
    const BallInfo* GetBallInfo(int id) const { return ById<BallInfo>(id); }
    const BallTrailInfo* GetBallTrailInfo(int id) const { return ById<BallTrailInfo>(id); }
    const BodyVFXInfo* GetBodyVFXInfo(int id) const { return ById<BodyVFXInfo>(id); }
    const HeroSkinInfo* GetHeroSkinInfo(int id) const { return ById<HeroSkinInfo>(id); }

    const SkinInfo* GetSkinInfoByName(std::string_view name) const { return ByName<SkinInfo>(name); }
    const HairInfo* GetHairByName(std::string_view name) const { return ByName<HairInfo>(name); }
    const BeardInfo* GetBeardInfoByName(std::string_view name) const { return ByName<BeardInfo>(name); }
    const FaceInfo* GetFaceInfoByName(std::string_view name) const { return ByName<FaceInfo>(name); }
    const GlassesInfo* GetGlassesInfoByName(std::string_view name) const { return ByName<GlassesInfo>(name); }
    const GloveInfo* GetGloveInfoByName(std::string_view name) const { return ByName<GloveInfo>(name); }
    const ShoeInfo* GetShoeInfoByName(std::string_view name) const { return ByName<ShoeInfo>(name); }

    // In the order of their tables

    /// Empty for the parts of celebrations and for a part that does not exist.
    const List<BaseInfo>& GetAllInfoByType(Srv::AvatarParts part) const;
    template <class Item>
    List<Item> All() const {
        List<Item> items;
        // The static cast holds because ReadTable puts only records of type Item into the list of
        // Item's part; two item types must therefore not share a part number.
        for (const BaseInfo* item : GetAllInfoByType(Item::part))
            items.push_back(static_cast<const Item*>(item));
        return items;
    }
    List<SkinInfo> GetAllSkinInfo() const { return All<SkinInfo>(); }
    List<HeadInfo> GetAllHeadInfo() const { return All<HeadInfo>(); }
    List<HairInfo> GetAllHairInfo() const { return All<HairInfo>(); }
    List<BeardInfo> GetAllBeardInfo() const { return All<BeardInfo>(); }
    List<GlassesInfo> GetAllGlasses() const { return All<GlassesInfo>(); }
    List<GloveInfo> GetAllGlove() const { return All<GloveInfo>(); }
    List<ShoeInfo> GetAllShoeInfo() const { return All<ShoeInfo>(); }
    List<SleeveInfo> getAllSleeveInfo() const { return All<SleeveInfo>(); }
    List<BallInfo> getAllBallInfo() const { return All<BallInfo>(); }
    List<BallTrailInfo> getAllBallTrailInfo() const { return All<BallTrailInfo>(); }
    List<BodyVFXInfo> getAllBodyVFXInfo() const { return All<BodyVFXInfo>(); }
    List<HeroSkinInfo> GetAllHeroSkinInfo() const { return All<HeroSkinInfo>(); }
    static std::array<SleeveType, 3> GetAllSleeveType() {
        return {SleeveType::NoneSleeve, SleeveType::ShowSleeve, SleeveType::ShowLongSleeve};
    }
    /// No table is empty. Throws before `Load`.
    template <class Item>
    const Item& First() const {
        // `at` throws for the celebration types even after Load, as their lists stay empty.
        return static_cast<const Item&>(*GetAllInfoByType(Item::part).at(0));
    }
    // Falls back to the first item also when the id exists but belongs to another part.
    template <class Item>
    const Item& ByIdOrFirst(int id) const {
        const Item* item = ById<Item>(id);
        return item ? *item : First<Item>();
    }
    List<HeadInfo> GetHeadInfoBySkin(SkinType skin) const;
    List<FaceInfo> GetAllFaceInfoBySkinType(SkinType skin) const;
    /// Every head's skin has one.
    const FaceInfo& GetDefaultFaceByHead(int headId) const;
    List<HeroSkinInfo> GetAllHeroSkinInfoByFace(int faceId) const;
    static std::array<HeightInfo, 3> GetAllHeightInfo();

    /// The icon of an item, or of a hair colour by its index.
    std::shared_ptr<rt::Sprite> GetSpriteById(int id) const;

private:
    template <class Item>
    const Item* ById(int id) const {
        // Yields null both for an unknown id and for a record of another type, so
        // GetSkinInfo(3047) is null even if there is a hair 3047.
        return dynamic_cast<const Item*>(GetInfoById(id));
    }
    template <class Item>
    const Item* ByName(std::string_view name) const {
        // Of several items with the same name, the first in the table wins.
        for (const BaseInfo* item : GetAllInfoByType(Item::part))
            if (item->Name == name) return static_cast<const Item*>(item);
        return nullptr;
    }
    // The body is in the source file, so the template can be instantiated only there.
    template <class Item, class Reader>
    void ReadTable(std::string_view name, bool beginsWithKey, Reader read);
    void ReadPeople();
    void ReadThings();

    // Each record has its own allocation, which keeps the pointers in `avatarIDs` and those
    // between records valid while this vector grows or the catalogue is moved.
    std::vector<std::unique_ptr<BaseInfo>> allInfos;
    std::array<List<BaseInfo>, PartCount> avatarIDs;
};
