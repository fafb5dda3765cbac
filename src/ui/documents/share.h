#pragma once

#include "ui/documents/preview.h"

// Offers the ways in which this computer can hand a document on.
Task<> shareDocument(FinishedDocument document);
