#pragma once

#include "game/platform/cloud/RecordsWindow.h"

/// A server has another career than this device, or more of it, or he has restored a cloud copy: which one
/// goes on? It cannot be left without a choice, for all that he played on with could be lost: its cross is
/// hidden, and Escape and a tap beside it go there too. `SaveOnServer::HasOlderCopyToOffer` comes before it.
class Win_AutoSaveFile : public RecordsWindow {
public:
    static void Describe(rt::Fields<Win_AutoSaveFile>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    bool Closed = false;

private:
    void AskAgain(bool backup);

    rt::Ref<rt::Button> quitBtn;
    rt::Ref<StringID> quitWords, confirmWords;
};
