#pragma once

#include <cstdint>

/// The entry points of a match engine. The game plays with the real one; tests and tools may put a
/// scripted one in its place.
struct EngineLibrary {
    int (*match_init)(const char* text, int length);   // runs the engine, returns when it has stopped
    void (*set_assets_path)(const char* path, int length);
    void (*set_logger)(void (*logger)(const char* text));
    void (*set_message_reader)(void (*reader)(uint16_t opCode, const void* body, int size));
    void (*set_notify_port)(void (*notice)(uint16_t port));
    void (*send_message)(uint16_t opCode, const void* body, int size);
    int (*get_cpu_freq)(int core);   // MHz, 0 past the last core
    void (*wait_until_idle)();

    static const EngineLibrary& Football();
};
