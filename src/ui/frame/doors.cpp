#include "ui/frame/doors.h"
#include "ui/assistant/ask_dialog.h"
#include "ui/bench/add_manual.h"
#include "ui/bench/bench_page.h"
#include "ui/bench/open_board.h"
#include "ui/bench/open_manual.h"
#include "ui/checkin/check_in.h"
#include "ui/collect/collect_page.h"
#include "ui/counter/credit_note.h"
#include "ui/counter/gift_cards.h"
#include "ui/counter/sale_done.h"
#include "ui/customers/customer_dialog.h"
#include "ui/customers/customer_page.h"
#include "ui/customers/device_dialog.h"
#include "ui/customers/device_page.h"
#include "ui/documents/job_papers.h"
#include "ui/exchange/import_wizard.h"
#include "ui/exchange/save_backup.h"
#include "ui/frame/global_search.h"
#include "ui/frame/pages.h"
#include "ui/frame/shell.h"
#include "ui/hours/hours_panel.h"
#include "ui/job/job_page.h"
#include "ui/job/line_dialog.h"
#include "ui/job/payment_dialog.h"
#include "ui/lock/pins.h"
#include "ui/lock/recovery_code.h"
#include "ui/messages/composer.h"
#include "ui/messages/tell_customer.h"
#include "ui/network/join_page.h"
#include "ui/network/network_panel.h"
#include "ui/settings/activity_log.h"
#include "ui/shop/allowed.h"
#include "ui/shop/appointment_dialog.h"
#include "ui/shop/shop_network.h"
#include "ui/stock/item_dialog.h"
#include "ui/stock/item_picker.h"
#include "ui/stock/used_devices.h"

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
    openJobPage = showJobPage;
    startNewJob = checkInAndPrint;
    collectJob = showCollectPage;
    editCustomer = showCustomerDialog;
    editDevice = showDeviceDialog;
    editPriceItem = showPriceItemDialog;
    writeMessage = showComposer;
    tellCustomer = tellTheCustomer;
    offerMessage = [](const QString& jobId, MessageKind kind) { offerToWrite(jobId, kind); };
    openCustomer = showCustomerPage;
    openDevice = showDevicePage;
    payWithGiftCard = payJobWithGiftCard;
    creditJob = creditAJob;
    showSaleDone = [](QString saleId) -> Task<> { co_await showSaleDoneDialog(saleId); };
    usedDevices = usedDevicesView;
    searchEverywhere = showGlobalSearch;
    openActivityLog = showActivityLog;
    bookAppointment = [](const QString& customerId) { return showAppointmentDialog(customerId); };
    askNewPin = newPinDialog;
    askToSignIn = signInDialog;
    showNewRecoveryCode = recoveryCodeDialog;
    openBench = showBench;
    openManual = showManual;
    openBoardFile = pickBoard;
    openSampleBoard = showSampleBoard;
    addManual = showAddManual;
    importList = showImportWizard;
    askAboutShop = showAskDialog;
    hoursWorked = hoursPanel;
    backupNow = saveBackup;
    takePayment = showPaymentDialog;
    takeInvoicePayment = showInvoicePaymentDialog;
    editLine = showLineDialog;
    pickPriceItem = showItemPicker;
    shopNetworkPanel = networkPanel;
    joinMyShop = showJoinPage;
}
