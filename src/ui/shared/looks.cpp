#include "ui/shared/looks.h"

QRgb stageColor(JobStatus status) {
    switch (status) {
    case JobStatus::intake: return 0xFF8D969E;
    case JobStatus::diagnosing: return theme::amber;
    case JobStatus::awaitingApproval: return theme::notice;
    case JobStatus::repairing:
    case JobStatus::testing: return 0xFF6A70FF;
    case JobStatus::ready: return theme::mint;
    case JobStatus::collected: return theme::secondary;
    case JobStatus::cancelled: return theme::rose;
    }
    return theme::secondary;
}

QRgb stageTextColor(JobStatus status) {
    switch (status) {
    case JobStatus::intake: return 0xFFC7CBD1;
    case JobStatus::diagnosing: return 0xFFFFC285;
    case JobStatus::awaitingApproval: return 0xFFEBD27A;
    case JobStatus::repairing:
    case JobStatus::testing: return theme::paleLavender;
    case JobStatus::ready: return theme::paleMint;
    case JobStatus::collected: return theme::secondary;
    case JobStatus::cancelled: return 0xFFFFB0B7;
    }
    return theme::secondary;
}

QRgb checkColor(CheckStatus status) {
    switch (status) {
    case CheckStatus::pass: return theme::good;
    case CheckStatus::warn: return theme::warning;
    case CheckStatus::fail: return theme::error;
    case CheckStatus::notTested: return theme::secondary;
    case CheckStatus::info: return theme::lavender;
    }
    return theme::secondary;
}

QString deviceIcon(DeviceType type) {
    switch (type) {
    case DeviceType::phone: return "smartphone";
    case DeviceType::tablet: return "tablet";
    case DeviceType::laptop: return "laptop";
    case DeviceType::desktop: return "desktop_windows";
    case DeviceType::audio: return "speaker";
    case DeviceType::turntable: return "album";
    case DeviceType::djGear: return "equalizer";
    case DeviceType::console: return "sports_esports";
    case DeviceType::wearable: return "watch";
    case DeviceType::camera: return "photo_camera";
    case DeviceType::drone: return "airplanemode_active";
    case DeviceType::scooter: return "electric_scooter";
    case DeviceType::other: return "devices";
    }
    return "devices";
}

QString customerIcon(CustomerKind kind) {
    return kind == CustomerKind::business ? "business" : "person_outline";
}

QString contactLine(const Customer& customer) {
    QStringList parts{customer.phone, customer.email};
    parts.removeAll(QString());
    return parts.join(" · ");
}
