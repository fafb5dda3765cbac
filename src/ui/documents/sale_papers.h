#pragma once

#include "data/store.h"
#include "reports/report_service.h"

// The papers of the counter, made and shown ready to print. A failure is told by a short message.

Task<> printSaleReceipt(QString saleId);
Task<> shareSaleReceipt(QString saleId);
// Of a sale or a job, whose id comes first.
Task<> printCreditNote(QString recordId, QString noteId);
Task<> printDayReport(QString cashUpId);
Task<> printGiftCard(QString cardId);

// The sale was made on one of the shop's other computers, and the main one has yet to give its number.
bool receiptOnItsWay(const Sale& sale);
