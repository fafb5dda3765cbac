#pragma once

#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"

// What a dialog edits of a record. Only what was edited there goes into the stored record, which another
// computer may have changed meanwhile.

template <class T> struct Edited {
    explicit Edited(const T& stored)
        : now(stored)
        , before(stored) {}
    void saveTo(T& field) const {
        if (now != before) field = now;
    }
    T now;
    const T before;
};

struct EditedText {
    explicit EditedText(const QString& stored)
        : now(stored)
        , before(stored) {}
    bool isEdited() const { return now.text() != before; }
    void saveTo(QString& field) const {
        if (isEdited()) field = now.text().trimmed();
    }
    FieldText now;
    const QString before;
};

// A dialog that saves one record and answers with its id. Escape or a click beside it doesn't throw away what
// was typed without a question.
class RecordDialog : public View {
protected:
    explicit RecordDialog(LeaveWith<QString> leave);
    Field input(const QString& label, const EditedText& text);
    virtual Task<> save() = 0;
    Elements buttons();

    const LeaveWith<QString> leave;
    bool typed = false;

private:
    Task<bool> mayLeave();
};
