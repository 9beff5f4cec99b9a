#pragma once

#include <string>
#include <vector>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "game/level/effects/EffectID.h"

namespace Srv {
enum AvatarParts : int;
}

/// The names are also those of the skins and of their pictures.
enum class SkinType { skin_southeuropean, skin_northeuropean, skin_metis, skin_asian, skin_african, count };

/// One thing of the catalogue. `AvatarManager` owns them all; they never change.
struct BaseInfo {
    virtual ~BaseInfo() = default;
    virtual Srv::AvatarParts GetAvatarType() const = 0;
    /// An id is part x 1000 + n.
    static int GetTypeById(int id) { return id / 1000; }

    int Id = 0;
    std::string Name;   // of its mesh or picture
};

/// An item of the part with this number in `Srv::AvatarParts`.
template <int Part>
struct ItemOfPart : BaseInfo {
    static constexpr auto part = static_cast<Srv::AvatarParts>(Part);
    Srv::AvatarParts GetAvatarType() const override { return part; }
    static bool Valid(int id) { return id >= Key && id < Key + 1000; }

    static inline int Key = 0;   // the id in the first row of its table
};

struct SkinInfo : ItemOfPart<1> {
    ::SkinType SkinType{};
};

struct HeadInfo : ItemOfPart<2> {
    const ::SkinInfo* SkinInfo = nullptr;
    HeadMeshParam HeadMeshPara;
};

/// With the colours and highlights that it may be worn in, as indexes into their tables.
struct HairInfo : ItemOfPart<3> {
    const std::vector<int>& GetHairColors(bool female) const {
        return female ? FemaleHairColors : MaleHairColors;
    }
    const std::vector<int>& GetHairSpecColors(bool female) const {
        return female ? FemaleSpecHairColors : MaleSpecHairColors;
    }
    int RandomHairColorIndex(bool female) const;
    int RandomHairSpecColorIndex(bool female) const;

    std::vector<int> MaleHairColors, MaleSpecHairColors, FemaleHairColors, FemaleSpecHairColors;
    bool IsHeadwear = false;   // keeps its own material and colours
};

struct BeardInfo : ItemOfPart<4> {
    /// Indexes beyond the table take its nearest end.
    static rt::Color ColorAt(int index);
    static std::vector<rt::Color>& BeardColors();

    // Its first colours. The second and third are for further parts of a mesh.
    rt::Color BeardColor() const { return ColorAt(FirstOf(BeardColorIndexes)); }
    rt::Color BeardColor1() const { return ColorAt(FirstOf(BeardColorIndexes1)); }
    rt::Color BeardColor2() const { return ColorAt(FirstOf(BeardColorIndexes2)); }
    /// Of one of its three lists; an empty one counts as the first.
    int FirstOf(const std::vector<int>& indexes) const;

    bool Available = false;   // may be drawn as "any beard"
    std::vector<int> BeardColorIndexes, BeardColorIndexes1, BeardColorIndexes2;
};

struct FaceInfo : ItemOfPart<6> {
    bool IsFemale() const { return Name.find("female") != std::string::npos; }

    SkinType BelongedSkin{};
};

struct GloveInfo : ItemOfPart<8> {};

struct ShoeInfo : ItemOfPart<10> {
    bool HighHeel = false;
    bool UV2 = false;
};

struct SleeveInfo : ItemOfPart<14> {
    SleeveType SleevType = SleeveType::NoneSleeve;   // sic
};

struct Cele_Motion : ItemOfPart<16> {};
struct Cele_Mask : ItemOfPart<17> {};
struct Cele_Jacket : ItemOfPart<18> {};
struct Cele_Hat : ItemOfPart<19> {};
struct Cele_Glove : ItemOfPart<20> {};

struct BallInfo : ItemOfPart<21> {
    rt::Color TrailStartColor, TrailEndColor;
};

struct GlassesInfo : ItemOfPart<22> {};

struct BallTrailInfo : ItemOfPart<23> {
    enum class EnableTrailRenderer { EnableAll, EnableExtra, DisableAll };

    rt::Color TrailStartColor, TrailEndColor;
    EnableTrailRenderer EnableTrailRendererType = EnableTrailRenderer::EnableAll;
};

struct BodyVFXInfo : ItemOfPart<24> {
    EffectID EffectId = EffectID::None;
};

/// A whole person: worn, it sets face, build, height and head together.
struct HeroSkinInfo : ItemOfPart<34> {
    const ::FaceInfo* FaceInfo = nullptr;
    ::BodyType BodyType = ::BodyType::Normal;
    int Height = 180;   // cm
    const ::HeadInfo* HeadInfo = nullptr;
};

/// The items that stand for "nothing", or with which everybody starts; and those that get in each other's
/// way.
namespace AvatarIds {
constexpr int NoBeard = 4001, NoGlove = 8001, NoSleeve = 14001, PlainBall = 21001, NoGlasses = 22001,
              PlainTrail = 23001, NoBodyEffect = 24001;
constexpr int PumpkinHead = 3098, SkiCap = 3112, Mask = 22024;
}   // namespace AvatarIds
