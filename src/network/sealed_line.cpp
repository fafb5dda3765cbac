#include "network/sealed_line.h"

void SealedLine::send(Frame frame) {
    if (!wire) return;
    if (placeIsKept)
        following.push_back(std::move(frame));
    else
        wire->send(sealed(std::move(frame), {++lastOut}));
}

SealedLine::Place SealedLine::keepPlace() {
    placeIsKept = true;
    return {++lastOut};
}

std::string SealedLine::sealed(Frame frame, Place place) const {
    frame.with("dir", own == End::main ? "m" : "d").with("ctr", place.number);
    if (!session.empty()) frame.with("session", session);
    return seal(key, frame.finished());
}

void SealedLine::sendSealed(std::string message) {
    if (wire) wire->send(std::move(message));
    sendFollowing();
}

void SealedLine::sendFollowing() {
    placeIsKept = false;
    for (Frame& frame : std::exchange(following, {})) send(std::move(frame));
}

void SealedLine::close() {
    sendFollowing();
    if (const auto closing = std::exchange(wire, nullptr)) closing->close();
}

bool SealedLine::isNext(const Json& frame) const {
    const auto* dir = textAt(frame, "dir");
    const Json& counter = at(frame, "ctr");
    return dir && *dir == (own == End::main ? "d" : "m") && counter.is_number_integer() &&
           counter.get<qint64>() > lastIn;
}

bool SealedLine::accept(const Json& frame) {
    if (!isNext(frame)) return false;
    const auto* named = textAt(frame, "session");
    if (own == End::main && lastIn == 0) {
        // The hello comes first and knows no session yet.
        if (!at(frame, "session").is_null() || at(frame, "ctr") != 1) return false;
    } else {
        if (!named || named->empty()) return false;
        if (session.empty()) session = *named;
        if (*named != session) return false;
    }
    lastIn = at(frame, "ctr").get<qint64>();
    return true;
}
