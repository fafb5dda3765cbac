#pragma once

#include <QString>

// One of a job's photos over the whole window; it can be deleted there.
void showPhoto(const QString& jobId, const QString& file);
