// The editors of a job's record, as the main program gets them: by ProgID, over a job in its folder.
#include "DateField.h"
#include "Dates.h"
#include "DocumentTable.h"
#include "FieldWalk.h"
#include "FlexGrid.h"
#include "InstallFolder.h"
#include "JobRecord.h"
#include "JobSettings.h"
#include "Keyboard.h"
#include "LXMNINF8.h"
#include "Messages.h"
#include "Notices.h"
#include "ProgramTest.h"
#include "SampleJob.h"
#include "Standards.h"
#include "Text.h"
#include "WindowLook.h"
#include "mdlCreateObject.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QDialog>
#include <QFile>
#include <QFileDialog>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRandomGenerator>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QTimer>

#include <functional>

// What a control shows; the texts of a grid's cells in a row.
static QString shown(const QWidget* control) {
    // Tries one kind of control after the other; a widget that is none of them gives an empty
    // text, which allShown leaves out.
    if (auto* box = qobject_cast<const QLineEdit*>(control)) return box->text();
    if (auto* combo = qobject_cast<const QComboBox*>(control)) return combo->currentText();
    if (auto* lines = qobject_cast<const QPlainTextEdit*>(control)) return lines->toPlainText();
    QStringList texts;
    // Headings and row numbers count as cells, too. A grid of two rows and three columns gives six
    // texts and five bars, such as "|起点側|終点側|1|0001+320|0002+500", where the first cell is empty.
    if (auto* grid = qobject_cast<const FlexGrid*>(control))
        for (int row = 0; row < grid->rowCount(); ++row)
            for (int column = 0; column < grid->columnCount(); ++column)
                texts << grid->text(row, column);
    return texts.join('|');
}

static QMap<QString, QString> allShown(const QDialog& editor) {
    // Editors of cells that are closed with deleteLater stay children of the grid until this event
    // is handled. Without it, the text of a closed editor could be taken for that of a control.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // editors of cells
    QMap<QString, QString> texts;
    for (const QWidget* control : editor.findChildren<QWidget*>()) {
        // A control without a name, such as the inner box of a compound field, is listed under the
        // name of its parent. Where several controls end up with one name, the last one found
        // stays in the map.
        const QWidget* named = control->objectName().isEmpty() ? control->parentWidget() : control;
        // Children with a window of their own, such as the lists that combo boxes drop down, don't
        // belong to what the form shows.
        const QString text = control->window() == &editor ? shown(control) : QString();
        // Empty texts are left out, so callers have to read a missing name as empty, as value()
        // does. Names with "qt_" are those that Qt gives to inner parts of its own widgets.
        if (!text.isEmpty() && !named->objectName().startsWith("qt_")) texts[named->objectName()] = text;
    }
    return texts;
}

// A file of CORINS as works have it today; the name of the orderer is the caller's.
static QByteArray corinsXml(const QString& orderer) {
    const QString trade = "本件登録工事の受注に対応した建設業許可業種";
    // The trade's name serves as the name of two elements, one inside the other, so %2 stands here
    // four times. Both texts are handed to one call of arg, which fills the markers in a single
    // pass; a percent sign within the orderer's name would stay as it is.
    return QString("<?xml version=\"1.0\" encoding=\"UTF-8\"?><コリンズ>"
                   "<様式バージョン>6.0.0</様式バージョン><件名>△△橋補修工事</件名>"
                   "<工期><開始年月日>20230501</開始年月日><完了年月日>20240229</完了年月日></工期>"
                   "<対象水系_路線名称>国道一号</対象水系_路線名称>"
                   "<発注機関情報><発注機関コード>10101001</発注機関コード><発注機関名>%1</発注機関名></"
                   "発注機関情報>"
                   "<請負者情報><請負者><請負者名称>○○建設（株）</請負者名称></請負者></請負者情報>"
                   "<工事分野><公共事業の分野>港湾</公共事業の分野></工事分野><%2><%2>左官工事</%2></%2>"
                   "<工種_工法_型式><工種>橋梁補修工</工種><工法_型式>断面修復工</工法_型式></工種_工法_型式>"
                   "<施工場所等><施工場所><起点_もしくは代表地点><施工場所コード>13101</施工場所コード>"
                   "<住所>東京都千代田区</住所></起点_もしくは代表地点></施工場所></施工場所等></コリンズ>")
        .arg(orderer, trade)
        .toUtf8();
}

// One line each, or one field: from a list of numbers and texts.
static QByteArray numbered(int count, const QMap<int, QString>& texts, const QString& end) {
    // Numbers count from 1, and one without a text still gets its end, so that each text stands at
    // its own position. A count of 3 with {2, "b"} and a comma gives ",b,,". Numbers above the
    // count are dropped without notice.
    QString all;
    for (int number = 1; number <= count; ++number)
        all += texts.value(number) + end;
    return Text::toCp932(all);
}

static QByteArray corinsCfd() {
    // A line that names the kind and the version, an empty line, then 60 fields in one line. The
    // last field has a comma behind it as well, because numbered puts the end after each text.
    return "CORINS,1,6.0.0\r\n\r\n" + numbered(60,
                                               {{3, "△△橋補修工事"},
                                                {4, "国道一号"},
                                                {6, "10101001"},
                                                {18, "○○建設"},
                                                {22, "1"},
                                                {24, "1"},
                                                {26, "001"},
                                                {31, "13101"},
                                                {32, "東京都千代田区"},
                                                {58, "20230501"},
                                                {59, "20240229"}},
                                               ",");
}

static QByteArray tecris() {
    // The same numbering as in corinsCfd, but here a number is that of a line: 54 lines, most of
    // them empty. Tests look for these texts in the form, so a change here has to be followed in
    // whatAListLacksIsTold and in the rows that registrationFilesFillTheTickedFields expects to be
    // open.
    return numbered(54,
                    {{8, "1001234567"},
                     {10, "0410"},
                     {14, "△△橋補修工事"},
                     {15, "2023000123"},
                     {17, "50101001"},
                     {18, "国土交通省 大臣官房官庁営繕部"},
                     {30, "20230501"},
                     {31, "20240229"},
                     {32, "13101"},
                     {34, "11001"},
                     {35, "○○川"},
                     {36, "11002"},
                     {42, "0101001"},
                     {45, "001"},
                     {50, "詳細設計一式"},
                     {54, "3"}},
                    "\r\n");
}

// A test sets the standard, and often a record, in m_job's database, then hands its steps to
// edit(), which opens the editor through mdlCreateObject and runs them while Show blocks. Results
// are read from the database afterwards or from what a second edit() shows. Most helpers check
// with QVERIFY themselves; that ends the helper alone, not the test that called it.
class tst_ManageInfo : public QObject {
    Q_OBJECT

private:
    std::unique_ptr<SampleJob> m_job;
    Notices::Reader m_notices;

    void useStandard(int indexC, int indexD) {
        // The photo standard isn't a free choice but follows from the settings; where several
        // match, the last one wins. A pair that no setting has keeps 0, and it is written all the
        // same, so tests can set standards that nobody could choose.
        int photo = 0;
        for (const Standards::Setting& setting : Standards::settings())
            if (setting.indexC == indexC && setting.indexD == indexD) photo = setting.photo;
        WriteStandardSettings(m_job->database(), {.IndexC = indexC, .IndexD = indexD, .Photo = photo});
    }

    // One for each kind of form.
    static void addStandards() {
        // In each row just one of the two numbers isn't 0. findingsLeadToTheirFields depends on
        // that: it takes the sum as the number of the standard and indexC alone as the sign of
        // works.
        QTest::addColumn<int>("indexC");
        QTest::addColumn<int>("indexD");
        QTest::newRow("works") << 20 << 0;
        QTest::newRow("sewage works") << 21 << 0;
        QTest::newRow("machines of the agriculture ministry") << 18 << 0;
        QTest::newRow("engagement") << 0 << 15;
        QTest::newRow("engagement for sewage works") << 0 << 17;
        QTest::newRow("agriculture ministry's engagement") << 0 << 11;
        QTest::newRow("older works") << 1 << 0;
        QTest::newRow("motorways") << 15 << 0;
        QTest::newRow("photos alone") << 8 << 0;
        QTest::newRow("buildings") << 12 << 0;
        QTest::newRow("older engagement") << 0 << 1;
    }

    // Opens the editor for the user's part.
    void edit(const std::function<void(QDialog&)>& user, int item = 0, int portalFlags = 0) {
        // The test's own connection is closed first, so that the editor opens the file by itself.
        // Steps that use the database while the editor is open make a connection again; before a
        // save that has to succeed they may have to close it, as
        // impossibleCoordinatesAreAskedAbout does.
        m_job->close();
        const auto info = mdlCreateObject::CreateManageInfo();
        QVERIFY(info);
        info->DataFile = m_job->databaseFile();
        info->PortalFlags = portalFlags;
        bool opened = false;
        // Queued before Show, because Show returns only when the dialog is closed; the steps run
        // in the dialog's event loop. The references stay valid as long as Show blocks.
        QTimer::singleShot(0, [&] {
            auto* editor = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            // Where no dialog came up, opened stays false, and the check below reports it.
            if (!editor) return;
            opened = QTest::qWaitForWindowActive(editor);
            user(*editor);
            // A failed check in the user's part returns only from that part, so this line is still
            // reached and ends Show. Steps that leave the editor open on purpose also end here,
            // without a press on OK, and so save nothing.
            if (editor->isVisible()) editor->done(0);
        });
        info->Show(nullptr, item);
        QVERIFY(opened);
    }

    static void press(QDialog& editor, const char* button) {
        QTest::mouseClick(editor.findChild<QPushButton*>(button), Qt::LeftButton);
    }

    // Forwards by the Tab key until the cursor is in the control; what lies behind can't be reached.
    static void tabTo(QDialog& editor, const QString& name) {
        auto* control = editor.findChild<QWidget*>(name);
        QVERIFY2(control, qPrintable(name));
        // The place where the cursor starts counts as the first of twelve, so a control may lie
        // eleven Tabs ahead at most. Lists for fillIn therefore have to follow the order of the
        // fields on the form, and a new field between two others uses up one of these steps.
        for (int keys = 0; keys < 12; ++keys) {
            QVERIFY(Keyboard::windowInUse());
            const QWidget* focus = QApplication::focusWidget();
            QVERIFY(focus->focusPolicy() & Qt::TabFocus); // else nobody sees where the cursor is
            // The cursor may be in an inner part, such as the box within a compound field or the
            // editor of a cell, so a child with the focus counts as arrived.
            if (focus == control || control->isAncestorOf(focus)) return;
            Keyboard::press(Qt::Key_Tab);
        }
        QFAIL(qPrintable("no way to " + name));
    }

    // Keys alone: a name of a control, then what is typed there. A tab in it goes on to the next cell.
    static void fillIn(QDialog& editor, const QList<std::pair<QString, QString>>& texts) {
        for (const auto& [name, text] : texts) {
            tabTo(editor, name);
            Keyboard::type(text);
        }
    }

    // Presses the button for the file, chooses it, and leaves its window to the user.
    void importFile(QDialog& editor, const QString& name, const QByteArray& content,
                    const std::function<void(QDialog&)>& user) {
        const QString path = m_job->folder() + '/' + name;
        QFile file(path);
        QVERIFY(file.open(QFile::WriteOnly) && file.write(content) == content.size());
        file.close();
        QTimer steps;
        // Pressing the button blocks as long as its windows are open, so a timer looks every
        // millisecond for the window on top. First that is the choice of a file, then the window
        // for its content. If the second never comes, the timer ends with this function and the
        // user's part isn't called.
        connect(&steps, &QTimer::timeout, [&] {
            auto* window = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (auto* files = qobject_cast<QFileDialog*>(window)) {
                files->selectFile(path);
                // Called through QDialog, since QFileDialog has its own done() as protected.
                window->done(QDialog::Accepted);
            } else if (window && window != &editor) {
                // Has to come before the user's part: that can run events, and the timer would
                // then call it once more for the same window.
                steps.stop();
                user(*window);
                // A window that is left open would keep the click on the button from returning.
                if (window->isVisible()) window->reject();
            }
        });
        steps.start(1);
        // The ending decides which button is pressed, and it is compared with its case:
        // "KEIYAKU.FD" goes to the one button, "a.CFD" and "a.xml" to the other.
        press(editor, name.endsWith(".FD") ? "cmdReadFileT" : "cmdReadFileC");
    }

    void survivesReopening(const QList<std::pair<QString, QString>>& texts) {
        QMap<QString, QString> before, after;
        edit([&](QDialog& editor) {
            fillIn(editor, texts);
            // The way to OK also leaves the last field, so what is kept in before is the final
            // form of the texts, not what was typed.
            tabTo(editor, "cmdOK");
            before = allShown(editor);
            Keyboard::press(Qt::Key_Space);
            QVERIFY(!editor.isVisible());
        });
        edit([&](QDialog& editor) { after = allShown(editor); });
        // A field that didn't take its text would be empty both times, and the comparison below
        // wouldn't notice.
        for (const auto& [name, text] : texts)
            QVERIFY2(!before.value(name).isEmpty(), qPrintable(name));
        // Takes the names from both maps, because allShown leaves out empty controls. A text that
        // vanished is missing from after, and one that came up from nowhere is missing from
        // before; either way the two sides differ.
        for (const QString& name : before.keys() + after.keys())
            QCOMPARE(name + ": " + after.value(name), name + ": " + before.value(name));
    }

    // A text of its own for every column of the record and its lists.
    void fillColumns() {
        const Database& job = m_job->database();
        // Counts on over the tables, so that plain columns get a number of their own, the first
        // one 101. leadsToItsField tells by it whether the editor opened in the right control.
        int number = 100;
        for (const QString& table : job.tables()) {
            if (!table.startsWith("tManage")) continue;
            job.execute("DELETE FROM " + table);
            // One row with the defaults in each table is what the UPDATE below then fills column
            // by column.
            job.execute("INSERT INTO " + table + " DEFAULT VALUES");
            for (const QString& column : job.columns(table)) {
                // Keys, the numbers of the rows and DataType get 1 instead of a number of their
                // own, so that the rows of different tables belong together.
                const bool isKey = column.endsWith("ID") || column == "vno" || column == "DataType";
                // Columns whose field accepts only certain values get one of those, such as a date
                // or an entry of a list; a running number might not be shown there at all. A new
                // column with such a field needs its own case here.
                const QString text =
                    column.endsWith("Begin") || column.endsWith("End") ? "20230501"
                    : column.startsWith("PlaceD")                      ? QString("%10000").arg(++number)
                    : column == "LRCode"                               ? "10"
                    : column == "RoadDivision" || column == "GyomuNaiyo" || column == "UseKKOrderCode" ? "1"
                    : column == "DocFlagJS" ? "実施設計図"
                                            : QString::number(++number);
                job.execute(QString("UPDATE %1 SET %2 = ?").arg(table, column), {isKey ? "1" : text});
            }
        }
        std::exception_ptr failure;
        JobRecord::read(job, failure).write(job); // the first route stands in the record, too
    }

    void leadsToItsField(const DocumentElement& element, QString table, int sign) {
        // A child without a table of its own reads from that of its parent, so the name is handed
        // down by value and replaced only where an element has one.
        const QString list = element.source.table;
        if (!list.isEmpty()) table = list;
        for (const DocumentElement& child : element.children)
            leadsToItsField(child, table, sign);
        const QString column = element.source.column;
        const bool isStored =
            element.source.kind == ElementSource::Column || element.source.kind == ElementSource::Records;
        // Elements that group others, have a fixed content or no number of an item can't be led
        // to. Their children have been visited before this line.
        if (!isStored || column.isEmpty() || !element.rule.item) return;

        const QString stored = m_job->database().text("SELECT " + column + " FROM " + table);
        QString text;
        edit(
            [&](QDialog& editor) {
                // The cursor may be in an inner part that shows nothing by itself, so the search
                // goes up through the parents until one has a text or the editor is reached.
                // Slashes are taken out because a date is stored without them: "2023/05/01" has to
                // match "20230501".
                for (QWidget* control = QApplication::focusWidget(); control != &editor && text.isEmpty();
                     control = control->parentWidget())
                    text = shown(control).remove('/');
                // A list that can't be typed into shows words while the record holds a digit. The
                // digit counts from 1 and currentIndex from 0, so the first entry is compared as
                // "1".
                if (auto* combo = qobject_cast<QComboBox*>(QApplication::focusWidget()))
                    if (!combo->isEditable() && stored.size() == 1)
                        text = QString::number(combo->currentIndex() + 1);
            },
            sign * element.rule.item);
        // One value can be spread over several boxes, such as degrees, minutes and seconds, and
        // the cursor is in the first; hence a text that only begins the stored value will do. An
        // empty stored value would fit everything, which is why fillColumns has to run before.
        const bool fits = text.contains(stored) || (!text.isEmpty() && stored.startsWith(text));
        QVERIFY2(fits, qPrintable(element.name + ": " + stored + " isn't " + text));
    }

private slots:
    void initTestCase() { InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetAppPath()); }

    void init() {
        // QTest calls this before each test and before each row of its data, so no test finds the
        // changes of another. Tests that need an empty or older record clear tables themselves.
        m_job = std::make_unique<SampleJob>();
        m_job->fill();
    }

    void everyFieldKeepsWhatIsTyped_data() { addStandards(); }
    void everyFieldKeepsWhatIsTyped() {
        QFETCH(int, indexC);
        QFETCH(int, indexD);
        useStandard(indexC, indexD);
        // The walk gets a function that opens the editor, not an open editor, so it can save and
        // open the form again as often as it needs. It returns its findings as one text, and an
        // empty one means that there are none.
        const QString found = FieldWalk::faults(
            [&](const FieldWalk::User& user) { edit([&](QDialog& editor) { user(editor); }); });
        QVERIFY2(found.isEmpty(), qPrintable(found));
    }

    void shortcutsLeadToTheirFields_data() { addStandards(); }
    void shortcutsLeadToTheirFields() {
        QFETCH(int, indexC);
        QFETCH(int, indexD);
        useStandard(indexC, indexD);
        edit([&](QDialog& editor) {
            auto* pages = editor.findChild<QTabWidget*>("tabMain");
            for (int page = 0; page < pages->count(); ++page) {
                pages->setCurrentIndex(page);
                // Begins anew with each page: the same letter may serve on two pages, but not
                // twice on one.
                QSet<QKeySequence> taken;
                for (const QWidget* control : pages->currentWidget()->findChildren<QWidget*>()) {
                    // Read as a property, since labels and buttons share no class that has the
                    // caption. Widgets without one give an empty text and are skipped below.
                    const QString caption = control->property("text").toString();
                    const QKeySequence shortcut = QKeySequence::mnemonic(caption);
                    if (shortcut.isEmpty() || !control->isVisible()) continue;
                    QVERIFY2(!taken.contains(shortcut), qPrintable(caption));
                    taken << shortcut;
                    auto* label = qobject_cast<const QLabel*>(control);
                    // A button's letter only has to be free. It isn't pressed, because that would
                    // set off the button's action in the middle of the walk.
                    if (!label) continue;
                    Keyboard::press(shortcut[0].key(), Qt::AltModifier);
                    const auto* help = editor.findChild<const QLabel*>("lblContexts");
                    // The help text changes with the field that has the cursor, so it is measured
                    // after each jump: wrapped at the width of its label, it mustn't need more
                    // height than the label has.
                    QVERIFY2(help->heightForWidth(help->width()) <= help->height(), qPrintable(help->text()));
                    const QWidget* focus = QApplication::focusWidget();
                    QVERIFY2(focus == label->buddy() || label->buddy()->isAncestorOf(focus),
                             qPrintable(caption));
                }
            }
        });
    }

    void worksAreFilledByKeysFromTopToBottom() {
        useStandard(20, 0);
        // Stands in the order of the tab stops, since tabTo only goes forwards. A tab within a
        // text moves on to the next cell: the kinds of work fill two rows of two cells, the last
        // of them left empty by the second tab in a row.
        survivesReopening({{"cboKojiNendo", "2023"},
                           {"txtKojiNo", "12345678"},
                           {"txtKojiName", "△△橋補修工事"},
                           {"cboCorinsVer", "7.1.0"},
                           {"txtCorinsRegisterNo", "1234567"},
                           {"cboKojiBunya", "道路"},
                           {"cboKojiGyosyu", "土木一式工事"},
                           {"vfaKojiKosyu", "橋梁補修工\t断面修復工\t塗装工\t\t"},
                           {"vfaKojiAddress", "13101\t東京都千代田区\t"},
                           {"dtpKojiBegin", "20230501"},
                           {"dtpKojiEnd", "20240229"},
                           {"txtKojiNaiyo", "断面修復一式"},
                           {"cboKojiPlace", "千代田区"},
                           {"cboLand", "01"},
                           {"txtPlaceDEDo", "1394539"},
                           {"txtPlaceDWDo", "1394536"},
                           {"txtPlaceDNDo", "354045"},
                           {"txtPlaceDSDo", "354042"},
                           {"cboShisetsuName", "△△橋"},
                           {"cboKojiRosen", "国道1号"},
                           {"cboDivision", "1"},
                           {"vfaKasenCode", "8606040001\t"},
                           {"vfaLRCode", "03\t"},
                           {"vfaPlaceSokuten", "12+5\n"},
                           {"vfaPlaceKyorihyo", "3+40\n"},
                           {"txtOrderCodeKKC", "12345678"},
                           {"txtOrderL", "国土交通省"},
                           {"txtOrderM", "関東地方整備局"},
                           {"txtOrderS", "東京国道事務所"},
                           {"txtOrderName", "東京国道"},
                           {"txtOrderChargeName", "山田"},
                           {"txtOrderChargeEmail", "yamada@example.jp"},
                           {"cboCompCode", "123"},
                           {"cboCompName", "○○建設"},
                           {"txtKojiReserve", "一行目\n\n三行目"}});
        // Only fields of works were typed into, yet the columns for engagements hold the same name
        // and end. "12+5" was stored as 0012 and 005 and "3+40" with the metres 040, so the text
        // is the name, 20240229, 0012, 040 and 1394539.
        QCOMPARE(m_job->database().text("SELECT GyomuName || GyomuEnd || PlacePSn || PlaceMSm || PlaceDE "
                                        "FROM tManageInfo"),
                 "△△橋補修工事202402290012040" + QString("1394539"));
    }

    void engagementsAreFilledByKeysFromTopToBottom() {
        useStandard(0, 17);
        // Without a record the form starts empty, so what it shows afterwards can only come from
        // the keys or from defaults of its own.
        m_job->database().execute("DELETE FROM tManageInfo");
        survivesReopening({{"cboTecrisVer", "4.1"},
                           {"txtGyomuNo", "10012345678"},
                           {"txtGyomuCode", "2023000123"},
                           {"txtGyomuName", "処理場詳細設計"},
                           {"vfaGyomuAddress", "13101\t東京都千代田区\t\t東京都千代田区丸の内\t"},
                           {"dtpGyomuBegin", "20230501"},
                           {"dtpGyomuEnd", "20240229"},
                           {"cboLand", "01"},
                           {"txtPlaceDEDo", "1394539"},
                           {"txtPlaceDWDo", "1394536"},
                           {"txtPlaceDNDo", "354045"},
                           {"txtPlaceDSDo", "354042"},
                           {"cboShisetsuName", "中央処理場"},
                           {"txtOrderCodeKKD", "12345678"},
                           {"txtOrderName", "東日本本部"},
                           {"txtOrderChargeName", "山田"},
                           {"txtOrderChargeEmail", "yamada@example.jp"},
                           {"cboCompCode", "123"},
                           {"cboCompName", "○○設計"},
                           {"vfaBunyaCode", "0101001\t"},
                           {"vfaKeyword", "下水道\t詳細設計\t"},
                           {"txtGyomuGaiyo", "詳細設計一式"},
                           {"txtRsvGroup", "○○市"},
                           {"txtRsvProCode", "123-45678"},
                           {"txtRsvPrice", "1234567"},
                           {"txtCntDrawing", "3"},
                           {"txtCntReport", "0"},
                           {"txtGyomuReserve", "一行目\n\n三行目"}});
        // The other way round from works: the columns of works take the name and the end of the
        // engagement. The price is stored as 1234567, and the 1 behind it is GyomuNaiyo, which no
        // line above types.
        QCOMPARE(m_job->database().text("SELECT KojiName || KojiEnd || ContractPrice || GyomuNaiyo "
                                        "FROM tManageInfo"),
                 "処理場詳細設計2024022912345671");
    }

    void olderRecordsAreFilledByKeys_data() {
        QTest::addColumn<int>("indexC");
        QTest::addColumn<int>("indexD");
        for (const int code : {1, 2, 4, 5, 15, 8, 9, 12, 13})
            QTest::addRow("works %d", code) << code << 0;
        for (const int code : {1, 2})
            QTest::addRow("engagement %d", code) << 0 << code;
    }
    void olderRecordsAreFilledByKeys() {
        QFETCH(int, indexC);
        QFETCH(int, indexD);
        using Texts = QList<std::pair<QString, QString>>;
        const Texts works{{"cboKojiNendo", "2023"},
                          {"txtKojiNo", "12345678"},
                          {"cboKojiRosen", "国道1号"},
                          {"txtKojiName", "△△橋補修工事"}};
        const Texts orderer{{"txtOrderCodeKKC", "12345678"},
                            {"txtOrderL", "国土交通省"},
                            {"txtOrderM", "関東地方整備局"},
                            {"txtOrderS", "東京国道事務所"}};
        const Texts contact{{"txtOrderChargeName", "山田"}, {"txtOrderChargeEmail", "yamada@example.jp"}};
        const Texts contractor{{"cboCompCode", "123"}, {"cboCompName", "○○建設"}};
        // Typed in one go: the boxes hand the digits on.
        const Texts places{{"txtPlacePSn", "0012005"},  {"txtPlacePEn", "0013"},
                           {"txtPlaceMSn", "3"},        {"txtPlaceMSm", "040"},
                           {"txtPlaceMEn", "12"},       {"txtPlaceDEDo", "1394539"},
                           {"txtPlaceDWDo", "1394536"}, {"txtPlaceDNDo", "354045"},
                           {"txtPlaceDSDo", "354042"},  {"cboShisetsuName", "△△橋"}};
        Texts texts;
        // Three forms: engagements with a table of routes, records for photos alone, and older
        // works with a single field for the route. The pieces are put together in the order of the
        // tab stops, so their sequence can't be changed freely.
        if (indexD)
            texts = Texts{{"txtGyomuNo", "1001234567"},
                          {"txtGyomuCode", "2023000123"},
                          {"txtGyomuName", "橋梁詳細設計"},
                          {"vfaGyomuAddress", "13101\t東京都千代田区\t"},
                          {"vfaGyomuRosen", "11001\t○○川\t11002\t△△川\t"},
                          {"dtpGyomuBegin", "20230501"},
                          {"dtpGyomuEnd", "20240229"}} +
                    places + Texts{{"txtOrderCodeKKD", "12345678"}, {"txtOrderName", "東京国道事務所"}} +
                    contact + contractor +
                    Texts{{"vfaBunyaCode", "0101001\t"},
                          {"vfaKeyword", "橋梁\t詳細設計\t"},
                          {"txtGyomuGaiyo", "詳細設計一式"},
                          {"txtGyomuReserve", "一行目\n\n三行目"}};
        else if (QList{8, 9, 12, 13}.contains(indexC))
            texts = works +
                    Texts{{"cboKojiPlace", "千代田区"},
                          {"dtpKojiBegin", "20230501"},
                          {"dtpKojiEnd", "20240229"}} +
                    orderer + contact + Texts{{"txtOrderNote", "備考1"}} + contractor +
                    Texts{{"txtCompNote", "備考2"}};
        else
            texts = works +
                    Texts{{"cboKojiBunya", "道路"},
                          {"cboKojiGyosyu", "土木一式工事"},
                          {"vfaKojiKosyu", "橋梁補修工\t断面修復工\t塗装工\t\t"},
                          {"vfaKojiAddress", "13101\t東京都千代田区\t"},
                          {"dtpKojiBegin", "20230501"},
                          {"dtpKojiEnd", "20240229"},
                          {"txtKojiNaiyo", "断面修復一式"},
                          {"cboKojiPlace", "千代田区"}} +
                    places + orderer + Texts{{"txtOrderName", "東京国道"}} + contact + contractor +
                    Texts{{"txtKojiReserve", "一行目\n\n三行目"}};
        useStandard(indexC, indexD);
        // An old route would stand above the typed one and would be taken for the first below.
        for (const char* table : {"tManageInfo", "tManageRosen"})
            m_job->database().execute(QString("DELETE FROM %1").arg(table));
        survivesReopening(texts);
        const QString first = m_job->database().text("SELECT Rosen FROM tManageRosen ORDER BY ID");
        QCOMPARE(first, indexD ? "○○川" : "国道1号");
        // Only forms with the boxes for places can be checked here. "0012005" was typed into the
        // first box and comes out as 0012 and 005, the three digits having moved on to the next
        // box. The single "3" is padded to 0003 for the motorways' standards and to 003 for the
        // others.
        if (texts.contains(places[0])) {
            const bool isMotorway = QList{4, 5, 15}.contains(indexC);
            QCOMPARE(m_job->database().text("SELECT PlacePSn || PlacePSm || PlaceMSn || PlaceMSm || PlaceDE "
                                            "FROM tManageInfo"),
                     QString("0012005") + (isMotorway ? "0003" : "003") + "0401394539");
        }
    }

    // A job can change its standard as often as it likes: what a form doesn't show stays.
    void noChangeOfStandardLosesAnything() {
        const Database& job = m_job->database();
        JobRecord record;
        record.routes =
            QList<RouteRecord>{{"11001",
                                "○○川",
                                "1",
                                {"8606040001", "8606040002"},
                                {"01", "02"},
                                {{"0012", "005", "0013", "000"}},
                                {}},
                               {"",
                                "国道1号",
                                "2",
                                {},
                                {"10"},
                                {{"0001", "", "", ""}, {"0002", "", "", ""}},
                                {{"1012", "005", "", ""}}},
                               {"11003", "", "", {"8606040003"}, {}, {}, {{"003", "040", "", ""}}}};
        // Seven rows are more than the three that older engagements have for field codes, so a
        // form that shows fewer must not cut the list when it saves.
        for (int i = 1; i <= 7; ++i) {
            record.lists["tManageBunyaCode"] << QStringList(QString("010100%1").arg(i));
            record.lists["tManageKeyword"] << QStringList(QString("語%1").arg(i));
        }
        record.lists["tManageAddr"] = {{"13101", QString(60, u'町')}};
        // Values at the edge on purpose: names of 100 letters, a negative coordinate and one of
        // eight digits. They have to come back letter for letter, even from forms that can't show
        // them properly.
        record.columns = {
            {"GyomuNo", "10012345678"}, {"KojiName", QString(100, u'橋')}, {"GyomuName", QString(100, u'橋')},
            {"PlaceDE", "-1390405"},    {"PlaceDW", "99999999"},           {"OrderNote", "備考"},
            {"KojiNendo", "2023"}};
        record.write(job);
        // Always reads under the same standard, whichever came before, so that two calls can be
        // compared. It ends without OK and changes only the standard. The local list hides the
        // function shown, which therefore needs the two colons.
        const auto routesShown = [this] {
            QStringList shown;
            useStandard(20, 0);
            edit([&](QDialog& editor) {
                auto* routes = editor.findChild<QTabBar*>("tabRosenInfo");
                for (int i = 0; i < routes->count(); ++i) {
                    routes->setCurrentIndex(i);
                    for (const char* name : {"cboKojiRosen", "cboDivision", "vfaKasenCode", "vfaLRCode",
                                             "vfaPlaceSokuten", "vfaPlaceKyorihyo"})
                        shown << ::shown(editor.findChild<QWidget*>(name));
                }
            });
            return shown;
        };
        const QStringList before = routesShown();
        // Three routes with six fields each make 18 texts. The second route's distance of 1012 and
        // 005 has to show up among them, or the comparison after the walk would prove little.
        QVERIFY(before.size() == 18 && before.join(' ').contains("1012+005"));
        const QList<std::pair<int, int>> standards{{20, 0}, {1, 0}, {15, 0}, {9, 0}, {0, 15}, {0, 1}};
        // Drawn here and told when the routes differ, so that a walk that failed can be repeated
        // by putting the number in.
        const quint32 seed = QRandomGenerator::global()->generate();
        QRandomGenerator random(seed);
        // The odd coordinates of the record can make the editor ask before it saves. OK is
        // answered throughout, or the walk would stop at the first such question.
        const Messages::Answers answers([](const Messages::Message&) { return QMessageBox::Ok; });
        for (int step = 0; step < 12; ++step) {
            const auto [indexC, indexD] = standards[random.bounded(standards.size())];
            useStandard(indexC, indexD);
            edit([&](QDialog& editor) {
                // Between 0 and 29 Tabs, so that saving starts from ever other fields and those
                // passed on the way have been left once.
                for (int keys = random.bounded(30); keys > 0; --keys)
                    Keyboard::press(Qt::Key_Tab);
                press(editor, "cmdOK");
                QVERIFY(!editor.isVisible());
            });
        }
        QVERIFY2(routesShown() == before,
                 qPrintable(QString("seed %1: ").arg(seed) + routesShown().join(' ')));
        std::exception_ptr failure;
        JobRecord after = JobRecord::read(m_job->database(), failure);
        // Compares just the columns and lists that were written above. Others may have been added,
        // because saving a form can fill columns the record didn't have.
        for (auto column = record.columns.begin(); column != record.columns.end(); ++column)
            QCOMPARE(column.key() + after.columns.value(column.key()), column.key() + column.value());
        for (auto list = record.lists.begin(); list != record.lists.end(); ++list)
            QCOMPARE(after.lists.value(list.key()), list.value());
        // None of the controls read by routesShown holds the code of a route, so it is checked in
        // the record itself.
        QCOMPARE(after.routes->value(0).RosenCode, "11001");
    }

    // An address without a code goes on with the one above it, however that is cleared.
    void addressesKeepTheirCode() {
        JobRecord record;
        record.columns["KojiNo"] = "1";
        record.lists["tManageAddr"] = {{"13101", "千代田区"}, {"13102", "中央区"}, {"", "中央区銀座"}};
        record.write(m_job->database());
        useStandard(20, 0);
        QGuiApplication::clipboard()->clear();
        // The editor is closed without OK in each round, so the three ways of clearing start from
        // the same record.
        for (const QKeyCombination keys :
             {QKeyCombination(Qt::Key_Delete), QKeyCombination(Qt::Key_Backspace), Qt::CTRL | Qt::Key_X})
            edit([&](QDialog& editor) {
                editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(1);
                auto* addresses = editor.findChild<FlexGrid*>("vfaKojiAddress");
                addresses->setFocus();
                // The second row with both of its cells. Clearing it takes away the code on which
                // the third row relies, so that row has to get 13102 itself; otherwise it would go
                // on with 13101. The expected text shows the cleared row as two empty cells and an
                // empty fourth row.
                addresses->select({1, 0, 1, 1});
                Keyboard::press(keys.key(), keys.keyboardModifiers());
                QCOMPARE(shown(addresses), "13101|千代田区|||13102|中央区銀座||");
            });
        // Only Ctrl+X fills the clipboard, which was emptied before. Delete and Backspace come
        // first in the list, so the text must be that of the cut row.
        QCOMPARE(QGuiApplication::clipboard()->text().trimmed(), "13102\t中央区");
    }

    void rowsOfARouteAreRemovedWithoutAClickIntoThem() {
        JobRecord record;
        record.routes = QList<RouteRecord>{{"", "○○川", "", {"8606040001"}, {"01", "02"}, {}, {}}};
        record.write(m_job->database());
        useStandard(20, 0);
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        edit([&](QDialog& editor) {
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(3);
            // With two rows and none selected, the form can't know which one is meant: it tells so
            // and both rows stay. The single river code below needs no selection, and no second
            // message comes.
            press(editor, "cmdDelLRCode");
            QCOMPARE(told, QStringList("削除したい行を選択してください。"));
            QCOMPARE(shown(editor.findChild<QWidget*>("vfaLRCode")), "1|01|左岸|2|02|右岸");
            press(editor, "cmdDelKasenCode"); // there is but one
            QCOMPARE(shown(editor.findChild<QWidget*>("vfaKasenCode")), "1|");
            QCOMPARE(told.size(), 1);
            // From a list that has the code in two parts.
            auto* codes = editor.findChild<FlexGrid*>("vfaKasenCode");
            // Column 0 holds the number of the row, so the code is in column 1. The text is typed
            // into the cell's own editor with a space in its middle, and the space has to be gone
            // once the edit ends.
            codes->setCurrentCell(0, 1);
            codes->startEdit();
            static_cast<QLineEdit*>(codes->editor())->clear();
            QTest::keyClicks(codes->editor(), "8606 040001");
            codes->endEdit();
            QCOMPARE(shown(codes), "1|8606040001");
        });
    }

    void aPlaceIsEnteredHoweverItsSmallWindowIsLeft() {
        JobRecord record;
        record.routes =
            QList<RouteRecord>{{"", "○○川", "", {}, {}, {}, {}}, {"", "△△川", "", {}, {}, {}, {}}};
        record.write(m_job->database());
        // The first pair names the type for the other. Works have the table on page 3, engagements
        // on page 2, and the steps are the same.
        for (const auto& [indexC, indexD, page] : {std::tuple(20, 0, 3), {0, 15, 2}}) {
            useStandard(indexC, indexD);
            edit([&, page = page](QDialog& editor) {
                editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(page);
                auto* table = editor.findChild<FlexGrid*>("vfaPlaceSokuten");
                // Row 0 is the heading and row 1 the first place. Clicking another cell while the
                // small window is open is one of the ways to leave it.
                const auto click = [&](int column) {
                    QTest::mouseClick(table->viewport(), Qt::LeftButton, {},
                                      table->cellRect(1, column).center());
                };
                click(1);
                Keyboard::type("1+320");
                click(2);
                Keyboard::type("2+500");
                auto* routes = editor.findChild<QTabBar*>("tabRosenInfo");
                // The click on the second route's tab leaves the small window of "2+500"; that
                // route shows an empty place. Back on the first route both texts have to be there,
                // so they were entered for the route that was left, not for the one being opened.
                for (const int route : {1, 0}) {
                    QTest::mouseClick(routes, Qt::LeftButton, {}, routes->tabRect(route).center());
                    QCOMPARE(shown(table),
                             QString("|起点側|終点側|1|") + (route == 1 ? "|" : "0001+320|0002+500"));
                }
                click(1);
                Keyboard::type("3+5");
                // Escape is the one way out that drops what was typed: the start stays at 1+320
                // and isn't 3+5.
                Keyboard::press(Qt::Key_Escape);

                // A look at another program, while an input method still holds a part.
                click(2);
                Keyboard::type("4");
                QWidget* box = QApplication::focusWidget();
                // A window of our own stands in for the other program. The test has to wait until
                // no widget has the focus, or the part from the input method would arrive while
                // the box is still in use.
                QWindow other;
                other.show();
                other.requestActivate();
                QTRY_VERIFY(!QApplication::focusWidget());
                QInputMethodEvent composed;
                composed.setCommitString("2+1");
                // Sent straight to the box, which has no focus at this moment. "4" from before,
                // "2+1" from here and "0" after the return make 42+10, stored as 0042 and 010
                // behind the start of 0001 and 320.
                QCoreApplication::sendEvent(box, &composed);
                editor.activateWindow();
                QVERIFY(QTest::qWaitForWindowActive(&editor));
                // Typed without a click: the small window has to be still open, with the cursor
                // behind the text. The press on OK then leaves it and must enter the place before
                // the record is saved.
                Keyboard::type("0");
                press(editor, "cmdOK");
                QVERIFY(!editor.isVisible());
            });
            QCOMPARE(m_job->database().text(
                         "SELECT PlacePSn || PlacePSm || PlacePEn || PlacePEm FROM tManageSokuten"),
                     "00013200042010");
            // The second round uses the same routes and expects an empty place to start from.
            m_job->database().execute("DELETE FROM tManageSokuten");
        }
    }

    void twoUsersKeepWhatEachHasChanged() {
        JobRecord record;
        record.columns["KojiNo"] = "1";
        record.lists["tManageAddr"] = {{"13101", "千代田区"}};
        record.routes = QList<RouteRecord>{{"", "○○川", "", {}, {}, {}, {}}};
        record.write(m_job->database());
        useStandard(20, 0);
        edit([&](QDialog& editor) {
            // Written while the editor is open, after it has read the record. On OK the editor may
            // store only what its own user changed.
            JobRecord other;
            other.columns = {{"KojiName", "△△橋補修工事"}, {"GyomuName", "△△橋補修工事"}, {"KojiNo", "2"}};
            other.lists["tManageAddr"] = {{"13102", "中央区"}};
            other.routes = QList<RouteRecord>{{"", "△△川", "", {}, {}, {}, {}}};
            other.write(m_job->database());
            fillIn(editor, {{"txtKojiNo", "3"}});
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(0);
            press(editor, "cmdOK");
        });
        // Both changed the number, and the one who saves last wins with 3. The names, the route
        // and the address weren't touched in the editor, so they have to be those of the other
        // user and not the older ones the form still shows.
        QCOMPARE(
            m_job->database().text("SELECT KojiNo || KojiName || GyomuName || KojiRosen || Rosen || Addr "
                                   "FROM tManageInfo, tManageRosen, tManageAddr"),
            "3△△橋補修工事△△橋補修工事△△川△△川中央区");
    }

    // The boxes for stations belong to whatever route is the first one.
    void stationsFollowTheFirstRoute() {
        JobRecord record;
        record.routes =
            QList<RouteRecord>{{"11001", "○○川", "", {}, {}, {{"0012", "005", "", ""}}, {}},
                               {"11002", "△△川", "", {"8606040001"}, {}, {{"0050", "", "", ""}}, {}}};
        record.write(m_job->database());
        useStandard(0, 1);
        edit([&](QDialog& editor) {
            auto* pages = editor.findChild<QTabWidget*>("tabMain");
            auto* number = editor.findChild<QLineEdit*>("txtPlacePSn");
            // The box shows the station of route 11001. When that route's row is deleted, 11002
            // moves up and the box has to change to its 0050 at once.
            QCOMPARE(number->text(), "0012");
            pages->setCurrentIndex(1);
            editor.findChild<FlexGrid*>("vfaGyomuRosen")->setCurrentCell(0, 0);
            press(editor, "cmdDelRosen");
            QCOMPARE(number->text(), "0050");
            pages->setCurrentIndex(2);
            number->setFocus();
            fillIn(editor, {{"txtPlacePSn", "7"}, {"txtPlacePSm", "1"}});
            press(editor, "cmdOK");
        });
        std::exception_ptr failure;
        // The station typed as 7 and 1 went to the route that moved up, padded to 0007 and 001.
        // Its river code is still there, though it belonged to a second route before.
        QCOMPARE(
            *JobRecord::read(m_job->database(), failure).routes,
            (QList<RouteRecord>{{"11002", "△△川", "", {"8606040001"}, {}, {{"0007", "001", "", ""}}, {}}}));

        // Without a route they wait for one.
        m_job->database().execute("DELETE FROM tManageRosen");
        // The record has a column for the route's name as well. Left as it is, it would bring back
        // a route, as recordsOfOlderVersionsAreTakenOver shows.
        m_job->database().execute("UPDATE tManageInfo SET KojiRosen = ''");
        edit([&](QDialog& editor) { press(editor, "cmdOK"); });
        // An empty name followed by the ID 1: saving makes a route without a name, to which the
        // station stays tied. The name typed below goes into it, and 0007 is still there.
        QCOMPARE(m_job->database().text("SELECT Rosen || ID FROM tManageRosen"), "1");
        edit([&](QDialog& editor) {
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(1);
            fillIn(editor, {{"vfaGyomuRosen", "11003\t□□川\t"}});
            press(editor, "cmdOK");
        });
        QCOMPARE(m_job->database().text("SELECT Rosen || PlacePSn FROM tManageRosen JOIN tManageSokuten "
                                        "ON RosenID = tManageRosen.ID"),
                 "□□川0007");
    }

    void theCodeOfThePhotoStandardsOrdererIsChosen() {
        useStandard(9, 0);
        // Both codes are stored, and DataType says which one counts. The switch shows the other
        // box and stores 2, while the code in the hidden box stays: 1, 2 and 2 make the expected
        // text.
        m_job->database().execute(
            "UPDATE tManageInfo SET OrderCode = '1', GyomuOrderCode = '2', DataType = 1");
        edit([&](QDialog& editor) {
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(1);
            QVERIFY(editor.findChild<QWidget*>("txtOrderCodeKKC")->isVisible());
            editor.findChild<QAbstractButton*>("optCodeType1")->click();
            QVERIFY(!editor.findChild<QWidget*>("txtOrderCodeKKC")->isVisible());
            press(editor, "cmdOK");
        });
        QCOMPARE(m_job->database().text("SELECT OrderCode || GyomuOrderCode || DataType FROM tManageInfo"),
                 "122");
        // Item 20 asks for the orderer's code. As the switch was saved, the cursor has to go to
        // the box that is visible now.
        edit(
            [&](QDialog& editor) {
                QCOMPARE(QApplication::focusWidget(), editor.findChild<QWidget*>("txtOrderCodeKKD"));
            },
            20);
    }

    // Deliveries of building works tell it.
    void theNameOfThePhotoStandardsOrdererFollowsItsClasses() {
        useStandard(12, 0);
        // The name is put together from the largest and the smallest class, and the middle one, a
        // mere kind of place, is left out. Saving the same city must give the same name, and
        // another city replaces only its end.
        m_job->database().execute("UPDATE tManageInfo SET OrderName1 = '茨城県', OrderName2 = '市区町村', "
                                  "OrderName3 = '高萩市', GyomuOrderName = '茨城県高萩市'");
        const auto saved = [this](const QString& smallest) {
            edit([&](QDialog& editor) {
                editor.findChild<QLineEdit*>("txtOrderS")->setText(smallest);
                press(editor, "cmdOK");
            });
            return m_job->database().text("SELECT GyomuOrderName FROM tManageInfo");
        };
        QCOMPARE(saved("高萩市"), "茨城県高萩市");
        QCOMPARE(saved("日立市"), "茨城県日立市");
    }

    // What the file itself tells is ticked, what only our tables know isn't; exactly the ticked values land.
    void registrationFilesFillTheTickedFields_data() {
        QTest::addColumn<int>("indexC");
        QTest::addColumn<int>("indexD");
        QTest::addColumn<QString>("fileName");
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<QList<int>>("doubtful");
        // Both files carry the same code of the orderer, and only the name differs. Where the two
        // don't agree, the rows of the orderer are expected without a tick, so other has three
        // doubtful rows that same doesn't have.
        const QByteArray same = corinsXml("国土交通省　大臣官房官庁営繕部"), other = corinsXml("△△県");
        const QByteArray cfd = corinsCfd(), fd = tecris();
        for (const int code : {20, 1}) {
            QTest::addRow("XML, works %d", code) << code << 0 << "a.xml" << same << QList<int>{};
            QTest::addRow("other orderer, works %d", code)
                << code << 0 << "a.XML" << other << QList{15, 16, 17};
            QTest::addRow("CFD, works %d", code) << code << 0 << "a.CFD" << cfd << QList{2, 3, 4, 15, 16, 17};
            QTest::addRow("TECRIS, works %d", code) << code << 0 << "KEIYAKU.FD" << fd << QList{0};
        }
        QTest::newRow("XML, photos") << 9 << 0 << "a.xml" << same << QList<int>{};
        QTest::newRow("CFD, photos") << 9 << 0 << "a.CFD" << cfd << QList{6, 7, 8};
        QTest::newRow("TECRIS, photos") << 9 << 0 << "KEIYAKU.FD" << fd << QList{0};
        for (const int code : {15, 1}) {
            QTest::addRow("XML, engagement %d", code) << 0 << code << "a.xml" << same << QList<int>{};
            QTest::addRow("CFD, engagement %d", code) << 0 << code << "a.CFD" << cfd << QList{8};
            QTest::addRow("TECRIS, engagement %d", code) << 0 << code << "KANRYO.FD" << fd << QList{7, 14};
        }
    }
    void registrationFilesFillTheTickedFields() {
        QFETCH(int, indexC);
        QFETCH(int, indexD);
        QFETCH(QString, fileName);
        QFETCH(QByteArray, content);
        QFETCH(QList<int>, doubtful);
        useStandard(indexC, indexD);
        for (const char* table : {"tManageInfo", "tManageRosen"})
            m_job->database().execute(QString("DELETE FROM %1").arg(table));
        edit([&](QDialog& editor) {
            QStringList ticked, unticked;
            QList<int> open;
            importFile(editor, fileName, content, [&](QDialog& window) {
                // The rows are numbered without a gap, so the first number without a box is the
                // end of the list.
                for (int row = 0; auto* box = window.findChild<QCheckBox*>(QString("chkTitle%1").arg(row));
                     ++row) {
                    const QString text = window.findChild<QLabel*>(QString("lblDetails%1").arg(row))->text();
                    // A row is open to the user exactly when there is something to take over.
                    // Closed rows are left out of the rest, as they can't land in the form.
                    QCOMPARE(box->isEnabled(), !text.startsWith("(読み込みデータ"));
                    if (!box->isEnabled()) continue;
                    if (!box->isChecked()) open << row;
                    (box->isChecked() ? ticked : unticked) << text.split(' ');
                }
                QCOMPARE(WindowLook::faults(window, QString("registration, ") + QTest::currentDataTag()), "");
                window.accept();
            });
            // Counts the rows as the window shows them, closed ones included, so a row added to
            // the window moves the numbers in the data above.
            QCOMPARE(open, doubtful);
            // Were nothing ticked, the loops below would pass without comparing anything.
            QVERIFY(ticked.size() >= 6);
            QMap<QString, QString> texts = allShown(editor);
            // This box belongs to the standard and not to the file; a word in it could pass for
            // one that was taken over.
            texts.remove("txtStandardTypeName");
            QString all = texts.values().join('\n');
            // Fields may turn wide letters into narrow ones when they take a text. Both sides are
            // brought to the narrow form for the ticked words, so only a real loss counts.
            all = Text::toNarrow(all);
            for (const QString& text : ticked) // in the form of its field
                QVERIFY2(all.contains(Text::toNarrow(text)), qPrintable(text + " isn't in " + all));
            for (const QString& text : unticked)
                QVERIFY2(!all.contains(text), qPrintable(text + " is in " + all));
        });
    }

    // The agriculture ministry names the kinds of engagements in its own way.
    void whatAListLacksIsTold() {
        useStandard(0, 11);
        // Declared before the answers that write to it, and outside edit(), so that the message
        // can be checked once the editor is closed.
        QString told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told = message.text;
            return QMessageBox::Ok;
        });
        edit([&](QDialog& editor) {
            // The window is accepted with the ticks as they come. The kind of engagement has no
            // entry in this standard's list, so the message has to name the field and the value,
            // while the rest of the file, such as the name, is still taken over.
            importFile(editor, "KANRYO.FD", tecris(), [](QDialog& window) { window.accept(); });
            QCOMPARE(shown(editor.findChild<QWidget*>("txtGyomuName")), "△△橋補修工事");
        });
        QVERIFY2(told.endsWith("\r\n\r\n主な業務内容: 測量"), qPrintable(told));

        // In older engagements, field codes have three rows.
        useStandard(0, 1);
        JobRecord record;
        record.columns = {{"GyomuName", "橋"}};
        // Three other codes fill the rows that the form has, so the one from the file finds no
        // place. It has to be told with its number instead of pushing out a code or getting lost.
        record.lists["tManageBunyaCode"] = {{"0101002"}, {"0101003"}, {"0101004"}};
        record.write(m_job->database());
        edit([&](QDialog& editor) {
            importFile(editor, "KANRYO.FD", tecris(), [](QDialog& window) { window.accept(); });
        });
        QVERIFY2(told.endsWith("\r\n\r\n業務分野コード 1: 0101001"), qPrintable(told));
    }

    void otherFilesArentRegistrationFiles() {
        useStandard(20, 0);
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        edit([&](QDialog& editor) {
            // Wrong content under the right ending: XML of another kind, text without fields,
            // lines with too few fields and an empty list. No window to choose from may open; each
            // file gives one message, so four are counted.
            for (const auto& [name, content] :
                 {std::pair("a.xml", "<?xml version=\"1.0\"?><a/>"), std::pair("a.CFD", "a\nb\nc\n"),
                  std::pair("a.CFD", "a,b,\n\n,,,,,,\n"), std::pair("a.FD", "\n\n")})
                importFile(editor, name, content, [](QDialog&) { QFAIL("nothing to choose"); });
        });
        QCOMPARE(told.size(), 4);
        QVERIFY(told[0].startsWith("CORINS ファイルから") && told[3].startsWith("TECRIS ファイルから"));
    }

    // Every item that the check can find fault with opens the editor in the control that shows its text.
    void findingsLeadToTheirFields_data() { addStandards(); }
    void findingsLeadToTheirFields() {
        QFETCH(int, indexC);
        QFETCH(int, indexD);
        useStandard(indexC, indexD);
        fillColumns();
        // The sign is handed on as that of the item, which keeps the numbers of the supplement
        // apart from those of the main document. A standard without such a document has no root,
        // and nothing is checked for it.
        const auto check = [&](DocumentKind kind, int sign) {
            if (const DocumentElement* root = DocumentTable::root(kind, indexC + indexD))
                leadsToItsField(*root, "tManageInfo", sign);
        };
        check(indexC ? DocumentKind::Works : DocumentKind::Engagement, 1);
        check(indexC ? DocumentKind::WorksSupplement : DocumentKind::EngagementSupplement, -1);
    }

    void controlTabTurnsPages() {
        useStandard(20, 0);
        edit([&](QDialog& editor) {
            auto* pages = editor.findChild<QTabWidget*>("tabMain");
            // A table and a date field, since both do something of their own with keys. Ctrl+Tab
            // must reach the pages all the same, from page 1 to 2 and with Shift back to 0.
            for (const char* name : {"vfaKojiAddress", "dtpKojiBegin"}) {
                pages->setCurrentIndex(1);
                editor.findChild<QWidget*>(name)->setFocus();
                Keyboard::press(Qt::Key_Tab, Qt::ControlModifier);
                QCOMPARE(pages->currentIndex(), 2);
                pages->setCurrentIndex(1);
                editor.findChild<QWidget*>(name)->setFocus();
                Keyboard::press(Qt::Key_Backtab, Qt::ControlModifier | Qt::ShiftModifier);
                QCOMPARE(pages->currentIndex(), 0);
            }
        });
    }

    void arrowKeysGoOnFromWhatIsShown() {
        useStandard(20, 0);
        // Taken from the calendar, because a fixed year would one day fall out of the list. The
        // field has the cursor as soon as the editor opens, so the first key already goes there.
        const int year = Dates::fiscalYear();
        m_job->database().execute("UPDATE tManageInfo SET KojiNendo = ?", {QString::number(year)});
        edit([&](QDialog& editor) {
            Keyboard::press(Qt::Key_Down);
            QCOMPARE(shown(editor.findChild<QWidget*>("cboKojiNendo")), QString::number(year + 1));
            tabTo(editor, "cboCorinsVer");
            Keyboard::press(Qt::Key_Down);
            QCOMPARE(shown(editor.findChild<QWidget*>("cboCorinsVer")), "6.0");
        });
    }

    void yearsOfAnEraBecomeThoseOfTheCalendar_data() {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("year");
        QTest::newRow("a letter") << "R7"
                                  << "2025";
        QTest::newRow("as orderers write it") << "令和７年度"
                                              << "2025";
        QTest::newRow("the first") << "令和元"
                                   << "2019";
        QTest::newRow("as it is asked for") << "2025"
                                            << "2025";
    }
    void yearsOfAnEraBecomeThoseOfTheCalendar() {
        QFETCH(QString, typed);
        useStandard(20, 0);
        edit([&](QDialog& editor) {
            auto* year = editor.findChild<QComboBox*>("cboKojiNendo")->lineEdit();
            year->selectAll();
            QInputMethodEvent commit;
            commit.setCommitString(typed);
            // Key clicks can only make Latin letters and digits. Their codes lie below that of
            // "a", as for "R" and "2"; Japanese text lies above it and is committed as by an input
            // method.
            typed[0] < u'a' ? QTest::keyClicks(year, typed) : (void)QApplication::sendEvent(year, &commit);
            // The year is converted when the field is left. Reiwa 1 is 2019, so its year 7 is 2018
            // + 7 = 2025, and "元" stands for the first year.
            tabTo(editor, "cboCorinsVer");
            QTEST(year->text(), "year");
        });
    }

    void textsTakeTheFormOfTheStandardAndTheUserIsTold() {
        useStandard(20, 0);
        // Opening the editor must not be counted with older notices, as a single one is expected
        // below for the three letters together.
        m_notices.told.clear();
        edit([&](QDialog& editor) {
            auto* number = editor.findChild<QLineEdit*>("txtKojiNo");
            number->setFocus();
            // Set without keys, so the wide digits are in the box unchanged and the Tab alone has
            // to convert them and tell the user.
            number->setText("１２３");
            Keyboard::press(Qt::Key_Tab);
            QCOMPARE(number->text(), "123");
        });
        QCOMPARE(m_notices.told.size(), 1);
        QVERIFY(m_notices.told[0].details.contains("「１」 を 「1」 に変換"));
    }

    void amountsArePastedAsTheyStandInContracts() {
        useStandard(16, 0);
        m_job->database().execute("UPDATE tManageInfo SET ContractPrice = '5000'");
        // Signs, commas and the unit are dropped in pasting, which leaves 1234567 in place of the
        // old 5000. The X is refused and the 0 goes to the end: 12345670, shown with its sign and
        // commas and stored as digits alone.
        QGuiApplication::clipboard()->setText("￥1,234,567円");
        edit([&](QDialog& editor) {
            auto* price = editor.findChild<QLineEdit*>("txtExecutionPrice");
            price->setFocus();
            Keyboard::press(Qt::Key_V, Qt::ControlModifier);
            Keyboard::press(Qt::Key_X); // isn't taken
            Keyboard::press(Qt::Key_0);
            Keyboard::press(Qt::Key_Tab);
            QCOMPARE(price->text(), "¥12,345,670");
            press(editor, "cmdOK");
        });
        QCOMPARE(m_job->database().text("SELECT ContractPrice FROM tManageInfo"), "12345670");
    }

    void impossibleCoordinatesAreAskedAbout() {
        useStandard(20, 0);
        QStringList questions;
        // The answer is read through a reference, so changing this variable changes what the next
        // question gets.
        auto answer = QMessageBox::Cancel;
        const Messages::Answers answers([&](const Messages::Message& message) {
            questions << message.text;
            return answer;
        });
        const auto north = [&] { return m_job->database().text("SELECT PlaceDN FROM tManageInfo"); };
        edit([&](QDialog& editor) {
            auto* degrees = editor.findChild<QLineEdit*>("txtPlaceDNDo");
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(2);
            degrees->setFocus();
            degrees->setText("91");
            Keyboard::press(Qt::Key_Return); // the cursor stays in the field
            QCOMPARE(questions.size(), 1);
            QVERIFY(questions[0].startsWith("・北緯(度)が 90 度を超えています。"));
            QVERIFY(editor.isVisible());
            // Cancel returns to the form, and nothing may have been saved by then.
            QCOMPARE(north(), "");
            // The look at the database above opened it again. It is closed before the save that
            // has to succeed.
            m_job->close();
            answer = QMessageBox::Ok;
            Keyboard::press(Qt::Key_Return);
            QVERIFY(!editor.isVisible());
        });
        // Degrees are padded to three digits, and the empty minutes and seconds become two zeros
        // each: 91 gives 091, 00 and 00.
        QCOMPARE(north(), "0910000");
    }

    void cancelAsksWhenAnythingChanged() {
        useStandard(20, 0);
        int asked = 0;
        auto answer = QMessageBox::Cancel;
        const Messages::Answers answers([&](const Messages::Message&) {
            ++asked;
            return answer;
        });
        edit([&](QDialog& editor) {
            // With the cursor on Cancel, Return presses that button and not OK. As nothing was
            // changed, the editor closes without a question.
            editor.findChild<QWidget*>("cmdCancel")->setFocus();
            Keyboard::press(Qt::Key_Return);
            QVERIFY(!editor.isVisible());
        });
        QCOMPARE(asked, 0);
        QCOMPARE(m_job->database().text("SELECT GyomuName FROM tManageInfo"), ""); // nothing was saved
        edit([&](QDialog& editor) {
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(3);
            // A new route without any text already counts as a change. Closing the window by its
            // frame has to ask just as Cancel does, and after the answer Cancel the cursor is back
            // where it was.
            press(editor, "cmdAddRosen");
            const QWidget* field = QApplication::focusWidget();
            editor.close();
            QVERIFY(editor.isVisible());
            QCOMPARE(QApplication::focusWidget(), field); // the user goes on there
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(0);
            auto* name = editor.findChild<QLineEdit*>("txtKojiName");
            name->setFocus();
            Keyboard::type("Road");
            Keyboard::press(Qt::Key_Escape);
            // Goes on typing directly after the refused Escape. The text must be joined without a
            // gap or a selection that would be overwritten.
            Keyboard::type(" works");
            QCOMPARE(name->text(), "Road works");
            answer = QMessageBox::Ok;
            Keyboard::press(Qt::Key_Escape);
            QVERIFY(!editor.isVisible());
        });
        // Once for the closed window and twice for Escape. The first editor asked nothing. The
        // added route was dropped with the rest, so the table still has one row.
        QCOMPARE(asked, 3);
        QCOMPARE(m_job->database().number("SELECT COUNT(*) FROM tManageRosen"), 1);
    }

    void recordsOfOlderVersionsAreTakenOver() {
        const Database& job = m_job->database();
        // Without rows in the table of routes, the form has to build the first route from the
        // columns of the record, its name, station and distance alike.
        job.execute("DELETE FROM tManageRosen");
        job.execute("UPDATE tManageInfo SET KojiRosen = '○○川', PlacePSn = '0012', PlaceMSn = '0003', "
                    "PlaceMSm = '005', KojiBegin = '200903'");
        useStandard(20, 0);
        edit([&](QDialog& editor) {
            QCOMPARE(shown(editor.findChild<QWidget*>("cboKojiRosen")), "○○川");
            QCOMPARE(shown(editor.findChild<QWidget*>("vfaPlaceSokuten")), "|起点側|終点側|1|0012+000|");
            // "200903" has no day, so the date field shows none, though the text stays in the
            // record for as long as the field isn't used.
            QVERIFY(!editor.findChild<DateField*>()->date().isValid()); // the rest is there
            press(editor, "cmdOK");
        });
        // What is no date stays until the user picks one.
        QCOMPARE(m_job->database().text("SELECT KojiBegin FROM tManageInfo"), "200903");
        edit([&](QDialog& editor) {
            editor.findChild<DateField*>()->setDate(QDate(2024, 4, 1));
            press(editor, "cmdOK");
        });
        QCOMPARE(m_job->database().text("SELECT KojiBegin FROM tManageInfo"), "20240401");
        // Places are kept as the form shows them.
        QCOMPARE(
            m_job->database().text("SELECT Rosen || PlacePSn || PlacePSm FROM tManageRosen, tManageSokuten"),
            "○○川0012000");
        // The four digits 0003 are stored as 003, since this standard's form has three for the
        // kilometres. The metres stay at 005.
        QCOMPARE(m_job->database().text("SELECT PlaceMSn || PlaceMSm FROM tManageKyorihyo"), "003005");

        // The first line has three parts separated by commas, the last of them an amount, and is
        // read as group, code and price. The second has only two and stays a text of the reserve.
        m_job->database().execute("INSERT INTO tManageReserve (ID, Reserve, vno) "
                                  "VALUES (1, '○○市,123456789,1000', 1), (2, 'メモ,その他', 2)");
        useStandard(21, 0);
        edit([&](QDialog& editor) {
            QCOMPARE(shown(editor.findChild<QWidget*>("txtRsvGroup")), "○○市");
            QCOMPARE(shown(editor.findChild<QWidget*>("txtRsvProCode")), "123456789");
            QCOMPARE(shown(editor.findChild<QWidget*>("txtRsvPrice")), "¥1,000");
            QCOMPARE(shown(editor.findChild<QWidget*>("txtKojiReserve")), "メモ,その他");
        });
        // Now the first line has two parts as well, so neither may be mistaken for the agency's
        // items, and both appear in the box, in the order of their IDs.
        m_job->database().execute("UPDATE tManageReserve SET Reserve = '排水工,擁壁工' WHERE ID = 1");
        edit([&](QDialog& editor) {
            QCOMPARE(shown(editor.findChild<QWidget*>("txtKojiReserve")), "排水工,擁壁工\nメモ,その他");
        });
    }

    // OK with nothing chosen isn't a choice.
    void aTypedProjectNumberSurvivesItsPicker() {
        useStandard(10, 0);
        edit([&](QDialog& editor) {
            // One number without and one with zeros in front, since a picker that took the text
            // apart and put it together again could change either.
            for (const char* typed : {"1234567", "0012345"}) {
                editor.findChild<QLineEdit*>("txtKojiNo")->setText(typed);
                // Queued before the button is pressed, because the press returns only when the
                // picker is closed.
                QTimer::singleShot(
                    0, [] { QApplication::activeModalWidget()->findChild<QPushButton*>("cmdOK")->click(); });
                press(editor, "cmdAnkenNo");
                QCOMPARE(shown(editor.findChild<QWidget*>("txtKojiNo")), typed);
            }
            QTimer::singleShot(0, [] {
                const QWidget* picker = QApplication::activeModalWidget();
                picker->findChild<QComboBox*>("cboYear")->setCurrentText("20232025");
                picker->findChild<QLineEdit*>("txtSeiriNo")->setText("7");
                picker->findChild<QPushButton*>("cmdOK")->click();
            });
            press(editor, "cmdAnkenNo");
            // The result has 13 digits: two zeros, the year 2025 from the end of the chosen
            // "20232025", and the 7 padded to seven digits.
            QCOMPARE(shown(editor.findChild<QWidget*>("txtKojiNo")), "0020250000007");
        });
    }

    void thePickedOrdererFillsItsFields() {
        useStandard(10, 0);
        QStringList pickers;
        edit([&](QDialog& editor) {
            editor.findChild<QTabWidget*>("tabMain")->setCurrentIndex(4);
            const auto pick = [&] {
                QTimer::singleShot(0, [&] {
                    QWidget* picker = QApplication::activeModalWidget();
                    // The class names are kept, so that it can be checked afterwards that the tick
                    // for the other code brings up the other picker.
                    pickers << picker->metaObject()->className();
                    // From the first level down, since a choice decides what the next list offers.
                    // The loop ends at the first number without a list, so it fits pickers with
                    // different numbers of levels.
                    for (int level = 1;
                         auto* list = picker->findChild<QListWidget*>(QString("lstData%1").arg(level));
                         ++level)
                        list->setCurrentRow(0);
                    picker->findChild<QPushButton*>("cmdAdd")->click();
                });
                press(editor, "cmdOrder");
            };
            pick();
            QVERIFY(!shown(editor.findChild<QWidget*>("txtOrderCodeNN")).isEmpty());
            editor.findChild<QCheckBox*>("chkUseKKOrderCode")->click();
            pick();
            // The tick also changes which box holds the code: the first pick fills the one of this
            // standard, the second the general one with eight digits, which has become visible.
            QCOMPARE(shown(editor.findChild<QWidget*>("txtOrderCodeKKC")).size(), 8);
            QVERIFY(editor.findChild<QWidget*>("txtOrderCodeKKC")->isVisible());
            QVERIFY(!shown(editor.findChild<QWidget*>("txtOrderL")).isEmpty());
            press(editor, "cmdOK");
        });
        QCOMPARE(pickers, QStringList({"frmSelectNNOrder", "frmSelectOrder"}));
        QCOMPARE(m_job->database().text("SELECT UseKKOrderCode FROM tManageInfo"), "1");
    }

    // What the form couldn't read isn't replaced.
    void damagedRecordsCantBeSaved() {
        useStandard(20, 0);
        // The page where the table begins, asked for while the file can still be read. Only this
        // table is destroyed, so the rest of the record can be shown.
        const int page =
            m_job->database().number("SELECT rootpage FROM sqlite_master WHERE name = 'tManageKosyu'");
        const int size = m_job->database().number("PRAGMA page_size");
        m_job->close();
        QFile file(m_job->databaseFile());
        // SQLite counts its pages from 1, so page 2 begins at one page size. The database was
        // closed before, or the connection could still hold the old page or write over the new
        // one.
        QVERIFY(file.open(QFile::ReadWrite) && file.seek((page - 1) * size));
        file.write(QByteArray(size, 'x'));
        file.close();
        int told = 0;
        const Messages::Answers answers([&](const Messages::Message&) { return ++told, QMessageBox::Ok; });
        edit([&](QDialog& editor) {
            QCOMPARE(shown(editor.findChild<QWidget*>("txtKojiNo")), "0012345");
            // Saving would replace the unreadable list by an empty one. OK is therefore closed,
            // and the user is told once.
            QVERIFY(!editor.findChild<QPushButton*>("cmdOK")->isEnabled());
        });
        QCOMPARE(told, 1);
    }

    void typedWordsBecomeCandidates() {
        useStandard(20, 0);
        const auto type = [&] {
            edit([&](QDialog& editor) {
                editor.findChild<QComboBox*>("cboCompName")->setCurrentText("△△組");
                press(editor, "cmdOK");
            });
        };
        type();
        // Saved a second time to see that the word isn't added again.
        type();
        edit([&](QDialog& editor) {
            const auto* names = editor.findChild<QComboBox*>("cboCompName");
            QCOMPARE(names->itemText(names->count() - 1), "△△組");
            // findText gives the first match. If that is also the last entry, the word is in the
            // list just once.
            QCOMPARE(names->findText("△△組"), names->count() - 1);
        });
    }

    // Systems that own the record leave the orderer's person in charge, or nothing, to be changed.
    void linkedJobsAreLocked() {
        useStandard(20, 0);
        m_job->database().execute("DELETE FROM tManageRosen");
        m_job->database().insert("tManageRosen", {{"ID", 1}, {"Rosen", "○○川"}, {"vno", 1}});
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        const auto enabled = [](QDialog& editor, const char* name) {
            return editor.findChild<QWidget*>(name)->isEnabled();
        };
        edit(
            [&](QDialog& editor) {
                // The flag 2 opens the person in charge and keeps the rest closed; the flag 1
                // below closes that field and OK as well.
                QVERIFY(!enabled(editor, "txtKojiNo") && enabled(editor, "txtOrderChargeName"));
                // The message comes only once the editor is shown, so the test waits for it
                // instead of looking at once. The steps below would otherwise run before it.
                QTRY_COMPARE(told.size(), 1);
                editor.findChild<QLineEdit*>("txtOrderChargeName")->setText("鈴木");
                press(editor, "cmdOK");
            },
            0, 2);
        // The number is the sample's own, so saving a locked form changed the one open field and
        // nothing beside it.
        QCOMPARE(m_job->database().text("SELECT KojiNo || OrderChargeName FROM tManageInfo"), "0012345鈴木");
        edit(
            [&](QDialog& editor) {
                QVERIFY(!enabled(editor, "txtOrderChargeName") && !enabled(editor, "cmdOK"));
                const auto* route = editor.findChild<QComboBox*>("cboKojiRosen");
                QCOMPARE(route->lineEdit()->toolTip(), "○○川"); // however long it is
            },
            0, 1);
    }

    // The record of photos alone has two notes more that its user may change; nothing else is written.
    void linkedJobsKeepWhatIsntOpen() {
        useStandard(9, 0);
        // "x" is no date and "a" marks a closed field. Were the whole form written, the "x" could
        // be lost; the result has both unchanged and a "b" for each of the three open boxes.
        m_job->database().execute("UPDATE tManageInfo SET KojiBegin = 'x', CompName = 'a'");
        const Messages::Answers answers([](const Messages::Message&) { return QMessageBox::Ok; });
        edit(
            [&](QDialog& editor) {
                QVERIFY(!editor.findChild<QWidget*>("cmdReadFileC")->isEnabled());
                for (const char* name : {"txtOrderChargeName", "txtOrderNote", "txtCompNote"}) {
                    auto* box = editor.findChild<QLineEdit*>(name);
                    QVERIFY2(box->isEnabled(), name);
                    box->setText("b");
                }
                press(editor, "cmdOK");
            },
            0, 2);
        QCOMPARE(
            m_job->database().text("SELECT KojiBegin || CompName || OrderChargeName || OrderNote || CompNote "
                                   "FROM tManageInfo"),
            "xabbb");
    }

    void reasonsForNoEditorAreTold() {
        QString told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told = message.text;
            return QMessageBox::Ok;
        });
        // One object serves all three cases, so a failed Show must leave it usable for the next
        // file. No dialog comes up in them, and Show returns without any steps being queued.
        const auto info = mdlCreateObject::CreateManageInfo();
        const auto show = [&](const QString& file) {
            told.clear();
            m_job->close();
            info->DataFile = file;
            info->Show(nullptr);
            return told;
        };
        useStandard(0, 0);
        QVERIFY(show(m_job->databaseFile()).startsWith("適用する要領・基準(案)が確定していません。"));
        useStandard(3, 0); // a standard that nobody can choose
        QVERIFY(show(m_job->databaseFile()).contains("編集できません"));
        // Here the file itself is missing. The message has to name the path, so that the user can
        // see which job couldn't be opened.
        QVERIFY(show("/nowhere/Photo.lxg").contains("/nowhere"));
    }
};

int main(int count, char** arguments) {
    return runProgramTest<tst_ManageInfo>(count, arguments);
}
#include "tst_ManageInfo.moc"
