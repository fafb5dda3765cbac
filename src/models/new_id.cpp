#include "models/new_id.h"

#include "util/time.h"

#include <random>

QString newId() {
    thread_local std::mt19937_64 chance{std::random_device{}()};
    std::uniform_int_distribution<qint64> number(0, 2'147'483'646);
    return QString::number(Time::now().micros(), 36) + QString::number(number(chance), 36);
}
