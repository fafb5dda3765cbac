#pragma once

#include <QString>

class AppStore;
struct Customer;
struct Job;

// What a job's customer, device and so on are called where there may be none.

QString customerName(const AppStore& shop, const Job& job); // "Unknown customer" without one
QString deviceName(const AppStore& shop, const Job& job);   // "Device" without one
QString technicianName(const Job& job);                     // "Unassigned" without one
// Its title, else what was charged for; as it was written, to be translated by trLabel.
QString repairName(const Job& job);

// How to address a customer: the first name, of the contact person where a business has one.
QString firstName(const Customer& customer);
