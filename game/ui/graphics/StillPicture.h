#pragma once

namespace rt {
class Object;
}

/// Draws what the cameras see now once more, as a picture that fills `canvas` above all else there. For a
/// scene whose cameras go before the next scene has come.
void KeepStillPicture(rt::Object& canvas);
