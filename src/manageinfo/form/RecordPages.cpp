/*
 * Turns the fields of a form into tab pages once, in the constructor, and afterwards carries
 * values between their controls and a JobRecord. Each field that the standard includes gets a Row
 * in m_rows with its page and a FieldControl; show(), record() and lock() walk these rows and call
 * the function that the control brings along. Most other links go by object name through
 * findChild(), so the names in the form tie together boxes, aid buttons, candidates and helps. For
 * a linked job lock() has to run before record(), because it sets the flag that limits what is
 * taken.
 */
#include "RecordPages.h"

#include "BoundaryInput.h"
#include "Failure.h"
#include "GridInput.h"
#include "InputHost.h"
#include "Masters.h"
#include "OrdererInput.h"
#include "OrdererMaster.h"
#include "PlacesInput.h"
#include "RecordForm.h"
#include "RequiredMark.h"
#include "RouteInput.h"
#include "RouteListInput.h"
#include "Text.h"
#include "basComboBox.h"
#include "basShell.h"
#include "frmSelectAnkenNo.h"
#include "frmSelectChecks.h"
#include "frmSelectOrder.h"

#include <QEvent>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QShortcut>

// Without it the fields have no candidates.
static Database openMaster(const InputHost& host, Master master) {
    // The fallback is a default Database, which fillCandidates() tests and passes over, so the
    // pages are built all the same.
    return attemptOr(Database(),
                     [&] { return Database::open(host.masterPath(master), Database::Mode::ReadOnly); });
}

// The form and the host are kept as references and each Row points to a field of the form, so both
// must outlive the pages. The pages have to be complete before the steps at the end, which find
// controls by name.
RecordPages::RecordPages(const RecordForm& form, int standard, InputHost& host)
    : m_form(form), m_standard(standard), m_host(host) {
    setObjectName("tabMain");
    // Keys go from the last field of a page to the first one of the next; Ctrl+Tab turns a page at once, from
    // lists and dates too, which would take it for a Tab.
    tabBar()->setFocusPolicy(Qt::NoFocus);
    for (const auto key : {QKeySequence::NextChild, QKeySequence::PreviousChild})
        connect(new QShortcut(key, this), &QShortcut::activated, this, [this, key] {
            const int step = key == QKeySequence::NextChild ? 1 : -1;
            // Adding count() keeps the sum from going below zero: of 4 pages, a step back from
            // page 0 gives (0 - 1 + 4) % 4 = 3, a step on from page 3 gives 8 % 4 = 0.
            setCurrentIndex((currentIndex() + step + count()) % count());
        });
    setUsesScrollButtons(false);
    setMinimumWidth(620);
    // Stands outside the loop because a Part is not asked for its own standards: it is kept or
    // dropped with the last field before it that is no Part.
    bool included = false;
    for (const Field& field : form.fields) {
        if (field.kind != Field::Part) included = includes(field.standards, standard);
        if (!included) continue;
        // The first included field has to be a Page: headings and controls go into m_page without
        // a test for null.
        if (field.kind == Field::Page)
            addPage(field);
        else if (field.kind == Field::Heading)
            addHeading(field);
        else
            addField(field);
    }
    // No further addPage() follows the last page to finish it.
    finishPage();
    const Database words = openMaster(host, form.words), codes = openMaster(host, form.codes);
    // A combo box can draw on both masters; its words then stand before its codes.
    for (const Row& row : std::as_const(m_rows)) {
        fillCandidates(words, row.field->words, *row.field);
        fillCandidates(codes, row.field->codes, *row.field);
    }
    // Waits until all pages are made, since the list and the places may stand on different pages
    // and in either order.
    if (auto* routes = findChild<RouteListInput*>())
        for (PlacesInput* places : findChildren<PlacesInput*>())
            routes->attach(places);
    if (auto* smallest = findChild<QLineEdit*>("txtOrderS"))
        if (auto* orderer = findChild<OrdererInput*>())
            connect(smallest, &QLineEdit::textChanged, orderer, &OrdererInput::setSmallestClass);
    keepOrdererName();
}

// --- layout ----------------------------------------------------------------------------------------------

void RecordPages::addPage(const Field& field) {
    // Has to come before m_page is replaced, since it works on the page that m_page still points
    // to. Before the first page it does nothing.
    finishPage();
    auto* page = new QWidget;
    m_page = new QGridLayout(page);
    m_page->setColumnStretch(1, 1);
    addTab(page, field.caption.toString());
}

// The widest label in column 0. An item found in both columns of a row spans them, as a heading
// does, and must not widen the label column.
static int labelWidth(const QGridLayout* layout) {
    int width = 0;
    for (int row = 0; row < layout->rowCount(); ++row) {
        const QLayoutItem* item = layout->itemAtPosition(row, 0);
        if (item && item != layout->itemAtPosition(row, 1)) width = std::max(width, item->sizeHint().width());
    }
    return width;
}

void RecordPages::finishPage() {
    if (!m_page) return;
    bool stretches = false;
    for (int row = 0; row < m_page->rowCount(); ++row)
        stretches |= m_page->rowStretch(row) > 0;
    // Where no row stretches, the spare height would be spread between the fields; an empty row at
    // the end takes it instead.
    if (!stretches) m_page->setRowStretch(m_page->rowCount(), 1);
    // m_boundary stays set while later pages are finished, so the parents are compared to align it
    // only on its own page.
    if (!m_boundary || m_boundary->parentWidget() != m_page->parentWidget()) return;
    // The boundary has labels of its own, which stand in line with the others.
    auto* boundary = static_cast<QGridLayout*>(m_boundary->layout());
    // Both grids get the larger of the two widths as their minimum, so the controls beside the
    // labels start at the same place.
    const int width = std::max(labelWidth(m_page), labelWidth(boundary));
    m_page->setColumnMinimumWidth(0, width);
    boundary->setColumnMinimumWidth(0, width);
}

void RecordPages::addHeading(const Field& field) {
    auto* heading = new QLabel(field.caption.toString());
    QFont bold = heading->font();
    bold.setBold(true);
    heading->setFont(bold);
    auto* line = new QFrame;
    line->setFrameStyle(QFrame::HLine | QFrame::Sunken);
    auto* both = new QHBoxLayout;
    both->addWidget(heading);
    both->addWidget(line, 1);
    // rowCount() is the next free row. The heading spans both columns, which is how labelWidth()
    // tells it from a label.
    m_page->addLayout(both, m_page->rowCount(), 0, 1, 2);
}

void RecordPages::addField(const Field& field) {
    // The page being made is the last tab, hence count() - 1. A Part gets a Row too, with an empty
    // control, so that controlAt() can find its name and lead to the control before it.
    m_rows << Row{&field, count() - 1, {}};
    if (field.kind == Field::Part) return;
    const FieldControl control = m_rows.last().control =
        FieldControl::make(field, m_form, m_standard, m_host);
    QWidget* widget = control.widget;
    if (auto* boundary = qobject_cast<BoundaryInput*>(widget)) m_boundary = boundary;
    if (auto* routes = qobject_cast<RouteInput*>(widget)) m_routes = routes;
    if (auto* orderer = qobject_cast<OrdererInput*>(widget))
        connect(orderer, &OrdererInput::picked, this, &RecordPages::takeOrderer);

    const int line = m_page->rowCount();
    // A hidden control gets no cell and no label, but as a child of the page it is still found by
    // name, and its row still takes part in show() and record().
    if (field.kind == Field::Hidden) {
        widget->setParent(m_page->parentWidget());
        widget->hide();
        return;
    }
    // These controls share the spare height of the page. Their label is set at the top, since in
    // the middle of a tall control it would seem to belong to nothing.
    const bool high = widget->sizePolicy().expandingDirections() & Qt::Vertical ||
                      qobject_cast<GridInput*>(widget) || widget == m_routes;
    if (high) m_page->setRowStretch(line, 1);
    // These two bring labels of their own and take the whole width.
    if (widget == m_boundary || widget == m_routes) {
        m_page->addWidget(widget, line, 0, 1, 2);
        return;
    }
    m_page->addWidget(makeLabel(field, widget), line, 0, high ? Qt::AlignTop : Qt::AlignVCenter);
    if (high) {
        m_page->addWidget(widget, line, 1);
        return;
    }
    auto* rest = new QHBoxLayout;
    rest->addWidget(widget, 1);
    if (field.aid) rest->addWidget(makeAid(field, widget));
    if (!field.note.isEmpty()) rest->addWidget(new QLabel(field.note.toString()));
    // Takes the width that a control of fixed size leaves, so that the button and the note stay
    // close to it.
    rest->addStretch();
    m_page->addLayout(rest, line, 1);
}

QLabel* RecordPages::makeLabel(const Field& field, QWidget* control) {
    auto* label = new QLabel(field.caption.toString());
    label->setBuddy(control);
    markRequired(label, includes(field.required, m_standard));
    if (field.kind == Field::Mail) { // a click writes to the address
        // eventFilter() knows the label by this name.
        label->setObjectName("lblOrderChargeEmail");
        label->setCursor(Qt::PointingHandCursor);
        QPalette palette = label->palette();
        palette.setColor(QPalette::WindowText, palette.color(QPalette::Link));
        label->setPalette(palette);
        label->installEventFilter(this);
    }
    return label;
}

QPushButton* RecordPages::makeAid(const Field& field, QWidget* control) {
    auto* button = new QPushButton(field.buttonCaption.toString());
    button->setObjectName(field.button);
    // Tab passes it: an Enter or a blank typed next would replace what the field has just got.
    if (field.aid == Field::FillIn) button->setFocusPolicy(Qt::NoFocus);
    // The field is captured by reference, which holds because it lies in the form and not in this
    // call. The focus returns to the control after each aid, even when a dialog was cancelled.
    connect(button, &QPushButton::clicked, this, [this, control, &field] {
        if (field.aid == Field::ProjectNumber) pickProjectNumber(control);
        if (field.aid == Field::WorkKinds) pickWorkKinds(control);
        if (field.aid == Field::FillIn) setTextOf(control, field.fillIn.toString());
        control->setFocus();
    });
    // Lets eventFilter() see a double click in the number's box, which opens the same dialog as
    // the button.
    if (field.aid == Field::ProjectNumber) control->installEventFilter(this);
    return button;
}

// --- aids --------------------------------------------------------------------------------------------------

bool RecordPages::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::MouseButtonRelease && watched->objectName() == "lblOrderChargeEmail") {
        // The box is used without a test for null, so a form with a Mail field must give it this
        // name.
        const QString address = findChild<QLineEdit*>("txtOrderChargeEmail")->text().trimmed();
        if (!address.isEmpty()) basShell::OpenMailTo(address, window(), true);
    }
    // Clicking the button, rather than calling the dialog, keeps a locked form locked: click()
    // does nothing on a disabled button.
    if (event->type() == QEvent::MouseButtonDblClick && qobject_cast<QLineEdit*>(watched))
        if (auto* button = findChild<QPushButton*>("cmdAnkenNo")) button->click();
    return QTabWidget::eventFilter(watched, event);
}

void RecordPages::pickProjectNumber(QWidget* box) {
    frmSelectAnkenNo dialog(window());
    dialog.setAnkenNo(textOf(box));
    const QString shown = dialog.AnkenNo(); // completed, which the text need not be
    dialog.exec();
    const QString number = dialog.AnkenNo();
    // The number is compared with the completed one, so confirming an unchanged number leaves the
    // box as it was typed. An empty result does not clear the box.
    if (dialog.Edit() && !number.isEmpty() && number != shown) setTextOf(box, number);
}

void RecordPages::pickWorkKinds(QWidget* box) {
    frmSelectChecks dialog(window());
    dialog.setSelectItems(textOf(box));
    dialog.exec();
    // Unlike the project number, an empty selection is taken over and clears the box.
    if (dialog.Edit()) setTextOf(box, dialog.SelectItems());
}

void RecordPages::takeOrderer(const frmSelectOrder& orderer) {
    const std::pair<QString, QString> names[] = {{"txtOrderL", orderer.SelectOrder1()},
                                                 {"txtOrderM", orderer.SelectOrder2()},
                                                 {"txtOrderS", orderer.SelectOrder3()},
                                                 {"txtOrderName", orderer.SelectOrderName()}};
    // Forms differ in which of these boxes they have; add() may be called only for those that
    // canAdd() confirms.
    for (const auto& [name, text] : names)
        if (canAdd(name)) add(name, {}, text);
}

// Where nobody sees the orderer's whole name, it follows what he sees.
void RecordPages::keepOrdererName() {
    auto* name = findChild<QLineEdit*>("txtOrderName");
    if (!name || fieldOf(name)->kind != Field::Hidden) return;
    // A form that hides the whole name must have all three boxes, since each change in one of them
    // reads them all. The hidden box is none of the three, so setting it does not start another
    // round.
    for (const char* part : {"txtOrderL", "txtOrderM", "txtOrderS"})
        connect(findChild<QLineEdit*>(part), &QLineEdit::textChanged, name, [this, name] {
            const auto text = [this](const char* box) { return findChild<QLineEdit*>(box)->text(); };
            name->setText(OrdererMaster::nameOf({text("txtOrderL"), text("txtOrderM"), text("txtOrderS")}));
        });
}

// The names are separated by blanks. The order of the form's rows decides which one counts, not
// the order of the names. A row without a widget yields the last control before it: if a box is
// followed by two Parts, the names of all three lead to that box.
const FieldControl* RecordPages::controlAt(const QString& names) const {
    const QStringList wanted = names.split(' ');
    const FieldControl* control = nullptr; // also for its parts
    for (const Row& row : m_rows) {
        if (row.control.widget) control = &row.control;
        if (wanted.contains(row.field->name)) return control;
    }
    return nullptr;
}

bool RecordPages::canAdd(const QString& names) const {
    return controlAt(names);
}

void RecordPages::add(const QString& names, const QString& code, const QString& text) {
    // Needs a name for which canAdd() is true; otherwise there is no control to call.
    controlAt(names)->add(code, text);
}

// --- candidates --------------------------------------------------------------------------------------------

void RecordPages::fillCandidates(const Database& master, const char* table, const Field& field) {
    auto* combo = findChild<QComboBox*>(field.name);
    if (!*table || !master || !combo) return;
    // Filling an empty combo box selects its first entry, so the text is kept and put back at the
    // end.
    const QString text = combo->currentText();
    attempt([&] {
        // The table's name comes from the form and is put into the statement itself, as SQL cannot
        // bind a table name as a value.
        for (Query row(master, QString("SELECT Name FROM %1 ORDER BY ViewNo").arg(table)); row.next();)
            if (!row.text(0).isEmpty()) combo->addItem(row.text(0));
    });
    // Qt's own completer would turn the start of a new word into a candidate while the user types.
    combo->setCompleter(nullptr);
    basComboBox::SetComboText(combo, text);
    basComboBox::SetComboDropRows(combo, 16);
}

void RecordPages::addWords(const Database& master) const {
    for (const Row& row : m_rows) {
        auto* combo = findChild<QComboBox*>(row.field->name);
        if (!*row.field->words || !combo) continue;
        const QString word = combo->currentText().trimmed();
        // An empty text counts as known, so it never reaches the master.
        bool known = word.isEmpty();
        // Upper and lower case are not told apart: with "Dam" in the list, a typed "dam" is not
        // added.
        for (int i = 0; i < combo->count() && !known; ++i)
            known = Text::compareIgnoringCase(combo->itemText(i), word) == 0;
        if (known) continue;
        const QString table = row.field->words;
        attempt([&] {
            // ID and ViewNo are numbered separately; fillCandidates() lists the words by ViewNo.
            master.insert(table, {{"ID", master.nextId(table, "ID")},
                                  {"ViewNo", master.nextId(table, "ViewNo")},
                                  {"Name", word}});
        });
    }
}

// --- the record --------------------------------------------------------------------------------------------

void RecordPages::show(const JobRecord& record) {
    for (const Row& row : std::as_const(m_rows))
        if (row.control.show) row.control.show(record);
}

JobRecord RecordPages::record() const {
    JobRecord record;
    // Starts from a new JobRecord, so what no row takes keeps its default. In a linked job that
    // holds for each field that does not stay open.
    for (const Row& row : m_rows)
        if (row.control.take && (!m_isLinked || row.field->staysOpen)) row.control.take(record);
    return record;
}

// A form without a boundary has nothing to ask and gives an empty text.
QString RecordPages::warnings() const {
    return m_boundary ? m_boundary->boundary().warnings(m_form.placeInNortheast) : QString();
}

void RecordPages::lock(bool isLinked) {
    m_isLinked = isLinked;
    for (const Row& row : std::as_const(m_rows)) {
        // With isLinked false even the fields that could stay open are locked, yet record() still
        // takes them all. Nothing here undoes a lock.
        if (!row.control.lock || (row.field->staysOpen && isLinked)) continue;
        row.control.lock();
        // The button's name is tested as well, so a row that names none disables nothing, whatever
        // findChild() gives.
        if (auto* aid = findChild<QPushButton*>(row.field->button); *row.field->button && aid)
            aid->setEnabled(false);
    }
}

// --- fields ----------------------------------------------------------------------------------------------

const Field* RecordPages::fieldOf(const QWidget* control) const {
    // Climbs from the control to its parents, because the focus may be in an inner part of a
    // larger control whose field is known by the outer name. Fields without a name are passed
    // over, or they would match any unnamed widget.
    for (; control && control != this; control = control->parentWidget())
        for (const Row& row : m_rows)
            if (*row.field->name && control->objectName() == row.field->name) return row.field;
    return nullptr;
}

QWidget* RecordPages::controlOf(const Field& field) const {
    return findChild<QWidget*>(field.name);
}

QString RecordPages::help(const Field& field) const {
    const QString name = field.name;
    // The boundary's boxes get their text from boundaryHelp(). A place given by units goes before
    // a voluntary one.
    if (name.startsWith("txtPlaceD"))
        return boundaryHelp(name, m_form.placeByUnits                           ? BoundaryHelp::ByUnits
                                  : includes(m_form.voluntaryPlace, m_standard) ? BoundaryHelp::Whole
                                                                                : BoundaryHelp::WithNoArea);
    // The form's own texts come first, so they win over shared ones for the same control. An entry
    // for another standard is passed over and the search goes on.
    for (const std::span<const Help> texts : {m_form.helps, sharedHelps()})
        for (const Help& help : texts)
            if (name == help.name && includes(help.standards, m_standard)) return help.text.toString();
    return {};
}

QWidget* RecordPages::openItem(int item, int route) {
    for (const Row& row : std::as_const(m_rows)) {
        // The items are split at blanks and compared whole, so item 1 does not match "12".
        if (!QString(row.field->items).split(' ').contains(QString::number(item))) continue;
        setCurrentIndex(row.page);
        // Routes are counted from 1 here and from 0 in showRoute(); a route of 0 leaves the shown
        // one as it is.
        if (m_routes && route > 0) m_routes->showRoute(route - 1);
        QWidget* control = controlOf(*row.field);
        // isHidden() is true only for a control hidden itself, not for one whose window is not on
        // screen. When a control cannot be used the search goes on, and if none is found the page
        // turned to last stays.
        if (control && !control->isHidden() && control->isEnabled()) return control;
    }
    return nullptr;
}

QWidget* RecordPages::tabStop(bool first) const {
    const QWidget* page = currentWidget();
    QWidget* stop = nullptr;
    // The focus chain is a ring through the whole window, so the walk ends when it is back at the
    // page, and widgets outside the page are passed over. For the last stop it has to go all the
    // way round.
    for (QWidget* each = page->nextInFocusChain(); each != page; each = each->nextInFocusChain()) {
        if (!page->isAncestorOf(each) || !each->isVisibleTo(page) || !each->isEnabled()) continue;
        // A widget with a focus proxy hands the focus on and is no stop itself.
        if (!(each->focusPolicy() & Qt::TabFocus) || each->focusProxy()) continue;
        stop = each;
        if (first) break;
    }
    return stop;
}
