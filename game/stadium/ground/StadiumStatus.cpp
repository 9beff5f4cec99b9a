/*
 * Dresses the shown ground from static wishes that outlast it: a target status and a shared grass.
 * Enabling makes the component the current instance and clears the light map; `Switch` then turns
 * the status into a look index from 0 to 2 and hands it to helpers that recolour materials, toggle
 * roots and write values of the whole scene. Those values do not belong to the ground, so
 * disabling resets the snow keyword and the ambient light, but only while no other ground has
 * taken over as instance.
 */
#include "game/stadium/ground/StadiumStatus.h"

#include <algorithm>

#include "game/foundation/Colors.h"
#include "game/level/SceneSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/ground/ChangeFieldStyle.h"
#include "game/stadium/ground/ClimateController.h"
#include "game/ui/Inks.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Renderer.h"

namespace {

// Static, because the status is chosen before the component that reads it is enabled.
struct StadiumWishes {
    rt::Ref<StadiumStatus> instance;
    int targetStatus = StadiumStatus::None;
    int choices = 0;   // how often a status was chosen
    int grassIndex = 0;
};
rt::Static<StadiumWishes> wishes;

// Also the number of rows in both tables below: grass n sits in row n - 1, and 0 stands for no
// shared grass.
constexpr int SnowGrass = 5;
constexpr rt::Color SnowByNight{0.78f, 0.83f, 0.99f};   // about what the shader of the grass makes of it

// Pitch, light and rim of each shared grass.
constexpr uint32_t grassNewColors[SnowGrass][3] = {{0xE6E6E6FF, 0x94A65CFF, 0x69923BFF},
                                                   {0xE6E6E6FF, 0x90A664FF, 0x69923AFF},
                                                   {0xE0DFD5FF, 0x89A66CFF, 0x619249FF},
                                                   {0xA6A6A6FF, 0x32A558FF, 0x219254FF},
                                                   {0xBFBFBFFF, 0x6CA67FFF, 0x66927AFF}};
constexpr uint32_t grassColors[SnowGrass][3] = {{0xA1A1A1FF, 0xA6B955FF, 0x5D9221FF},
                                                {0xA1A1A1FF, 0xA6B955FF, 0x5D9221FF},
                                                {0xA1A1A1FF, 0x88AE6EFF, 0x5D9221FF},
                                                {0xA6A6A6FF, 0x32A558FF, 0x219254FF},
                                                {0xBFBFBFFF, 0x6CA67FFF, 0x66927AFF}};
// In the order of the table columns above and of each triple in `fieldColors`; the three must
// change together.
constexpr const char* fieldColorNames[] = {"_Color", "_LightColor", "_Fresnel_Color"};

void TileTufts(rt::Material& material) {
    const float repeats = PZ::ABTest::StadiumGrassNew() ? 30 : 15;
    material.values.SetTiling("_Detail", {repeats, repeats});
}

}   // namespace

void StadiumStatus::Describe(rt::Fields<StadiumStatus>& saved) {
    saved("field", &StadiumStatus::field);
    saved("fieldColors", &StadiumStatus::fieldColors);
    saved("environmentColors", &StadiumStatus::environmentColors);
    saved("groundInks", &StadiumStatus::groundInks);
    saved("sky", &StadiumStatus::sky);
    saved("goals", &StadiumStatus::goals);
    saved("goalInks", &StadiumStatus::goalInks);
    saved("dayRoot", &StadiumStatus::dayRoot);
    saved("nightRoot", &StadiumStatus::nightRoot);
    saved("rainRoot", &StadiumStatus::rainRoot);
    saved("lightsDay", &StadiumStatus::lightsDay);
    saved("lightsNight", &StadiumStatus::lightsNight);
    saved("lightsRain", &StadiumStatus::lightsRain);
    saved("dirsDay", &StadiumStatus::dirsDay);
    saved("dirsNight", &StadiumStatus::dirsNight);
    saved("dirsRain", &StadiumStatus::dirsRain);
    saved("customColorWalls", &StadiumStatus::customColorWalls);
    saved("customColorCrowdStands", &StadiumStatus::customColorCrowdStands);
    saved("customColorStairs", &StadiumStatus::customColorStairs);
    saved("customColorChairs", &StadiumStatus::customColorChairs);
    saved("objects0", &StadiumStatus::objects0);
    saved("objects1", &StadiumStatus::objects1);
    saved("objects2", &StadiumStatus::objects2);
    saved("objects3", &StadiumStatus::objects3);
    saved("mats0", &StadiumStatus::mats0);
    saved("mats1", &StadiumStatus::mats1);
    saved("mats2", &StadiumStatus::mats2);
    saved("mats3", &StadiumStatus::mats3);
    saved("climate", &StadiumStatus::climate);
}

StadiumStatus* StadiumStatus::Instance() {
    return wishes->instance.Get();
}

int StadiumStatus::TargetStatus() {
    return wishes->targetStatus;
}

// Clamping turns `Snow` (4) into `Cloudy` (3), which keeps the look within the arrays of three.
// The count rises even if the status stays the same, so choosing Day twice in a row is still seen
// as a new choice.
void StadiumStatus::SetTargetStatus(int status) {
    wishes->targetStatus = std::clamp<int>(status, None, Cloudy);
    ++wishes->choices;
}

int StadiumStatus::GrassIndex() {
    return wishes->grassIndex;
}

void StadiumStatus::SetGrassIndex(int index) {
    wishes->grassIndex = std::clamp(index, 0, SnowGrass);
}

// Taking over the instance makes a previous ground that is still on leave the shared state alone
// when it goes. The light map is emptied so that the last ground's map is not used until `Switch`
// sets this one's.
void StadiumStatus::Enabled() {
    wishes->instance = this;
    shownChoice = wishes->choices;
    SwitchLightMap({}, {});
}

/// The next ground may be chosen, and even shown, before this one goes.
void StadiumStatus::Disabled() {
    if (Instance() != this) return;
    wishes->instance = nullptr;
    // Equal counts mean that nothing was chosen since this ground was dressed. If it stands for
    // choice 7 and the count is now 8, the status belongs to the next ground and must survive. The
    // reset bypasses the setter so that it does not count as a choice.
    if (shownChoice == wishes->choices) wishes->targetStatus = None;
    rt::SetSceneKeyword("SNOW", false);
    rt::SceneLight::Current().ambient = rt::SceneLight().ambient;   // menus show the same figures
}

void StadiumStatus::Switch() {
    // The setter raises the count, so `shownChoice` has to be read after it; otherwise `Disabled`
    // would take this fallback for the next ground's choice and keep it.
    if (TargetStatus() == None) SetTargetStatus(Day);
    shownChoice = wishes->choices;
    // The status is 1 to 3 here, so the look is 0 to 2: Night (2) gives look 1.
    const int status = TargetStatus(), look = status - Day;

    SwitchField(look);
    SwitchEnvironment(look);
    SwitchGroundInks(look);
    if (dayRoot) dayRoot->SetActive(status == Day);
    if (nightRoot) nightRoot->SetActive(status == Night);
    if (rainRoot) rainRoot->SetActive(status == Cloudy);
    if (climate) {
        climate->SetActive(false);   // a ground that stayed on may have had other weather
        climate->SetActive(ClimateController::TargetClimate() != ClimateController::Climate::None);
    }
    if (status == Day)
        SwitchLightMap(lightsDay, dirsDay);
    else if (status == Night)
        SwitchLightMap(lightsNight, dirsNight);
    else
        SwitchLightMap(lightsRain, dirsRain);
    TintStands();
    InkRain(look);
    SwitchMaterials(look);
    // A ground that stayed loaded may still have this child switched off from its last match.
    ShowDayLight(true);
}

// The index must be 1 to 5, as it is lowered by one to find the row: grass 5 reads row 4, while 0
// would read in front of the table. `SwitchField` therefore checks for 0 first.
void StadiumStatus::ApplyGrass(rt::Material& material, int grassIndex) {
    const auto& colors = (PZ::ABTest::StadiumGrassNew() ? grassNewColors : grassColors)[grassIndex - 1];
    for (int part = 0; part < 3; ++part)
        material.values.SetColor(fieldColorNames[part], Common::Util::HexToColor(colors[part]));
    TileTufts(material);
}

// The style goes first, so that the tints land on the materials it leaves behind. A shared grass
// replaces the ground's own tints for all looks; without one, night (look 1) reads `fieldColors`
// 3, 4 and 5.
void StadiumStatus::SwitchField(int look) {
    if (!field) return;
    if (auto* style = field->Get<ChangeFieldStyle>()) style->Apply();   // the ground may have stayed on
    for (int place = 0; place < std::ssize(field->materials); ++place) {
        rt::Material& material = field->OwnMaterial(place);
        if (GrassIndex() >= 1) {
            ApplyGrass(material, GrassIndex());
        } else {
            for (int part = 0; part < 3; ++part)
                material.values.SetColor(fieldColorNames[part], fieldColors[3 * look + part]);
            TileTufts(material);
        }
        material.values.SetColor("_LineColor", Common::Util::HexToColor(0xC7C7C7FF));
    }
}

// Under plans 2 and 3 the scene's light takes its colours from the saved triples, cloud (look 2)
// reading entries 6 to 8, and the `PlayerAmbient` object is switched off. Under other plans that
// object is on and the scene's light is left as it is.
void StadiumStatus::SwitchEnvironment(int look) {
    const int plan = PZ::ABTest::PlayerLightModified();
    const bool lightsScene = plan == 2 || plan == 3;
    if (rt::Object* playerAmbient = Owner().Find("PlayerAmbient")) playerAmbient->SetActive(!lightsScene);
    if (!lightsScene) return;
    rt::SceneLight& light = rt::SceneLight::Current();
    light.shadow = environmentColors[3 * look];
    light.ambient = environmentColors[3 * look + 1];
    light.fog = environmentColors[3 * look + 2];
}

/// Shadows are opaque, so they must know what they lie on. Snow also changes the lines and the ball.
void StadiumStatus::SwitchGroundInks(int look) {
    const bool liesUnderSnow = GrassIndex() == SnowGrass;
    rt::SetSceneKeyword("SNOW", liesUnderSnow);
    // Snow has the same inks by day and under cloud; only look 1 multiplies them by the night
    // tint.
    const auto dimmed = [look](rt::Color ink) { return look == 1 ? ink * SnowByNight : ink; };
    rt::SceneValues().SetColor("grassInk", liesUnderSnow ? dimmed(inks::Chalk.color) : groundInks[look]);
    // Without snow this is the first colour of the look's triple, whichever light plan is running.
    rt::SceneValues().SetColor("shadowInk",
                               liesUnderSnow ? dimmed(inks::Stone.color) : environmentColors[3 * look]);
    for (const auto& goal : goals)
        if (goal) goal->OwnMaterial().values.SetColor("_Color", goalInks[look]);
}

void StadiumStatus::TintStands() {
    // The colours come in the order walls, crowd stands, stairs, chairs, matching `groups` below.
    // A list of another length leaves the stands as they are.
    const std::vector<rt::Color>& colors = SceneSetting::CustomStadiumColors();
    if (colors.size() != 4) return;
    const Renderers* const groups[] = {&customColorWalls, &customColorCrowdStands, &customColorStairs,
                                       &customColorChairs};
    for (size_t group = 0; group < colors.size(); ++group)
        for (const auto& renderer : *groups[group])
            if (renderer) renderer->OwnMaterial().values.SetColor("_Color", colors[group]);
}

/// A darker tint of the sky, or it would look like the ball's trail. By night it has to be lighter than that.
void StadiumStatus::InkRain(int look) {
    auto* controller = climate ? climate->Get<ClimateController>() : nullptr;
    if (!controller || !sky) return;
    // Two blends in a row: the first is 60% sky and 40% `Stone` shade, the second halves that with
    // `Night`. The rain ends up as 30% sky, 20% `Stone` shade and 50% `Night`. By night the sky's
    // colour plays no part.
    const rt::Color cloudy =
        rt::Lerp(sky->materials.front()->values.GetColor("_Color"), inks::Stone.shade, 0.4f);
    controller->InkRain(look == 1 ? rt::Lerp(inks::Night.color, inks::Stone.shade, 0.6f)
                                  : rt::Lerp(cloudy, inks::Night.color, 0.5f));
}

void StadiumStatus::SwitchMaterials(int look) {
    for (const auto& [objects, materials] : {std::pair{&objects0, &mats0}, std::pair{&objects1, &mats1},
                                             std::pair{&objects2, &mats2}, std::pair{&objects3, &mats3}}) {
        // A group with fewer materials than looks keeps what its renderers have: with two
        // materials, cloud (look 2) changes nothing.
        if (look >= std::ssize(*materials)) continue;
        // The whole list is replaced, so these renderers end up with a single material.
        for (const auto& renderer : *objects)
            if (renderer) renderer->materials = {(*materials)[look]};
    }
}

// Only matters to the eye while the day's root is active itself; `Switch` calls it for the other
// looks too.
void StadiumStatus::ShowDayLight(bool show) {
    if (dayRoot && dayRoot->ChildCount() > 0) dayRoot->Child(0).SetActive(show);
}

// Only the first picture of each list is used. An empty list clears the scene's value, which is
// how `Enabled` drops the map of the ground before.
void StadiumStatus::SwitchLightMap(const Pictures& lights, const Pictures& dirs) {
    rt::SceneValues().SetTexture("lightMap", lights.empty() ? nullptr : lights.front());
    rt::SceneValues().SetTexture("lightDirections", dirs.empty() ? nullptr : dirs.front());
}
