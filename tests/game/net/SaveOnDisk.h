/*
 * Reads a save file from the disk, past whatever the game holds in memory, and fails the test if
 * digest or record is wrong.
 */
#pragma once

#include <gtest/gtest.h>

#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveFile.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"

/// As the next start would read it.
inline Srv::AllSettings SaveOnDisk(const std::string& path = PlayerSetting::Paths().Main()) {
    // `payload` points into this text, which therefore has to outlive the parsing.
    std::string image;
    std::string_view payload;
    Srv::AllSettings read;
    EXPECT_TRUE(SaveFile::LoadHashedFile(path, image, payload) && Record::Parse(payload, read));
    return read;
}
