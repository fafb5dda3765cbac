#pragma once

#include "ui/kit/layer.h"

#include <QString>

struct Job;

// What can be done with the whole job, wherever it stands.

Task<> messageCustomer(QString jobId); // with the text that fits its status
Task<> sendQuote(QString jobId);       // once it has lines
Task<> cancelJob(QString jobId);
void reopenJob(const QString& jobId); // a cancelled one
QString whyItStays(const Job& job);   // where it can't be deleted
Task<> deleteJob(QString jobId, Leave page);
