#pragma once

#include <optional>
#include <string>

#include "game/foundation/windows/WindowBase.h"

namespace rt {
class TextField;
class UiGraphic;
class UiText;
}   // namespace rt
class StringID;

/// Asks for the hero's name and stores it when it is confirmed. Open it with a bool: true for the hero of the
/// champion road. Then call `Setup`.
class Win_EnterName : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_EnterName>& saved);

    void OnOpen(const std::any& parameter) override;
    /// Without `initial` a name is proposed. Without `withclose` the only way out is a name.
    void Setup(const std::optional<std::string>& initial, bool withclose);
    /// For a scene that must stay in sight.
    void MoveToBottomAndDisableBg();

    void OnNameInputed(const std::string& text);   // sic
    void OnConfirm();

private:
    void OnCurrentWindowUpdate(float deltaTime) override;
    void Offer(const std::string& name);
    void OfferAnother();

    rt::Ref<rt::Button> randomBtn, confirmBtn, closeBtn;
    rt::Ref<rt::TextField> nameInput;
    rt::Ref<rt::UiText> displayText;   // the input as it is read: Arabic letters joined
    rt::Ref<rt::UiGraphic> line;
    rt::Ref<StringID> label;   // also says why a name is refused
    bool instance = false;
};
