/*
 * Small components that fit an object to its surroundings. All but two do their work once when
 * created, so later changes of size are not followed; AutoHeight checks every update and SetAspect
 * acts each time it is enabled.
 */
#include "game/ui/images/LayoutAdapters.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Log.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Template.h"
#include "runtime/services/Phone.h"
#include "runtime/ui/Canvas.h"

void AutoHeight::Describe(rt::Fields<AutoHeight>& saved) {
    saved("ExtraSpace", &AutoHeight::ExtraSpace);
}

void AutoHeight::Update() {
    auto needed = static_cast<float>(ExtraSpace);
    for (const char* path : {"bg/name", "bg/content"})
        if (const rt::Object* label = Owner().Find(path)) needed += rt::UiBox::Of(*label).Size().y;
    rt::UiBox& box = rt::UiBox::Of(Owner());
    // Labels of 40 and 100 with 30 extra need 170: a box of 165 grows, one of 175 stays, one of
    // 181 shrinks to 170. The slack of 10 spares a new layout for small changes.
    if (needed > box.Size().y || box.Size().y > needed + 10) box.SetHeight(needed);
}

void SetAspect::Enabled() {
    for (rt::Camera* camera : Owner().AllBelow<rt::Camera>()) {
        // Whole numbers: a height of 1100 gives a width of 900. A target that already has this
        // width is kept.
        const int height = static_cast<int>(camera->PictureSize().y), width = height * 9 / 11;
        if (!camera->target || camera->target->Width() != width)
            camera->target = std::make_shared<rt::RenderTarget>(width, height);
    }
}

void NotchAdapter::Created() {
    const rt::Canvas* canvas = rt::Canvas::Above(Owner());
    const auto pixels = static_cast<float>(rt::Phone::CutOutHeight());
    if (pixels <= 0) return;
    rt::UiBox& box = rt::UiBox::Of(Owner());
    // Pixels become canvas units, 90 at scale 3 lowering the edge by 30. The old upper offset is
    // replaced, not added to.
    box.SetOffsets(box.OffsetMin(), {box.OffsetMax().x, -pixels / (canvas ? canvas->Scale() : 1)});
}

void GridlayoutAutoCellSize::Describe(rt::Fields<GridlayoutAutoCellSize>& saved) {
    saved("mode", &GridlayoutAutoCellSize::mode);
}

void GridlayoutAutoCellSize::Created() {
    auto* grid = Get<rt::GridLayout>();
    if (mode != Mode::OneColumnExpandChild || !grid) return;
    // What the padding leaves of the width: 600 with 20 on either side gives 560.
    grid->cell.x = rt::UiBox::Of(Owner()).Size().x - grid->padding.x - grid->padding.width;
    rt::Log::Info("gridLayoutGroup cell size:{0} x {1}", grid->cell.x, grid->cell.y);
}

void RenderTextureAdjust::Describe(rt::Fields<RenderTextureAdjust>& saved) {
    saved("camera", &RenderTextureAdjust::camera);
    saved("texture", &RenderTextureAdjust::texture);
}

void RenderTextureAdjust::Created() {
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // The camera must be set; only the image that shows the picture may be missing.
    camera->target =
        std::make_shared<rt::RenderTarget>(static_cast<int>(screen.x), static_cast<int>(screen.y));
    if (texture) texture->SetTexture(camera->target->Picture());
}

void LoadUIComponent::Describe(rt::Fields<LoadUIComponent>& saved) {
    saved("path", &LoadUIComponent::path);
    saved("dummy", &LoadUIComponent::dummy);
}

void LoadUIComponent::Created() {
    // A prefab that cannot be loaded adds nothing. Without a dummy the copy goes below this
    // object.
    if (const auto origin = Common::ResourcesManager::Instance().LoadPrefab(path))
        origin->Copy(dummy ? *dummy : Owner());
}

void AutoResizeImage::Created() {
    if (auto* image = Get<rt::UiImage>()) image->SetNativeSize();
}
