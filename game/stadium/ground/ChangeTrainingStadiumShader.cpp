/*
 * Swaps the first material of the training pitch at start and puts the old one back on
 * destruction. The renderer and the old material are kept in between, as the pitch belongs to
 * another object.
 */
#include "game/stadium/ground/ChangeTrainingStadiumShader.h"

#include <utility>

#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/scene/Scene.h"

void ChangeTrainingStadiumShader::Describe(rt::Fields<ChangeTrainingStadiumShader>& saved) {
    saved("_materialWithShadow", &ChangeTrainingStadiumShader::_materialWithShadow);
}

void ChangeTrainingStadiumShader::Start() {
    if (!PZ::ABTest::SelectRoleShadow()) return;
    const rt::Scene* scene = rt::Scenes::Find("Scenes/stadiums/stadium_training");
    if (!scene) scene = rt::Scenes::Find("Scenes/stadiums/city_training");   // the one that ships
    // A missing scene, root or renderer is passed on as null, so that one check below reports them
    // all.
    const rt::Object* field = scene ? scene->FindRoot("field") : nullptr;
    rt::MeshRenderer* renderer = field ? field->Get<rt::MeshRenderer>() : nullptr;
    if (!renderer || renderer->materials.empty()) {
        rt::Log::Error("failed to change field shader for stadium training");
        return;
    }
    _fieldRender = renderer;
    _oldFieldMaterial = std::exchange(renderer->materials.front(), _materialWithShadow);
}

void ChangeTrainingStadiumShader::Destroyed() {
    // Both stay empty if Start returned early, and then there is nothing to restore.
    if (_fieldRender && _oldFieldMaterial) _fieldRender->materials.front() = _oldFieldMaterial;
}
