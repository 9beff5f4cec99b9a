#pragma once

#include "runtime/scene/Component.h"

/// A mark without behaviour.
class SelectThis : public rt::Component {};
