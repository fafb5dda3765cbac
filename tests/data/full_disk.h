#pragma once

#include <QtGlobal>

#include <csignal>
#include <sys/resource.h>

// While it lives, no file grows beyond the size.
class FullDisk {
public:
    explicit FullDisk(qint64 size) {
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{rlim_t(size), before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
    }
    FullDisk(const FullDisk&) = delete;

private:
    void (*handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
};
