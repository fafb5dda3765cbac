#include "probing/masking.h"

#include <QElapsedTimer>
#include <gmock/gmock.h>

namespace {

QString masked(const QString& text, const QStringList& known = {}) { return maskIdentifiers(text, known); }

TEST(Masking, CrossesOutWhatNamesAPhoneOrAPerson) {
    const std::vector<std::pair<QString, QString>> cases{
        {"[ro.serialno]: [R5CR1234ABC]", "[ro.serialno]: [XXXXXXXXXXX]"},
        {"[ro.serialno]: [R5CR1234ABC]\r\n[a]: [b]\r\n", "[ro.serialno]: [XXXXXXXXXXX]\r\n[a]: [b]\r\n"},
        {"<key>SerialNumber</key>\n\t<string>F4XQ7K2LM9</string>",
         "<key>SerialNumber</key>\n\t<string>XXXXXXXXXX</string>"},
        {"<key>Anything</key><data>\nAAEC+w==\n</data>", "<key>Anything</key><data>\nXXXX+X==\n</data>"},
        {"Wi-Fi MAC: 3c:06:30:1f:a8:42", "Wi-Fi MAC: XX:XX:XX:XX:XX:XX"},
        {"{\"imei\": \"35 391812 046177 9\", \"model\": \"A52\"}",
         "{\"imei\": \"XX XXXXXX XXXXXX X\", \"model\": \"A52\"}"},
        {"wlan0 SSID Fjordly 5G, level=-50", "wlan0 SSID XXXXXXX XX, level=-50"},
        {"joined network Café Ærø on channel 6", "joined network XXXX XXX on channel 6"},
        {"connected to \"Mit net\" now", "connected to \"XXX XXX\" now"},
        {"seen 3c:06:30:1f:a8:42 near", "seen XX:XX:XX:XX:XX:XX near"},
        {"wrote to mette@havnens.example today", "wrote to XXXXX@XXXXXXX.XXXXXXX today"},
        {"a@b.cd_e@f.gh", "X@X.XX_X@X.XX"},
        {"device 00008110-000A4C2E1A38801E gone", "device XXXXXXXX-XXXXXXXXXXXXXXXX gone"},
        {"call +45 12 34 56 78 back", "call +XX XX XX XX XX back"},
        {"from 192.168.1.20 and fe80::1c2b:3", "from XXX.XXX.X.XX and XXXX::XXXX:X"},
        {"caller 12 34 56 78 rang", "caller XX XX XX XX rang"},
        {"imei is 35A9 known", "imei is XXXX known"},
        {"pair Mette's iPhone", "pair XXXXX'X iPhone"},
        {"𝐀 person: name 😀, serial 𝐀1", "𝐀 person: name 😀, serial XX"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(masked(text), expected) << qPrintable(text);
}

TEST(Masking, LeavesTheRestAsItWas) {
    for (const char* text :
         {"[ro.build.version.release]: [14]", "<key>ProductType</key><string>iPhone14,5</string>",
          "firmware version: 1.2.3.4", "from 127.0.0.1 to 255.255.255.0 and 0.0.0.0 or ::1", "1.2.3.4.5",
          "phone 1234567", "imei unknown", "Mette's iPhoneography", "  level: 85\n  temperature: 271\n\n",
          "12:30:45 up 14 days, 😀 ok", ""})
        EXPECT_EQ(masked(text), text);
}

TEST(Masking, FindsKnownValuesInEveryForm) {
    const QString text = "<key>DeviceName</key><string>Mette’s &quot;13&quot;</string>\n"
                         "<key>UniqueChipID</key><integer>1234567890123</integer>\n"
                         "<key>PhoneNumber</key><string>none</string>\n[net.hostname]: [android-77]\n";
    const QStringList known = findIdentifiers(text);
    EXPECT_THAT(known, testing::ElementsAre("Mette’s \"13\"", "1234567890123", "android-77"));

    EXPECT_EQ(masked("host metteS-\"13\".local", known), "host XXXXXX-\"XX\".local");
    EXPECT_EQ(masked("chip 0x11f71fb04cb, 0x0000011F71FB04CB", known),
              "chip XXXXXXXXXXXXX, XXXXXXXXXXXXXXXXXX");
    EXPECT_EQ(masked("chip 11f71fb04cb", known), "chip XXXXXXXXXXX");
    EXPECT_EQ(masked("code 1048575 here", {"0x0fffff"}), "code XXXXXXX here");
    EXPECT_EQ(masked("abcdef-12 abcdef", {"abcdef", "abcdef-12"}), "XXXXXX-XX XXXXXX");
    EXPECT_EQ(masked("an iPhone abc aaaa", {"iphone", "abc", "aaaa"}), "an iPhone abc aaaa");
}

TEST(Masking, IsQuickForTheLongestAnswers) {
    const std::vector<QByteArray> pieces{
        "05-01 12:00:01.123  1023  1450 I wpa_supplicant: wlan0: CTRL-EVENT state=3 id=0x7f level=-50\n",
        "<key>Part</key>\n<string>a value</string>\n",
        "QUJDREVGR0hJSktMTU5PUFFSU1RVVldYWVo",
        "\"abc\\\"d ",
        " ",
        "["};
    for (const QByteArray& piece : pieces) {
        QElapsedTimer watch;
        watch.start();
        EXPECT_NO_THROW(masked(piece.repeated(8 * 1024 * 1024 / piece.size()))) << piece.constData();
        EXPECT_LT(watch.elapsed(), 20000) << piece.constData();
    }
}

} // namespace
