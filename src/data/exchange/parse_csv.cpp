#include "data/exchange/read_table.h"

#include <QStringTokenizer>
#include <algorithm>
#include <array>

// The one that stands most often in the first line, outside quotes.
static QChar separatorOf(QStringView text) {
    QStringView line;
    for (const QStringView candidate : QStringTokenizer(text, u'\n')) {
        line = candidate;
        if (!line.trimmed().isEmpty()) break;
    }
    constexpr std::array separators{u'\t', u';', u','};
    std::array<int, 3> counts{};
    bool quoted = false;
    for (const QChar c : line) {
        if (c == '"') quoted = !quoted;
        for (size_t i = 0; i < separators.size() && !quoted; ++i) counts[i] += c == separators[i];
    }
    const auto most = std::ranges::max_element(counts);
    return *most ? separators[size_t(most - counts.begin())] : u',';
}

Table parseCsv(const QString& written) {
    QString text = written;
    text.replace("\r\n", "\n").replace('\r', '\n');
    if (text.startsWith(QChar::ByteOrderMark)) text.remove(0, 1);
    const QChar separator = separatorOf(text);

    TableInMaking table;
    QString cell;
    bool quoted = false;
    const auto endCell = [&] {
        table.add(trimmedCell(cell));
        cell.resize(0);
    };
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        if (quoted) {
            const bool doubled = c == '"' && i + 1 < text.size() && text[i + 1] == '"';
            if (c != '"' || doubled) cell += c;
            quoted = c != '"' || doubled;
            i += doubled;
        } else if (c == '"' && cell.isEmpty())
            quoted = true;
        else if (c == separator)
            endCell();
        else if (c == '\n') {
            endCell();
            table.endRow();
        } else
            cell += c;
    }
    endCell();
    table.endRow();
    return table.take();
}
