/*
 * Goes through the scenes and switches the cameras of those whose path contains the saved
 * fragment. Only root objects named exactly "Main Camera" are touched; one nested deeper stays as
 * it is.
 */
#include "game/match/cameras/DisableSceneCamera.h"

#include "runtime/scene/Scene.h"

void DisableSceneCamera::Describe(rt::Fields<DisableSceneCamera>& saved) {
    saved("_scenePath", &DisableSceneCamera::_scenePath);
    saved.Method("ActiveCamera", &DisableSceneCamera::ActiveCamera);
}

void DisableSceneCamera::ActiveCamera(bool active) {
    for (int place = 0; place < rt::Scenes::Count(); ++place) {
        const rt::Scene& scene = *rt::Scenes::At(place);
        if (scene.Path().find(_scenePath) == std::string::npos) continue;
        for (rt::Object* root : scene.Roots())
            if (root->Name() == "Main Camera") root->SetActive(active);
    }
}
