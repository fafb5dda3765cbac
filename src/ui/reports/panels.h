#pragma once

#include "data/business_report.h"
#include "ui/kit/element.h"

// The panels of the reports page that show the figures of its period.
Element taxPanel(const BusinessReport& report);
Element moneyPanel(const BusinessReport& report);
Element costsPanel(const BusinessReport& report);
Element workshopPanel(const BusinessReport& report);
Element bestSellersPanel(const BusinessReport& report);
