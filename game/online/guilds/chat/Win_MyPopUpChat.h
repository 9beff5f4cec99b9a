#pragma once

#include <string>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiText.h"

class ProfilePic;

/// One line for the chat. The return key and the button send it; a touch anywhere else drops it.
class Win_MyPopUpChat : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_MyPopUpChat>& saved);
    void OnOpen(const std::any& parameter) override;
    void ReceiveMessage(const Common::GameMessage& message) override;

private:
    void OnEndEdit(const std::string& text);
    rt::Routine SendInNextFrame(std::string text, bool isSubmitted);

    rt::Ref<ProfilePic> profilePic;
    rt::Ref<rt::UiText> nameText, room;
    rt::Ref<rt::TextField> contentInput;
    rt::Ref<rt::Object> sendBtn;

    bool haveSend = false;
};
