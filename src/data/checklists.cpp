#include "data/checklists.h"

#include "l10n/l10n.h"

#include <QRegularExpression>
#include <span>

namespace {

struct Entry {
    const char *category, *label;
    int weight; // in the health score; 5 is critical
    bool onTablets = true;
};
constexpr bool phonesOnly = false;

constexpr Entry mobile[] = {
    {trLater("Power"), trLater("Powers on and boots"), 5},
    {trLater("Display"), trLater("Display: pixels, lines, burn-in, brightness"), 3},
    {trLater("Display"), trLater("Touchscreen: full surface responds"), 3},
    {trLater("Battery"), trLater("Battery health (record % from Settings)"), 3},
    {trLater("Battery"), trLater("Charging via cable"), 3},
    {trLater("Battery"), trLater("Wireless charging"), 1},
    {trLater("Cameras"), trLater("Rear camera(s) and focus"), 2},
    {trLater("Cameras"), trLater("Front camera"), 2},
    {trLater("Cameras"), trLater("Flash / torch"), 1},
    {trLater("Audio"), trLater("Earpiece speaker"), 2, phonesOnly},
    {trLater("Audio"), trLater("Loudspeaker"), 2},
    {trLater("Audio"), trLater("Microphone(s)"), 2},
    {trLater("Controls"), trLater("Power / side button"), 2},
    {trLater("Controls"), trLater("Volume buttons"), 1},
    {trLater("Controls"), trLater("Vibration motor"), 1, phonesOnly},
    {trLater("Biometrics"), trLater("Face ID / Touch ID / fingerprint"), 2},
    {trLater("Connectivity"), trLater("Wi-Fi"), 2},
    {trLater("Connectivity"), trLater("Bluetooth"), 1},
    {trLater("Connectivity"), trLater("Cellular / SIM"), 2, phonesOnly},
    {trLater("Connectivity"), trLater("GPS / location"), 1},
    {trLater("Sensors"), trLater("Proximity and ambient light"), 1, phonesOnly},
    {trLater("Condition"), trLater("Liquid damage indicators"), 2},
    {trLater("Condition"), trLater("Frame, back glass and housing"), 1},
};

constexpr Entry laptop[] = {
    {trLater("Power"), trLater("Powers on, POSTs and boots to OS"), 5},
    {trLater("Display"), trLater("Display: pixels, backlight, lines"), 3},
    {trLater("Display"), trLater("Hinges and lid"), 1},
    {trLater("Input"), trLater("Keyboard: all keys"), 3},
    {trLater("Input"), trLater("Trackpad and clicks"), 2},
    {trLater("Battery"), trLater("Battery holds charge"), 3},
    {trLater("Battery"), trLater("Charger and charging port"), 3},
    {trLater("Storage"), trLater("Storage health (SMART)"), 5},
    {trLater("Memory"), trLater("Memory test (RAM)"), 3},
    {trLater("Thermal"), trLater("Fans and temperatures under load"), 2},
    {trLater("Audio / video"), trLater("Speakers"), 1},
    {trLater("Audio / video"), trLater("Microphone"), 1},
    {trLater("Audio / video"), trLater("Webcam"), 1},
    {trLater("Connectivity"), trLater("USB / USB-C ports"), 2},
    {trLater("Connectivity"), trLater("Video output (HDMI / DisplayPort)"), 1},
    {trLater("Connectivity"), trLater("Wi-Fi"), 2},
    {trLater("Connectivity"), trLater("Bluetooth"), 1},
    {trLater("Condition"), trLater("Liquid damage / corrosion"), 2},
    {trLater("Condition"), trLater("Chassis and cosmetics"), 1},
};

constexpr Entry desktop[] = {
    {trLater("Power"), trLater("Power supply"), 5},
    {trLater("Power"), trLater("POST and boot to OS"), 5},
    {trLater("Display"), trLater("Video output / built-in display"), 3},
    {trLater("Storage"), trLater("Storage health (SMART)"), 5},
    {trLater("Memory"), trLater("Memory test (RAM)"), 3},
    {trLater("Thermal"), trLater("Fans, dust and temperatures"), 2},
    {trLater("Connectivity"), trLater("USB and front-panel ports"), 2},
    {trLater("Connectivity"), trLater("Network (LAN / Wi-Fi)"), 2},
    {trLater("Audio / video"), trLater("Audio output"), 1},
    {trLater("Condition"), trLater("Noise, case and cosmetics"), 1},
};

constexpr Entry audio[] = {
    {trLater("Power"), trLater("Powers on / standby works"), 5},
    {trLater("Power"), trLater("Protection relay engages"), 3},
    {trLater("Power"), trLater("Fuses and mains wiring safe"), 5},
    {trLater("Output"), trLater("Left channel output"), 3},
    {trLater("Output"), trLater("Right channel output"), 3},
    {trLater("Output"), trLater("DC offset within spec (record mV)"), 3},
    {trLater("Output"), trLater("Bias / idle current set (record mA)"), 2},
    {trLater("Output"), trLater("Hum and noise floor"), 2},
    {trLater("Output"), trLater("Clean at rated power (no clipping/oscillation)"), 2},
    {trLater("Controls"), trLater("Volume pot: no crackle"), 2},
    {trLater("Controls"), trLater("Balance and tone controls"), 1},
    {trLater("Controls"), trLater("Input selector and switches"), 2},
    {trLater("Inputs / outputs"), trLater("Line inputs"), 2},
    {trLater("Inputs / outputs"), trLater("Phono stage"), 1},
    {trLater("Inputs / outputs"), trLater("Tape / pre-out / main-in"), 1},
    {trLater("Inputs / outputs"), trLater("Headphone output"), 1},
    {trLater("Inputs / outputs"), trLater("Speaker terminals and A/B switching"), 2},
    {trLater("Condition"), trLater("Meters, lamps and display"), 1},
    {trLater("Condition"), trLater("Chassis, knobs and cosmetics"), 1},
};

constexpr Entry turntable[] = {
    {trLater("Power"), trLater("Powers on, platter starts"), 5},
    {trLater("Drive"), trLater("Speed 33 / 45 within spec (record %)"), 3},
    {trLater("Drive"), trLater("Wow and flutter / speed stability"), 2},
    {trLater("Drive"), trLater("Pitch control and reset"), 2},
    {trLater("Tonearm"), trLater("Tonearm bearings and lift"), 3},
    {trLater("Tonearm"), trLater("Tracking force and anti-skate set"), 2},
    {trLater("Tonearm"), trLater("Cartridge and stylus condition"), 3},
    {trLater("Output"), trLater("Left and right channel output"), 3},
    {trLater("Output"), trLater("Hum / grounding"), 2},
    {trLater("Output"), trLater("Phono cable and ground lead"), 1},
    {trLater("Condition"), trLater("Dust cover, hinges and feet"), 1},
    {trLater("Condition"), trLater("Platter mat, strobe and lights"), 1},
};

constexpr Entry djGear[] = {
    {trLater("Power"), trLater("Powers on / boots"), 5},
    {trLater("Power"), trLater("Firmware version recorded"), 1},
    {trLater("Connectivity"), trLater("USB / computer connection (Rekordbox, Serato)"), 3},
    {trLater("Outputs"), trLater("Master output L/R"), 3},
    {trLater("Outputs"), trLater("Booth output"), 2},
    {trLater("Outputs"), trLater("Headphone cue"), 2},
    {trLater("Inputs"), trLater("Mic input"), 1},
    {trLater("Controls"), trLater("Channel faders"), 2},
    {trLater("Controls"), trLater("Crossfader"), 3},
    {trLater("Controls"), trLater("EQ and trim knobs"), 2},
    {trLater("Controls"), trLater("Jog wheels (touch and rotation)"), 3},
    {trLater("Controls"), trLater("Buttons and performance pads"), 2},
    {trLater("Controls"), trLater("Pitch / tempo faders"), 2},
    {trLater("Display"), trLater("Screens and LEDs"), 1},
    {trLater("Condition"), trLater("Chassis and cosmetics"), 1},
};

constexpr Entry gamesConsole[] = {
    {trLater("Power"), trLater("Powers on"), 5},
    {trLater("Power"), trLater("Boots to dashboard"), 5},
    {trLater("Display"), trLater("HDMI output"), 3},
    {trLater("Media"), trLater("Disc drive"), 2},
    {trLater("Controls"), trLater("Controllers and pairing"), 2},
    {trLater("Storage"), trLater("Storage health"), 3},
    {trLater("Thermal"), trLater("Fans and thermals"), 2},
    {trLater("Connectivity"), trLater("Wi-Fi / LAN"), 2},
    {trLater("Connectivity"), trLater("USB ports"), 1},
    {trLater("Condition"), trLater("Case and cosmetics"), 1},
};

constexpr Entry wearable[] = {
    {trLater("Power"), trLater("Powers on"), 5},
    {trLater("Display"), trLater("Display"), 3},
    {trLater("Display"), trLater("Touch input"), 3},
    {trLater("Battery"), trLater("Battery life"), 3},
    {trLater("Battery"), trLater("Charging"), 3},
    {trLater("Sensors"), trLater("Heart rate / health sensors"), 2},
    {trLater("Controls"), trLater("Buttons / crown"), 2},
    {trLater("Connectivity"), trLater("Pairing with phone"), 2},
    {trLater("Condition"), trLater("Water seal"), 1},
    {trLater("Condition"), trLater("Case and strap"), 1},
};

constexpr Entry camera[] = {
    {trLater("Power"), trLater("Powers on, battery recognised"), 5},
    {trLater("Imaging"), trLater("Sensor: dead or hot pixels, dust"), 3},
    {trLater("Imaging"), trLater("Autofocus and image stabilisation"), 3},
    {trLater("Imaging"), trLater("Shutter fires at all speeds (record count)"), 3},
    {trLater("Lens"), trLater("Lens mount, contacts and aperture"), 3},
    {trLater("Lens"), trLater("Zoom and focus rings, haze or fungus"), 2},
    {trLater("Display"), trLater("Rear screen and viewfinder"), 2},
    {trLater("Controls"), trLater("Dials, buttons and card door"), 2},
    {trLater("Media"), trLater("Memory card slots read and write"), 2},
    {trLater("Connectivity"), trLater("USB, HDMI, Wi-Fi"), 1},
    {trLater("Condition"), trLater("Body, seals and rubber grips"), 1},
};

constexpr Entry drone[] = {
    {trLater("Power"), trLater("Battery and charger, cell balance"), 5},
    {trLater("Flight"), trLater("Motors spin up evenly, no noise"), 5},
    {trLater("Flight"), trLater("Propellers and arms undamaged"), 3},
    {trLater("Flight"), trLater("IMU and compass calibrated"), 3},
    {trLater("Flight"), trLater("GPS lock and return-to-home"), 3},
    {trLater("Camera"), trLater("Gimbal moves freely and levels"), 3},
    {trLater("Camera"), trLater("Camera records video and photos"), 2},
    {trLater("Link"), trLater("Remote controller pairing and range"), 3},
    {trLater("Link"), trLater("Obstacle sensors"), 2},
    {trLater("Power"), trLater("Firmware version recorded"), 1},
    {trLater("Condition"), trLater("Shell, legs and cosmetics"), 1},
};

constexpr Entry scooter[] = {
    {trLater("Power"), trLater("Powers on, display shows no error code"), 5},
    {trLater("Battery"), trLater("Battery voltage and range (record V)"), 3},
    {trLater("Battery"), trLater("Charging port and charger"), 3},
    {trLater("Drive"), trLater("Motor runs under load"), 5},
    {trLater("Brakes"), trLater("Front and rear brakes"), 5},
    {trLater("Brakes"), trLater("Electronic brake / regen"), 2},
    {trLater("Wheels"), trLater("Tyres, inner tubes and pressure"), 3},
    {trLater("Wheels"), trLater("Bearings and wheel play"), 2},
    {trLater("Frame"), trLater("Folding mechanism and stem play"), 3},
    {trLater("Lights"), trLater("Front, rear and brake lights"), 2},
    {trLater("Controls"), trLater("Throttle, bell and buttons"), 2},
    {trLater("Condition"), trLater("Frame, deck and water ingress"), 1},
};

constexpr Entry anything[] = {
    {trLater("Power"), trLater("Powers on safely"), 5},
    {trLater("Function"), trLater("Main function works"), 5},
    {trLater("Power"), trLater("Cables and mains safety"), 3},
    {trLater("Controls"), trLater("Controls and switches"), 2},
    {trLater("Connectivity"), trLater("Ports and connectivity"), 2},
    {trLater("Condition"), trLater("Case and cosmetics"), 1},
};

std::span<const Entry> entriesOf(DeviceType type) {
    switch (type) {
    case DeviceType::phone:
    case DeviceType::tablet: return mobile;
    case DeviceType::laptop: return laptop;
    case DeviceType::desktop: return desktop;
    case DeviceType::audio: return audio;
    case DeviceType::turntable: return turntable;
    case DeviceType::djGear: return djGear;
    case DeviceType::console: return gamesConsole;
    case DeviceType::wearable: return wearable;
    case DeviceType::camera: return camera;
    case DeviceType::drone: return drone;
    case DeviceType::scooter: return scooter;
    case DeviceType::other: break;
    }
    return anything;
}

// "Audio / video" gives audio_video.
QString keyForm(const QString& text) {
    static const QRegularExpression others("[^a-z0-9]+"), ends("^_|_$");
    return text.toLower().replace(others, "_").remove(ends);
}

} // namespace

QList<CheckResult> checklistFor(DeviceType type) {
    QList<CheckResult> checks;
    for (const Entry& entry : entriesOf(type)) {
        if (type == DeviceType::tablet && !entry.onTablets) continue;
        CheckResult check;
        check.category = entry.category;
        check.label = entry.label;
        check.key = "m." + keyForm(check.category) + "." + keyForm(check.label);
        check.weight = entry.weight;
        checks.append(check);
    }
    return checks;
}
