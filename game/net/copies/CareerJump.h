#pragma once

/// The progress has been set from outside: season, club choice and chests follow it. Throws `rt::Error` when
/// the career has no such scene.
void SettleCareerAfterJump();
