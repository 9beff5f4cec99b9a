/*
 * Passes messages from the server link to the receivers on its own object, and ties its place in
 * the link's list to the component's life.
 */
#include "game/net/link/GameMsgListener.h"

#include "game/net/link/ServerLink.h"

void GameMsgListener::Describe(rt::Fields<GameMsgListener>& saved) {
    saved("OnlyListenWhenEnable", &GameMsgListener::OnlyListenWhenEnable);
}

void GameMsgListener::Enabled() {
    // Removing first keeps it to one entry, so a second enabling does not double each message.
    ServerLink::RemoveMsgListener({this, &GameMsgListener::Receive});   // it may still listen
    ServerLink::AddMsgListener({this, &GameMsgListener::Receive});
}

void GameMsgListener::Disabled() {
    if (OnlyListenWhenEnable) ServerLink::RemoveMsgListener({this, &GameMsgListener::Receive});
}

void GameMsgListener::Destroyed() {
    ServerLink::RemoveMsgListener({this, &GameMsgListener::Receive});
}

void GameMsgListener::Receive(const Common::GameMessage& message) {
    for (IReceiveGameMessage* receiver : Owner().All<IReceiveGameMessage>())
        receiver->ReceiveGameMessage(message);
}
