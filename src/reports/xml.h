#pragma once

#include <QString>
#include <vector>

// An XML document as a tree that is written as it reads. Every text is escaped.
struct XmlAttribute {
    const char* name;
    QString value;
};

struct XmlElement {
    // Without a name, the element is left out.
    const char* name = nullptr;
    std::vector<XmlAttribute> attributes = {};
    QString value = {};
    std::vector<XmlElement> children = {};
};

// One element a line, indented by its depth.
QString xmlDocument(const XmlElement& root);
