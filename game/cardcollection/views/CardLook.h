#pragma once

#include <memory>
#include <string>

#include "runtime/ui/UiImage.h"

/// Names and pictures that all card screens share.
namespace CardLook {

/// The id of a text that belongs to the event's theme: `ending` is "_collection_start" or the like.
std::string ThemedId(const std::string& ending);
std::string BinderName(int binderId);
/// "3/4"
std::string Share(int count, int total);
/// Of the event's common atlas; none until its pack is there.
std::shared_ptr<rt::Sprite> Sprite(const std::string& name);
/// A texture goes to the driver when it is first drawn, and a large one takes several frames for that.
void UploadEarly(const std::shared_ptr<rt::Sprite>& sprite);

}   // namespace CardLook

/// Keeps the time that the event has left on the label of its object. For an event without an end the plate
/// around it, its parent, is not drawn either.
class CardCountdown : public rt::Component {
public:
    static constexpr float CountdownInterval = 1;   // real seconds

private:
    void Enabled() override { StartCoroutine(Count()); }
    rt::Routine Count();
};
