#include "data/archive.h"
#include "support/shop.h"
#include "util/files.h"

#include <QDirIterator>
#include <QElapsedTimer>
#include <QProcess>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <csignal>
#include <cstdio>
#include <gtest/gtest.h>

// Two programs that take one shop from each other again and again.

namespace {
constexpr auto folderVariable = "QUELMO_SHARED_FOLDER", nameVariable = "QUELMO_PROGRAM_NAME";

int chance(int below) { return QRandomGenerator::global()->bounded(below); }

class Program {
public:
    Program(const QString& name, const QString& folder, const QString& home) {
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert(folderVariable, folder);
        environment.insert(nameVariable, name);
        environment.insert("TMPDIR", home); // of its backups
        process.setProcessEnvironment(environment);
        process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        process.start(
            QCoreApplication::applicationFilePath(),
            {"--gtest_also_run_disabled_tests", "--gtest_filter=TwoPrograms.DISABLED_TakesAndSaves"});
    }
    ~Program() {
        process.kill();
        process.waitForFinished();
    }
    void pause(int milliseconds) {
        ::kill(pid_t(process.processId()), SIGSTOP);
        QThread::msleep(milliseconds);
        ::kill(pid_t(process.processId()), SIGCONT);
    }
    bool hasSaved() {
        process.waitForReadyRead(10);
        output += process.readAll();
        return output.contains("saved ");
    }
    // Ends in the middle of whatever it does.
    QStringList saves() {
        process.kill();
        process.waitForFinished();
        output += process.readAll();
        QStringList names;
        const auto lines = output.split('\n');
        for (const auto& line : lines.first(lines.size() - 1))
            if (line.startsWith("saved ")) names << line.mid(6);
        return names;
    }

private:
    QProcess process;
    QByteArray output;
};

void collectNames(const QByteArray& document, QSet<QString>& names) {
    static const QRegularExpression name("\"([AB]\\d+)\"");
    const QString text = QString::fromUtf8(document);
    for (auto at = name.globalMatch(text); at.hasNext();) names << at.next().captured(1);
}
} // namespace

// Adds one customer after the other, and takes the data when the other program has it; started by the test
// below.
TEST(TwoPrograms, DISABLED_TakesAndSaves) {
    const auto shop = finished(AppStore::openIn(qEnvironmentVariable(folderVariable)));
    for (int n = 1;; ++n) {
        while (shop->readOnly()) {
            QTest::qWait(chance(30));
            finished(shop->takeOver());
        }
        const QString name = qEnvironmentVariable(nameVariable) + QString::number(n);
        shop->upsertCustomer({.name = name});
        if (!finished(shop->flush())) continue;
        std::printf("saved %s\n", qPrintable(name));
        std::fflush(stdout);
    }
}

TEST(TwoPrograms, LoseNoSaveThatWasReported) {
    const int seconds = qEnvironmentVariableIntValue("QUELMO_SECONDS") ?: 4;
    QTemporaryDir folder, home;
    Program a("A", folder.path(), home.path()), b("B", folder.path(), home.path());
    ASSERT_TRUE(comesTrue([&] { return a.hasSaved() && b.hasSaved(); }));
    QElapsedTimer time;
    for (time.start(); time.elapsed() < seconds * 1000;) {
        QThread::msleep(chance(40));
        (chance(2) ? a : b).pause(chance(120));
    }
    const QStringList saved = a.saves() + b.saves();

    QSet<QString> kept;
    collectNames(readFile(folder.filePath("quelmo_data.json")), kept);
    QDirIterator backups(home.path(), {"quelmo-not-saved-*.zip"}, QDir::Files | QDir::Hidden,
                         QDirIterator::Subdirectories);
    while (backups.hasNext()) collectNames(documentOf(backups.next(), Document::first), kept);
    QStringList lost;
    for (const QString& name : saved)
        if (!kept.contains(name)) lost << name;
    EXPECT_TRUE(lost.isEmpty()) << lost.size() << " of " << saved.size() << ": "
                                << qPrintable(lost.join(' '));
}
