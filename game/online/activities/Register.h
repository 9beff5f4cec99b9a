#pragma once

/// The four activities with their panels and windows, and the boards.
void RegisterActivities();
