#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

#include <QRandomGenerator>
#include <cmath>

// What the shop holds for its customers: points for what they paid, and gift cards.

// --- Points ---

static double roundPoints(double points) { return std::round(points * 10'000) / 10'000; }

double AppStore::pointsFor(double amount) const {
    const bool earned = settings.loyaltyEvery > 0 && settings.pointValue > 0 && amount > 0;
    return earned ? amount / settings.loyaltyEvery : 0;
}

double AppStore::addPoints(const std::optional<QString>& customerId, double points) {
    const Ref<Customer> owner = customer(customerId.value_or(QString()));
    if (!owner || points == 0) return 0;
    const double before = owner->points, after = roundPoints(std::max(0.0, before + points));
    change(owner).points = after;
    return roundPoints(after - before);
}

double AppStore::pointsGivenFor(const Payment& payment) const {
    if (payment.points) return *payment.points;
    return isVoucherMethod(payment.method) ? 0 : pointsFor(payment.amount) - pointsFor(-payment.amount);
}

double AppStore::pointsGivenFor(const Job& job) const {
    double given = 0;
    for (const Payment& payment : job.payments) given += pointsGivenFor(payment);
    return given;
}

double AppStore::redeemPoints(Ref<Customer> customer) {
    const Edit edit(*this);
    customer = storedOrGiven(customer);
    const double whole = std::floor(customer->points);
    if (settings.loyaltyEvery <= 0 || settings.pointValue <= 0 || whole < 1) return 0;
    const double amount = roundToCents(whole * settings.pointValue);
    Customer& own = change(customer);
    own.points = roundPoints(own.points - whole);
    own.credit = roundToCents(own.credit + amount);
    log(tr("{points} points turned into {amount} credit for {name}",
           {{"points", qint64(whole)}, {"amount", fmtMoney(amount)}, {"name", own.name}}));
    return amount;
}

// --- Gift cards ---

QString AppStore::newGiftCode() const {
    static constexpr QLatin1String symbols("ABCDEFGHJKLMNPQRSTUVWXYZ23456789"); // none that look alike
    QString code;
    do {
        code.clear();
        for (int i = 0; i < 8; ++i) {
            if (i == 4) code += '-';
            code += symbols[QRandomGenerator::system()->bounded(int(symbols.size()))];
        }
    } while (giftCardByCode(code));
    return code;
}

Ref<GiftCard> AppStore::sellGiftCard(const QString& method, double amount) {
    const Edit edit(*this);
    amount = roundToCents(amount);
    if (!(amount > 0)) throw Refusal(tr("A gift card needs an amount"));
    refuseVoucher(method);
    const Ref<GiftCard> card = add(GiftCard{
        .code = newGiftCode(), .amount = amount, .method = method, .seller = signedIn.value_or(QString())});
    log(tr("Gift card {code} sold: {amount}", {{"code", card->code}, {"amount", fmtMoney(amount)}}));
    return card;
}

void AppStore::refuseExpired(const GiftCard& card) {
    if (card.expiredAt(Time::now()))
        throw Refusal(tr("This gift card expired on {date}.", {{"date", fmtDate(card.expires)}}));
}

void AppStore::addBalance(const Ref<GiftCard>& card, double amount) {
    GiftCard& own = change(card);
    own.balance = roundToCents(own.balance + amount);
}

Ref<GiftCard> AppStore::giftCardByCode(const QString& code) const {
    const QString plain = plainCode(code);
    if (plain.isEmpty()) return {};
    const auto found =
        std::ranges::find_if(giftCards, [&](const auto& card) { return plainCode(card->code) == plain; });
    return found == giftCards.end() ? Ref<GiftCard>() : *found;
}

std::optional<Payment> AppStore::payWithGiftCard(Ref<Job> job, const QString& code) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    const Ref<GiftCard> card = giftCardByCode(code);
    if (!card) throw Refusal(tr("No gift card with this code."));
    refuseExpired(*card);
    const double amount = roundToCents(std::min(card->balance, job->balance(settings)));
    if (amount <= moneyTolerance) return {};
    addBalance(card, -amount);
    const Payment payment{.amount = amount, .method = tr("Gift card"), .note = card->code};
    addPayment(job, payment);
    return payment;
}
