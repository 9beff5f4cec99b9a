#pragma once

#include <array>
#include <memory>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Material;
class MeshRenderer;
class Texture;
}   // namespace rt

/// Dresses a ground for the coming match: day, night or cloud, the grass, the weather, the club's ink.
/// Every ground's scene carries one. Whoever chooses the ground sets the wishes below, loads the scene and
/// then calls `Switch`.
class StadiumStatus : public rt::Component {
public:
    /// `Cloudy` is also the look of rain and snow by day. Nothing asks for `Snow`.
    enum Status { None, Day, Night, Cloudy, Snow, Count };
    using Pictures = std::vector<std::shared_ptr<rt::Texture>>;

    static void Describe(rt::Fields<StadiumStatus>& saved);

    /// Of the ground that is shown.
    static StadiumStatus* Instance();

    /// The wanted `Status`. It goes back to `None` with its ground, unless the next one's is already chosen.
    static int TargetStatus();
    static void SetTargetStatus(int status);
    /// 0 the ground's own grass, 1 to 3 dry, 4 wet, 5 under snow. Outlasts the ground.
    static int GrassIndex();
    static void SetGrassIndex(int index);

    /// Gives a material of the pitch the tints and the tuft tiling of a shared grass, 1 to 5.
    static void ApplyGrass(rt::Material& material, int grassIndex);

    void Switch();
    /// The first child of the day's root: on for the walk-in, off from the kick-off.
    void ShowDayLight(bool show);
    /// A ground has one light map; it and its directions become values of the scene.
    static void SwitchLightMap(const Pictures& lights, const Pictures& dirs);

private:
    using Renderers = std::vector<rt::Ref<rt::MeshRenderer>>;
    using Materials = std::vector<std::shared_ptr<rt::Material>>;   // day, night, cloud

    void Enabled() override;
    void Disabled() override;

    // `look`: 0 day, 1 night, 2 cloud.
    void SwitchField(int look);
    void SwitchEnvironment(int look);
    void SwitchGroundInks(int look);
    void TintStands();
    void InkRain(int look);
    void SwitchMaterials(int look);

    rt::Ref<rt::MeshRenderer> field, sky;
    Renderers goals;
    std::array<rt::Color, 9> fieldColors;         // for each look: pitch, light, rim
    std::array<rt::Color, 9> environmentColors;   // for each look: shadow, ambient, fog
    std::array<rt::Color, 3> groundInks;          // for each look: what shadows fall on
    std::array<rt::Color, 3> goalInks;            // where Chalk would vanish
    rt::Ref<rt::Object> dayRoot, nightRoot, rainRoot;
    Pictures lightsDay, lightsNight, lightsRain;
    Pictures dirsDay, dirsNight, dirsRain;
    Renderers customColorWalls, customColorCrowdStands, customColorStairs, customColorChairs;
    Renderers objects0, objects1, objects2, objects3;
    Materials mats0, mats1, mats2, mats3;
    rt::Ref<rt::Object> climate;

    int shownChoice = 0;   // which choice of a status this ground stands for
};
