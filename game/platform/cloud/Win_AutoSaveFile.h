#pragma once

#include "game/platform/cloud/RecordsWindow.h"

/// A server has another career than this device, or more of it, or he has restored a cloud copy: which one
/// goes on? It cannot be left without a choice, for what he won before he answers could be lost. So its cross
/// is hidden, and Escape and a tap beside it, which press the cross, do nothing.
/// `SaveOnServer::HasOlderCopyToOffer` comes before it.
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
