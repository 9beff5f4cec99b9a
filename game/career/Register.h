#pragma once

/// Screens of the career.
void RegisterCareer();
