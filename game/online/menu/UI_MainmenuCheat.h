#pragma once

#include <string>

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

namespace rt {
class TextField;
}

/// The developer's strip on the main menu: the match that the start button leads into, and the end of the
/// save.
class UI_MainmenuCheat : public rt::Component {
public:
    static void Describe(rt::Fields<UI_MainmenuCheat>& saved);

    /// As typed.
    std::string SelectLevel() const;

private:
    void Start() override;

    rt::Ref<rt::Object> selectSceneUI;
    rt::Ref<rt::TextField> selectScenes;
    rt::Ref<rt::UiText> totalScenes;
    rt::Ref<rt::Button> clearSaveButton;
};
