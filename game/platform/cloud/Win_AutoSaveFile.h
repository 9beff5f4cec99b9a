#pragma once

#include "game/platform/cloud/RecordsWindow.h"

/// A new player's device has an automatic copy of an earlier career, or he has restored a cloud copy: which
/// one goes on? Whoever closes it keeps both, and is asked again on his next way back.
/// `SaveOnServer::LoadFromExternal` comes before it.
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
