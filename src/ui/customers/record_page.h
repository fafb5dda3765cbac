#pragma once

#include "models/job.h"
#include "models/records.h"
#include "ui/kit/layer.h"
#include "ui/kit/panel.h"

// What the pages of a customer and of a device have in common.

struct RecordPageParts {
    QString title;
    Action leave, edit, remove;
    Elements about;   // on the left in a wide window
    Elements history; // on the right
    Action checkIn;   // of a device
    bool isWide = true;
    int padding = 28;
};
Element recordPage(RecordPageParts parts);
Element deletedRecord(const QString& message, const Action& leave);

// A part of the page: a heading, perhaps with something to do, and what belongs to it.
Element section(const QString& title, Element trailing, Element body);
Element sectionAction(const QString& label, const QString& icon, Action act);
Element greyLine(const QString& words);
// The rows in a section are lower than those of a page.
inline Panel inSection(Panel tile) { return tile.padding(12, 7).minHeight(56); }
Element jobsInSection(const Records<Job>& jobs, const QString& hintWithoutAny);
