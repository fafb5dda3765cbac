#pragma once

#include <QByteArray>
#include <QString>

// What tells one state of the data file from another: each save has an id of its own near its beginning.
struct FileMark {
    QByteArray head;
    qint64 size = -1; // none when there is no file
    static FileMark of(const QByteArray& text) { return {text.left(1024), text.size()}; }
    static FileMark at(const QString& path);
    bool operator==(const FileMark&) const = default;
};

// While it lives, no other program looks at the shop's files in order to replace one.
class DataTurn {
public:
    explicit DataTurn(const QString& folder); // throws FileError when another program doesn't end its turn
    ~DataTurn();
    DataTurn(const DataTurn&) = delete;

private:
    int file;
};
