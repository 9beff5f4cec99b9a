/*
 * Opens, updates and closes windows, covers and full-screen views, which are copied from templates
 * into the layers that Init makes. OpenWindow and OpenCover go through Create and Begin; closing
 * either kind ends in Finish, which calls OnClose and destroys the tree. The window list runs from
 * oldest to newest, and BecomeCurrent has to follow a change to it, so that the last entry is the
 * current window. Covers have their own list and get no updates or messages from here. Windows may
 * open or close others while they are called, so loops go by index or over a copy.
 */
#include "game/foundation/windows/ViewManager.h"

#include <algorithm>
#include <utility>

#include "game/foundation/Guarded.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/WindowID.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/tweens/Backdrop.h"
#include "game/ui/tweens/Tween_Close.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/draw/PageTurn.h"
#include "runtime/ui/Canvas.h"

namespace Common {
namespace {

constexpr float inFront = -1000;   // depth of what lies above the ordinary windows

/// These may be open several times at once.
bool MayBeMultiple(std::string_view id) {
    return id == WindowID::Win_MatchInfoSimple0 || id == WindowID::Win_MatchInfoSimple1 ||
           id == WindowID::Win_NoConnection;
}

void FitInto(rt::Object& object, rt::Object& parent) {
    object.SetParent(parent, false);
    object.Place().SetLocalScale({1, 1, 1});
    rt::UiBox& box = object.GetOrAdd<rt::UiBox>();
    box.SetPivot({0, 0});
    box.Fill();
    object.Place().SetLocalPosition({object.Place().LocalPosition().x, object.Place().LocalPosition().y, 0});
}

void LogWindow(const char* event, const std::string& name) {
    if (PZ::ABTest::ExtraLog()) EventLog::LogEvent(event, "path", name);
}

/// The window's whole tree: its object right below the layer.
rt::Object* TopOf(WindowBase& window) {
    // With the script on Panel in WinRoot/Shop/Panel this gives Shop. Destroying only the script's
    // own object would leave Shop standing.
    rt::Object* top = &window.Owner();
    while (top->Parent() && window.WinParent != top->Parent()) top = top->Parent();
    return top;
}

}   // namespace

void ViewManager::Init() {
    const auto origin = rt::Template::Load(std::string(baseDir) + "UI/UIRoot");
    if (!origin) throw rt::DataError("UI/UIRoot", "the root of all windows is missing");
    rt::Object& root = origin->Copy();
    root.SetName("UIRoot");
    root.Persist();
    rt::Object* matchWidth = root.Find("MatchWidthCanvas");
    rt::Object* ui = root.Find("UICanvas");
    if (!matchWidth || !ui) throw rt::DataError("UI/UIRoot", "a canvas is missing");
    UICamera = root.FindBelow("UICamera");

    MatchWidthRoot = MakeLayer("MatchWidthRoot", *matchWidth, inFront);
    MatchWCoverRoot = MakeLayer("MatchWCoverRoot", *matchWidth, inFront);
    ViewRoot = MakeLayer("viewRoot", *ui, 0);
    WinRoot = MakeLayer("WinRoot", *ui, 0);
    TopRoot = MakeLayer("TopRoot", *ui, inFront);
    CoverRoot = MakeLayer("CoverRoot", *ui, inFront);
    initialized = true;
    // Opening needs the layers, so it is allowed only after all six exist.
    AllowOpenWindow = true;
}

rt::Ref<rt::Object> ViewManager::MakeLayer(const char* name, rt::Object& canvas, float depth) {
    rt::Object& layer = rt::Object::Create(name);
    FitInto(layer, canvas);
    const rt::Vec3 place = layer.Place().LocalPosition();
    // FitInto has put the layer at depth 0, so its real depth must be set afterwards.
    layer.Place().SetLocalPosition({place.x, place.y, depth});
    return layer;
}

std::shared_ptr<rt::Template> ViewManager::TemplateOf(std::string_view id) {
    // A failed load is kept too, as an entry with an empty tree, so a missing template is looked
    // for only once.
    auto known = winOriginCache.find(id);
    if (known == winOriginCache.end())
        known = winOriginCache.emplace(id, Origin{rt::Template::Load(std::string(baseDir) + std::string(id))})
                    .first;
    known->second.isUsed = true;
    return known->second.tree;
}

void ViewManager::ForgetUnusedWindows() {
    // Works in rounds: a template asked for since the last call survives this one but loses its
    // mark; if nobody asks for it before the next call, that call drops it. Entries with an empty
    // tree stay.
    std::erase_if(winOriginCache,
                  [](const auto& entry) { return entry.second.tree && !entry.second.isUsed; });
    for (auto& [id, origin] : winOriginCache) origin.isUsed = false;
}

/// Copies the template into its layer. None, and a log line, when it holds no window.
WindowBase* ViewManager::Create(std::string_view id, const rt::Ref<rt::Object>& layer) {
    const auto origin = TemplateOf(id);
    if (!origin) {
        rt::Log::Error("window {0} has no template", id);
        return nullptr;
    }
    LogWindow("dialog_open", origin->Tree().Name());
    rt::Object& object = origin->Copy(*layer);
    object.SetName(origin->Tree().Name());
    FitInto(object, *layer);
    auto* window = object.GetBelow<WindowBase>(true);
    if (!window) {
        rt::Log::Error("you shoud have a script inherit from winbase,winid: {0}", id);   // sic
        object.Destroy();
        return nullptr;
    }
    // TopOf climbs until it meets WinParent, and the searches compare WindowId, so both must be
    // set before the window enters a list.
    window->WinParent = layer;
    window->WindowId = id;
    return window;
}

WindowBase* ViewManager::OpenWindow(std::string_view winid, OpenOptions options) {
    if (!AllowOpenWindow) return nullptr;
    const std::string id(winid);   // the caller's text may go with a window that closes here
    // alwaysMatchWidth wins when onTop is set as well.
    WindowBase* window = Create(id, options.alwaysMatchWidth ? MatchWidthRoot
                                    : options.onTop          ? TopRoot
                                                             : WinRoot);
    if (!window) return nullptr;

    // The new window is not in the list yet, so this can only hit an older one with the same id.
    // It comes after Create, so that a window that cannot be made leaves the old one open.
    if (!MayBeMultiple(id)) CloseWindow(id, true);
    if (options.closeOther) {
        // A copy, because CloseWindow erases from the list and would break a loop over it.
        const auto others = windows;
        for (const rt::Ref<WindowBase>& other : others)
            if (other && other->WindowId != id) CloseWindow(other.Get(), true);
    }
    windows.emplace_back(window);
    // Comes before OnOpen runs, so that a window opened from there lies above this one and stays
    // the current one.
    BecomeCurrent();
    return Begin(*window, options.parameter);
}

/// A window that fails half-way would stand there with dead buttons.
WindowBase* ViewManager::Begin(WindowBase& window, const std::any& parameter) {
    rt::PageTurn::Begin();
    window.isOpen = true;
    // Stays false when OnOpen throws. The window is then closed without animation, and the caller
    // gets null.
    bool hasOpened = false;
    Guarded([&] {
        window.OnOpen(parameter);
        hasOpened = true;
    });
    if (hasOpened) return &window;
    if (!CloseCover(window.WindowId)) CloseWindow(&window, false);
    return nullptr;
}

WindowBase* ViewManager::FindOldest(std::string_view id) const {
    for (const rt::Ref<WindowBase>& window : windows)
        if (window && window->WindowId == id) return window.Get();
    return nullptr;
}

WindowBase* ViewManager::FindNewest(std::string_view id) const {
    for (auto window = windows.rbegin(); window != windows.rend(); ++window)
        if (*window && (*window)->WindowId == id) return window->Get();
    return nullptr;
}

void ViewManager::BecomeCurrent() {
    const rt::Ref<WindowBase> before = currentWindow;
    currentWindow = windows.empty() ? rt::Ref<WindowBase>() : windows.back();
    // With A below B, closing B makes A current and its time starts at 0 again; closing A leaves
    // the time of B alone.
    if (currentWindow && currentWindow != before) currentWindow->secondsOnTop = 0;
    currentWindowId = currentWindow ? currentWindow->WindowId : std::string();
}

// Takes the newest window with that id. True means that one was found; it may still be playing its
// closing tween.
bool ViewManager::CloseWindow(std::string_view windowId, bool withAnim) {
    WindowBase* window = FindNewest(windowId);
    CloseWindow(window, withAnim);
    return window;
}

// Takes the oldest instead, which makes a difference only for ids that may be open several times.
bool ViewManager::CloseFirstTargetWindow(std::string_view windowId, bool withAnim) {
    WindowBase* window = FindOldest(windowId);
    CloseWindow(window, withAnim);
    return window;
}

// Closing has two stages. The list, isOpen and the current window change at once; OnClose and the
// destruction wait in Finish, which comes after the tween if one is wanted and present.
void ViewManager::CloseWindow(WindowBase* window, bool withAnim) {
    if (!window) return;
    LogWindow("dialog_close", window->Name());
    const auto place = std::ranges::find(windows, window, &rt::Ref<WindowBase>::Get);
    if (place == windows.end()) return;   // closes already
    windows.erase(place);
    window->isOpen = false;
    Backdrop::Leave(window->Get<rt::UiGraphic>());
    BecomeCurrent();   // at once: the window below takes the next back key
    if (!withAnim || !window->TweenClose) return Finish(*window);
    window->TweenClose->SetEnabled(true);
    MonoHelper::StartCoroutine(CloseLater(window, window->TweenClose->DT));
}

// Holds its own Ref, since the window may be destroyed during the wait; then there is nothing left
// to finish.
rt::Routine ViewManager::CloseLater(rt::Ref<WindowBase> window, float seconds) {
    co_await rt::Seconds(seconds);
    co_await rt::NextFrame();
    if (window) Instance().Finish(*window);
}

void ViewManager::Finish(WindowBase& window) {
    const rt::Ref<WindowBase> self = window;
    Guarded([&] { window.OnClose(); });   // whatever happens, the window goes
    // OnClose may have destroyed the window; the Ref shows it, while the plain reference could
    // not.
    if (!self) return;
    window.hasClosed = true;
    rt::Object* top = TopOf(window);
    top->SetActive(false);
    top->Destroy();
}

void ViewManager::CloseAllWindow(bool withAnim) {
    // A copy again, walked from the newest down. A window that some OnClose opens meanwhile is not
    // in it and is not closed by this loop; covers are left alone.
    const auto open = windows;
    for (auto window = open.rbegin(); window != open.rend(); ++window) CloseWindow(window->Get(), withAnim);
}

WindowBase* ViewManager::OpenCover(std::string_view id, std::any parameter, bool alwaysMatchWidth) {
    if (!AllowOpenWindow) return nullptr;
    // A cover that is open already is returned as it is: OnOpen does not run again, and the new
    // parameter goes unused.
    for (const rt::Ref<WindowBase>& cover : covers)
        if (cover && cover->WindowId == id) return cover.Get();
    WindowBase* cover = Create(id, alwaysMatchWidth ? MatchWCoverRoot : CoverRoot);
    if (!cover) return nullptr;
    covers.emplace_back(cover);
    return Begin(*cover, parameter);
}

bool ViewManager::CloseCover(std::string_view id) {
    const auto place = std::ranges::find_if(
        covers, [&](const rt::Ref<WindowBase>& cover) { return cover && cover->WindowId == id; });
    if (place == covers.end()) return false;
    // A Ref of its own, because erasing makes `place` invalid. The cover leaves the list before
    // Finish, so an OnClose that closes the same cover again finds nothing.
    const rt::Ref<WindowBase> cover = *place;
    covers.erase(place);
    cover->isOpen = false;
    Backdrop::Leave(cover->Get<rt::UiGraphic>());
    Finish(*cover);
    return true;
}

void ViewManager::OnUpdate(float deltaTime) {
    // Drops windows whose objects were destroyed without CloseWindow; if the current one was among
    // them, the next below takes over.
    if (std::erase_if(windows, [](const rt::Ref<WindowBase>& window) { return !window; }) > 0)
        BecomeCurrent();
    Guarded([&] {
        if (currentView) currentView->OnUpdate(deltaTime);
    });
    // By place: a window that opens meanwhile is updated too; one that closes moves the next up, which waits
    // a frame.
    for (size_t place = 0; place < windows.size(); ++place)
        Guarded([&] {
            // Checked again for each place, since a window updated earlier in this loop may have
            // destroyed this one.
            if (windows[place]) windows[place]->OnUpdate(deltaTime);
        });
}

void ViewManager::OnCurrentWindowUpdate(float deltaTime) {
    if (!currentWindow) return;
    constexpr float longest = 0.05f;   // of a frame: the one that has loaded the window was not seen
    float& seconds = currentWindow->secondsOnTop;
    const bool isShown = currentWindow->IsActiveAndEnabled();   // else another screen hides it
    // A frame of 0.4 seconds counts as 0.05. Unscaled time runs on while the game's time stands
    // still, and a hidden window starts again from 0.
    seconds = isShown ? seconds + std::min(rt::Clock::UnscaledDeltaTime(), longest) : 0;
    // Also called while the window is hidden; only its time is held at 0.
    Guarded([&] { currentWindow->OnCurrentWindowUpdate(deltaTime); });
}

void ViewManager::ReceiveMessage(const GameMessage& message) {
    // The view hears a message first, then the windows from the oldest to the newest.
    Guarded([&] {
        if (currentView) currentView->ReceiveMessage(message);
    });
    for (size_t place = 0; place < windows.size(); ++place)
        Guarded([&] {
            if (windows[place]) windows[place]->ReceiveMessage(message);
        });
}

void ViewManager::SetAllWindowAlpha(float alpha) {
    // Reaches only what lies in WinRoot: windows in TopRoot or MatchWidthRoot, and the covers,
    // keep their alpha.
    WinRoot->GetOrAdd<rt::UiGroup>().alpha = alpha;
}

void ViewManager::SwitchView(std::string_view viewId, const std::any& parameter) {
    if (viewId == ViewID::MainView) viewPath.clear();
    const auto origin = rt::Template::Load(std::string(baseDir) + std::string(viewId));
    // Tested before the old view closes, so a missing template leaves that view open.
    if (!origin) {
        rt::Log::Error("view {0} has no template", viewId);
        return;
    }
    CloseCurrentView();
    // Must follow CloseCurrentView, which sets the id to Invalid.
    CurrentViewId = viewId;
    rt::Object& object = origin->Copy(*ViewRoot);
    FitInto(object, *ViewRoot);
    currentView = object.GetBelow<ViewBase>(true);
    if (!currentView) {
        rt::Log::Error("you shoud have a script inherit from viewbase");   // sic
        return;
    }
    currentView->OnOpen(parameter);
    viewPath.emplace_back(viewId);
}

void ViewManager::CloseCurrentView() {
    if (!currentView) return;
    // Emptied before OnClose runs, so that a CloseCurrentView called from there returns at once
    // instead of closing the view twice.
    const rt::Ref<ViewBase> closing = std::exchange(currentView, nullptr);
    CurrentViewId = ViewID::Invalid;
    Guarded([&] { closing->OnClose(); });
    if (!closing) return;
    closing->Owner().SetActive(false);
    closing->Owner().Destroy();
}

}   // namespace Common
