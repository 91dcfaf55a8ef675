#include "frmProperty.h"

#include "FlexGrid.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QApplication>
#include <QClipboard>
#include <QKeyEvent>
#include <QMenuBar>
#include <QVBoxLayout>

#include <utility>

enum { Caption, Value, Columns };

frmProperty::frmProperty(QWidget* owner, const QString& section, std::function<PropertyPage()> read)
    : QWidget(owner, Qt::Tool | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint),
      m_read(std::move(read)),
      faProperty(new FlexGrid),
      m_fill([this] { fill(); }),
      m_comeBack([this] { activateWindow(); }, 200) {
    setWindowTitle("プロパティ");
    faProperty->setObjectName(QStringLiteral("faProperty"));
    faProperty->setColumnCount(Columns);
    faProperty->setFixedColumns(1);
    faProperty->setEditable(true);
    faProperty->setLastColumnExtends(true);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(faProperty);

    connect(faProperty, &FlexGrid::cellClicked, this, &frmProperty::clicked);
    connect(faProperty, &FlexGrid::editStarting, this, [this](int row, int, bool& refuse) {
        refuse = !m_page.rows[row].set;
        if (refuse && !m_page.rows[row].button) emit readOnlyChosen();
    });
    connect(faProperty, &FlexGrid::validating, this, [this](int row, int, QString& text, bool& refuse) {
        const Property& property = m_page.rows[row];
        if (m_refused == text) { // he knows, and goes on without it
            text = property.value;
            return;
        }
        // Also the text that is shown: others that are selected may differ from it.
        refuse = !basErrTrap::reported([&] { return property.set(text); }, basErrTrap::Form::Label);
        if (!refuse) return;
        m_refused = text;
        m_comeBack.request();
    });
    // Values change in their editors only: a key that empties the cell at once can't be taken back.
    connect(faProperty, &FlexGrid::keyPressing, this, [this](QKeyEvent* key) {
        if (key->matches(QKeySequence::Paste)) {
            const QString copied = QGuiApplication::clipboard()->text();
            if (!copied.isEmpty()) faProperty->startEdit(copied);
        }
        if (key->matches(QKeySequence::SelectAll)) faProperty->startEdit();
        key->setAccepted(key->key() == Qt::Key_Delete || key->key() == Qt::Key_Backspace ||
                         key->matches(QKeySequence::Cut) || key->matches(QKeySequence::Paste) ||
                         key->matches(QKeySequence::SelectAll));
    });
    connect(faProperty, &FlexGrid::editEnded, this, [this] {
        m_refused.reset();
        m_comeBack.cancel();
        ShowProperty();
    });
    connect(faProperty, &FlexGrid::buttonClicked, this, [this](int row) { m_page.rows[row].button(); });
    connect(qApp, &QApplication::focusChanged, this,
            [this](const QWidget*, const QWidget* to) { focusMoved(to); });
    // Beside the sheet, which lies at the left.
    constexpr double width = 3700, height = 6800, top = 2200, gap = 400;
    double workWidth = 0, workHeight = 0;
    basMoveForm::GetWorkAreaSize(workWidth, workHeight);
    basMoveForm::RestoreForm(this, section, {workWidth - width - gap, top, width, height});
}

// What is being typed is still taken.
frmProperty::~frmProperty() {
    hide();
}

void frmProperty::ShowProperty() {
    m_fill.request();
}

// A command goes on without what was refused: its dialogs couldn't be used.
void frmProperty::take() {
    if (!faProperty->endEdit()) faProperty->endEdit(false);
}

void frmProperty::editFirst() {
    show();
    activateWindow();
    fill();
    m_fill.cancel();
    faProperty->setCurrentCell(0, Value);
    faProperty->setFocus();
    faProperty->startEdit();
}

void frmProperty::fill() {
    if (!isVisible()) return;
    faProperty->endEdit(false); // what it was meant for may have changed
    if (faProperty->isEditing()) return;
    m_page = m_read();
    setWindowTitle(m_page.title);
    const int row = faProperty->currentRow();
    faProperty->setRowCount(0);
    for (const Property& property : m_page.rows) {
        const int at = faProperty->appendRow({property.value});
        faProperty->setText(at, Caption, property.caption);
        if (!property.choices.isEmpty()) faProperty->setChoices(at, Value, {property.choices, property.free});
        if (property.button) faProperty->setButton(at, Value, true);
    }
    faProperty->fitColumn(Caption, 6);
    faProperty->fitRows(6);
    if (row >= 0 && row < faProperty->rowCount()) faProperty->setCurrentCell(row, Value);
}

// The second click on a value opens its editor.
void frmProperty::clicked(int row, int column) {
    if (column == Value && row == m_clickedRow) faProperty->startEdit();
    m_clickedRow = row;
}

// Once a value is chosen, the keys of the clipboard, and the one that selects all, are meant for it and not
// for the objects on the sheet.
bool frmProperty::event(QEvent* event) {
    if (event->type() != QEvent::ShortcutOverride || faProperty->currentRow() < 0)
        return QWidget::event(event);
    const auto* key = static_cast<QKeyEvent*>(event);
    event->setAccepted(key->matches(QKeySequence::Copy) || key->matches(QKeySequence::Cut) ||
                       key->matches(QKeySequence::Paste) || key->matches(QKeySequence::SelectAll));
    return true;
}

void frmProperty::showEvent(QShowEvent* event) {
    QWidget::showEvent(event);
    fill();
}

// The user goes on in another window: what he typed is for what is selected now. While a message that refused
// it closes, the keyboard wanders.
void frmProperty::focusMoved(const QWidget* to) {
    const QWidget* window = to; // lists that drop down are windows of their own, but belong here
    while (window && window != this)
        window = window->parentWidget();
    const bool isMenu = qobject_cast<const QMenu*>(to) || qobject_cast<const QMenuBar*>(to);
    if (!to || isMenu) return; // what comes next decides: a message now would close the menu while it opens
    if (!window && !m_comeBack.isPending()) faProperty->endEdit();
}
