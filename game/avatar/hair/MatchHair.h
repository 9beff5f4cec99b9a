#pragma once

#include <memory>
#include <string>

#include "runtime/scene/Component.h"

namespace RuntimeTextureCompression {
class MatchHairAtlas;
}

namespace PZ {

class MatchHairLod1Atlas;

/// The two hair atlases of a match, on the object above its men: whoever dresses one of them finds it there.
/// While it holds them, the batch of `MatchAvatarCompression` is open.
class MatchHair : public rt::Component {
public:
    MatchHair();
    ~MatchHair() override;

    void Open();
    /// Round the dressing of each level.
    void Begin(bool isReplay);
    void Complete();
    /// Leaves the batch open: it may be the next match's by now.
    void Release();

    /// For developers.
    std::string DescribeTextures() const;

    // None before `Open` and after `Release`.
    std::unique_ptr<RuntimeTextureCompression::MatchHairAtlas> HairAtlas;
    std::unique_ptr<MatchHairLod1Atlas> HairLod1Atlas;

private:
    std::string hairAtlasDebugInfo;
};

}   // namespace PZ
