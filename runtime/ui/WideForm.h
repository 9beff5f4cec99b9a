#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

namespace rt {

/// What a node has instead while the window is wide: `"wide"` in a layout, which tells its words. A box among
/// it hangs on the window's sides (`WindowSides`).
class WideForm : public Component {
public:
    /// One value of the node. Between its two forms it is exchanged with the node's own.
    struct Other {
        std::string field;   // "scale", "GridLayout.align", "UiText.style.align"
        std::string value;   // as JSON, in a template; once the node lives its bytes count
        std::array<int32_t, 4> bytes{};
        bool isRead = false;
        static void Describe(Fields<Other>& saved);
    };
    static void Describe(Fields<WideForm>& saved);

    /// Width of the window that it asks for, in units; below 0: the shape for pages.
    float room = -1;

    /// The window is wide enough now.
    bool Holds() const { return holds; }
    /// Whoever changes what the node has changes it in both forms: told which one it has during the call.
    void ChangeBoth(const std::function<void(bool isWide)>& change);

    /// All that exist, when the window has another shape. The UI step of the frame calls it.
    static void FollowWindow();

private:
    void Created() override;
    void Destroyed() override;
    void ParentChanged() override { Follow(); }
    void Follow();
    bool HasRoom() const;
    void Exchange();

    std::vector<Other> values;   // those that the node doesn't have now
    bool holds = false;
};

}   // namespace rt
