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

/// By what the players know the server, and the server its players.
struct Identity {
    std::string certificate, key;   // PEM
    std::string pin;
    std::string word;   // inside a game there is none

    /// The certificate is the operator's, else the server's own. That one and the word are made at the first
    /// start; inside a game, which hands the pin over by itself, the certificate at each. Throws `rt::Error`.
    static Identity Load(const Host::Options& options);
};

}   // namespace server
