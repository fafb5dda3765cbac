/*
 * Offers the call that makes a job's repair information form.
 */
#pragma once

#include "reports/job_blocks.h"

QByteArray buildRepairInformationForm(const JobRecords& records, const Issuer& issuer);
