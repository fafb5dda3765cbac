#pragma once

#include "data/hand_over.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"

// The customer takes the device home: what is still to pay, and the signature. Ends when the page is closed.
Task<> showCollectPage(QString jobId);

class CollectPage : public View {
public:
    CollectPage(const QString& jobId, LeaveWith<bool> leave);

private:
    Element build() override;
    Element pickup(const Job& job);
    // --- payment_panel.cpp ---
    Element paymentPanel(const Job& job);
    Element amountDue(const Job& job);
    Element vouchers(const Job& job);
    Element methods();
    Element cashAndChange();
    Element otherWays();
    // --- What is handed over ---
    Element signaturePanel(const Job& job);
    Element signatureArea();
    Element postPanel(const Job& job);
    Element ending();

    HandOverTerms terms() const;
    bool paysNow() const; // there is something to pay, and it isn't left for later
    bool paysInCash() const;
    void choose(const QString& wanted);
    void turnPartPayment();
    void say(const QString& problem);

    // --- finishing.cpp ---
    Task<> sign();
    Task<> finish();
    QString whatIsMissing() const; // the keyboard goes there
    Task<> handOverAndPrint();
    void tellDone(const QString& printProblem, bool numberLate);

    const QString id;
    const LeaveWith<bool> leave;
    HandOverAmounts amounts; // as shown
    QString method;          // as the settings list it; empty: none chosen
    bool partPayment = false, withoutPayment = false, useCredit = false, print = true;
    std::optional<QByteArray> signature;
    bool signatureStored = false, busy = false;
    QString error;
    FieldText part, cash, tracking;
};
