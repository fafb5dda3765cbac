#include "app/login_item.h"

#include "util/errors.h"

#include <QtGlobal>
#ifdef Q_OS_LINUX

#include "util/files.h"

#include <QCoreApplication>
#include <QFile>
#include <QStandardPaths>

// Desktops start what has an entry in one common folder.
static QByteArray entry() {
    const QString program = QCoreApplication::applicationFilePath();
    QString quoted = program;
    for (const char* special : {"\\", "\"", "`", "$"}) quoted.replace(special, QString("\\") + special);
    quoted.replace("\\", "\\\\").replace("%", "%%"); // the entry's own rules, after those of commands
    return QString("[Desktop Entry]\nType=Application\nName=Quelmo\nExec=\"%1\"\nTryExec=%2\n")
        .arg(quoted, QString(program).replace("\\", "\\\\"))
        .toUtf8();
}

void startWithComputer(bool on) {
    const QString folder =
        QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/autostart";
    const QString path = folder + "/quelmo.desktop";
    const bool there = QFile::exists(path);
    if (on) {
        if (there && readFile(path) == entry()) return;
        makeFolder(folder);
        replaceFile(path, path + ".tmp", entry());
    } else if (there && !QFile::remove(path))
        throw FileError("The entry that starts the program could not be removed");
}

void stayAwake() {}

#elif defined(Q_OS_MACOS)

#include <dlfcn.h>
#include <objc/message.h>
#include <objc/runtime.h>

template <class Result, class... Values> static Result tell(id whom, const char* what, Values... values) {
    return reinterpret_cast<Result (*)(id, SEL, Values...)>(objc_msgSend)(whom, sel_registerName(what),
                                                                          values...);
}

static id classNamed(const char* name) { return reinterpret_cast<id>(objc_getClass(name)); }

// macOS 13 and later.
void startWithComputer(bool on) {
    constexpr long enabled = 1, switchedOff = 2; // by the person, in the system's settings
    dlopen("/System/Library/Frameworks/ServiceManagement.framework/ServiceManagement", RTLD_LAZY);
    const id service = classNamed("SMAppService");
    if (!service) return;
    const id program = tell<id>(service, "mainAppService");
    const long status = tell<long>(program, "status");
    if ((status == enabled) == on || (on && status == switchedOff)) return;
    id problem = nullptr;
    const char* change = on ? "registerAndReturnError:" : "unregisterAndReturnError:";
    if (tell<BOOL>(program, change, &problem)) return;
    const id words = problem ? tell<id>(problem, "localizedDescription") : nullptr;
    throw FileError(words ? tell<const char*>(words, "UTF8String") : "The system refused the login item");
}

void stayAwake() {
    constexpr unsigned long long userInitiatedAllowingSleep = 0x00EFFFFF;
    const id reason = tell<id>(classNamed("NSString"), "stringWithUTF8String:", "Main computer of the shop");
    static const id activity =
        tell<id>(tell<id>(tell<id>(classNamed("NSProcessInfo"), "processInfo"),
                          "beginActivityWithOptions:reason:", userInitiatedAllowingSleep, reason),
                 "retain");
    (void)activity;
}

#else
void startWithComputer(bool) {}
void stayAwake() {}
#endif
