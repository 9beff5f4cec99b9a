#pragma once

/// The buttons of the windows before lay where "Sign" lies. Whoever still clicks on them has not seen the
/// clubs yet: nobody signs before a moment has passed without a click.
class FirstLook {
public:
    /// Ask once a frame. `isAllInSight`: there is something to see. Stays over.
    bool IsOver(bool isAllInSight);

private:
    float calm = 0;   // s
};
