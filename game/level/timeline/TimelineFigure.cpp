#include "game/level/timeline/TimelineFigure.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/scene/Template.h"

void TimelineFigure::Describe(rt::Fields<TimelineFigure>& saved) {
    saved("isCoach", &TimelineFigure::isCoach);
    saved("castsShadow", &TimelineFigure::castsShadow);
}

std::shared_ptr<rt::Template> TimelineFigure::Model() {
    return Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/Player/player_timeline");
}

rt::Object& TimelineFigure::Embody(rt::Director& director) {
    rt::Object& placeholder = Owner();
    if (hasBody) return placeholder;
    const auto model = Model();
    if (!model) throw rt::Error("the players' model is missing");

    rt::Object& man = model->Copy(placeholder.Parent());
    man.SetName(placeholder.Name());
    man.SetTag(placeholder.Tag());
    man.SetLayerBelow(placeholder.Layer());
    man.SetSiblingIndex(placeholder.SiblingIndex());
    auto& figure = man.Add<TimelineFigure>();
    figure.isCoach = isCoach;
    figure.castsShadow = castsShadow;
    figure.hasBody = true;
    for (int track = 0; track < director.TrackCount(); ++track)
        if (director.Bound(track) == &placeholder) director.Bind(track, &man);
    placeholder.DestroyNow();
    return man;
}
