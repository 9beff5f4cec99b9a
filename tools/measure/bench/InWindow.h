#pragma once

/// The word that starts this program as the game, for benchmarks that need a process and a window of its own.
constexpr const char* asGameWord = "--as-game";

/// Runs the game of this folder up to its start page, and tells the moment. Then it rests there and tells the
/// share of a core that this takes.
int RunAsGame(const char* folder);
