/*
 * Turns a tree of elements into indented XML text: after the declaration, write goes down the tree
 * depth first and appends to one string.
 */
#include "reports/xml.h"

#include <QList>

namespace {

// Signs that XML can't hold, not even escaped.
bool isForbidden(char32_t sign) {
    return (sign < 0x20 && sign != '\t' && sign != '\n' && sign != '\r') || sign == 0xFFFE ||
           sign == 0xFFFF || (sign >= 0xD800 && sign < 0xE000);
}

QString escaped(const QString& text) {
    QString result;
    // Goes by code points, not UTF-16 units, so that a valid surrogate pair counts as one sign and
    // isn't dropped as forbidden.
    for (const char32_t sign : text.toUcs4()) {
        switch (sign) {
        case '&': result += "&amp;"; break;
        case '<': result += "&lt;"; break;
        case '>': result += "&gt;"; break;
        case '"': result += "&quot;"; break;
        case '\'': result += "&apos;"; break;
        default:
            if (!isForbidden(sign)) result += QString::fromUcs4(&sign, 1);
        }
    }
    return result;
}

void write(const XmlElement& element, int depth, QString& to) {
    // This leaves out the children as well.
    if (!element.name) return;
    const QString indent(2 * depth, ' '), name = element.name;
    to += indent + "<" + name;
    for (const XmlAttribute& attribute : element.attributes)
        to += QStringLiteral(" %1=\"").arg(attribute.name) + escaped(attribute.value) + "\"";
    to += ">" + escaped(element.value);
    // Without children the end tag follows the value directly, since a line break or indent there
    // would become part of the value.
    if (!element.children.empty()) {
        to += "\n";
        for (const XmlElement& child : element.children) write(child, depth + 1, to);
        to += indent;
    }
    to += "</" + name + ">\n";
}

} // namespace

QString xmlDocument(const XmlElement& root) {
    // Callers have to encode the text as UTF-8 to match this.
    QString text = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n";
    write(root, 0, text);
    return text;
}
