#pragma once

#include <cstdint>

// The match engine as the game sees it. Texts end with a zero; their length is given as well.

extern "C" {

/// Runs the engine on the calling thread until it gets STOP; returns 0. Without its data file: -1, at once.
int match_init(const char* text, int length);

// Once, before `match_init`

/// Folder of "res.dat", with a slash at its end.
void set_assets_path(const char* path, int length);
void set_logger(void (*logger)(const char* text));
/// Called on the engine's thread; the body is gone when the reader returns.
void set_message_reader(void (*reader)(uint16_t op, const void* body, int size));
/// Called once, on the engine's thread, when messages are welcome.
void set_notify_port(void (*notice)(uint16_t port));

/// Any time; copies the body. Without a body: null and 0.
void send_message(uint16_t op, const void* body, int size);

/// MHz of a core, 0 past the last one.
int get_cpu_freq(int core);
}
