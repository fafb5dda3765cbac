#pragma once

#include "data/store.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"

Elements cancelAndSave(Action cancel, Action save, bool canSave = true);
// Puts what takes the record away at the far left, in red.
Elements withRemoval(const QString& label, Action remove, Elements buttons);
Task<bool> askToDiscard(); // what was typed

// A dialog that edits one record, or makes a new one, and answers with its id. Return saves in every field.
// Escape or a click beside the dialog doesn't throw away what was typed without a question.
template <class R> class RecordDialog : public View {
protected:
    RecordDialog(LeaveWith<QString> leave, const R& opened)
        : leave(std::move(leave))
        , id(opened.id)
        , form(opened, [this] { refresh(); }) {
        form.submit = [this] { start(save()); };
        this->leave.ask([this] { return mayLeave(); });
        follow(*store, [this] {
            if (const auto now = stored()) form.follow(*now);
            refresh();
        });
    }
    virtual std::shared_ptr<const R> stored() const = 0; // none for a new one, or when it was deleted
    virtual Task<> save() = 0;

    // The record as it is to be stored.
    R edited() const {
        const auto now = stored();
        R record = now ? *now : *form;
        form.saveTo(record);
        return record;
    }
    Elements buttons() {
        return cancelAndSave([this] { leave(); }, [this] { start(save()); });
    }
    virtual bool hasTyped() const { return form.hasTyped(); }

    const LeaveWith<QString> leave;
    const QString id;
    Form<R> form;

private:
    Task<bool> mayLeave() {
        if (!hasTyped()) co_return true;
        co_return co_await askToDiscard();
    }
};
