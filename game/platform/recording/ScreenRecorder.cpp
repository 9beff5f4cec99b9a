/*
 * Runs a screen recording through the recorder service and passes its answers on. StartRecording
 * sets up the video, stores the callbacks and goes to Record, by way of RequestPermission where
 * the system wants that; StopRecording or GiveUpRecording ends it. Answers come later, through
 * OnMainThread, so the callbacks wait in fields, one set at a time. Each is moved out of its field
 * before it is called: a repeated answer finds it empty, and the callback may itself start the
 * next recording.
 */
#include "game/platform/recording/ScreenRecorder.h"

#include <utility>

#include "game/platform/OnMainThread.h"
#include "runtime/core/Log.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/services/Phone.h"
#include "runtime/services/Recorder.h"

namespace {

constexpr const char* storagePermission = "android.permission.WRITE_EXTERNAL_STORAGE";

}   // namespace

bool ScreenRecorder::IsEnable() {
    // Level 21 is Android 5.0, the first that lets apps capture the screen. Memory must exceed
    // 3072 MB; exactly 3072 is not enough.
    const rt::Profile& device = rt::Profile::Current();
    return device.systemLevel >= 21 && device.memoryMB > 3072 && rt::Recorder::IsAvailable();
}

void ScreenRecorder::Init() {
    const rt::Profile& device = rt::Profile::Current();
    rt::Gpu* gpu = rt::Gpu::Current();
    // Without a Gpu there is no window to measure, and the device's own screen size serves.
    const int width = gpu ? gpu->Screen().Width() : device.screenWidth;
    const int height = gpu ? gpu->Screen().Height() : device.screenHeight;
    const float pixels = static_cast<float>(width) * static_cast<float>(height);
    // At 1080 x 1920, the 2,073,600 pixels give about 17.4 million bits a second.
    constexpr float bitsOfAPixel = 8.4f;   // a second: flat inks need no more
    rt::Recorder::SetUpSaveFolder("Goalrush");
    rt::Recorder::SetUpVideo({.width = width,
                              .height = height,
                              .bitRate = static_cast<int>(pixels * bitsOfAPixel),
                              .frameRate = 30,
                              .encoder = "H264"});
}

void ScreenRecorder::StartRecording(std::string name, rt::Delegate<> onStart, rt::Delegate<> onFailed) {
    Init();
    title = std::move(name);
    onStartRecord = std::move(onStart);
    OnFailed = std::move(onFailed);
    // Above level 28, from Android 10 on, an app can add its own videos to the shared storage
    // without this permission.
    const bool mayWrite = rt::Permissions::Has(storagePermission) || rt::Profile::Current().systemLevel > 28;
    rt::Log::Info("writeExternalStorageReady: {0}", mayWrite);
    mayWrite ? Record() : RequestPermission();
}

void ScreenRecorder::RequestPermission() {
    rt::Permissions::Ask(
        storagePermission, OnMainThread([this](const rt::ServiceAnswer& answer) {
            if (answer.result == "allowed") {
                rt::Log::Info("Permission granted");
                rt::Log::Info("WRITE_EXTERNAL_STORAGE permission granted");
                return Record();
            }
            if (answer.result != "never") rt::Log::Info("Permission denied");
            rt::Log::Info(answer.result == "never"
                              ? "WRITE_EXTERNAL_STORAGE permission denied and never ask again"
                              : "WRITE_EXTERNAL_STORAGE permission denied");
            rt::Phone::Toast("Need WRITE_EXTERNAL_STORAGE permission to record video");
            Fail();
        }));
}

void ScreenRecorder::Record() {
    rt::Recorder::Start(title, OnMainThread([this](const rt::ServiceAnswer& answer) {
                            const bool hasStarted = answer.result == "started";
                            rt::Log::Info("VideoRecorderCallback: {0}",
                                          hasStarted ? "start_record" : "init_record_error");
                            hasStarted ? std::exchange(onStartRecord, {})() : Fail();
                        }));
}

// The start callback is dropped first, so that after a failure no late answer can still report a
// start.
void ScreenRecorder::Fail() {
    onStartRecord = {};
    std::exchange(OnFailed, {})();
}

void ScreenRecorder::StopRecording(rt::Delegate<> onStop, rt::Delegate<std::string> onPathQuery) {
    onStopRecord = std::move(onStop);
    onVideoPathQuery = std::move(onPathQuery);
    rt::Recorder::Stop(OnMainThread([this](const rt::ServiceAnswer& answer) {
        rt::Log::Info("VideoRecorderCallback: stop_record");
        // onStop hears of the end before onPathQuery gets the path.
        std::exchange(onStopRecord, {})();
        std::exchange(onVideoPathQuery, {})(answer.Text("path"));
    }));
}

void ScreenRecorder::GiveUpRecording() {
    // Emptied before the recorder is told, so that an answer to the stop or the start that is
    // still on its way reaches nobody.
    onStartRecord = OnFailed = onStopRecord = {};
    onVideoPathQuery = {};
    rt::Recorder::GiveUp();
}

void ScreenRecorder::ShareVideo(std::string_view text) {
    rt::Recorder::ShareVideo(text);
}
