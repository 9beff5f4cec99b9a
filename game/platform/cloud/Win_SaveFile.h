#pragma once

#include "game/platform/cloud/RecordsWindow.h"

/// Uploads the save as the cloud copy (parameter true), or restores that copy. The button that does this and
/// ends the game stands on a second page.
class Win_SaveFile : public RecordsWindow {
public:
    static void Describe(rt::Fields<Win_SaveFile>& saved);
    void OnOpen(const std::any& parameter) override;

    bool SaveSuccess = false;

private:
    void Upload();
    void OnUploaded();
    void OnUploadFailed();
    void ConfirmDownload();
    void SetLoading(bool isLoading);
    void ShowOnly(const rt::Ref<ProfilePic>& kept);
    void LetConfirm(const char* words, rt::Delegate<> act);

    rt::Ref<StringID> title, confirmWords;
    rt::Ref<rt::Object> loading, arrow;
};
