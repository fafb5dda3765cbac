#pragma once

#include <QString>
#include <optional>

// How the values of a record are typed and read. Reading gives what is wrong with the text, else nothing; the
// value then stays as it was.

inline QString shownValue(const QString& value) { return value; }
QString shownValue(double value);
inline QString shownValue(int value) { return QString::number(value); }
template <class T> QString shownValue(const std::optional<T>& value) {
    return value ? shownValue(*value) : QString();
}

inline QString readValue(const QString& typed, QString& to) { return to = typed, QString(); }
QString readValue(const QString& typed, double& to);
QString readValue(const QString& typed, int& to);
// An empty field is none.
template <class T> QString readValue(const QString& typed, std::optional<T>& to) {
    T value{};
    const QString problem = typed.isEmpty() ? QString() : readValue(typed, value);
    if (problem.isEmpty()) to = typed.isEmpty() ? std::nullopt : std::optional<T>(std::move(value));
    return problem;
}
