#include "ui/today/add_note.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/view.h"
#include "ui/shop/record_dialog.h"

namespace {

struct Note {
    QString text;
    Time at;
};

class NoteDialog : public View {
public:
    NoteDialog(LeaveWith<Note> leave, Time now)
        : leave(std::move(leave))
        , at(Time::local(now.year(), now.month(), now.day(), std::min(now.hour() + 1, 23))) {}

private:
    Element build() override {
        const auto save = [this] { leave(Note{typed.text(), at}); };
        return dialogPanel({.title = tr("Add to today"),
                            .body = column({field(tr("What needs doing?"), typed).autofocus().onSubmit(save),
                                            row({outlinedButton(
                                                fmtTime(at), [this] { return chooseTime(); }, "schedule")})})
                                        .gap(16),
                            .actions = cancelAndSave([this] { leave(); }, save),
                            .width = 420});
    }
    Task<> chooseTime() {
        const auto time = co_await shown(
            pickTime({.title = tr("What needs doing?"), .start = QTime(at.hour(), at.minute())}));
        if (!time) co_return;
        at = Time::local(at.year(), at.month(), at.day(), time->hour(), time->minute());
        refresh();
    }

    const LeaveWith<Note> leave;
    FieldText typed;
    Time at;
};

} // namespace

Task<> addNote(Time now) {
    const auto note =
        co_await ask<Note>([now](const LeaveWith<Note>& leave) { return view<NoteDialog>(leave, now); });
    if (!note || note->text.trimmed().isEmpty()) co_return;
    edit([&](AppStore& shop) { shop.addTodayNote(note->text.trimmed(), note->at); });
}
