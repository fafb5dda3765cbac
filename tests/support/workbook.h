#pragma once

#include <QFile>
#include <QTemporaryDir>
#include <stdexcept>
#include <zip.h>

// A ZIP archive of these files, as a workbook is one.
inline QByteArray zipped(const QList<std::pair<QString, QByteArray>>& files, const char* password = nullptr) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("archive.zip");
    zip_t* zip = zip_open(QFile::encodeName(path).constData(), ZIP_CREATE, nullptr);
    for (const auto& [name, bytes] : files) {
        const auto index =
            zip_file_add(zip, name.toUtf8().constData(),
                         zip_source_buffer(zip, bytes.constData(), zip_uint64_t(bytes.size()), 0), 0);
        if (password) zip_file_set_encryption(zip, zip_uint64_t(index), ZIP_EM_AES_256, password);
    }
    if (zip_close(zip) != 0) throw std::runtime_error("the archive could not be written");
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error("the archive could not be read");
    return file.readAll();
}

// A workbook with one sheet, whose rows are given as they stand in its file.
inline QByteArray workbook(const QByteArray& rows, const QByteArray& sharedTexts = {}) {
    QList<std::pair<QString, QByteArray>> files{
        {"xl/worksheets/sheet1.xml", "<worksheet><sheetData>" + rows + "</sheetData></worksheet>"}};
    if (!sharedTexts.isEmpty()) files.append({"xl/sharedStrings.xml", "<sst>" + sharedTexts + "</sst>"});
    return zipped(files);
}
