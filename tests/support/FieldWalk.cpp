#include "FieldWalk.h"

#include "Dates.h"
#include "FlexGrid.h"
#include "Keyboard.h"
#include "Notices.h"
#include "Told.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QLoggingCategory>
#include <QMenu>
#include <QPlainTextEdit>
#include <QPointer>
#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpression>
#include <QScopedValueRollback>
#include <QStackedWidget>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QTextEdit>
#include <QTimer>
#include <QToolButton>

#include <algorithm>
#include <memory>
#include <utility>

Q_LOGGING_CATEGORY(steps, "fields", QtInfoMsg)

using Texts = QMap<QString, QString>; // by the names of their fields

// --- keys and clicks, as the window system sends them ------------------------------------------------------

// In place of what is selected. In the midst of it a notice comes up, and the user looks at it.
static void write(const QString& text) {
    if (text.isEmpty()) Keyboard::press(Qt::Key_Delete);
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (i == text.size() / 2) {
            Notices::tell("変換されました。");
            QTest::qWait(1);
        }
        Keyboard::type(text[i]);
    }
}

static void paste(const QString& text) {
    QGuiApplication::clipboard()->setText(text);
    Keyboard::press(Qt::Key_V, Qt::ControlModifier);
}

static void click(const QWidget* target, const QPoint& at, Qt::MouseButton button) {
    const QWidget* window = target->window();
    QTest::mouseClick(window->windowHandle(), button, {}, target->mapTo(window, at));
}

// The command that the user is going to choose in a menu.
static QString wantedCommand;

// He types while a calendar or a list is open.
static bool isPicking = false;

static void answerMenu(QWidget* popup) {
    if (isPicking) return;
    auto* menu = qobject_cast<QMenu*>(popup);
    for (QAction* command : menu && !wantedCommand.isEmpty() ? menu->actions() : QList<QAction*>()) {
        if (!command->text().remove('&').startsWith(wantedCommand)) continue;
        wantedCommand.clear();
        menu->setActiveAction(command);
        return QTest::keyClick(menu, Qt::Key_Return);
    }
    QTest::keyClick(popup, Qt::Key_Escape);
}

// Answers what comes up in front of the window: messages, questions, menus.
static std::unique_ptr<QTimer> answering(const QWidget& window) {
    auto user = std::make_unique<QTimer>();
    QObject::connect(user.get(), &QTimer::timeout, [&window, before = QApplication::activeModalWidget()] {
        QWidget* menu = QApplication::activePopupWidget();
        QWidget* dialog = QApplication::activeModalWidget();
        if (menu) return answerMenu(menu);
        if (dialog && dialog != before && dialog != &window) QTest::keyClick(dialog, Qt::Key_Return);
    });
    user->start(1);
    return user;
}

// Waits until all that a key or click has opened is closed again.
static bool isClosedAgain() {
    QTest::qWait(1);
    return QTest::qWaitFor([before = QApplication::activeModalWidget()] {
        return !QApplication::activePopupWidget() && QApplication::activeModalWidget() == before;
    });
}

static bool activate(QWidget& window) {
    return QTest::qWaitFor([&window] {
        // Qt calls a dialog active while its owner has the keyboard.
        if (QGuiApplication::focusWindow() == window.windowHandle()) return true;
        window.activateWindow(); // again: one that opened before may come to the front only now
        return false;
    });
}

// --- fields ------------------------------------------------------------------------------------------------

static bool takesText(const QWidget* widget) {
    const auto isOpen = [](const auto* field) { return field && !field->isReadOnly(); };
    const auto* list = qobject_cast<const QComboBox*>(widget);
    return isOpen(qobject_cast<const QLineEdit*>(widget)) || isOpen(qobject_cast<const QTextEdit*>(widget)) ||
           isOpen(qobject_cast<const QPlainTextEdit*>(widget)) ||
           isOpen(qobject_cast<const QAbstractSpinBox*>(widget)) || (list && list->isEditable());
}

static QString nameOf(const QWidget* widget) {
    if (!widget) return "nowhere";
    QString name = widget->objectName();
    for (const QWidget* around = widget; name.isEmpty() && around; around = around->parentWidget())
        name = around->objectName();
    return QString(widget->metaObject()->className()) + ' ' + name;
}

static QString cellName(int row, int column) {
    return QString(", row %1, column %2").arg(row).arg(column);
}

// Where the keyboard is.
static QString presentPlace() {
    const QWidget* focus = QApplication::focusWidget();
    for (const QWidget* each = focus; each; each = each->parentWidget())
        if (const auto* grid = qobject_cast<const FlexGrid*>(each))
            return nameOf(grid) + cellName(grid->currentRow(), grid->currentColumn());
    return nameOf(focus);
}

namespace {

// A control, or a cell of a table.
struct Field {
    QPointer<QWidget> control;
    QString name;
    int row = -1, column = -1;

    FlexGrid* grid() const { return row < 0 ? nullptr : static_cast<FlexGrid*>(control.data()); }
    QString text() const {
        if (grid()) return grid()->text(row, column);
        if (const auto* text = qobject_cast<const QTextEdit*>(control)) return text->toPlainText();
        if (const auto* text = qobject_cast<const QPlainTextEdit*>(control)) return text->toPlainText();
        if (const auto* list = qobject_cast<const QComboBox*>(control)) return list->currentText();
        return control->property("text").toString();
    }
    bool hasKeyboard() const {
        return grid()
                   ? grid()->isEditing() && grid()->currentRow() == row && grid()->currentColumn() == column
                   : control->hasFocus();
    }
    // As Tab does it, with what is there selected.
    void enter() const {
        activate(*control->window()); // another one may have come to the front
        if (grid()) grid()->setCurrentCell(row, column);
        control->setFocus(Qt::TabFocusReason);
        QCoreApplication::processEvents();
        if (!grid()) Keyboard::press(Qt::Key_A, Qt::ControlModifier);
    }
    // Of a cell only its editor shows what it is.
    bool takesKeys() const {
        if (!grid()) return true;
        enter();
        Keyboard::press(Qt::Key_F2);
        const bool isText = takesText(grid()->editor());
        if (grid()->isEditing()) Keyboard::press(Qt::Key_Escape);
        return isText;
    }
};

} // namespace

// The tabs that have the widget as a page.
static QTabWidget* tabsOf(const QWidget* page) {
    const QWidget* stack = page->parentWidget();
    return stack ? qobject_cast<QTabWidget*>(stack->parentWidget()) : nullptr;
}

// On any tab, but not on the hidden page of a wizard, say. A check box may hide it now.
static bool isInReach(const QWidget* widget) {
    for (; !widget->isWindow(); widget = widget->parentWidget()) {
        const bool isPage = qobject_cast<const QStackedWidget*>(widget->parentWidget());
        if (widget->isHidden() && isPage && !tabsOf(widget)) return false;
    }
    return true;
}

static QList<Field> cellsOf(FlexGrid* grid, const QString& name) {
    QList<int> columns;
    for (int column = grid->fixedColumns(); column < grid->columnCount(); ++column)
        if (!grid->isColumnHidden(column)) columns << column;
    // Rows of several cells are alike.
    const int end = columns.size() > 1 ? std::min(grid->fixedRows() + 2, grid->rowCount()) : grid->rowCount();
    QList<Field> cells;
    for (int row = grid->fixedRows(); row < end; ++row)
        for (const int column : std::as_const(columns))
            if (!grid->isRowHidden(row)) cells << Field{grid, name + cellName(row, column), row, column};
    return cells;
}

// In the order in which Tab leads through them.
static QList<Field> fieldsOf(const QWidget& window) {
    QList<Field> fields;
    QHash<QString, int> count;
    for (QWidget* each = window.nextInFocusChain(); each != &window; each = each->nextInFocusChain()) {
        if (each->window() != &window || !(each->focusPolicy() & Qt::TabFocus) || !isInReach(each)) continue;
        const QString name = nameOf(each) + QString(" %1").arg(++count[nameOf(each)]);
        auto* grid = qobject_cast<FlexGrid*>(each);
        if (grid && grid->isEditable()) fields << cellsOf(grid, name);
        if (takesText(each) && !each->focusProxy()) fields << Field{each, name};
    }
    return fields;
}

static Texts textsOf(const QList<Field>& fields) {
    Texts texts;
    for (const Field& field : fields)
        if (field.control) texts[field.name] = field.text();
    return texts;
}

// Turns to its tab, then ticks and chooses what there is until the field can be used.
static bool open(const Field& field) {
    if (!field.control) return false;
    for (QWidget* page = field.control; !page->isWindow(); page = page->parentWidget())
        if (QTabWidget* tabs = tabsOf(page)) tabs->setCurrentWidget(page);
    const auto isOpen = [&field] { return field.control->isVisible() && field.control->isEnabled(); };
    for (auto* button : field.control->window()->findChildren<QAbstractButton*>()) {
        if (isOpen()) break;
        const bool isChoice = qobject_cast<QCheckBox*>(button) || qobject_cast<QRadioButton*>(button);
        if (isChoice && !button->isChecked() && button->isVisible()) button->click();
    }
    return isOpen() && field.takesKeys();
}

// --- what they take ----------------------------------------------------------------------------------------

// Without unit, currency and commas.
static double numberIn(QString text) {
    static const QRegularExpression others("[^0-9.-]");
    return text.remove(others).toDouble();
}

// The same text, number or date.
static bool means(const QString& shown, const QString& text) {
    bool isNumber;
    const double number = text.toDouble(&isNumber);
    const QDate date = Dates::parse(text);
    return shown == text || (isNumber && numberIn(shown) == number) ||
           (date.isValid() && Dates::parse(shown) == date);
}

// One of them fits each field: texts, dates, a little more or less than a number that is there, other
// numbers.
static QStringList textsFor(const QString& shown) {
    QStringList texts{"Dam No.7 左岸", "左岸", "R8.10.5"};
    if (const double present = numberIn(shown))
        for (const double change : {-0.1, 0.1, -1., 1.})
            texts << QString::number(present + change);
    return texts + QStringList{"135", "35", "7", "1"};
}

// By the right mouse button, over what is selected.
static QString faultOfPasting(const Field& field, const QString& text) {
    open(field); // Tab may have turned the page
    field.enter();
    QWidget* box = field.control;
    if (field.grid()) {
        Keyboard::press(Qt::Key_F2);
        Keyboard::press(Qt::Key_A, Qt::ControlModifier);
        box = field.grid()->editor();
    }
    QGuiApplication::clipboard()->setText(text);
    wantedCommand = QLineEdit::tr("&Paste").remove('&').section('(', 0, 0);
    click(box, box->rect().center(), Qt::RightButton);
    isClosedAgain();
    activate(*field.control->window()); // a menu that closes leaves no window active here
    Keyboard::press(Qt::Key_Tab);
    if (!std::exchange(wantedCommand, {}).isEmpty()) return "has no menu to paste";
    return !field.control || means(field.text(), text) ? QString()
                                                       : text + " pasted by mouse: " + field.text();
}

static QString faultOfPicking(const Field& field, const QString& text) {
    const QScopedValueRollback picking(isPicking, true);
    if (!field.control || !open(field)) return {};
    field.enter();
    const auto* calendar = field.control->findChild<QToolButton*>();
    if (calendar && calendar->isVisible())
        click(calendar, calendar->rect().center(), Qt::LeftButton);
    else
        Keyboard::press(Qt::Key_Down, Qt::AltModifier);
    if (!QApplication::activePopupWidget()) return {};
    write(text);
    if (QApplication::activePopupWidget()) return "its list takes what is typed";
    Keyboard::press(Qt::Key_Tab);
    return !field.control || means(field.text(), text) ? QString()
                                                       : text + " typed over its list: " + field.text();
}

// Types the first text that the field takes.
static QString faultOf(const Field& field) {
    QStringList refused;
    for (const QString& text : textsFor(field.text())) {
        const auto fill = [&](void (*enter)(const QString&)) {
            if (refused.isEmpty() || !field.hasKeyboard()) field.enter(); // who is there still just types on
            enter(text);
            Keyboard::press(Qt::Key_Tab);
            return field.control && means(field.text(), text);
        };
        const auto outcome = [&] {
            return (field.control ? field.text() : "gone") + ", then " + presentPlace();
        };
        const bool isTyped = fill(write);
        if (!field.control || !field.control->window()->isVisible()) return text + " closes the window";
        const QString next = presentPlace(), typed = outcome();
        const bool isPasted = fill(paste);
        if (isPasted && (!isTyped || presentPlace() != next))
            return QString("%1 typed: %2; pasted: %3").arg(text, typed, outcome());
        if (isTyped) {
            const QString fault = faultOfPasting(field, text);
            return fault.isEmpty() ? faultOfPicking(field, text) : fault;
        }
        refused << text + ": " + typed;
    }
    return "takes nothing, " + refused.join("; ");
}

// Tells what is wrong, and what each field holds that no later one has changed.
static QStringList type(QWidget& window, const QList<Field>& fields, Texts& typed) {
    QStringList told, found;
    const Messages::Answers answers(agreeing(told));
    const auto user = answering(window);
    if (!fields.isEmpty() && !activate(window)) return {"no keyboard"};
    for (const Field& field : fields) {
        if (!open(field)) continue;
        qCDebug(steps) << field.name;
        const QString fault = faultOf(field);
        if (!fault.isEmpty()) found << field.name + ": " + fault;
        if (field.control) typed[field.name] = field.text();
    }
    const Texts now = textsOf(fields);
    typed.removeIf([&now](Texts::iterator text) { return now.value(text.key()) != text.value(); });
    return found;
}

// --- what is kept ------------------------------------------------------------------------------------------

// By OK, if there is one. A notice may come first.
static void finish(QWidget& window) {
    QStringList told;
    const Messages::Answers answers(agreeing(told));
    const auto user = answering(window);
    const QPointer open(&window);
    for (int tries = 0; tries < 9 && open && window.isVisible(); ++tries) {
        window.setFocus(); // a button that has the keyboard is the default one
        const auto buttons = window.findChildren<QPushButton*>();
        const auto ok = std::ranges::find_if(buttons, [&window](const QPushButton* button) {
            return button->isDefault() && button->window() == &window;
        });
        ok == buttons.end() ? void(window.close()) : (*ok)->click();
    }
}

static QStringList lost(const Texts& before, const Texts& typed, const Texts& now, FieldWalk::Keeps keeps) {
    QStringList found;
    for (const auto& [name, text] : typed.asKeyValueRange()) {
        const QString kept = now.value(name);
        if (kept != text && (keeps == FieldWalk::Keeps::All || kept != before.value(name)))
            found << QString("%1: %2 was typed, now it is %3").arg(name, text, kept);
    }
    return found;
}

// --- what they refuse --------------------------------------------------------------------------------------

// A text that the field doesn't take without a word.
static QString refusedBy(const Field& field) {
    QStringList told;
    const Messages::Answers answers(agreeing(told));
    for (const char* text : {"99999", "0", "", "?"}) {
        field.enter();
        write(text);
        Keyboard::press(Qt::Key_Tab);
        if (!told.isEmpty()) return text;
    }
    return {};
}

// What comes while a refused text is in the field. The last one closes the window.
static const std::function<void(QWidget& window, const Field& field)> interruptions[] = {
    [](QWidget&, const Field&) { Keyboard::press(Qt::Key_F, Qt::AltModifier); },
    [](QWidget&, const Field& field) {
        click(field.control, field.control->rect().center(), Qt::RightButton);
    },
    [](QWidget& window, const Field&) {
        for (const QTabBar* tabs : window.findChildren<QTabBar*>())
            if (tabs->isVisible() && tabs->count() > 1)
                return click(tabs, tabs->tabRect((tabs->currentIndex() + 1) % tabs->count()).center(),
                             Qt::LeftButton);
    },
    [](QWidget& window, const Field&) { window.close(); },
};

// Goes on to the next field that refuses a text; false behind the last one.
static bool interrupt(QWidget& window, int& next, bool closes, QStringList& found) {
    const QList<Field> fields = fieldsOf(window);
    const auto user = answering(window);
    while (next < fields.size()) {
        const Field& field = fields[next++];
        const QString text = open(field) ? refusedBy(field) : QString();
        if (text.isNull()) continue;
        const Messages::Answers none(nullptr); // they come as boxes
        for (size_t i = 0; i < std::size(interruptions) - !closes; ++i) {
            const QString step =
                QString("%1: %2 is refused, then interruption %3").arg(field.name, text).arg(i);
            qCDebug(steps) << step;
            // A menu that closes leaves no window active here.
            if (!activate(window) || !open(field)) {
                found << "out of use before " + step;
                break;
            }
            field.enter();
            write(text);
            interruptions[i](window, field);
            if (!isClosedAgain()) found << "still open: " + step;
        }
        return true;
    }
    return false;
}

// -----------------------------------------------------------------------------------------------------------

QString FieldWalk::faults(const Visit& visit, Keeps keeps) {
    QStringList found;
    Texts before, typed;
    visit([&](QWidget& window) {
        const QList<Field> fields = fieldsOf(window);
        before = textsOf(fields);
        found = type(window, fields, typed);
        if (!fields.isEmpty()) finish(window);
    });
    if (before.isEmpty()) return {};
    if (keeps != Keeps::Nothing)
        visit([&](const QWidget& window) { found << lost(before, typed, textsOf(fieldsOf(window)), keeps); });
    bool isMore = true;
    for (int next = 0; isMore;)
        visit([&](QWidget& window) { isMore = interrupt(window, next, true, found); });
    return found.join('\n');
}

QString FieldWalk::faultsOfPage(QWidget& window) {
    const QList<Field> fields = fieldsOf(window);
    const Texts before = textsOf(fields);
    Texts typed;
    QStringList found = type(window, fields, typed);
    for (int next = 0; interrupt(window, next, false, found);)
        continue;
    for (const Field& field : fields) {
        if (before[field.name] == field.text() || !open(field)) continue;
        field.enter();
        before[field.name].isEmpty() ? write({}) : paste(before[field.name]);
        Keyboard::press(Qt::Key_Tab);
    }
    return found.join('\n');
}
