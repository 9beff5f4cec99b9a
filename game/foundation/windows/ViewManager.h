#pragma once

#include <any>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/foundation/windows/ViewBase.h"
#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Template.h"

namespace Common {

/// What a window is opened with; all of it may be left out.
struct OpenOptions {
    std::any parameter;
    bool closeOther = false;         // closes windows of other ids
    bool onTop = false;              // above ordinary windows
    bool alwaysMatchWidth = false;   // as wide as the screen, also on tablets
};

/// Owns the UI on the screen: its root, its layers, and the stack of open windows.
///
/// The newest window is the current one; only it hears the back key. Closing takes a window off the stack
/// inside the call, so the one below is current at once while the other still moves away. Covers lie outside
/// the stack: nobody updates them.
class ViewManager : public Singleton<ViewManager>, public IMessageReceiver, public IUpdate {
public:
    static constexpr std::string_view baseDir = "Assets/GameData/";

    void Init();
    bool Initialized() const { return initialized; }

    /// None before `Init` and, with one log line, for a missing template or a window that fails to open.
    WindowBase* OpenWindow(std::string_view winid, OpenOptions options = {});
    WindowBase* OpenWindow(std::string_view winid, std::any parameter) {
        return OpenWindow(winid, OpenOptions{.parameter = std::move(parameter)});
    }
    template <class T>
    T* OpenWindow(std::string_view winid, OpenOptions options = {}) {
        return dynamic_cast<T*>(OpenWindow(winid, std::move(options)));
    }

    template <class T = WindowBase>
    T* GetWindow(std::string_view winId) const {   // the oldest
        return dynamic_cast<T*>(FindOldest(winId));
    }
    bool IsWindowOpen(std::string_view winId) const { return FindOldest(winId); }
    int WindowCount() const { return static_cast<int>(windows.size()); }
    WindowBase* GetCurrentWindow() const { return currentWindow.Get(); }
    /// Empty after the last window; none before the first.
    const std::optional<std::string>& CurrentWindowId() const { return currentWindowId; }

    bool CloseWindow(std::string_view windowId, bool withAnim = true);              // the newest of that id
    bool CloseFirstTargetWindow(std::string_view windowId, bool withAnim = true);   // the oldest
    void CloseWindow(WindowBase* window, bool withAnim = true);
    void CloseAllWindow(bool withAnim = true);

    WindowBase* OpenCover(std::string_view id, std::any parameter = {}, bool alwaysMatchWidth = false);
    bool CloseCover(std::string_view id);

    /// A match begins. Windows that were not opened since the last call go from memory, with the pictures
    /// that only they show.
    void ForgetUnusedWindows();

    // The frame, called by the application root in this order
    void OnUpdate(float deltaTime) override;   // oldest first; a window opened meanwhile takes part
    void OnCurrentWindowUpdate(float deltaTime);
    void ReceiveMessage(const GameMessage& message) override;

    void SetAllWindowAlpha(float alpha);

    // One view below the windows
    void SwitchView(std::string_view viewId, const std::any& parameter = {});
    ViewBase* GetCurrentView() const { return currentView.Get(); }
    void CloseCurrentView();

    // Layers, bottom to top on each canvas
    rt::Ref<rt::Object> MatchWidthRoot, MatchWCoverRoot;         // "MatchWidthCanvas"
    rt::Ref<rt::Object> ViewRoot, WinRoot, TopRoot, CoverRoot;   // "UICanvas"
    rt::Ref<rt::Object> UICamera;
    bool AllowOpenWindow = false;

private:
    rt::Ref<rt::Object> MakeLayer(const char* name, rt::Object& canvas, float depth);
    std::shared_ptr<rt::Template> TemplateOf(std::string_view id);
    WindowBase* Create(std::string_view id, const rt::Ref<rt::Object>& layer);
    WindowBase* FindOldest(std::string_view id) const;
    WindowBase* FindNewest(std::string_view id) const;
    WindowBase* Begin(WindowBase& window, const std::any& parameter);
    void BecomeCurrent();
    void Finish(WindowBase& window);
    static rt::Routine CloseLater(rt::Ref<WindowBase> window, float seconds);

    std::vector<rt::Ref<WindowBase>> windows;   // oldest first
    std::vector<rt::Ref<WindowBase>> covers;
    rt::Ref<WindowBase> currentWindow;
    std::optional<std::string> currentWindowId;
    rt::Ref<ViewBase> currentView;
    std::string CurrentViewId;
    std::vector<std::string> viewPath;
    struct Origin {
        std::shared_ptr<rt::Template> tree;   // a missing one stays missing
        bool isUsed = true;                   // since the last match began
    };
    std::map<std::string, Origin, std::less<>> winOriginCache;
    bool initialized = false;
};

}   // namespace Common
