#pragma once

#include "game/foundation/Singleton.h"
#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"

struct BallInfo {
    int Id = 0;
    rt::Color TrailStartColor, TrailEndColor;
};

struct BallTrailInfo {
    enum class EnableTrailRenderer { EnableAll, EnableExtra, DisableAll };

    int Id = 0;
    rt::Color TrailStartColor, TrailEndColor;
    EnableTrailRenderer EnableTrailRendererType = EnableTrailRenderer::EnableAll;
};

/// What the hero wears. `instance`: the hero of the champion road. There is one look for each, and no
/// catalogue to change it from.
class AvatarManager : public Common::Singleton<AvatarManager> {
public:
    using SleeveType = ::SleeveType;
    enum class HeightType { Tall, Normal, Short };

    /// Fills the tables of hair colours.
    void Init();

    PlayerAppearancePathInfo GetMyAppearance(bool instance) const;
    float GetMyHeight(bool instance) const { return instance ? 1.74f : 1.8f; }   // m
    int GetMyNumber(bool /*national*/) const { return 9; }
    BodyType GetMyBodyType(bool) const { return BodyType::Normal; }
    SleeveType GetMySleeveType(bool) const { return SleeveType::NoneSleeve; }
    const BallInfo& GetMyBallInfo(bool) const { return ball; }
    const BallTrailInfo& GetMyBallTrailInfo(bool) const { return trail; }

private:
    BallInfo ball{21001, rt::Color::Hex(0xFFF6E4), rt::Color::Hex(0xFFF6E4, 0)};
    BallTrailInfo trail{23001, rt::Color::Hex(0xFFF6E4), rt::Color::Hex(0xFFF6E4, 0)};
};
