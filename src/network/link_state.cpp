#include "network/link_state.h"

#include "network/crypto.h"

namespace {

constexpr char fileName[] = "shop_link.json";
constexpr std::array roles{"solo", "main", "member"};

std::string optionalText(const Json& object, const char* key) {
    const Json& value = at(object, key);
    return value.is_null() ? std::string() : plainText(value);
}

const Json& listAt(const Json& object, const char* key) {
    static const Json none = Json::array();
    const Json& value = at(object, key);
    if (value.is_null()) return none;
    if (!value.is_array()) throw UnreadableData("a list was expected");
    return value;
}

const Json& mapAt(const Json& object, const char* key) {
    static const Json none = Json::object();
    const Json& value = at(object, key);
    if (value.is_null()) return none;
    if (!value.is_object()) throw UnreadableData("an object was expected");
    return value;
}

std::vector<std::string> textsAt(const Json& object, const char* key) {
    std::vector<std::string> texts;
    for (const Json& item : listAt(object, key)) texts.push_back(plainText(item));
    return texts;
}

QByteArray keyFrom(const Json& value) {
    const auto key = fromBase64(value);
    if (!key) throw UnreadableData("a key was expected");
    return *key;
}

Json base64(const QByteArray& key) { return key.toBase64().toStdString(); }

DeviceEntry readDevice(const Json& object) {
    return {.id = plainText(at(object, "id")),
            .name = optionalText(object, "name"),
            .platform = optionalText(object, "platform"),
            .key = at(object, "key").is_null() ? QByteArray() : keyFrom(at(object, "key")),
            .joinedAt = readMoment(at(object, "joinedAt")).value_or(Time::now()),
            .lastSeen = readMoment(at(object, "lastSeen"))};
}

Json toJson(const DeviceEntry& device) {
    return {{"id", device.id},
            {"name", device.name},
            {"platform", device.platform},
            {"key", base64(device.key)},
            {"joinedAt", writtenMoment(device.joinedAt)},
            {"lastSeen", device.lastSeen ? Json(writtenMoment(*device.lastSeen)) : Json()}};
}

std::string newDeviceId() { return randomBytes(8).toHex().toStdString(); }

} // namespace

std::string LinkState::text() const {
    Json deviceList = Json::object(), removed = Json::object();
    for (const auto& [id, device] : devices) deviceList[id] = toJson(device);
    for (const auto& [id, key] : removedKeys) removed[id] = base64(key);
    Json before{{"role", roles[size_t(role)]},
                {"shopId", shopId},
                {"shopName", shopName},
                {"mainName", mainName},
                {"deviceId", deviceId},
                {"keys", keys},
                {"deviceKey", deviceKey.isEmpty() ? Json() : base64(deviceKey)},
                {"mainAddresses", mainAddresses},
                {"mainPort", mainPort},
                {"mainFingerprint", mainFingerprint},
                {"joinedAt", joinedAt ? Json(writtenMoment(*joinedAt)) : Json()},
                {"lastSeq", dataFileIsBehind ? 0 : lastSeq}};
    const Json after{
        {"toSend", toSend}, {"devices", deviceList}, {"removedKeys", removed}, {"tempCounter", tempCounter}};

    // The records are put in as the texts that they are.
    std::string out = jsonText(before);
    out.back() = ',';
    out += R"("outbox":)" + textOf({outbox.begin(), outbox.end()}) + R"(,"outboxBase":{)";
    bool first = true;
    for (const auto& [key, version] : outboxBase) {
        if (!std::exchange(first, false)) out += ',';
        out += jsonText(key) + ':' + version.text();
    }
    return out + "}," + jsonText(after).substr(1);
}

LinkState LinkState::read(const Json& object) {
    LinkState state;
    const auto* role = textAt(object, "role");
    for (size_t i = 0; i < roles.size(); ++i)
        if (role && *role == roles[i]) state.role = LinkRole(i);
    state.shopId = optionalText(object, "shopId");
    state.shopName = optionalText(object, "shopName");
    state.mainName = optionalText(object, "mainName");
    state.deviceId = optionalText(object, "deviceId");
    if (state.deviceId.empty()) state.deviceId = newDeviceId();
    if (at(object, "keys").is_object()) state.keys = at(object, "keys");
    if (at(object, "deviceKey").is_string()) state.deviceKey = keyFrom(at(object, "deviceKey"));
    state.mainAddresses = textsAt(object, "mainAddresses");
    state.mainPort = int(wholeAt(object, "mainPort"));
    state.mainFingerprint = optionalText(object, "mainFingerprint");
    state.joinedAt = readMoment(at(object, "joinedAt"));
    state.lastSeq = wholeAt(object, "lastSeq");
    for (const Json& item : listAt(object, "outbox")) {
        if (!item.is_object()) throw UnreadableData("a change was expected");
        state.outbox.push_back(RecordChange::read(item));
    }
    for (const auto& [key, record] : mapAt(object, "outboxBase").items())
        state.outboxBase[key] = record.is_object() ? Version(record) : Version();
    state.toSend = textsAt(object, "toSend");
    for (const auto& [id, device] : mapAt(object, "devices").items()) state.devices[id] = readDevice(device);
    for (const auto& [id, key] : mapAt(object, "removedKeys").items())
        if (key.is_string()) state.removedKeys[id] = keyFrom(key);
    state.tempCounter = int(wholeAt(object, "tempCounter"));
    return state;
}

Task<LinkState> LinkState::load(NetworkFiles& files) {
    const auto text = co_await files.read(fileName);
    if (text) {
        bool damaged = false;
        try {
            const Json object = readJson(*text);
            if (object.is_object()) co_return read(object);
            damaged = true;
        } catch (const UnreadableData&) {
            damaged = true;
        }
        if (damaged)
            co_await files.replace(
                std::string(fileName) + ".unreadable-" + std::to_string(Time::now().micros() / 1000), *text);
    }
    LinkState fresh;
    fresh.deviceId = newDeviceId();
    co_return fresh;
}

Task<> LinkStateFile::save() {
    co_await saves.run([this] { return write(); });
}

Task<> LinkStateFile::write() { co_await files.replace(fileName, state.text()); }
