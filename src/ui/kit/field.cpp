#include "ui/kit/field.h"
#include "l10n/names.h"
#include "ui/kit/canvas.h"
#include "ui/kit/edit_menu.h"
#include "ui/kit/frame_label.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/scroll.h"
#include "ui/kit/text.h"
#include "ui/kit/window.h"

#include <QAbstractTextDocumentLayout>
#include <QContextMenuEvent>
#include <QFontMetricsF>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPaintEvent>
#include <QPainter>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextDocument>
#include <QValidator>

namespace {

constexpr int sidePadding = 14, iconRoom = 30;
constexpr int noteGap = 5; // between the field and what stands below it

// Plain typing without any dress of its own; the field around it paints the rest.
template <class Edit> void undress(Edit& edit) {
    edit.setFrame(false);
    QPalette palette = edit.palette();
    palette.setColor(QPalette::Base, Qt::transparent);
    palette.setColor(QPalette::Text, theme::color(theme::white));
    palette.setColor(QPalette::PlaceholderText, theme::color(theme::hint));
    palette.setColor(QPalette::Highlight, theme::color(theme::at(0.55, theme::indigo)));
    palette.setColor(QPalette::HighlightedText, theme::color(theme::white));
    edit.setPalette(palette);
}

// Leaves Ctrl+K, the search, to the page. On Linux it would delete the rest of the line.
template <class Edit> class Typing : public Edit {
public:
    using Edit::Edit;

protected:
    static bool isForThePage(const QKeyEvent& key) {
        return key.key() == Qt::Key_K && key.modifiers() == Qt::ControlModifier;
    }
    bool event(QEvent* event) override {
        if (event->type() != QEvent::ShortcutOverride || !isForThePage(*static_cast<QKeyEvent*>(event)))
            return Edit::event(event);
        event->ignore();
        return true;
    }
    void keyPressEvent(QKeyEvent* event) override {
        isForThePage(*event) ? event->ignore() : Edit::keyPressEvent(event);
    }
};

class LineEdit : public Typing<QLineEdit> {
public:
    explicit LineEdit(QWidget* parent)
        : Typing(parent) {
        undress(*this);
        setTextMargins(-2, 0, 0, 0); // Qt adds 2
    }
    bool leavesReturn = true; // to the page, where nothing is done with it here

private:
    void keyPressEvent(QKeyEvent* event) override {
        const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        // Return with another key belongs to the page.
        if (isReturn && event->modifiers() & ~Qt::KeypadModifier) return event->ignore();
        if (isReturn && event->isAutoRepeat()) return; // one press answers one question
        Typing::keyPressEvent(event);
        if (isReturn) event->setAccepted(!leavesReturn);
    }
    void focusInEvent(QFocusEvent* event) override {
        const bool isGiven = event->reason() == Qt::OtherFocusReason; // neither by mouse nor by Tab
        if (isGiven && !hasSelectedText() && cursorPosition() == 0) end(false);
        Typing::focusInEvent(event);
    }
    void contextMenuEvent(QContextMenuEvent* event) override { showEditMenu(*this, event->pos()); }
};

// Drops what isn't a digit while it is typed or pasted.
class Digits : public QValidator {
public:
    Digits(int atMost, QObject* parent)
        : QValidator(parent)
        , atMost(atMost) {}
    State validate(QString& typed, int& cursor) const override {
        const auto isOther = [](QChar c) { return c < u'0' || c > u'9'; };
        cursor -= int(std::count_if(typed.begin(), typed.begin() + cursor, isOther));
        typed.removeIf(isOther);
        typed.truncate(atMost);
        cursor = std::min(cursor, int(typed.size()));
        return Acceptable;
    }

private:
    int atMost;
};

class TextEdit : public Typing<QPlainTextEdit> {
public:
    explicit TextEdit(QWidget* parent)
        : Typing(parent) {
        undress(*this);
        setTabChangesFocus(true);
        document()->setDocumentMargin(0);
        setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        viewport()->setAutoFillBackground(false);
        // Lines are wrapped; a blank that hangs over the edge moves nothing aside.
        connect(horizontalScrollBar(), &QScrollBar::valueChanged, horizontalScrollBar(),
                [bar = horizontalScrollBar()] { bar->setValue(0); });
    }
    void setFrame(bool framed) { setFrameShape(framed ? StyledPanel : NoFrame); }
    std::function<void()> onReturn; // otherwise it starts a new line, as it does with Shift

private:
    void keyPressEvent(QKeyEvent* event) override {
        const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        if (!onReturn || !isReturn || event->modifiers() & ~Qt::KeypadModifier)
            return Typing::keyPressEvent(event);
        if (!event->isAutoRepeat()) onReturn();
    }
    void contextMenuEvent(QContextMenuEvent* event) override { showEditMenu(*this, event->pos()); }
};

} // namespace

class FieldNode : public Node {
public:
    ~FieldNode() override {
        if (state && state->node == this) state->node = nullptr;
        trailing.reset();
        note.reset();
        QObject::disconnect(edit(), nullptr, frame, nullptr);
        Canvas* canvas = frame;
        frame = nullptr;
        if (canvas) canvas->removeEventFilter(canvas);
        Canvas::release(canvas);
    }
    QWidget* edit() const { return line ? static_cast<QWidget*>(line) : text; }
    QString typed() const { return line ? line->text() : text->toPlainText(); }
    void overwrite(const QString& wanted) {
        lengthBefore = int(wanted.size());
        if (typed() == wanted) return;
        const bool quiet = std::exchange(silent, true);
        line ? line->setText(wanted) : text->setPlainText(wanted);
        if (line && !line->hasFocus()) line->home(false); // a long text is seen from its beginning
        if (text) text->moveCursor(QTextCursor::End);     // as in a field of one line
        silent = quiet;
        refit();
    }
    void takeFocus(bool selectAll) {
        if (auto* window = dynamic_cast<Window*>(edit()->window())) window->giveFocus(*edit());
        if (selectAll) line ? line->selectAll() : text->selectAll();
        bringIntoView(*edit());
    }

private:
    class Frame;
    const FieldSpec& own() const { return static_cast<const FieldSpec&>(spec()); }
    QWidget* widget() const override { return frame; }
    QString shownText() const override { return own().label; }
    void visit(const std::function<void(Node&)>& see) const override {
        if (trailing) see(*trailing);
        if (note) see(*note);
    }
    void apply(const Spec& now, const Spec* before) override;
    void make(const FieldSpec& wanted);
    bool bind(const FieldText& wanted);
    void takeOver(const FieldNode& before);
    void showHint();
    void submit() {
        if (!isLeaving(*this)) perform(own().submit);
    }
    void changed();
    void capitalize();
    void refit() {
        if (line) return;
        relayout();
        frame->update();
    }
    int linesTyped() const {
        int lines = 0;
        for (QTextBlock b = text->document()->begin(); b.isValid(); b = b.next()) {
            text->document()->documentLayout()->blockBoundingRect(b); // has its lines broken
            lines += std::max(1, b.layout()->lineCount());
        }
        return lines;
    }
    // With one line in it.
    int lineHeight() const { return frameHeight() + (own().large ? theme::scaled(12) : 0); }
    int lineStep() const { return edit()->fontMetrics().lineSpacing(); }
    int linesNeeded() const { return line ? 1 : std::clamp(linesTyped(), own().lines, own().maxLines); }
    QSize doMeasure(int maxWidth) override {
        linesMeasured = linesNeeded();
        return {maxWidth, lineHeight() + (linesMeasured - 1) * lineStep() + noteHeight(maxWidth)};
    }
    int noteHeight(int width) const {
        return note ? noteGap + note->measure(width - 2 * sidePadding).height() : 0;
    }
    void doPlace() override;
    void paint(QPainter&, const QRect&) override {}
    bool hasRaisedLabel() const override { return !own().label.isEmpty(); }
    // An empty field says what it is for in place of what is typed.
    bool isCut() const override {
        const QString& words = own().label.isEmpty() ? own().hint : own().label;
        return typed().isEmpty() && widthOf(words, 14) > edit()->width();
    }
    bool labelIsUp() const { return !own().label.isEmpty() && (edit()->hasFocus() || !typed().isEmpty()); }

    std::shared_ptr<FieldText::State> state;
    Canvas* frame = nullptr;
    LineEdit* line = nullptr;
    TextEdit* text = nullptr;
    std::unique_ptr<Node> trailing, note;
    bool silent = false;
    int lengthBefore = 0;
    int capitalMade = -1; // where the latest word began small
    int linesMeasured = 0;
    double scale = 0; // of the texts, as it stands
};

// The field's surface, border, label and icon. The label stands in the field while that is empty, and moves
// up into the border to make room for what is typed.
class FieldNode::Frame : public Canvas {
public:
    Frame(FieldNode& node, QWidget* parent)
        : Canvas(node, parent) {
        setCursor(Qt::IBeamCursor);
    }

private:
    FieldNode* field() const { return static_cast<FieldNode*>(node); }
    void mousePressEvent(QMouseEvent*) override {
        if (node) field()->edit()->setFocus(Qt::MouseFocusReason);
    }
    bool eventFilter(QObject*, QEvent* event) override {
        if (node && (event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut)) {
            field()->showHint();
            update();
        }
        return false;
    }
    void paintEvent(QPaintEvent* event) override {
        if (!node) return;
        const FieldSpec& own = field()->own();
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        if (!own.enabled) painter.setOpacity(0.5);
        const bool focused = field()->edit()->hasFocus(), wrong = !own.error.isEmpty();
        const QRectF surface = rect().adjusted(0, labelRise(), 0, -field()->noteHeight(width()));
        const QRgb border = wrong ? theme::error : focused ? theme::at(0.6, theme::white) : theme::line;
        paintLook(painter, surface, {.fill = theme::field, .border = border, .radius = 12});
        if (!own.icon.isEmpty())
            drawIcon(painter, own.icon,
                     QRectF(sidePadding, labelRise(), 20,
                            std::min<double>(field()->lineHeight(), surface.height())),
                     20, theme::at(0.6, theme::white));
        paintLabel(painter, own, surface);
        painter.setOpacity(1);
        paintChildren(*node, painter, event->rect());
    }
    void paintLabel(QPainter& painter, const FieldSpec& own, const QRectF& surface) {
        if (own.label.isEmpty()) return;
        if (!field()->labelIsUp()) {
            const QWidget* edit = field()->edit();
            paintLine(painter,
                      QRectF(edit->x(), labelRise(), edit->width(),
                             std::min<double>(field()->lineHeight(), surface.height())),
                      own.label, 14, theme::at(0.5, theme::white));
            return;
        }
        paintFrameLabel(painter, own.label, width());
    }
};

void FieldNode::make(const FieldSpec& wanted) {
    auto* surface = new Frame(*this, parent()->canvas());
    frame = surface;
    if (wanted.maxLines > 1) {
        text = new TextEdit(frame);
        QObject::connect(text, &QPlainTextEdit::textChanged, frame, [this] { changed(); });
    } else {
        line = new LineEdit(frame);
        QObject::connect(line, &QLineEdit::textChanged, frame, [this] { changed(); });
        QObject::connect(line, &QLineEdit::textEdited, frame, [this] { capitalize(); });
        QObject::connect(line, &QLineEdit::returnPressed, frame, [this] { submit(); });
    }
    edit()->installEventFilter(frame);
    edit()->setFocusPolicy(Qt::StrongFocus);
    frame->setFocusProxy(edit());
    frame->setFocusPolicy(Qt::StrongFocus);
}

void FieldNode::changed() {
    if (!frame || !frame->node) return;
    frame->update();
    if (silent) return;
    state->text = typed();
    refit();
    if (line && line->hasFocus()) bringIntoView(*line); // somebody scrolled away from it, and types on
    if (const auto tell = own().changed) perform([tell, now = state->text] { tell(now); });
}

void FieldNode::capitalize() {
    const QString now = line->text();
    const int last = int(now.size()) - 1;
    const bool grew = last >= lengthBefore;
    lengthBefore = int(now.size());
    if (!own().capitals || !grew || line->cursorPosition() != now.size()) return;
    const auto replace = [this](int at, QChar letter) {
        line->setSelection(at, 1);
        line->insert(letter);
        line->end(false);
    };
    if (now[last].isSpace()) {
        const int word = std::exchange(capitalMade, -1);
        if (word > 0 && endsInSmallWord(now.left(last))) replace(word, now[word].toLower());
    } else if (last == 0 || now[last - 1].isSpace()) {
        capitalMade = now[last].isLower() ? last : -1;
        if (capitalMade >= 0) replace(last, now[last].toUpper());
    }
}

// True when the text stood in another field until now, which goes: the page found another arrangement.
bool FieldNode::bind(const FieldText& wanted) {
    if (state == wanted.state) return false;
    if (state && state->node == this) state->node = nullptr;
    state = wanted.state;
    const FieldNode* before = std::exchange(state->node, this);
    overwrite(state->text);
    if (before) takeOver(*before);
    return before;
}

void FieldNode::takeOver(const FieldNode& before) {
    if (before.edit()->hasFocus()) state->focusWanted = true;
    int anchor = 0, cursor = 0;
    if (before.line) {
        anchor = cursor = before.line->cursorPosition();
        if (before.line->hasSelectedText())
            anchor = before.line->selectionStart() + before.line->selectionEnd() - cursor;
    } else {
        anchor = before.text->textCursor().anchor(), cursor = before.text->textCursor().position();
    }
    if (line) {
        line->setCursorPosition(cursor);
        if (anchor != cursor) line->setSelection(anchor, cursor - anchor);
    } else {
        QTextCursor there(text->document());
        there.setPosition(anchor);
        there.setPosition(cursor, QTextCursor::KeepAnchor);
        text->setTextCursor(there);
    }
}

// Where a label stands in the empty field, there is room for the hint only once the label has moved up.
void FieldNode::showHint() {
    const QString hint = own().label.isEmpty() || edit()->hasFocus() ? own().hint : QString();
    line ? line->setPlaceholderText(hint) : text->setPlaceholderText(hint);
}

void FieldNode::apply(const Spec& now, const Spec* before) {
    const auto& a = static_cast<const FieldSpec&>(now);
    const auto* b = static_cast<const FieldSpec*>(before);
    if (!frame) make(a);
    const bool movedHere = bind(a.text);
    edit()->setObjectName(a.name);
    const QString name = !a.spoken.isEmpty() ? a.spoken : a.label.isEmpty() ? a.hint : a.label;
    if (edit()->accessibleName() != name) edit()->setAccessibleName(name);
    edit()->setEnabled(a.enabled);
    edit()->setFont(a.large ? theme::font(24, theme::semibold, -0.5) : theme::font(14));
    showHint();
    if (line) {
        line->leavesReturn = !a.submit;
        if (!b || a.align != b->align) line->setAlignment(a.align);
        if (a.digits && (!b || a.digits != b->digits)) line->setValidator(new Digits(a.digits, line));
        line->setEchoMode(a.secret ? QLineEdit::Password : QLineEdit::Normal);
    }
    if (text) text->onReturn = a.submit ? [this] { submit(); } : Action();
    const bool sameSize = std::exchange(scale, theme::textScale()) == theme::textScale();
    if (!b || !sameSize || a.lines != b->lines || a.maxLines != b->maxLines || a.icon != b->icon) relayout();
    if (!b || a.error != b->error || a.label != b->label || a.enabled != b->enabled) frame->update();
    if (!b && a.autofocus && !movedHere) state->focusWanted = true;
    update(trailing, a.trailing, this);
    const bool wrong = !a.error.isEmpty();
    const QString below = wrong ? a.error : a.help;
    if (edit()->accessibleDescription() != below) edit()->setAccessibleDescription(below);
    auto words = wrong ? problem(below) : ::text(below).color(theme::secondary);
    update(note, when(!below.isEmpty(), words.font(12).lineHeight(1.3)), this);
}

void FieldNode::doPlace() {
    frame->setGeometry(rect().adjusted(0, -labelRise(), 0, 0));
    frame->show();
    const int below = noteHeight(rect().width()), height = rect().height() - below;
    if (note)
        note->place(
            {sidePadding, labelRise() + height + noteGap, rect().width() - 2 * sidePadding, below - noteGap});
    int left = sidePadding + (own().icon.isEmpty() ? 0 : iconRoom), right = sidePadding;
    if (trailing) {
        const QSize size = trailing->measure(rect().width() / 2);
        trailing->place(QRect(QPoint(rect().width() - size.width() - 6,
                                     labelRise() + (std::min(lineHeight(), height) - size.height()) / 2),
                              size));
        right = size.width() + 10;
    }
    const int top = line ? 0 : (lineHeight() - lineStep()) / 2;
    edit()->setGeometry(left, labelRise() + top, std::max(10, rect().width() - left - right),
                        height - 2 * top);
    if (text) text->document()->setTextWidth(edit()->width()); // it would take this over only when shown
    if (text && linesNeeded() != linesMeasured) relayout();
    if (text && linesTyped() <= own().maxLines) text->verticalScrollBar()->setValue(0);
    if (std::exchange(state->focusWanted, false)) takeFocus(std::exchange(state->selectWanted, false));
}

std::unique_ptr<Node> FieldSpec::create() const { return std::make_unique<FieldNode>(); }

FieldText::FieldText(const QString& text)
    : state(std::make_shared<State>()) {
    state->text = text;
}
const QString& FieldText::text() const { return state->text; }
void FieldText::set(const QString& text) {
    state->text = text;
    if (state->node) state->node->overwrite(text);
}
void FieldText::focus(bool selectAll) const {
    if (state->node && state->node->edit()->isVisible()) return state->node->takeFocus(selectAll);
    state->focusWanted = true, state->selectWanted = selectAll; // when it stands
    if (state->node) state->node->relayout();                   // on a page that comes back
}
bool FieldText::hasFocus() const { return state->node && state->node->edit()->hasFocus(); }
