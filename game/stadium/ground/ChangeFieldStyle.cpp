/*
 * Dresses the materials of a pitch to suit the current grass index. The index chooses the file
 * paths of a mowing pattern and a tufts picture, and Apply loads both and sets them on each
 * material of the renderer. The last index applied is remembered, so that showing the same ground
 * again costs little.
 */
#include "game/stadium/ground/ChangeFieldStyle.h"

#include <algorithm>
#include <string>

#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/StadiumPicture.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/draw/Renderer.h"

static std::string PatternPath(int grassIndex) {
    if (grassIndex < 1) return "Assets/Models/stadium_field/pattern_1.png";
    if (grassIndex == 1) return "Assets/Models/stadium_field/pitch_new/grass_pattern_3.png";
    if (grassIndex == 4) return "Assets/Models/stadium_field/pitch_new/grass_pattern_rain.png";
    if (grassIndex == 5) return "Assets/Models/stadium_field/pitch_new/grass_pattern_snow.png";
    // Reached by 2, 3 and whatever lies above 5.
    return "Assets/Models/stadium_field/pitch_new/grass_pattern_4.png";
}

static std::string TuftsPath(int grassIndex, const std::string& ownDetail) {
    // Below 1 the ground's own tufts file is used, which is why the stadium's entry must name one.
    if (grassIndex < 1) return "Assets/Models/stadium/" + ownDetail;
    if (grassIndex == 5) return "Assets/Models/stadium_field/pitch_new/grass_detail2_snow.png";
    return "Assets/Models/stadium_field/pitch_new/grass_detail2_b.png";
}

void ChangeFieldStyle::Apply() {
    const PZ::GameData::Stadium& stadium = CurrentStadium();
    const bool isTraining = std::ranges::count(PZ::GameData::TrainingStadiums, stadium.name) > 0;
    auto* renderer = Get<rt::MeshRenderer>();
    const int wanted = StadiumStatus::GrassIndex();
    // The index is stored after these checks, so a call that finds no renderer does not count as
    // applied. On the first call the optional is empty and equals no index.
    if (stadium.tufts.empty() || !renderer || grassIndex == wanted) return;
    grassIndex = wanted;

    const auto pattern = StadiumPicture(PatternPath(wanted));
    const auto tufts = StadiumPicture(TuftsPath(wanted, std::string(stadium.tufts)));
    const float repeats = wanted < 1 ? 1 : 6;
    for (int place = 0; place < std::ssize(renderer->materials); ++place) {
        rt::Material& material = renderer->OwnMaterial(place);
        material.values.SetTexture("_MainTex", pattern);
        material.values.SetTiling("_MainTex", {repeats, repeats});
        material.values.SetTexture("_Detail", tufts);
        // Dirt goes on the third material alone.
        if (place == 2 && (stadium.name == "s1" || isTraining) && PZ::ABTest::FieldDirt())
            material.values.SetTexture("_Dirt", StadiumPicture("Assets/Models/stadium2/field_dirt.png"));
        if (isTraining) StadiumStatus::ApplyGrass(material, 2);
    }
}
