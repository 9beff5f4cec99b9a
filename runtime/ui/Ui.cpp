/*
 * Ties the UI to the frame: it hooks pointer handling, layout and painting into the frame's steps,
 * and keeps the state they share. Layout fits the canvases, then repeats layout and size messages
 * until the boxes come to rest. Painting collects canvases in one shared batch, which has to be
 * drawn or cleared before an unrelated pass uses it. Canvases that stand in the world are painted
 * by the cameras instead, through a callback renewed during layout.
 */
#include <algorithm>
#include <array>
#include <optional>
#include <utility>

#include "runtime/core/Statics.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/ScreenCovers.h"
#include "runtime/draw/StillWorld.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/BoxChanges.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/Panels.h"
#include "runtime/ui/PointerEvents.h"
#include "runtime/ui/WideForm.h"
#include "runtime/ui/WindowShape.h"
#include "runtime/ui/WindowSides.h"

namespace rt {

/// Tells components that their rectangle has another size.
class UiRebuild {
public:
    static bool TellSizes(const Object& object) {
        bool hasChanged = false;
        if (UiBox* box = object.Get<UiBox>(); box && box->Size() != box->toldSize) {
            // Noted before the calls, so a component that resizes its own box in Resized shows up
            // as a new difference in the next turn.
            box->toldSize = box->Size();
            hasChanged = true;
            // A copy, as Resized may add or remove components; the children below are copied for
            // the same reason, and only after these calls.
            const auto components =
                std::vector<Component*>(object.Components().begin(), object.Components().end());
            for (Component* component : components)
                if (component->IsActiveAndEnabled()) component->Resized();
        }
        const auto children = std::vector<Object*>(object.Children().begin(), object.Children().end());
        for (const Object* child : children)
            if (child->IsActive()) hasChanged |= TellSizes(*child);
        return hasChanged;
    }
};

static void FindCovers();

namespace {

struct UiState {
    UiState() {
        Frame::On(Step::PointerEvents, &PointerEvents::Process);
        Frame::On(Step::Layout, &Ui::Rebuild);
        Frame::On(Step::Layout, &FindCovers);
        Frame::On(Step::Cameras, &Ui::PaintScreen);
    }
    Batch batch;
    uint32_t seenChanges = 0;   // when all sizes were last told
    std::array<int, 3> seenWindow{};
    Callbacks<> reshaped;
    Callbacks<> filming;
};
Static<UiState> state;

/// What stands in the world is drawn with it, by each camera that sees its layer.
void PaintInWorld(Camera& camera, const View& view) {
    for (Canvas* canvas : Canvas::All()) {
        // The shift comes before the &: with layers 5, layer 2 gives 1 and is painted, layer 1
        // gives 2 and is skipped.
        if (canvas->mode != Canvas::Mode::World || !(camera.layers >> canvas->Owner().Layer() & 1)) continue;
        canvas->FitView(view);
        if (!Gpu::Current()) continue;
        canvas->Paint(state->batch);
        state->batch.DrawHere(view.WorldToClip() * canvas->Place().LocalToWorld(), true);
    }
}

void JoinCameras() {
    const auto all = Canvas::All();
    // Without a canvas in the world the cameras need no callback; one left from earlier finds
    // nothing to paint.
    if (std::ranges::none_of(all, [](const Canvas* c) { return c->mode == Canvas::Mode::World; })) return;
    for (Camera* camera : Camera::All()) {
        // Removing first keeps one callback on each camera, however many frames pass, and a camera
        // made since the last frame gets its own.
        camera->Drawing.Remove(&PaintInWorld);   // from the frame before
        camera->Drawing.Add(&PaintInWorld);
    }
}

}   // namespace

// Reaching for the state is enough: its constructor registers the frame steps.
void Ui::Start() {
    (void)*state;
}

Callbacks<>& WindowShape::Changed() {
    return state->reshaped;
}

static bool HasWindowChanged() {
    const Screen& screen = Screen::Current();
    const std::array now{screen.windowWidth, screen.windowHeight, Screen::Turns()};
    // Stores the new shape while comparing, so a second call in the same frame would say no.
    // Rebuild therefore keeps the answer.
    return std::exchange(state->seenWindow, now) != now;
}

/// A layout may change sizes that others depend on; what swings for ever goes on in the next frame.
static void LayOut() {
    for (int turn = 0; turn < 4; ++turn) {
        WindowSides::FollowBoxes();
        Layout::RebuildAll();
        // The counter grows with box changes, so an equal number means that no size can have
        // changed since the last telling. It starts at 1 and seenChanges at 0, so the first layout
        // does tell.
        if (state->seenChanges == detail::BoxChanges()) break;
        // Stored before the components are told, so that boxes they change are noticed in the next
        // turn.
        state->seenChanges = detail::BoxChanges();
        bool hasChanged = false;
        for (Canvas* canvas : Canvas::All()) hasChanged |= UiRebuild::TellSizes(canvas->Owner());
        if (!hasChanged) break;
    }
}

void Ui::Rebuild() {
    JoinCameras();
    for (Canvas* canvas : Canvas::All()) canvas->FitScreen();
    const bool isReshaped = HasWindowChanged();
    if (isReshaped) WideForm::FollowWindow();
    LayOut();
    if (!isReshaped) return;
    // Listeners find a finished layout for the new window; the second pass takes in what they
    // change.
    state->reshaped.RaiseGuarded();
    LayOut();
}

// Gives the canvas only the column if the target is as wide as the shown part and the column is
// narrower. With 1920 shown from 0 and a column of 1080 at 420, a target of 1920 gets 1080 pixels
// from 420, while a target of 512 is filled whole.
static ScreenPlace PlaceIn(const RenderTarget& target) {
    const Screen::Part column = Screen::Current().column, shown = Screen::Shown();
    const auto whole = static_cast<float>(target.Width());
    if (column.width == shown.width || target.Width() != shown.width)
        return {whole / Canvas::ScreenSize().x, 0, whole, whole};
    const auto width = static_cast<float>(column.width);
    return {width / Canvas::ScreenSize().x, static_cast<float>(column.left - shown.left), width, whole};
}

static void PaintCanvases(Batch& batch, const RenderTarget& target, Canvas::Part part = Canvas::Part::All) {
    for (const Canvas* canvas : Canvas::All())
        if (canvas->mode == Canvas::Mode::Screen) canvas->Paint(batch, PlaceIn(target), part);
}

void Ui::Paint(const RenderTarget& target) {
    PaintCanvases(state->batch, target);
    state->batch.Draw(target);
}

/// While the last picture had any: they may have moved since.
static void FindCovers() {
    Gpu* gpu = Gpu::Current();
    // Asked before Clear, which empties what it looks at.
    const bool hadAny = ScreenCovers::Any();
    ScreenCovers::Clear();
    if (!hadAny || !gpu || !gpu->isWatched || Presenter::IsFlat()) return;
    // Has to live while the canvases are painted. The batch is then cleared undrawn, as this pass
    // only looks for covers.
    const ScreenCovers::Search search(gpu->Screen());
    PaintCanvases(state->batch, gpu->Screen(), Canvas::Part::Filmed);
    state->batch.Clear();
}

/// Without a picture only the panels work: their buttons answer in tests too.
void Ui::PaintScreen() {
    Gpu* gpu = Gpu::Current();
    if (gpu && !gpu->isWatched) gpu = nullptr;
    const bool isFilmed = gpu && !state->filming.Empty() && !Presenter::IsFlat();
    std::optional<ScreenCovers::Search> search;
    // The optional keeps the search open until the end of the function, over all the painting
    // below.
    if (gpu) search.emplace(gpu->Screen()), StillWorld::Paint(state->batch);
    // The filmed part has to be on the screen before the listeners are called, so they find a
    // picture without the unfilmed part, which is painted after them.
    if (isFilmed) {
        PaintCanvases(state->batch, gpu->Screen(), Canvas::Part::Filmed);
        state->batch.Draw(gpu->Screen());
        state->filming.RaiseGuarded();
    }
    if (gpu)
        PaintCanvases(state->batch, gpu->Screen(), isFilmed ? Canvas::Part::Unfilmed : Canvas::Part::All);
    Panels::Paint(state->batch, gpu ? PlaceIn(gpu->Screen()) : ScreenPlace());
    // Without a picture nothing draws the batch, so what the panels added is thrown away here, or
    // it would pile up frame after frame.
    gpu ? Presenter::FinishPicture(state->batch, gpu->Screen()) : state->batch.Clear();
}

Callbacks<>& Ui::Filming() {
    return state->filming;
}

}   // namespace rt
