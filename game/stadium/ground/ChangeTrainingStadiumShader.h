#pragma once

#include <memory>

#include "runtime/draw/Renderer.h"

/// While it exists, the pitch of the training ground has another material. For the choice of the hero, and
/// only under the flag `SelectRoleShadow`.
class ChangeTrainingStadiumShader : public rt::Component {
public:
    static void Describe(rt::Fields<ChangeTrainingStadiumShader>& saved);

private:
    void Start() override;
    void Destroyed() override;

    std::shared_ptr<rt::Material> _materialWithShadow, _oldFieldMaterial;
    rt::Ref<rt::MeshRenderer> _fieldRender;
};
