/*
 * Declares one function for each section of the settings, returning a finished Element. The
 * settings page can place the sections without knowing the view classes that build them.
 */
#pragma once

#include "ui/kit/element.h"

// The panels of the settings page.

Element businessPanel();
Element languagePanel();
Element displayPanel();
Element regionPanel();
Element invoicesPanel();
Element numberSeriesPanel();
Element paymentDetailsPanel();
Element counterPanel();
Element warrantyPanel();
Element intakeTermsPanel();
Element messageTemplatesPanel();
Element emailPanel();
Element smsPanel();
Element techniciansPanel();
Element staffPanel();
Element repairRulesPanel();
Element automaticBackupPanel();
Element dataPanel();
Element assistantPrivacyPanel();
Element assistantPanel();
Element platformPanel();
Element aboutPanel();
