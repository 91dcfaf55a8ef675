/*
 * Shows the job's hand-picked albums, one row each, and carries out the commands on them. Buttons,
 * double click and the context menu go through the same CommandBars commands, which arrive in
 * runCommand(); it creates, renames and deletes here and hands the others to the dialog by run().
 * A row's key is the number of its album, and its cells are read back when the name or the count
 * is needed. A row is added, changed or taken away after the database call has succeeded, so that
 * a failure leaves the list as it was. freeName() and askName() need no table and also serve other
 * commands.
 */
#include "AlbumTable.h"

#include "Icons.h"
#include "Messages.h"
#include "NameDialog.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlAlbumMain.h"

#include <QContextMenuEvent>
#include <QHeaderView>
#include <QPushButton>

// Not a number on purpose of the look-up: toInt() makes 0 of it, so album() gives 0 for this row.
static const QString newKey = QStringLiteral("NEW");

static QList<CommandBars::Command> tableCommands() {
    return {
        {"OPEN", "開く(&O)", {}, {}, "Ctrl+O"},          {"ADDOPEN", "写真を追加して開く(&A)"},
        {"CREATE", "新規作成(&N)...", {}, {}, "Ctrl+N"}, {"DELETE", "削除(&D)", {}, {}, "Del"},
        {"RENAME", "名前の変更(&R)...", {}, {}, "F2"},   {"POPUP", "アルバム"},
    };
}

AlbumTable::AlbumTable(ProjectDatabase& job, bool offersNew, QWidget* dialog)
    : ListView({"アルバム名", "枚数", "更新日"}),
      commands(new CommandBars(
          dialog, tableCommands(),
          {{"POPUP", offersNew ? "OPEN ADDOPEN - CREATE DELETE RENAME" : "OPEN - CREATE DELETE RENAME"}})),
      m_job(job),
      m_dialog(dialog) {
    setObjectName("lvwList");
    setMinimumSize(420, 180);
    // Actions added to the dialog answer their keys while the focus is elsewhere in it. ADDOPEN is
    // left out because it has no key.
    for (const char* command : {"OPEN", "CREATE", "DELETE", "RENAME"})
        dialog->addAction(commands->action(command)); // for their keys
    // setShortcuts() replaces the key from the table above, so that key is named again beside the
    // second one.
    commands->action("CREATE")->setShortcuts({QKeySequence("Ctrl+N"), QKeySequence("Ins")});
    commands->action("RENAME")->setShortcuts({QKeySequence("F2"), QKeySequence("Ctrl+R")});
    headerItem()->setTextAlignment(1, Qt::AlignRight | Qt::AlignVCenter);
    header()->setStretchLastSection(false);

    if (offersNew) add(newKey, {"< 新規作成 >", " ", " "}, Icons::get("album-add"));
    basErrTrap::reported([&] {
        // The most recently written album becomes the current row. The first one is taken while
        // latest is still invalid; after that only a later date wins, so of two equal dates the
        // earlier row stays current.
        QDateTime latest;
        for (const int id : mdlAlbumMain::GetHandPickedAlbumIDs(m_job)) {
            const std::optional<AlbumInfo> album = mdlAlbumMain::GetAlbumInfo(m_job, id);
            // A number whose album can't be found is passed over, and the rest of the list is
            // still filled.
            if (!album) continue;
            QTreeWidgetItem* item = addAlbum(*album);
            if (latest.isValid() && album->WriteDate <= latest) continue;
            latest = album->WriteDate;
            setCurrentItem(item);
        }
    });
    // Without any album this picks the row for a new one, if it is offered.
    if (!currentItem() && count() > 0) setCurrentItem(row(0));
    connect(commands, &CommandBars::run, this, &AlbumTable::runCommand);
    connect(this, &QTreeWidget::currentItemChanged, this, &AlbumTable::chosen);
    connect(this, &QTreeWidget::itemDoubleClicked, this, [this] { commands->click("OPEN"); });
}

QPushButton* AlbumTable::addButton(const QString& command, const QString& caption) {
    const QAction* action = commands->action(command);
    auto* button = new QPushButton(caption.isEmpty() ? action->text() : caption);
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::TabFocus); // after a click the user goes on in the list
    connect(button, &QPushButton::clicked, this, [this, command] { commands->click(command); });
    // The dialog has to enable or disable just the command; the button follows at each change of
    // its action.
    connect(action, &QAction::changed, button, [=] { button->setEnabled(action->isEnabled()); });
    return button;
}

// --- rows ------------------------------------------------------------------------------------------------

// Padded, so that they are sorted as numbers.
void AlbumTable::show(QTreeWidgetItem* row, const AlbumInfo& album) const {
    row->setText(0, album.AlbumName);
    // 7 becomes four spaces and a 7, 12 becomes three spaces and 12. A space sorts before a digit,
    // so the texts compare as the numbers do. The date below has its largest unit first for the
    // same effect.
    row->setText(1, QString("%1").arg(album.PicCount, 5).right(5));
    row->setTextAlignment(1, Qt::AlignRight | Qt::AlignVCenter);
    row->setText(2, album.WriteDate.toString("yyyy/MM/dd hh:mm"));
}

QTreeWidgetItem* AlbumTable::addAlbum(const AlbumInfo& album) {
    QTreeWidgetItem* item = add(QString::number(album.AlbumID), {}, Icons::get("album"));
    show(item, album);
    return item;
}

int AlbumTable::album() const {
    return currentItem() ? key(currentItem()).toInt() : 0;
}

bool AlbumTable::isNew() const {
    return currentItem() && key(currentItem()) == newKey;
}

// Read from the padded cell, hence the trimming. The row for a new album holds a space there,
// which gives 0.
int AlbumTable::photoCount() const {
    return currentItem() ? currentItem()->text(1).trimmed().toInt() : 0;
}

void AlbumTable::resizeEvent(QResizeEvent* event) {
    ListView::resizeEvent(event);
    // The count and the date get the width of their widest usual text, and the name gets the rest,
    // but at least 100. If they take 60 and 130 of 420, 230 remain for the name.
    const int digits = fontMetrics().horizontalAdvance("枚数") + 28;
    const int date = fontMetrics().horizontalAdvance("0000/00/00 00:00") + 20;
    setColumnWidth(1, digits);
    setColumnWidth(2, date);
    setColumnWidth(0, std::max(100, viewport()->width() - digits - date));
}

void AlbumTable::contextMenuEvent(QContextMenuEvent* event) {
    // A right click first makes the row below the pointer current, so that the menu acts on what
    // was clicked. Opened by the keyboard, the menu is for the row that is current already.
    if (event->reason() == QContextMenuEvent::Mouse) setCurrentItem(itemAt(event->pos()));
    commands->popup("POPUP", event->globalPos());
}

// --- commands --------------------------------------------------------------------------------------------

void AlbumTable::runCommand(const QString& command) {
    if (command == u"RENAME") return rename();
    if (command == u"DELETE") return remove();
    if (command != u"CREATE") return emit run(command);
    // The signal is sent here and not by create(), so a dialog that calls create() itself gets the
    // number as the result and no signal besides.
    if (const int id = create()) emit created(id);
}

QString AlbumTable::freeName(const ProjectDatabase& job, const QString& base) {
    const QString name = base.trimmed().isEmpty() ? QString("新しいアルバム名") : base.trimmed();
    QStringList names;
    for (Query row(job.RequireConnection(), "SELECT AlbumName FROM tAlbumInfo WHERE ifnull(FolderID, 0) = 0");
         row.next();)
        names << row.text(0);
    // Counts the names that contain the text, whatever their case, as a first guess for the
    // number. With "Trip" and "Trip (3)" there are 2, so 3 is tried, found taken, and "Trip (4)"
    // is returned. With "My Trip" alone the result is "Trip (2)", although "Trip" itself is free.
    qsizetype number = names.filter(name, Qt::CaseInsensitive).size();
    if (number == 0) return name;
    QString next;
    do
        next = name + QString(" (%1)").arg(++number);
    while (names.contains(next, Qt::CaseInsensitive));
    return next;
}

// Blank names are turned down while the dialog is open, so that an empty result can stand for a
// cancel. The dialog must have a button named cmdOK.
static QString ask(QWidget* owner, const QString& caption, const QString& button, const QString& text) {
    NameDialog dialog(owner, caption, "アルバム名(&N):");
    dialog.setText(text);
    dialog.setMaxLength(127);
    dialog.findChild<QPushButton*>("cmdOK")->setText(button);
    dialog.acceptName = [&](const QString& name) {
        if (!name.trimmed().isEmpty()) return true;
        Messages::warn(&dialog, "アルバム名を入力してください。", caption);
        return false;
    };
    return dialog.exec() == QDialog::Accepted ? dialog.text().trimmed() : QString();
}

QString AlbumTable::askName(QWidget* owner, const QString& proposed) {
    return ask(owner, "新しいアルバムの作成", "作成(&C)", proposed);
}

int AlbumTable::create() {
    AlbumInfo album;
    const bool isMade = basErrTrap::reported([&] {
        album.AlbumName = askName(m_dialog, freeName(m_job, {}));
        if (!album.AlbumName.isEmpty()) mdlAlbumMain::AddAlbum(m_job, album);
    });
    // A cancel isn't a failure: isMade is true then, the number is still 0, and no message
    // appears.
    if (!isMade) Messages::warn(m_dialog, "データの作成に失敗しました。", m_dialog->windowTitle());
    if (!isMade || album.AlbumID == 0) return 0;
    setCurrentItem(addAlbum(album));
    return album.AlbumID;
}

// Needs a current row that holds an album, as remove() does. Neither checks it; the dialog has to
// keep the commands disabled otherwise.
void AlbumTable::rename() {
    const QString old = currentItem()->text(0);
    const QString name = ask(m_dialog, "アルバム名の変更", "OK", old);
    if (name.isEmpty() || name == old) return;
    const bool isDone = basErrTrap::reported([&] {
        // Read anew, so that the update carries the other values as they are in the database now.
        // If the album is gone, value() throws and the row keeps its old name.
        AlbumInfo info = mdlAlbumMain::GetAlbumInfo(m_job, album()).value();
        info.AlbumName = name;
        mdlAlbumMain::UpdateAlbumInfo(m_job, info);
        show(currentItem(), info);
    });
    if (!isDone) Messages::warn(m_dialog, "データの変更に失敗しました。", m_dialog->windowTitle());
}

void AlbumTable::remove() {
    const QString text = currentItem()->text(0);
    const QString name = text.isEmpty() ? QString("(アルバム名なし)") : text;
    // Cancel is preselected, so a hasty Enter deletes nothing.
    const auto answer =
        Messages::show(m_dialog, {.text = QString("'%1' を削除してもよろしいですか?").arg(name),
                                  .title = "削除の確認",
                                  .buttons = QMessageBox::Ok | QMessageBox::Cancel,
                                  .preselected = QMessageBox::Cancel});
    if (answer != QMessageBox::Ok) return;
    if (basErrTrap::reported([&] { mdlAlbumMain::DeleteAlbum(m_job, album()); }))
        delete currentItem();
    else
        Messages::warn(m_dialog, "データの削除に失敗しました。", m_dialog->windowTitle());
    // Sent after a failure too, so that the dialog can look again at what the current row allows.
    emit chosen();
}
