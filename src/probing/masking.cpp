#include "probing/masking.h"

#include <QRegularExpression>
#include <QSet>
#include <array>

namespace {

// Lines may end as on any system.
QRegularExpression pattern(const char* text, QRegularExpression::PatternOptions options = {}) {
    QRegularExpression made("(*ANYCRLF)" + QString::fromUtf8(text), options);
    Q_ASSERT_X(made.isValid(), text, qPrintable(made.errorString()));
    return made;
}
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;
constexpr auto eachLine = QRegularExpression::MultilineOption;

// Calls visit(match) for all matches.
template <class Visit>
void eachMatch(const QString& text, const QRegularExpression& pattern, const Visit& visit) {
    for (qsizetype from = 0;;) {
        const auto match = pattern.match(text, from, QRegularExpression::NormalMatch,
                                         QRegularExpression::DontCheckSubjectStringMatchOption);
        if (!match.isValid()) throw MaskingFailed();
        if (!match.hasMatch()) return;
        visit(match);
        from = std::max(match.capturedEnd(), from + 1);
    }
}

QString crossedOut(QStringView value) {
    QString masked;
    for (const uint character : value.toUcs4())
        masked +=
            QChar::isLetterOrNumber(character) ? QStringView(u"X") : QStringView(QChar::fromUcs4(character));
    return masked;
}

class Masked {
public:
    Masked(QString& text, const ProbeCancel::Signal& cancel)
        : text(text)
        , cancel(cancel) {}

    // Crosses out one group of every match (0 is all of it) that the condition holds for.
    template <class Condition>
    void operator()(const QRegularExpression& pattern, int group, const Condition& condition) {
        QString masked;
        qsizetype done = 0;
        eachMatch(text, pattern, [&](const QRegularExpressionMatch& match) {
            cancel.check();
            if (!condition(match, text)) return;
            masked += QStringView(text).mid(done, match.capturedStart(group) - done);
            masked += crossedOut(match.capturedView(group));
            done = match.capturedEnd(group);
        });
        cancel.check();
        if (done > 0) text = masked.append(QStringView(text).mid(done));
    }
    void operator()(const QRegularExpression& pattern, int group = 0) {
        (*this)(pattern, group, [](const auto&...) { return true; });
    }

private:
    QString& text;
    const ProbeCancel::Signal& cancel;
};

bool worthMasking(const QString& value) {
    static const QSet<QString> plainWords{"iphone",  "ipad",           "ipod",  "ipod touch", "iphone / ipad",
                                          "android", "android device", "phone", "tablet",     "unknown",
                                          "none",    "null",           "true",  "false",      "localhost"};
    return value.size() >= 4 && !plainWords.contains(value.toLower()) &&
           value.count(value[0]) < value.size() && crossedOut(value) != value;
}

bool isIdentifierKey(const QString& key) {
    static const QSet<QString> keys{"SerialNumber",
                                    "MLBSerialNumber",
                                    "Serial",
                                    "UniqueDeviceID",
                                    "UniqueChipID",
                                    "InternationalMobileEquipmentIdentity",
                                    "InternationalMobileEquipmentIdentity2",
                                    "MobileEquipmentIdentifier",
                                    "IntegratedCircuitCardIdentity",
                                    "InternationalMobileSubscriberIdentity",
                                    "PhoneNumber",
                                    "DeviceName",
                                    "WiFiAddress",
                                    "BluetoothAddress",
                                    "EthernetAddress",
                                    "AppleID",
                                    "ro.serialno",
                                    "ro.boot.serialno",
                                    "ril.serialnumber",
                                    "ro.ril.oem.imei",
                                    "persist.radio.imei",
                                    "net.hostname",
                                    "persist.sys.device_name",
                                    "net.bt.name"};
    return keys.contains(key);
}

bool sensitiveKey(const QString& key) {
    static const auto shortKey =
        pattern(R"((?<![a-z])(imei|meid|ecid|udid|iccid|imsi)s?(?![a-z])|imeisv)", anyCase);
    static const auto notKeyChar = pattern("[^a-z0-9]");
    static const auto keySplit = pattern("[^a-z0-9]+");
    static const std::array fragments{"serialn",
                                      "uniquechipid",
                                      "uniquedeviceid",
                                      "uniqueidentifier",
                                      "integratedcircuitcardidentity",
                                      "mobileequipmentident",
                                      "subscriberidentity",
                                      "phonenumber",
                                      "devicename",
                                      "hostname",
                                      "appleid",
                                      "account",
                                      "email",
                                      "username",
                                      "wifiaddr",
                                      "bluetoothaddr",
                                      "ethernetaddr",
                                      "macaddr",
                                      "wifimac",
                                      "btmac",
                                      "bdaddr",
                                      "btaddr",
                                      "btname",
                                      "dieid",
                                      "deviceid",
                                      "androidid",
                                      "cpuid",
                                      "uniqueno",
                                      "uuid",
                                      "guid",
                                      "buddyid",
                                      "ssid",
                                      "msisdn",
                                      "line1",
                                      "friendlyname",
                                      "remotename",
                                      "ipaddr",
                                      "ipv4",
                                      "ipv6"};
    static const QSet<QString> words{"did", "sn", "tel", "mdn", "ip", "alias"};

    if (key.contains(shortKey)) return true;
    const QString lower = key.toLower();
    const QString squeezed = QString(lower).remove(notKeyChar);
    const auto inKey = [&](const char* part) { return squeezed.contains(QLatin1String(part)); };
    if (squeezed.endsWith("serial") || std::any_of(fragments.begin(), fragments.end(), inKey)) return true;
    const QStringList parts = lower.split(keySplit);
    return std::any_of(parts.begin(), parts.end(), [](const QString& part) { return words.contains(part); });
}

// Asked again and again for the same few keys.
class SensitiveKeys {
public:
    explicit SensitiveKeys(int group)
        : group(group) {}
    bool operator()(const QRegularExpressionMatch& match, const QString&) const {
        const QString key = match.captured(group);
        const auto found = known.constFind(key);
        return found != known.cend() ? *found : *known.insert(key, sensitiveKey(key));
    }

private:
    int group;
    mutable QHash<QString, bool> known;
};

// Twenty digits are more than 64 bits hold.
QString hexadecimal(const QString& decimal) {
    unsigned __int128 value = 0;
    for (const QChar digit : decimal) value = value * 10 + unsigned(digit.digitValue());
    QString digits;
    for (; value; value /= 16) digits.prepend("0123456789abcdef"[int(value % 16)]);
    return digits;
}

// The same number as other tools may write it.
QStringList otherForms(const QString& identifier) {
    static const auto decimalId = pattern(R"(^\d{8,20}\z)");
    static const auto hexId = pattern(R"(^(?:0x)?[0-9A-Fa-f]{6,16}\z)", anyCase);
    static const auto hexLetter = pattern("[A-Fa-f]");
    if (identifier.contains(decimalId)) {
        const QString hex = hexadecimal(identifier);
        QStringList forms{"0x" + hex, "0x" + hex.rightJustified(16, '0')};
        if (hex.size() > 7) forms += hex;
        return forms;
    }
    const bool prefixed = identifier.startsWith("0x", Qt::CaseInsensitive);
    if (!identifier.contains(hexId) || !(prefixed || identifier.contains(hexLetter))) return {};
    const QString digits = QString::number(identifier.mid(prefixed ? 2 : 0).toULongLong(nullptr, 16));
    return digits.size() > 5 ? QStringList{digits} : QStringList();
}

// Finds the known values and their other forms anywhere; matches nothing when there are none.
QRegularExpression anyOf(const QStringList& known) {
    static const auto apostrophe = pattern("['’]");
    static const QRegularExpression spaces(R"(\s+)", QRegularExpression::UseUnicodePropertiesOption);
    QSet<QString> texts;
    for (const QString& value : known) {
        const QString trimmed = value.trimmed();
        if (!worthMasking(trimmed)) continue;
        texts += trimmed;
        const QString hostName = QString(trimmed).remove(apostrophe).replace(spaces, "-");
        for (const QString& form : otherForms(trimmed) + QStringList{hostName})
            if (worthMasking(form)) texts += form;
    }
    if (texts.isEmpty()) return pattern("(?!)");
    QStringList sorted(texts.begin(), texts.end());
    std::sort(sorted.begin(), sorted.end(),
              [](const QString& a, const QString& b) { return a.size() > b.size(); });
    for (QString& text : sorted) text = QRegularExpression::escape(text);
    return QRegularExpression(sorted.join('|'), anyCase);
}

void maskNamedValues(Masked& mask) {
    static const auto plistValue = pattern(R"((<key>([^<]*)</key>\s*<(string|data|integer)>)([^<]*)(</\3>))");
    static const auto plistData = pattern("(<data>)([^<]*)(</data>)");
    static const auto propValue = pattern(R"(^(\[([^\]]+)\]: \[)(.*)(\]\s*)$)", eachLine);
    static const auto labelValue =
        pattern(R"(^([ \t]*)([A-Za-z][\w.\- ]{0,60}?)([ \t]*[:=][ \t]*)(\S.*)$)", eachLine);
    static const auto jsonValue = pattern(
        R"re(((["'])([^"'\\\n]{1,80})\2[ \t]*:[ \t]*)("(?:[^"\\\n]++|\\.)*+"|'(?:[^'\\\n]++|\\.)*+'|\[[^\[\]\n]*\]|[^\s,{}\[\]"']+))re");
    static const auto inlineValue = pattern(
        R"re((?<![\w.\-])([A-Za-z][\w.\-]{0,60})([ \t]*[:=][ \t]*)("[^"\n]*"|'[^'\n]*'|\[[^\]\n]*\]|[^\s,;)\]}>]+))re");
    mask(plistValue, 4, SensitiveKeys(2));
    mask(plistData, 2);
    mask(propValue, 3, SensitiveKeys(2));
    mask(labelValue, 4, SensitiveKeys(2));
    mask(jsonValue, 4, SensitiveKeys(3));
    mask(inlineValue, 3, SensitiveKeys(1));
}

void maskNetworkNames(Masked& mask) {
    static const auto ssidValue =
        pattern(R"re((?<![A-Za-z])(B?SSID)(?!\w)([ \t]*[:=]?[ \t]*)("[^"\n]*"|[^,;<>\n]*))re", anyCase);
    static const auto networkName = pattern(
        R"re((\b(?:network|joined|joining|connected to|connecting to|associated with|associating with)[ \t]+)("[^"\n]*"|'[^'\n]*'))re",
        anyCase);
    static const auto joinedNetwork = pattern(
        R"re((\b(?:joined|joining|connected to|connecting to|associated with) network[ \t]+)([^\s,;"'][^,;\n]*?)(?=[ \t]+(?:on|with|at|via|ip|channel|rssi|bssid)\b|[,;]|$))re",
        anyCase | eachLine);
    mask(ssidValue, 3);
    mask(networkName, 2);
    mask(joinedNetwork, 2);
}

void maskShapes(Masked& mask) {
    static const std::array shapes{
        // MAC addresses
        pattern(
            R"((?<![0-9A-Fa-f:\-])[0-9A-Fa-f]{2}([:\-])(?:[0-9A-Fa-f]{2}\1){4}[0-9A-Fa-f]{2}(?![0-9A-Fa-f]))"),
        // E-mail addresses; begun only where a word begins, or a long word would be tried from each letter
        pattern(R"((?:\G|(?<![A-Za-z0-9._%+\-]))[A-Za-z0-9._%+\-]++@[A-Za-z0-9\-]+(?:\.[A-Za-z0-9\-]+)+)"),
        // UDIDs, old and new, and UUIDs
        pattern("(?<![0-9A-Fa-f])[0-9A-Fa-f]{40}(?![0-9A-Fa-f])"),
        pattern("(?<![0-9A-Fa-f])[0-9A-Fa-f]{8}-[0-9A-Fa-f]{16}(?![0-9A-Fa-f])"),
        pattern("(?<![0-9A-Fa-f])[0-9A-Fa-f]{8}-(?:[0-9A-Fa-f]{4}-){3}[0-9A-Fa-f]{12}(?![0-9A-Fa-f])"),
        // IMEI and ICCID in groups, and in one
        pattern(R"((?<![\d.])(?:\d{2}[ \-]\d{6}|\d{8})[ \-]\d{6}[ \-]\d{1,2}(?![\d.]))"),
        pattern(R"((?<![\d.])89\d{2}(?:[ \-]\d{4}){3}[ \-]\d{3,4}[Ff]?(?![\d.]))"),
        pattern(R"((?<!\d)\d{14,20}(?!\d))"),
        // Phone numbers with their country
        pattern(R"((?<![\w+])\+\d(?:[ \-.()]{0,2}\d){7,14}(?!\d))"),
        pattern(R"((?<![\w+])00[1-9](?:[ \-]?\d){7,13}(?!\d))")};
    for (const auto& shape : shapes) mask(shape);
}

void maskAddresses(Masked& mask) {
    static const auto ipv4 = pattern(
        R"((?<![\w.])(?:(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)\.){3}(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(?!\d|\.\d))");
    static const auto versionBefore =
        pattern(R"re((?<![A-Za-z])(?:version|build|firmware|fw|ver|revision|rev|release)[ \t\]\["':=]*\z)re",
                anyCase);
    static const auto ipv6 = pattern(
        R"((?<![\w:])(?:(?:[0-9A-Fa-f]{1,4}:){7}[0-9A-Fa-f]{1,4}|(?:[0-9A-Fa-f]{1,4}:){1,7}:(?:[0-9A-Fa-f]{1,4}(?::[0-9A-Fa-f]{1,4}){0,6})?|::[0-9A-Fa-f]{1,4}(?::[0-9A-Fa-f]{1,4}){0,6})(?![\w:]))");
    mask(ipv4, 0, [](const QRegularExpressionMatch& match, const QString& text) {
        const QString address = match.captured();
        const qsizetype start = match.capturedStart(), near = std::min<qsizetype>(start, 40);
        return !address.startsWith("127.") && !address.startsWith("255.") && address != "0.0.0.0" &&
               !text.mid(start - near, near).contains(versionBefore);
    });
    mask(ipv6, 0,
         [](const QRegularExpressionMatch& match, const QString&) { return match.capturedView() != u"::1"; });
}

void maskLabelledNumbers(Masked& mask) {
    static const auto phoneLabel = pattern(
        R"re((\b(?:phone|phonenumber|number|msisdn|tel|mdn|mobile|line1|line1number|caller|callerid)\b[ \t]*(?:[:=#]|is)?[ \t]*["'\[(]?[ \t]*)(\d(?:[ \-]?\d){7,}+)(?!\d))re",
        anyCase);
    static const auto idLabel = pattern(
        R"re((\b(?:imei\d?|imeisv|meid|iccid|imsi|ecid|udid|serial|serialno|sn|s/n|uuid|cpuid|msisdn|android_id|deviceid|device_id)\b[ \t]+(?:(?:is|#)[ \t]*)?)("[^"\n]*"|[^\s,;)\]}>]*\d[^\s,;)\]}>]*))re",
        anyCase);
    mask(phoneLabel, 2);
    mask(idLabel, 2);
}

void maskOwners(Masked& mask) {
    static const auto ownerName = pattern(
        R"((?<![\p{L}\p{N}])(\p{Lu}[\p{Ll}\-]*(?:['’]s|s))(?=[ \-_]+(?:iPhone|iPad|iPod|iMac|MacBook|Mac|AirPods|Apple Watch|Watch|Galaxy|Buds|Pixel|Phone|Tablet|Xperia|OnePlus|Redmi|Xiaomi|Huawei|Nokia|Moto|Headphones|Speaker)(?![\p{Ll}])))");
    mask(ownerName);
}

} // namespace

QStringList findIdentifiers(const QString& text) {
    static const auto plistScalar =
        pattern(R"(<key>([^<]*)</key>\s*<(?:string|integer)>([^<]*)</(?:string|integer)>)");
    static const auto propLine = pattern(R"(^\[([^\]]+)\]: \[(.*)\]\s*$)", eachLine);
    QStringList found;
    const auto add = [&](const QString& value) {
        if (value.size() >= 5 && worthMasking(value) && !found.contains(value)) found += value;
    };
    eachMatch(text, plistScalar, [&](const QRegularExpressionMatch& match) {
        if (!isIdentifierKey(match.captured(1).trimmed())) return;
        add(match.captured(2)
                .trimmed()
                .replace("&lt;", "<")
                .replace("&gt;", ">")
                .replace("&quot;", "\"")
                .replace("&apos;", "'")
                .replace("&amp;", "&"));
    });
    eachMatch(text, propLine, [&](const QRegularExpressionMatch& match) {
        if (isIdentifierKey(match.captured(1).trimmed())) add(match.captured(2).trimmed());
    });
    return found;
}

// Each step works on what the one before has left.
QString maskIdentifiers(QString text, const QStringList& known, const ProbeCancel::Signal& cancel) {
    Masked mask(text, cancel);
    maskNamedValues(mask);
    maskNetworkNames(mask);
    mask(anyOf(known));
    maskShapes(mask);
    maskAddresses(mask);
    maskLabelledNumbers(mask);
    maskOwners(mask);
    return text;
}
