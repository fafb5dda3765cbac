#pragma once

#include "ui/documents/preview.h"

// Offers the ways in which this computer can hand a document on.
Task<> shareDocument(FinishedDocument document);
// The same; false when the person thought better of it.
Task<bool> wasShared(FinishedDocument document);
