#include "ui/job/notes_panel.h"
#include "models/format.h"
#include "ui/job/job_view.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"

namespace {

qsizetype placeOf(const QList<NoteEntry>& notes, const NoteEntry& wanted) {
    const auto isIt = [&](const NoteEntry& note) {
        return note.at == wanted.at && note.text == wanted.text && note.author == wanted.author &&
               note.system == wanted.system;
    };
    const auto at = std::ranges::find_if(notes, isIt);
    return at == notes.end() ? -1 : at - notes.begin();
}

void removeNote(const QString& jobId, const NoteEntry& note) {
    qsizetype place = -1;
    changeJob(jobId, [&](Job& job) {
        place = placeOf(job.notes, note);
        if (place >= 0) job.notes.removeAt(place);
    });
    if (place < 0) return;
    offer(tr("Note deleted"), tr("Undo"), [=] {
        changeJob(jobId, [&](Job& job) {
            if (placeOf(job.notes, note) < 0) job.notes.insert(std::min(place, job.notes.size()), note);
        });
    });
}

struct NoteLook {
    QString icon;
    QRgb color;
};
NoteLook lookOf(const NoteEntry& note) {
    if (note.system) return {"bolt", theme::at(0.4, theme::white)};
    if (note.internal) return {"lock", theme::amber};
    return {"visibility", theme::mint};
}

Element noteCard(const QString& jobId, const NoteEntry& note) {
    QStringList about{fmtDateTime(note.at)};
    if (!note.author.isEmpty()) about << note.author;
    if (!note.system) about << (note.internal ? tr("internal") : tr("on report"));
    const auto remove = when(!note.system, [&] {
        return press(icon("close", 17, theme::at(0.6, theme::white)))
            .looks({.radius = 15}, {.fill = 0x14FFFFFF, .radius = 15})
            .padding(6)
            .room(7)
            .tip(tr("Delete note"))
            .onTap([=] { removeNote(jobId, note); });
    });
    const NoteLook look = lookOf(note);
    return box(row({icon(look.icon, 20, look.color),
                    column({text(note.text).color(note.system ? theme::secondary : theme::white),
                            text(about.join(" · ")).font(12.5).color(theme::at(0.6, theme::white))})
                        .grow(),
                    remove})
                   .gap(14))
        .look({.fill = note.system ? theme::nothing : 0x09FFFFFF, .border = 0x14FFFFFF, .radius = 18})
        .padding({21, 8, 16, 8});
}

// What somebody left half written stays for when they come back to the job.
QHash<QString, QString>& unfinished() {
    static QHash<QString, QString> byJob;
    return byJob;
}

class NotesPanel : public View {
public:
    explicit NotesPanel(const QString& jobId)
        : id(jobId) {
        typed.set(unfinished().value(id));
        follow(*store);
    }

private:
    Element build() override {
        const Ref<Job> job = store->job(id);
        if (!job) return {};
        return column({composer(), padded({22, 10, 0, 0}, title(tr("Timeline"))), timeline(job)}).gap(12);
    }

    Element composer() {
        const auto turn = [this] {
            internal = !internal;
            refresh();
        };
        return panel(column({title(tr("Notes")),
                             field("", typed)
                                 .hint(tr("What did you find, try, order or tell the customer?"))
                                 .lines(2, 4)
                                 .onChange([this](const QString& now) { unfinished()[id] = now; })
                                 .name("new-note"),
                             wrap({chip(internal ? tr("Internal only") : tr("Show on customer report"),
                                        !internal, turn, internal ? "lock" : "visibility"),
                                   softButton(
                                       tr("Add note"), [this] { add(); }, "send")})
                                 .gap(12, 8)})
                         .gap(12))
            .padding(22, 16);
    }
    void add() {
        const QString text = typed.trimmed();
        if (text.isEmpty()) return typed.focus();
        edit([&](AppStore& shop) {
            if (const Ref<Job> job = shop.job(id)) shop.addNote(job, text, internal);
        });
        unfinished().remove(id);
        typed.clear();
        typed.focus();
    }

    // The newest first.
    Element timeline(const Ref<Job>& job) {
        constexpr int few = 8;
        const int all = int(job->notes.size()), hidden = showsAll ? 0 : std::max(0, all - few);
        const auto one = [id = id, job, all](int i) {
            return Line(column({noteCard(id, job->notes[all - 1 - i])})).key(QString::number(all - 1 - i));
        };
        const auto more = when(hidden > 0, [&] {
            return row({textButton(trn(hidden, "Show 1 more", "Show {n} more"),
                                   [this] {
                                       showsAll = true;
                                       refresh();
                                   })})
                .along(Along::center);
        });
        return column({list(all - hidden, one).gap(6).usualHeight(56).name("timeline"), more}).gap(6);
    }

    const QString id;
    FieldText typed;
    bool internal = true, showsAll = false;
};

} // namespace

Element notesPanel(const QString& jobId) { return view<NotesPanel>(jobId); }
