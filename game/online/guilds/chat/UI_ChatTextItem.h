#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiText.h"

class ProfilePic;
class StringID;
namespace Srv {
class ChatText;
}

/// What a member has written. Its paper is as large as the words need.
class UI_ChatTextItem : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ChatTextItem>& saved);

    /// False, and nothing changes, when the author is not in the guild.
    bool RefreshUI(const Srv::ChatText& text);

private:
    void FitWords();
    void ShowTime(int utcTime);

    rt::Ref<ProfilePic> profilePic;
    rt::Ref<rt::UiText> playerName, chatContent;
    rt::Ref<StringID> time;
    float widestLine = 780;
};
