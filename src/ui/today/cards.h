#pragma once

#include "data/today.h"
#include "ui/kit/element.h"

// The cards of Today, each in a file of its own. Those that have nothing to say take no room.

Element needsCard(const TodayModel& today);
Element selfCheckInCard();
Element appointmentsCard(Time now); // of today and the coming days
Element receiptsToSendCard();       // what got its real number after it was handed out
Element gettingStartedCard();

Element readyCard(const TodayModel& today); // named "ready-to-collect"
Element stagesCard(const TodayModel& today);
Element moneyCard(const TodayModel& today, Time now);
Element waitingCard(const TodayModel& today, Time now);
Element checklistCard(const TodayModel& today, Time now);
Element activityCard(const TodayModel& today, Time now);
