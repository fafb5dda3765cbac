#include "ui/frame/doors.h"
#include "ui/checkin/check_in.h"
#include "ui/customers/customer_dialog.h"
#include "ui/customers/device_dialog.h"
#include "ui/documents/job_papers.h"
#include "ui/exchange/import_wizard.h"
#include "ui/exchange/save_backup.h"
#include "ui/frame/pages.h"
#include "ui/frame/shell.h"
#include "ui/lock/pins.h"
#include "ui/lock/recovery_code.h"
#include "ui/shop/allowed.h"
#include "ui/stock/item_dialog.h"

static Task<> checkInAndPrint(CheckInFor known) {
    if (!mayChangeData()) co_return;
    const auto made = co_await showCheckIn(known.customerId, known.deviceId);
    if (!made) co_return;
    openJob(made->id);
    if (made->print) co_await printCheckIn(made->id);
}

void hangDoors() {
    openPage = Shell::show;
    canOpenPage = [](PageIndex page) { return pageOrHome(page).page == page; };
    startNewJob = checkInAndPrint;
    editCustomer = showCustomerDialog;
    editDevice = showDeviceDialog;
    editPriceItem = showPriceItemDialog;
    askNewPin = newPinDialog;
    askToSignIn = signInDialog;
    showNewRecoveryCode = recoveryCodeDialog;
    importList = showImportWizard;
    backupNow = saveBackup;
}
