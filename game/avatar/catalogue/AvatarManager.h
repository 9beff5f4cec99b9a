#pragma once

#include <span>

#include "game/avatar/catalogue/AvatarCatalogue.h"
#include "game/avatar/catalogue/AvatarSave.h"
#include "game/foundation/Singleton.h"

/// The catalogue, and what the two heroes own and wear of it. `instance`: the hero of the champion road.
///
/// Owned ids live in the save, and here by part; only this class keeps the two in step. Some reads repair
/// what they find, and write that to the save.
class AvatarManager : public Common::Singleton<AvatarManager>, public AvatarCatalogue {
public:
    using SleeveType = ::SleeveType;
    using HeightType = ::HeightType;

    /// Reads the catalogue and repairs both looks. A sound save stays untouched.
    void Init();

    // Owning

    /// What `AddUnlockedItem` gives in place of an id.
    static constexpr int NothingLeft = -1, AllOwned = -2, NotUnlockable = -3;
    /// The parts that must be owned to be worn, in the order in which they stand in for each other.
    static std::span<const Srv::AvatarParts> NeedUnlockTypes();
    static bool IsNeedUnLockItem(Srv::AvatarParts part);

    bool IsItemUnLocked(int id, bool instance) const { return AvatarSave::IsUnlocked(id, instance); }
    /// Gives the id that is now owned: **another one, by chance, when this one is owned already.** An id that
    /// names no item stands for any of its part.
    int AddUnlockedItem(int id, bool instance, bool onTop);
    /// The same for something that the career's hero has won: the locker room shows it as new.
    int AddNewItem(int id, bool onTop);
    static constexpr const char* AnyNewMark = "new_avatar_collected";   // in `rt::Settings`
    static std::string NewMark(int id) { return "new_avatar_collected_" + std::to_string(id); }
    /// Unlocks one of the part by chance.
    int TryGetAAvatar(Srv::AvatarParts part, bool instance);
    /// What he may still get: the career's hero never becomes a woman.
    std::vector<int> LockedAvatar(Srv::AvatarParts part, bool instance) const;
    bool IsAllUnlock(Srv::AvatarParts part, bool instance) const;
    bool AvatarAllGet(bool instance) const;
    int UnlockedCount(Srv::AvatarParts part, bool instance) const;
    int AvatarUnlockedCount(bool instance) const;
    void ClearAvatar(int id, bool instance);
    void ClearAllAvatar(bool instance);

    // What the locker room lists. In developer mode everything counts as owned.
    List<BaseInfo> GetUnLockedInfo(Srv::AvatarParts part, bool instance) const;
    /// Items that chests pay in pieces: those begun, and those without any.
    List<BaseInfo> GetJigsawInfo(Srv::AvatarParts part, bool instance) const;
    List<BaseInfo> GetWholeLockedInfo(Srv::AvatarParts part, bool instance) const;
    /// Pieces that make the item whole; 0 for one that is not collected.
    static int PiecesNeeded(int id);
    static int PiecesCollected(int id);

    /// `afterChoosePlayer`: gives a new hero what he starts with instead.
    void UnlockIfNotEnough(int needCount, bool afterChoosePlayer, bool instance);
    void UnlockIfNotEnough(Srv::AvatarParts part, int needCount, bool instance);
    void CheckCurrentAvatarValid(bool instance);
    /// Gives a hero without one the hero skin of his face. That also sets his height, build and head.
    void CheckHeroSkin(bool instance);

    // Wearing

    void SetAvatar(Srv::AvatarParts part, int id, bool instance);
    void SetMyHead(int id, bool instance);
    void SetMyHeroSkin(int id, bool instance);
    void SetMyBodyType(BodyType body, bool instance);
    void SetMySleeveType(SleeveType sleeveType, bool instance);
    void SetMyBeardColors(int first, int second, int third, bool instance);
    /// Those that the worn beard comes in.
    void WearFirstBeardColors(bool instance);
    void SetMyHeight(HeightType heightType, bool instance);
    void SetMyHeight(int centimetres, bool instance);

    // These three repair.
    const HeadInfo& GetMyHeadInfo(bool instance);
    const FaceInfo& GetMyFace(bool instance);
    const HairInfo* GetMyHairInfo(bool instance);

    const SkinInfo& GetMySkinInfo(bool instance) { return *GetMyHeadInfo(instance).SkinInfo; }
    const BeardInfo* GetMyBeard(bool instance) const { return Worn<BeardInfo>(instance); }
    const GlassesInfo* GetMyGlasses(bool instance) const { return Worn<GlassesInfo>(instance); }
    const GloveInfo* GetMyGlove(bool instance) const { return Worn<GloveInfo>(instance); }
    const ShoeInfo* GetMyShoeInfo(bool instance) const { return Worn<ShoeInfo>(instance); }
    std::string GetMyShoe(bool instance) const;
    const BodyVFXInfo* GetMyBodyVFXInfo(bool instance) const { return Worn<BodyVFXInfo>(instance); }
    const HeroSkinInfo* GetMyHeroSkinInfo(bool instance) const { return Worn<HeroSkinInfo>(instance); }
    /// A plain one when none is worn.
    const BallInfo& GetMyBallInfo(bool instance) const;
    const BallTrailInfo& GetMyBallTrailInfo(bool instance) const;

    BodyType GetMyBodyType(bool instance) const;
    SleeveType GetMySleeveType(bool instance) const;
    int GetMyHairColorIndex(bool instance) const;
    int GetMyHairSpecColorIndex(bool instance) const;
    int GetMyBeardColorIndex(bool instance) const;
    int GetMyBeardColor1Index(bool instance) const;
    int GetMyBeardColor2Index(bool instance) const;
    /// Metres; `integer`: centimetres.
    float GetMyHeight(bool instance, bool integer = false) const;

    PlayerAppearancePathInfo GetMyAppearance(bool instance);
    /// Of the collected player as whom the hero plays; none while he is himself.
    static const PlayerAppearancePathInfo* CurrentCollectionPlayerAppearance();
    /// Of any map of parts. What it lacks or names wrongly is the first of its table, so that what a server
    /// or another save tells can always be shown.
    PlayerAppearancePathInfo AppearanceOf(const AvatarMap& look) const;

private:
    template <class Item>
    const Item* Worn(bool instance) const {
        return dynamic_cast<const Item*>(GetInfoById(AvatarSave::GetAvatarID(Item::part, instance)));
    }
    const std::vector<int>& Owned(Srv::AvatarParts part, bool instance) const;
    List<BaseInfo> Obtainable(Srv::AvatarParts part, bool instance) const;
    void Own(const BaseInfo& item, bool onTop, bool instance);
    int UnlockAnyOf(Srv::AvatarParts part, bool instance);
    void LoadUnLockedAvatar(bool instance);
    void GiveStarterItems(bool instance);
    List<BaseInfo> BeingCollected(Srv::AvatarParts part, bool instance, bool isBegun) const;

    std::array<std::vector<int>, PartCount> unlocked, instanceUnlocked;   // without celebrations
};
