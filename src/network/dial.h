#pragma once

#include "network/socket_wire.h"
#include "util/task.h"

// Connects to another computer; none when it doesn't answer within five seconds.
Task<std::shared_ptr<SocketWire>> dial(QString host, int port, QString path);
