#pragma once

#include "data/assistant/requests.h"

class AppStore;

struct AnsweredQuestion {
    QString question, answer;
};

// Answers a question about the shop from its figures. They leave the program with each question, and only
// then; earlier questions, oldest first, give it its meaning.
Task<QString> askShop(QString question, QList<AnsweredQuestion> earlier);

// All that the assistant gets to know of the shop, in plain English.
QString shopSnapshot(const AppStore& shop);
