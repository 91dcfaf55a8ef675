/*
 * Makes the control for a field of a form, together with the functions that carry its value into
 * and out of a JobRecord. FieldControl::make lets makeKind choose a builder by the field's kind,
 * then adds a name, the input mode and, where the builder gave none, a general way to lock the
 * control and to add a text. The functions keep references to the Field and some to the InputHost,
 * so both have to outlive the control. enterField and leaveField are for the moments when the
 * focus comes and goes: they take the marks off prices, and bring texts into their final form.
 */
#include "FieldControl.h"

#include "AddressInput.h"
#include "BoundaryInput.h"
#include "DateField.h"
#include "Dates.h"
#include "Failure.h"
#include "FieldCodeInput.h"
#include "InputHost.h"
#include "KeywordInput.h"
#include "OrdererInput.h"
#include "PlacesInput.h"
#include "Price.h"
#include "RecordForm.h"
#include "RouteInput.h"
#include "RouteListInput.h"
#include "Text.h"
#include "WorkTypeInput.h"
#include "basComboBox.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"

#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QRegularExpression>

#include <memory>

// --- texts -----------------------------------------------------------------------------------------------

QString textOf(const QWidget* control) {
    // Controls of other types give an empty text.
    if (auto* box = qobject_cast<const QLineEdit*>(control)) return box->text();
    if (auto* combo = qobject_cast<const QComboBox*>(control)) return combo->currentText();
    if (auto* lines = qobject_cast<const QPlainTextEdit*>(control)) return lines->toPlainText();
    return {};
}

void setTextOf(QWidget* control, const QString& text) {
    if (auto* combo = qobject_cast<QComboBox*>(control)) return basComboBox::SetComboText(combo, text);
    // An equal text is left alone, because setting it would move the cursor and drop the undo
    // history.
    if (textOf(control) == text) return;
    if (auto* box = qobject_cast<QLineEdit*>(control)) box->setText(text);
    if (auto* lines = qobject_cast<QPlainTextEdit*>(control)) lines->setPlainText(text);
}

namespace {

// Only some keys, and only so many bytes of them.
class LimitedKeys : public ByteLimit {
public:
    LimitedKeys(KeyFilter::Kind keys, int bytes, QLineEdit* box) : ByteLimit(bytes, box), m_keys(keys) {}

    State validate(QString& text, int& position) const override {
        // The keys are checked first; once they pass, the byte limit alone decides between
        // acceptable and not.
        return m_keys.validate(text, position) == Invalid ? Invalid : ByteLimit::validate(text, position);
    }

private:
    KeyFilter m_keys;
};

// Amounts can be pasted with their marks.
class PriceKeys final : public LimitedKeys {
public:
    PriceKeys(int bytes, QLineEdit* box) : LimitedKeys(KeyFilter::Decimal, bytes, box), m_box(box) {}

    State validate(QString& text, int& position) const override {
        // Setting a text from the program clears the undo history, while typing and pasting fill
        // it. So a price shown with its marks passes here, and only the user's input is checked.
        if (!m_box->isUndoAvailable()) return Acceptable; // as the program shows it
        const QString number = withoutPriceMarks(text);
        // The cursor moves left by the number of characters taken out, but not below 0: when 1,234
        // becomes 1234, a cursor at 5 goes to 4. The marks are gone before the bytes are counted,
        // so they use up none of the limit.
        position = std::max(0, position - int(text.size() - number.size()));
        text = number;
        return LimitedKeys::validate(text, position);
    }

private:
    QLineEdit* m_box;
};

// Years can also be written as orderers do: 令和7, R7. leaveField makes 2025 of them.
class YearKeys final : public LimitedKeys {
public:
    YearKeys(int bytes, QLineEdit* box) : LimitedKeys(KeyFilter::Digits, bytes, box) {}

    State validate(QString& text, int& position) const override {
        // An era name or one of the letters M, T, S, H and R, then up to two digits or 元, then
        // perhaps 年 or 年度. No digits at all must pass too, or nobody could type past the R of R7.
        // The pattern sees a narrow, upper-case copy, so a wide or small r also fits, while the
        // text itself stays as typed. Anything else, such as 2025, has to pass as digits within
        // the byte limit.
        static const QRegularExpression ofEra(QStringLiteral("^(?:%1|[MTSHR]) ?(?:[0-9]{0,2}|元)(?:年度?)?$")
                                                  .arg(Dates::eraNames().join(u'|')));
        return ofEra.match(Text::toNarrow(text).toUpper()).hasMatch() ? Acceptable
                                                                      : LimitedKeys::validate(text, position);
    }
};

// A text of one paragraph, shown in several lines.
class Paragraph final : public QPlainTextEdit {
    // Enter is swallowed here, so it neither breaks the line nor gets on to the window, where it
    // would press the default button.
    void keyPressEvent(QKeyEvent* event) override {
        if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
            QPlainTextEdit::keyPressEvent(event);
    }
};

// The limit for typing is field.typed where there is one, else field.limit: with typed 0 and limit
// 20 it is 20. Without a rule for keys the host sets the limit and also learns the conversion
// mode.
void limitTyping(const Field& field, QLineEdit* box, InputHost& host) {
    const int bytes = field.typed ? field.typed : field.limit;
    if (field.keys == Field::AnyKeys) return host.limit(box, {field.mode, bytes});
    auto* keys =
        new LimitedKeys(field.keys == Field::Digits ? KeyFilter::Digits : KeyFilter::Decimal, bytes, box);
    host.tellCuts(keys);
    box->setValidator(keys);
}

// Short texts get short boxes.
void fitWidth(QWidget* control, int bytes, int extra) {
    constexpr int longest = 30;
    // Without a limit, or with more than 30 bytes, the width is left to the layout. Fewer than 5
    // bytes count as 5: for 3 bytes, a digit 7 wide and an extra of 16, the box is 51 wide.
    if (bytes > 0 && bytes <= longest)
        control->setFixedWidth(control->fontMetrics().horizontalAdvance('0') * std::max(bytes, 5) + extra);
}

QLineEdit* makeBox(const Field& field, InputHost& host) {
    auto* box = new QLineEdit;
    limitTyping(field, box, host);
    basStandardCtrl::SelectAllOnFocus(box);
    fitWidth(box, field.limit, 16);
    return box;
}

QComboBox* makeCombo(const Field& field) {
    auto* combo = new QComboBox;
    // Choices are parted by |. Empty parts are skipped, so a field without choices gets an empty
    // list and not one blank entry.
    combo->addItems(field.choices.toString().split('|', Qt::SkipEmptyParts));
    basComboBox::SetComboDropRows(combo, 16);
    return combo;
}

QComboBox* makeEditableCombo(const Field& field, InputHost& host) {
    auto* combo = makeCombo(field);
    basComboBox::MakeEditable(combo);
    combo->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    combo->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    // A combo box selects its first item as it is filled; this takes that choice away again.
    basComboBox::SetComboText(combo, {});
    // Has to come after MakeEditable, since there is no line edit before.
    limitTyping(field, combo->lineEdit(), host);
    fitWidth(combo, field.limit ? field.limit : field.typed, 44);
    return combo;
}

// A field can name several columns, parted by spaces. The first one is shown, and store writes the
// same text to all of them.
QStringList columnsOf(const Field& field) {
    return QString(field.column).split(' ');
}

void store(JobRecord& record, const Field& field, const QString& text) {
    for (const QString& column : columnsOf(field))
        record.columns[column] = text;
}

// A control whose text goes into the record as it stands.
FieldControl textControl(const Field& field, QWidget* widget, const QString& initial) {
    // The initial text stands in only for a column that the record doesn't have; one that is there
    // but empty is shown empty. On the way back, neverEmpty puts the initial text in place of an
    // empty one.
    return {widget,
            [=, &field](const JobRecord& record) {
                setTextOf(widget, record.columns.value(columnsOf(field)[0], initial));
            },
            [=, &field](JobRecord& record) {
                const QString text = textOf(widget);
                store(record, field, field.neverEmpty && text.isEmpty() ? initial : text);
            },
            {}};
}

FieldControl priceControl(const Field& field, InputHost& host) {
    auto* box = makeBox(field, host);
    // Takes the place of the validator that makeBox has set, as that one would refuse the marks of
    // a pasted amount.
    auto* keys = new PriceKeys(field.limit, box);
    host.tellCuts(keys);
    box->setValidator(keys);
    box->setAlignment(Qt::AlignRight);
    // Six more characters than the limit, for the marks: a limit of 12 gets the width of 18.
    fitWidth(box, field.limit + 6, 16);
    return {box,
            [=, &field](const JobRecord& record) {
                box->setText(formatPrice(record.columns.value(field.column)));
            },
            [=, &field](JobRecord& record) { store(record, field, plainPrice(box->text())); },
            {}};
}

FieldControl dateControl(const Field& field) {
    auto* date = new DateField;
    date->setMaximumWidth(date->fontMetrics().horizontalAdvance("0000/00/00") + 60);
    // Shared, since both functions below are copies of their own and have to see the same text.
    const auto noDate = std::make_shared<QString>(); // a medium's text: it stays until the user picks a date
    return {date,
            [=, &field](const JobRecord& record) {
                const QString text = record.columns.value(columnsOf(field)[0]);
                // Three cases: a date is shown; an empty text shows today; any other text, such as
                // 未定, is remembered and the field cleared. As long as no valid date is picked, the
                // remembered text goes back into the record unchanged.
                const QDate day = Dates::parseWritten(text);
                *noDate = day.isValid() ? QString() : text;
                if (noDate->isEmpty())
                    date->setDate(day.isValid() ? day : QDate::currentDate());
                else
                    date->clear();
            },
            [=, &field](JobRecord& record) {
                store(record, field, date->date().isValid() ? Dates::stored(date->date()) : *noDate);
            },
            {},
            [=](const QString&, const QString& text) {
                const QDate day = QDate::fromString(text, "yyyy/MM/dd");
                // A caller that adds a text hears of one that isn't a date; the field keeps what
                // it had.
                if (!day.isValid()) throw Failure(Failure::InvalidCall);
                date->setDate(day);
            }};
}

FieldControl positionControl(const Field& field) {
    auto* combo = makeCombo(field);
    return {
        combo,
        [=, &field](const JobRecord& record) {
            // The record counts from 1 and the combo box from 0, so 3 selects index 2. Text that
            // isn't a number becomes 0 and, like a position beyond the end, selects the first
            // entry.
            const int position = record.columns.value(field.column).toInt();
            combo->setCurrentIndex(position >= 1 && position <= combo->count() ? position - 1 : 0);
        },
        [=, &field](JobRecord& record) { store(record, field, QString::number(combo->currentIndex() + 1)); },
        {},
        [=](const QString&, const QString& text) {
            const int position = combo->findText(text);
            if (position < 0) throw Failure(Failure::InvalidCall);
            combo->setCurrentIndex(position);
        }};
}

FieldControl listControl(const Field& field) {
    auto* combo = makeCombo(field);
    return {combo,
            [=, &field](const JobRecord& record) {
                // findText gives -1 for a text that isn't in the list; the first entry is then
                // selected, and it is what goes back into the record.
                combo->setCurrentIndex(std::max(0, combo->findText(record.columns.value(field.column))));
            },
            [=, &field](JobRecord& record) { store(record, field, combo->currentText()); },
            {}};
}

// Empty lines aren't kept.
QStringList linesOf(const QString& text) {
    QStringList lines;
    for (const QString& line : text.split('\n'))
        if (!line.trimmed().isEmpty()) lines << line;
    // Trimming only serves the test: a line that is kept keeps its outer spaces.
    return lines;
}

FieldControl reserveControl(const Field& field) {
    auto* lines = new QPlainTextEdit;
    // Tab goes on to the next field instead of entering a tab character.
    lines->setTabChangesFocus(true);
    return {lines,
            [=, &field](const JobRecord& record) {
                QStringList texts;
                // Each cell of each row becomes a line of its own.
                for (const QStringList& row : record.lists.value(field.column))
                    texts << row;
                lines->setPlainText(texts.join('\n'));
            },
            [=, &field](JobRecord& record) {
                // Lines are added to what the list already holds, so the record must come without
                // rows for this column.
                QList<QStringList>& rows = record.lists[field.column];
                for (const QString& line : linesOf(lines->toPlainText()))
                    rows << QStringList(line);
            },
            {}};
}

// --- the pieces with several controls ----------------------------------------------------------------------

template <typename List, typename Add>
FieldControl rowsControl(const Field& field, List* list, Add add) {
    // For lists that offer setRows, rows and setReadOnly. What differs is how a row is added, so
    // that comes in as a function of list, code and text.
    return {list, [=, &field](const JobRecord& record) { list->setRows(record.lists.value(field.column)); },
            [=, &field](JobRecord& record) { record.lists[field.column] = list->rows(); },
            [=] { list->setReadOnly(true); },
            [=](const QString& code, const QString& text) { add(list, code, text); }};
}

FieldControl boundaryControl(bool required) {
    auto* boundary = new BoundaryInput;
    boundary->setRequired(required);
    return {boundary,
            [=](const JobRecord& record) {
                const auto side = [&](const char* column) {
                    return Coordinate::fromStored(record.columns.value(column));
                };
                // Filled by position in the order east, west, north, south; a swap here would
                // compile and mix up the sides.
                boundary->setBoundary({side("PlaceDE"), side("PlaceDW"), side("PlaceDN"), side("PlaceDS")});
            },
            [=](JobRecord& record) {
                const Boundary sides = boundary->boundary();
                record.columns["PlaceDE"] = sides.east.toStored();
                record.columns["PlaceDW"] = sides.west.toStored();
                record.columns["PlaceDN"] = sides.north.toStored();
                record.columns["PlaceDS"] = sides.south.toStored();
            },
            [=] { boundary->setReadOnly(true); }};
}

FieldControl routesControl(bool works, InputHost& host) {
    auto* routes = new RouteInput(works ? RouteInput::Works : RouteInput::Engagement, host);
    return {routes,
            [=](const JobRecord& record) { routes->setRoutes(record.routes.value_or(QList<RouteRecord>())); },
            [=](JobRecord& record) { record.routes = routes->routes(); }, [=] { routes->setReadOnly(true); },
            [=](const QString& code, const QString& name) { routes->addRoute(code, name); }};
}

FieldControl routeNamesControl(const Field& field, InputHost& host) {
    auto* routes = new RouteListInput(field.cells, host);
    return {routes,
            [=](const JobRecord& record) { routes->setRoutes(record.routes.value_or(QList<RouteRecord>())); },
            [=](JobRecord& record) { record.routes = routes->routes(); }, [=] { routes->setReadOnly(true); },
            [=](const QString& code, const QString& name) { routes->AddRosenRow(code, name); }};
}

// A control for something of the first route. The rest of the routes goes back as it came; where there is
// none, the first text makes one.
FieldControl firstRouteControl(QWidget* widget, std::function<void(const RouteRecord&)> show,
                               std::function<void(RouteRecord&)> take) {
    // Kept as shown, so that the routes behind the first, which this control doesn't show, can go
    // back. Shared, because the two functions are separate copies.
    const auto loaded = std::make_shared<QList<RouteRecord>>();
    return {widget,
            [=](const JobRecord& record) {
                *loaded = record.routes.value_or(QList<RouteRecord>());
                // Without a route this shows a blank one.
                show(loaded->value(0));
            },
            [=](JobRecord& record) {
                // Several fields can belong to the first route. The one that stores first puts the
                // whole list into the record; the others find it there and change only their own
                // part.
                if (!record.routes) record.routes = *loaded;
                QList<RouteRecord>& routes = *record.routes;
                if (routes.isEmpty()) routes.append(RouteRecord());
                take(routes[0]);
                // Blank pairs would make an otherwise blank route differ from a new one in the
                // test below.
                for (QList<StationPair>* pairs : {&routes[0].Sokuten, &routes[0].Kyorihyo})
                    pairs->removeIf([](const StationPair& pair) { return pair.isEmpty(); });
                // A single blank route isn't stored. If a later field has something for it, its
                // own call adds the route again: an empty name removes it, then a station brings
                // it back.
                if (routes.size() == 1 && routes[0] == RouteRecord()) routes.clear();
            },
            {},
            {}};
}

FieldControl placesControl(const Field& field, const RecordForm& form, int standard) {
    // Stations get 4 under all standards; distance marks get it only where longKilometres includes
    // the standard, else 3.
    const bool isLong = includes(field.longKilometres, standard) || field.kind == Field::Stations;
    auto* places = new PlacesInput(
        field.kind == Field::Stations ? PlacesInput::Stations : PlacesInput::DistanceMarks, isLong ? 4 : 3);
    // A list of the routes shows and keeps them by itself.
    const bool hasList =
        std::ranges::any_of(form.fields, [](const Field& each) { return each.kind == Field::RouteNames; });
    // With such a list in the form, this control gets no functions for showing and storing. The
    // list sets record.routes as a whole, so two controls writing the routes would get in each
    // other's way.
    FieldControl control = hasList ? FieldControl{places, {}, {}, {}, {}}
                                   : firstRouteControl(
                                         places, [=](const RouteRecord& route) { places->showFirst(route); },
                                         [=](RouteRecord& route) { places->storeFirst(route); });
    // Set after the choice above, because it is needed in both cases.
    control.lock = [=] { places->setReadOnly(true); };
    return control;
}

FieldControl ordererControl(const Field& field, bool works, InputHost& host) {
    // Who has a column for it may choose between the codes.
    const auto kind = *field.column ? OrdererInput::Either
                      : works       ? OrdererInput::Works
                                    : OrdererInput::Engagement;
    auto* orderer = new OrdererInput(kind, field.buttonCaption.toString(), host);
    return {orderer, [=](const JobRecord& record) { orderer->show(record); },
            [=](JobRecord& record) { orderer->take(record); }, [=] { orderer->setReadOnly(true); },
            [=, &field, &host](const QString&, const QString& code) {
                // A mode of 0 means no conversion, and the code is set as it came.
                orderer->setCode(field.mode ? host.convert(code, field.mode, field.limit) : code);
            }};
}

// Pairs each kind with its builder. Kinds without a case of their own get a plain box whose text
// is stored as it stands.
FieldControl makeKind(const Field& field, const RecordForm& form, int standard, InputHost& host) {
    const bool works = form.job == RecordForm::Works;
    const QString initial = field.initial.toString();
    switch (field.kind) {
    case Field::FixedText: {
        auto* box = new QLineEdit;
        box->setReadOnly(true);
        QPalette grey = box->palette();
        // The background takes the colour of buttons, so that the box doesn't look as if one could
        // type in it.
        grey.setColor(QPalette::Base, grey.color(QPalette::Button));
        box->setPalette(grey);
        return textControl(field, box, initial);
    }
    case Field::Count: {
        auto* box = makeBox(field, host);
        // Replaces the validator from makeBox: a count takes digits only, whatever field.keys
        // says.
        auto* keys = new LimitedKeys(KeyFilter::Digits, field.typed ? field.typed : field.limit, box);
        host.tellCuts(keys);
        box->setValidator(keys);
        box->setAlignment(Qt::AlignRight);
        return textControl(field, box, initial);
    }
    case Field::Price:
        return priceControl(field, host);
    case Field::Lines: {
        auto* lines = new Paragraph;
        lines->setTabChangesFocus(true);
        return textControl(field, lines, initial);
    }
    case Field::Reserve:
        return reserveControl(field);
    case Field::Choice:
        return textControl(field, makeEditableCombo(field, host), initial);
    case Field::Year: {
        // The current fiscal year takes the place of field.initial for a record that has no year
        // yet.
        const int year = Dates::fiscalYear();
        auto* combo = makeEditableCombo(field, host);
        // The combo box came with the usual limits, which would refuse a year written with its
        // era.
        auto* keys = new YearKeys(field.typed ? field.typed : field.limit, combo->lineEdit());
        host.tellCuts(keys);
        combo->lineEdit()->setValidator(keys);
        // Seven years with the current one in the middle: for 2025 they run from 2022 to 2028.
        // Others can still be typed.
        for (int each = year - 3; each <= year + 3; ++each)
            combo->addItem(QString::number(each));
        return textControl(field, combo, QString::number(year));
    }
    case Field::List:
        return listControl(field);
    case Field::Position:
        return positionControl(field);
    case Field::Date:
        return dateControl(field);
    case Field::Orderer:
        return ordererControl(field, works, host);
    case Field::Addresses:
        return rowsControl(field, new AddressInput(field.name, works ? "ASL" : "ASD", field.cells, host),
                           std::mem_fn(&AddressInput::AddAddressRow));
    case Field::WorkTypes:
        return rowsControl(field, new WorkTypeInput(field.cells, host),
                           std::mem_fn(&WorkTypeInput::AddKosyuRow));
    case Field::FieldCodes:
        // This list and the keywords below add a row by its text alone, so the code that comes
        // along is dropped.
        return rowsControl(
            field, new FieldCodeInput(field.cells[0], field.isFixed, host),
            [](FieldCodeInput* list, const QString&, const QString& text) { list->AddBunyaCode(text); });
    case Field::Keywords:
        return rowsControl(
            field, new KeywordInput(field.cells[0], field.isFixed, host),
            [](KeywordInput* list, const QString&, const QString& text) { list->AddKeyword(text); });
    case Field::Boundary:
        return boundaryControl(includes(field.required, standard));
    case Field::Routes:
        return routesControl(works, host);
    case Field::RouteNames:
        return routeNamesControl(field, host);
    case Field::FirstRoute: {
        // Touches only Rosen; the rest of the route stays as firstRouteControl keeps it.
        auto* combo = makeEditableCombo(field, host);
        return firstRouteControl(
            combo, [=](const RouteRecord& route) { setTextOf(combo, route.Rosen); },
            [=](RouteRecord& route) { route.Rosen = combo->currentText(); });
    }
    case Field::Stations:
    case Field::DistanceMarks:
        return placesControl(field, form, standard);
    default:
        return textControl(field, makeBox(field, host), initial);
    }
}

} // namespace

FieldControl FieldControl::make(const Field& field, const RecordForm& form, int standard, InputHost& host) {
    FieldControl control = makeKind(field, form, standard, host);
    QWidget* widget = control.widget;
    // A piece with several controls may already have a child of this name. It keeps the name to
    // itself, so that a search by name finds the child and not the frame around it.
    if (!widget->findChild<QWidget*>(field.name)) widget->setObjectName(field.name);
    basIMEMode::SetIMEMode(widget, field.latin ? basIMEMode::Closed : basIMEMode::Open);
    // The general lock is for controls that have none of their own. It reads the text for the tool
    // tip at the moment of locking, so the record has to be shown before.
    if (!control.lock)
        control.lock = [widget] {
            widget->setEnabled(false);
            widget->setToolTip(textOf(widget)); // long ones can still be read
        };
    // The text is set and then treated as if the user had just left the field, so it gets the same
    // final form as a typed one.
    if (!control.add)
        control.add = [widget, &field, &host](const QString&, const QString& text) {
            setTextOf(widget, text);
            leaveField(field, widget, host);
        };
    return control;
}

void enterField(const Field& field, QWidget* control) {
    // Only prices look different while they are edited; leaveField puts their marks back. The cast
    // below relies on priceControl making a QLineEdit.
    if (field.kind != Field::Price) return;
    setTextOf(control, plainPrice(textOf(control)));
    static_cast<QLineEdit*>(control)->selectAll(); // the new text isn't
}

// Digits alone stay: 07 may be 2007.
static QString calendarYear(const QString& text) {
    if (text.isEmpty() || text[0].isDigit()) return text;
    // 令和7年度 loses 年 and 度 and is read as 令和7/1/1, of which the year is taken: 2025. A text that
    // can't be read as a date stays as it is.
    const QDate date = Dates::parse(QString(text).remove(u'年').remove(u'度') + "/1/1");
    return date.isValid() ? QString::number(date.year()) : text;
}

// The order of the cases counts. A price gets its marks back even without a change, since
// enterField took them off, and an empty text is filled where the field may not be empty. Only
// then does an unchanged text end the work, so that opening a record and passing through its
// fields doesn't convert what was stored.
void leaveField(const Field& field, QWidget* control, InputHost& host, bool isChanged) {
    // Done before the text is read, so that the steps below see the calendar year.
    if (field.kind == Field::Year) setTextOf(control, calendarYear(textOf(control)));
    const QString text = textOf(control);
    if (field.kind == Field::Price) {
        setTextOf(control, formatPrice(plainPrice(text)));
    } else if (field.neverEmpty && text.isEmpty()) {
        setTextOf(control, field.initial.toString());
    } else if (!isChanged) {
        return;
    } else if (field.kind == Field::Reserve) {
        // Converted line by line, so the limit holds for each line and not for the whole text.
        // Blank lines go here already.
        QStringList lines;
        for (const QString& line : linesOf(text))
            lines << host.convert(line, field.mode, field.limit);
        setTextOf(control, lines.join('\n'));
    } else if (field.mode) {
        setTextOf(control, host.convert(text, field.mode, field.limit));
    }
}
