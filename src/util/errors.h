#pragma once

#include <QString>
#include <exception>

// An error whose message is a finished sentence in the person's language, fit to be shown as it is.
class ShownError : public std::exception {
public:
    explicit ShownError(const QString& message)
        : message(message)
        , bytes(message.toUtf8()) {}
    const char* what() const noexcept override { return bytes.constData(); }
    const QString message;

private:
    QByteArray bytes;
};

// The other side can't be reached, or didn't answer in time.
class ConnectionError : public std::exception {
public:
    explicit ConnectionError(const QString& detail)
        : bytes(detail.toUtf8()) {}
    const char* what() const noexcept override { return bytes.constData(); }

private:
    QByteArray bytes;
};

// A file or folder can't be read or written.
class FileError : public std::exception {
public:
    explicit FileError(const QString& detail)
        : bytes(detail.toUtf8()) {}
    const char* what() const noexcept override { return bytes.constData(); }

private:
    QByteArray bytes;
};

// What to tell or write down about any error.
QString errorText(const std::exception_ptr& error);
