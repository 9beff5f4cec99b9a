#include "game/stadium/ground/ChangeFieldStyle.h"

#include <map>
#include <string>

#include "game/level/SceneSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/StadiumPicture.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/draw/Renderer.h"

static std::string PatternPath(int grassIndex) {
    if (grassIndex < 1) return "Assets/Models/stadium_field/pattern_1.png";
    if (grassIndex == 1) return "Assets/Models/stadium_field/pitch_new/grass_pattern_3.png";
    if (grassIndex == 4) return "Assets/Models/stadium_field/pitch_new/grass_pattern_rain.png";
    if (grassIndex == 5) return "Assets/Models/stadium_field/pitch_new/grass_pattern_snow.png";
    return "Assets/Models/stadium_field/pitch_new/grass_pattern_4.png";
}

static std::string TuftsPath(int grassIndex, const std::string& ownDetail) {
    if (grassIndex < 1) return "Assets/Models/stadium/" + ownDetail;
    if (grassIndex == 5) return "Assets/Models/stadium_field/pitch_new/grass_detail2_snow.png";
    return "Assets/Models/stadium_field/pitch_new/grass_detail2_b.png";
}

void ChangeFieldStyle::Apply() {
    static const std::map<std::string, std::string> details = {{"stadium_training", "grass_detail.tga"},
                                                               {"s2", "grass_detail.tga"},
                                                               {"s3", "grass_detail2.png"},
                                                               {"s1", "grass_height_map.png"},
                                                               {"s1_new", "grass_detail2.png"},
                                                               {"worldcup_2026", "grass_detail2.png"}};
    std::string name = SceneSetting::currentStadiumName();
    if (name == "playground" || name == "city_training") name = "stadium_training";
    const auto detail = details.find(name);
    auto* renderer = Get<rt::MeshRenderer>();
    const int wanted = StadiumStatus::GrassIndex();
    if (detail == details.end() || !renderer || grassIndex == wanted) return;
    grassIndex = wanted;

    const bool isTraining = name == "stadium_training";
    const auto pattern = StadiumPicture(PatternPath(wanted));
    const auto tufts = StadiumPicture(TuftsPath(wanted, detail->second));
    const float repeats = wanted < 1 ? 1 : 6;
    for (int place = 0; place < std::ssize(renderer->materials); ++place) {
        rt::Material& material = renderer->OwnMaterial(place);
        material.values.SetTexture("_MainTex", pattern);
        material.values.SetTiling("_MainTex", {repeats, repeats});
        material.values.SetTexture("_Detail", tufts);
        if (place == 2 && (name == "s1" || isTraining) && PZ::ABTest::FieldDirt())
            material.values.SetTexture("_Dirt", StadiumPicture("Assets/Models/stadium2/field_dirt.png"));
        if (isTraining) StadiumStatus::ApplyGrass(material, 2);
    }
}
