#pragma once

#include <optional>

#include "game/foundation/windows/WindowBase.h"
#include "game/platform/recording/VideoPlayer.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// Beside the result: replays the goal while the screen is recorded, then shows the video to be shared.
/// It stays open until the result goes.
class Win_MatchRecorder : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_MatchRecorder>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnCurrentWindowUpdate(float deltaTime) override;
    void OnClose() override;

    rt::Callbacks<> OnRecord;          // the screen should show only the match now
    rt::Callbacks<> OnPreviewClosed;   // also when no video came of it

private:
    void Record();
    void OnStarted();
    void GiveUp();
    void OnFailed();
    void OnCycleOver();
    void OnStopped();
    void OnPathQuery(const std::string& path);
    void OnPrepared();
    void OfferPlay();
    void Play();
    void Share();
    void ClosePreview();
    void TellClosed();
    void ResumeMatch();

    rt::Ref<rt::UiRawImage> bgImage;
    rt::Ref<VideoPlayer> videoPlayer;
    rt::Ref<rt::Button> btnSave, btnClose, btnShare, btnPlay;
    rt::Ref<rt::Object> recordingIcon, preview;

    std::optional<rt::Screen::Upright> upright;   // the film, whatever the window
    bool IsRecording = false;
    bool firstShowPlay = true;
};
