#pragma once

#include "network/crypto.h"

#include <memory>

// A connection to another computer of the shop that carries texts. Its owner tells what arrives.
class Wire {
public:
    virtual ~Wire() = default;
    virtual void send(std::string message) = 0;
    virtual void close() = 0; // after what was sent before
    // The other end is known: long messages may come, and perhaps it takes long ones in pieces.
    virtual void trust(bool /*takesPieces*/) {}
};

// A message, made piece by piece: records go in as the texts that they are.
class Frame {
public:
    explicit Frame(std::string_view type)
        : text(R"({"type":)" + jsonText(type)) {}
    Frame& with(std::string_view key, const Json& value) { return withText(key, jsonText(value)); }
    Frame& withText(std::string_view key, std::string_view json) {
        text.append(",\"").append(key).append("\":").append(json);
        return *this;
    }
    std::string finished() const { return text + '}'; }

private:
    std::string text;
};

// Messages from this length on are opened and read where it holds up nobody.
inline constexpr size_t longMessage = 100'000;

// What both ends of a session do alike: every message is sealed, numbered and bound to its session, so that
// nobody can forge, repeat or redirect one.
class SealedLine {
public:
    enum class End { main, member };

    SealedLine(std::shared_ptr<Wire> wire, QByteArray key, End own)
        : wire(std::move(wire))
        , key(std::move(key))
        , own(own) {}

    void send(Frame frame);
    // For what takes long to make or to seal, which may happen on another thread. Its place is kept: what is
    // sent meanwhile follows it. When the line is closed first, this one message stays away.
    struct Place {
        qint64 number;
    };
    Place keepPlace();
    std::string sealed(Frame frame, Place place) const;
    void sendSealed(std::string message);
    void close(); // after all that was sent
    void trust(const Json& greeting) { wire->trust(at(greeting, "pieces") == true); }
    bool isOpen() const { return wire != nullptr; }

    Json opened(std::string_view message) const { return open(key, message); } // throws LinkAuthError
    std::string openedText(std::string_view message) const { return openText(key, message); }
    // Whether this is the other end's next message. The member takes the session from the first one.
    bool accept(const Json& frame);
    bool isNext(const Json& frame) const; // whatever its session

    std::string session;

private:
    void sendFollowing();

    std::shared_ptr<Wire> wire; // none once closed
    QByteArray key;
    End own;
    qint64 lastIn = 0, lastOut = 0;
    bool placeIsKept = false;
    std::vector<Frame> following;
};
