#pragma once

/// The owner of the save.
void RegisterNet();
