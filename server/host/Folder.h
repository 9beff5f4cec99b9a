#pragma once

#include <string>

#include "server/host/Host.h"

namespace server {

/// Keeps other hosts out of a folder, until it or its process ends. Throws `rt::Error` when one is there.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int descriptor = -1;
};

/// What the server shows in TLS.
struct Identity {
    std::string certificate, key;   // PEM
    std::string pin;

    /// The operator's, else the server's own, which is made at the first start; inside a game, which hands
    /// the pin over by itself, at each. Throws `rt::Error`.
    static Identity Load(const Host::Options& options);
};

}   // namespace server
