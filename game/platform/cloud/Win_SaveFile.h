#pragma once

#include "game/platform/cloud/RecordsWindow.h"
#include "game/ui/texts/StringID.h"

/// Uploads the save as the cloud copy (parameter true), or restores that copy. A confirmed restore happens
/// when the window closes, and ends the game.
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
    void LetConfirmClose(const char* words);

    rt::Ref<StringID> desc, currentTitle, backupTitle;
    rt::Ref<StringID> title, confirmWords;
    rt::Ref<rt::Object> loading, arrow;
};
