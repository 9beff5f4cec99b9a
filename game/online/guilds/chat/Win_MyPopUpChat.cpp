/*
 * Takes one line of text, shows how many characters are left, and closes after sending or dropping
 * it. `OnOpen` wires the field, the end of editing leads to `OnEndEdit`, and `SendInNextFrame`
 * makes the decision one frame later. `haveSend` lets only the first end of editing through.
 */
#include "game/online/guilds/chat/Win_MyPopUpChat.h"

#include <utility>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/gamedata/GameData.h"
#include "game/net/link/GameConnection.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"

void Win_MyPopUpChat::Describe(rt::Fields<Win_MyPopUpChat>& saved) {
    saved("profilePic", &Win_MyPopUpChat::profilePic);
    saved("nameText", &Win_MyPopUpChat::nameText);
    saved("contentInput", &Win_MyPopUpChat::contentInput);
    saved("room", &Win_MyPopUpChat::room);
    saved("sendBtn", &Win_MyPopUpChat::sendBtn);
}

void Win_MyPopUpChat::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    profilePic->Refresh();
    guilds::ShowName(nameText, PZ::GameData::HeroName());
    contentInput->limit = GuildLimits::LongestChat;
    const auto showRoom = [this](const std::string& text) {
        room->SetText(std::to_string(GuildLimits::LongestChat - static_cast<int>(rt::TextLength(text))));
    };
    // `Changed` reports only edits, so the full room is shown once by hand.
    showRoom("");
    contentInput->Changed.Add({this, showRoom});
    contentInput->Ended.Add(this, &Win_MyPopUpChat::OnEndEdit);
    rt::PointerEvents::Select(&contentInput->Owner());
}

/// Nobody would read him any more.
void Win_MyPopUpChat::ReceiveMessage(const Common::GameMessage& message) {
    if (message.OpCode == Srv::GET_MY_GUILDINFO && IsOpen() && !GuildManger::HaveGuild()) Close();
}

void Win_MyPopUpChat::OnEndEdit(const std::string& text) {
    // Drops an end of editing that arrives after the window has closed, or a second one while the
    // first is waiting for its frame.
    if (!IsOpen() || std::exchange(haveSend, true)) return;
    // The return key is read now, in the frame in which editing ended, and handed over, because
    // the routine decides a frame later.
    StartCoroutine(SendInNextFrame(text, rt::Input::WentDown(rt::Key::Return)));
}

/// Only then is it known which touch has ended the writing.
rt::Routine Win_MyPopUpChat::SendInNextFrame(std::string text, bool isSubmitted) {
    rt::Log::Info("cancel:{0}", rt::Input::WentDown(rt::Key::Back));
    // The routine goes on after its caller has returned. That is why `text` is taken by value; a
    // reference could dangle from here on.
    co_await rt::NextFrame();
    const rt::Object* selected = rt::PointerEvents::Selected();
    rt::Log::Info("send in next frame currentSelectName:{0}", selected ? selected->Name() : "");
    // An empty line is not sent, whichever way it was ended, but the window closes all the same.
    if ((isSubmitted || selected == sendBtn.Get()) && !text.empty()) {
        Srv::ChatText line;
        line.set_content(text);
        GameConnection::Default().Send(Srv::SEND_CHAT_TEXT, line);
    }
    Close();
}
