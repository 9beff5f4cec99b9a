#pragma once

#include "runtime/ui/Controls.h"

class StringID;
namespace Srv {
class ChatText;
}

/// Somebody whom the leader has removed asks to come back: a row of the chat.
class UI_GuildAsks : public rt::Component {
public:
    static void Describe(rt::Fields<UI_GuildAsks>& saved);

    void RefreshUI(const Srv::ChatText& news);

private:
    void Created() override;
    void LetIn();

    rt::Ref<StringID> words;
    rt::Ref<rt::Button> letInBtn;
    int playerId = -1;
};
