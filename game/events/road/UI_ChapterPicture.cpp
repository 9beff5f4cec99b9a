/*
 * Shows a chapter's picture once InstanceImageHelper delivers it, and ties the helper's work to
 * this component's life. Disabling stops the work; destruction writes the cache to file and then
 * empties it.
 */
#include "game/events/road/UI_ChapterPicture.h"

#include "game/level/events/ChampionRoad.h"
#include "game/level/pictures/InstanceImageHelper.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"

void UI_ChapterPicture::Describe(rt::Fields<UI_ChapterPicture>& saved) {
    saved("image", &UI_ChapterPicture::image);
    saved("clearing", &UI_ChapterPicture::clearing);
}

void UI_ChapterPicture::Show(int chapter) {
    if (!ChampionRoad::PreparePicture(chapter)) return;
    InstanceImageHelper& pictures = InstanceImageHelper::Instance();
    pictures.Begin();
    pictures.ClearOldVersionFile();
    // The picture may arrive after the component is gone, hence the Ref instead of a bare this. An
    // empty picture leaves the image as it was.
    pictures.GetTextureBySeason(chapter, [self = rt::Ref(*this)](const SeasonPictures::Picture& picture) {
        if (!self || !picture) return;
        self->image->SetTexture(picture);
        ui::Show(self->image, true);
    });
    clearing->Clicked.Add(this, &UI_ChapterPicture::OnTap);
}

bool UI_ChapterPicture::IsInWork() {
    return InstanceImageHelper::Exists() && InstanceImageHelper::Instance().GetCurrentTaskCount() > 0;
}

void UI_ChapterPicture::OnTap() {
    // Without the cheated mark in the save the taps are not even looked at.
    if (!LocalDataBase::Data().cheated() || !taps.IsComplete()) return;
    InstanceImageHelper::Instance().ClearAllCache();
    InstanceImageHelper::Instance().ClearFileCache();
}

void UI_ChapterPicture::Disabled() {
    if (InstanceImageHelper::Exists()) InstanceImageHelper::Instance().Stop();
}

void UI_ChapterPicture::Destroyed() {
    if (!InstanceImageHelper::Exists()) return;
    // Saving has to come first: after the clearing there would be nothing left to write.
    InstanceImageHelper::Instance().SaveCacheToFile();
    InstanceImageHelper::Instance().ClearAllCache();
}
