#include "ui/shared/scan_code.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/shared/camera.h"
#include "ui/shared/read_code.h"
#include "util/background.h"
#include "util/errors.h"

#include <QDebug>

namespace {

class ScanPage : public View {
public:
    ScanPage(LeaveWith<QString> leave, ScanRequest request)
        : leave(std::move(leave))
        , request(std::move(request))
        , camera(openCamera({.seen = [this](const QImage& picture) { look(picture); },
                             .failed = [this](std::exception_ptr error) { fail(error); }})) {}

private:
    Element build() override {
        Elements actions;
        if (!failed && camera->hasTorch())
            actions.push_back(
                iconButton(torch ? "flash_on" : "flash_off", tr("Torch"), [this] { turnTorch(); }));
        return fullPage({.title = request.title.isEmpty() ? tr("Scan job label") : request.title,
                         .close = [this] { leave(); },
                         .actions = std::move(actions),
                         .body = failed ? failure() : view()});
    }
    Element view() {
        const QString hint =
            request.hint.isEmpty() ? tr("Point the camera at the QR code on the label") : request.hint;
        const Look frame{.border = theme::white, .radius = 20, .borderWidth = 3};
        const auto words = box(text(hint).weight(theme::medium).align(Qt::AlignHCenter))
                               .look({.fill = theme::at(0.6, theme::black), .radius = 18})
                               .padding(18, 8);
        return stack({cameraPicture(now), centered(box({}).look(frame).size(240, 240)),
                      column({fill(), words, space(40)}).across(Across::center)});
    }
    Element failure() {
        return centered(
            column(
                {text(tr("The camera is not available. Allow camera access for Quelmo in system settings."))
                     .align(Qt::AlignHCenter),
                 outlinedButton(tr("Cancel"), [this] { leave(); })})
                .gap(20)
                .across(Across::center)
                .padding(24)
                .maxWidth(480));
    }

    void look(const QImage& picture) {
        now = picture;
        refresh();
        if (!std::exchange(reading, true)) start(read(picture));
    }
    // Pictures that come meanwhile are only shown.
    Task<> read(QImage picture) {
        const QString code = co_await background.run([picture] { return readCode(picture); });
        if (!code.isEmpty()) co_return leave(code); // nothing more is read
        reading = false;
    }
    void fail(const std::exception_ptr& error) {
        qWarning().noquote() << "scanner:" << errorText(error);
        failed = true;
        refresh();
    }
    void turnTorch() {
        torch = !torch;
        camera->setTorch(torch);
        refresh();
    }

    const LeaveWith<QString> leave;
    const ScanRequest request;
    QImage now;
    bool reading = false, failed = false, torch = false;
    const std::unique_ptr<Camera> camera;
    Background background{1};
};

} // namespace

Task<std::optional<QString>> scanCode(ScanRequest request) {
    const auto code = co_await ask<QString>(
        [request](const LeaveWith<QString>& leave) { return view<ScanPage>(leave, request); },
        {.kind = LayerKind::page});
    co_return code;
}
