#pragma once

#include "network/main_link.h"

// One connection of another computer.
class MainSession : public std::enable_shared_from_this<MainSession> {
public:
    MainSession(MainLink& main, std::shared_ptr<Wire> wire)
        : main(&main)
        , wire(std::move(wire)) {}

    void received(std::string message); // messages are handled one after the other
    void ended();                       // the connection is gone

private:
    friend class MainLink;
    static Task<> handle(std::shared_ptr<MainSession> session, std::string message);
    Task<> handleFrame(std::string message);
    void identify(const std::string& message);
    Task<> hello(const Json& frame);
    void refuse(std::string_view type);
    void close();
    DeviceEntry* device() const;

    MainLink* main; // none once the connection has ended
    std::shared_ptr<Wire> wire;
    std::string deviceId;
    std::unique_ptr<SealedLine> line; // once the device is known
    bool greeted = false;
    Json nonce;
    size_t waitingBytes = 0;
    Chain messages;
};
