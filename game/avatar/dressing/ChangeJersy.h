#pragma once

#include "runtime/draw/Renderer.h"

/// Lets a loose shirt, held up in a cutscene, wear the texture of a dressed model and follow the hero's name.
/// For the name its object needs an `AppearanceData`.
class ChangeJersy : public rt::Component {   // sic
public:
    static void Describe(rt::Fields<ChangeJersy>& saved);

    void ChangeShirt();
    void DisableShirt();
    void SetShirtTexture(std::shared_ptr<const rt::Texture> texture);

    rt::Ref<rt::Renderer> copyRender;
    rt::Ref<rt::Object> _mesh_shirt;

private:
    void Created() override;
    void Destroyed() override;
    void OnHeroNameChanged(const std::string& name);
    std::shared_ptr<const rt::Texture> CopiedTexture() const;
    static rt::Routine WaitForTexture(rt::Ref<ChangeJersy> self);
};
