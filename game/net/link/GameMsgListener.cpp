#include "game/net/link/GameMsgListener.h"

#include "game/net/save/PlayerSetting.h"

void GameMsgListener::Describe(rt::Fields<GameMsgListener>& saved) {
    saved("OnlyListenWhenEnable", &GameMsgListener::OnlyListenWhenEnable);
}

void GameMsgListener::Enabled() {
    PlayerSetting::RemoveMsgListener({this, &GameMsgListener::Receive});   // it may still listen
    PlayerSetting::AddMsgListener({this, &GameMsgListener::Receive});
}

void GameMsgListener::Disabled() {
    if (OnlyListenWhenEnable) PlayerSetting::RemoveMsgListener({this, &GameMsgListener::Receive});
}

void GameMsgListener::Destroyed() {
    PlayerSetting::RemoveMsgListener({this, &GameMsgListener::Receive});
}

void GameMsgListener::Receive(const Common::GameMessage& message) {
    for (IReceiveGameMessage* receiver : Owner().All<IReceiveGameMessage>())
        receiver->ReceiveGameMessage(message);
}
