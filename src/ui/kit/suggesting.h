#pragma once

#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"

#include <QObject>

struct Suggestion {
    QString icon, title, detail;
    Action choose;
};

// A text field that offers what could be meant, in a list below it, while somebody types. Return takes the
// marked line, which the arrows move; Escape closes the list.
//     suggestingField(field(tr("Model"), model), [this](const QString& typed) { return models(typed); })
class SuggestingField : public View {
public:
    using Find = std::function<std::vector<Suggestion>(const QString& typed)>;
    // Which line Return takes before the arrows were used.
    enum class Marked { first, none };
    SuggestingField(Field field, Find find, Marked atFirst);
    ~SuggestingField() override;
    void update(Field newField, Find newFind, Marked) {
        field = std::move(newField), find = std::move(newFind);
    }

    // What the field and its list share.
    struct Offer;

private:
    Element build() override;
    void offer(const QString& typed);
    void open();
    void close();
    void step(int by);
    void choose(int which);
    const FieldText& typedText() const { return static_cast<const FieldSpec&>(*field.get()).text; }

    Field field;
    Find find;
    const Marked atFirst;
    std::shared_ptr<Offer> offered;
    std::optional<Leave> list; // while it is open
    QObject focusWatch;
};
inline Placed suggestingField(Field field, SuggestingField::Find find,
                              SuggestingField::Marked atFirst = SuggestingField::Marked::first) {
    return view<SuggestingField>(std::move(field), std::move(find), atFirst);
}
