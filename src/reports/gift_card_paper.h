#pragma once

#include "models/gift_card.h"
#include "reports/issuer.h"

// The voucher for the buyer, in the language of the shop's screens.
QByteArray buildGiftCardPdf(const GiftCard& card, const Issuer& issuer);
