// The preview shows what is printed, sheet by sheet, and prints from there.
#include "FieldWalk.h"
#include "Messages.h"
#include "PagePainter.h"
#include "PagedDocument.h"
#include "PrinterDialog.h"
#include "ProgramTest.h"
#include "WindowLook.h"
#include "frmPreview.h"

#include <QApplication>
#include <QLabel>
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QSpinBox>
#include <QTest>
#include <QTimer>
#include <QToolBar>

namespace {

// Drives the real preview window and printer dialog over a stub document and reads the results
// from their widgets. The stub has five pages, and drawing page 2 reports 15 missing photos, so
// turning to that page brings up the list of problems. Toolbar actions and labels are found by
// their Japanese captions, dialog fields by object name. Drawing happens after a delay, so the
// event loop must run between an action and the check. Modal dialogs block their caller, so
// whatever operates them is queued beforehand.
class Pages : public PagedDocument {
public:
    int count = 5;
    SheetStyle style;

    int pageCount() const override { return count; }
    QSizeF pageSize(int) const override { return {11907, 16840}; }
    SheetStyle sheetStyle() const override { return style; }
    void drawPage(PagePainter& painter, int page) override {
        painter.drawFrame({567, 567, 10773, 15706}, {Qt::red, 1});
        painter.drawText({1000, 1000, 9000, 1500}, QStringLiteral("写真帳 %1").arg(page), {.Size = 36});
        for (int photo = 1; page == 2 && photo <= 15; ++photo)
            painter.report(QStringLiteral("写真 %1：ファイルがありません。").arg(photo));
    }
};

// Gives the first toolbar action whose text begins with the caption, whatever follows it. The
// callers use the result unchecked, so the caption must belong to an existing button.
QAction* button(frmPreview& window, const QString& caption) {
    for (QAction* action : window.findChild<QToolBar*>()->actions())
        if (action->text().startsWith(caption)) return action;
    return nullptr;
}

// qWait keeps the event loop running, where a plain sleep would hold up the delayed drawing and
// leave the old page number in the label.
void click(frmPreview& window, const QString& caption) {
    button(window, caption)->trigger();
    QTest::qWait(200); // drawn a little later
}

// The list of problems is left out by name because its text may contain the same word as the page
// label. Without a page label the result is empty, and the comparison in the test fails.
QString shownPage(frmPreview& window) {
    for (const QLabel* label : window.findChildren<QLabel*>())
        if (label->text().contains(QStringLiteral("ページ")) && label->objectName() != u"lblProblems")
            return label->text().trimmed();
    return {};
}

} // namespace

class tst_frmPreview : public QObject {
    Q_OBJECT

private slots:
    void turnsPages() {
        Pages document;
        PrintSetup setup;
        frmPreview window(nullptr, document, setup, {.pageSetup = [](QWidget*) { return true; }});
        window.show();
        QTest::qWait(200);
        QCOMPARE(shownPage(window), QStringLiteral("1 / 5 ページ"));
        QVERIFY(!button(window, QStringLiteral("前へ"))->isEnabled());
        const auto* view = window.findChild<QScrollArea*>(QStringLiteral("vpBack"));
        QVERIFY(view->verticalScrollBar()->maximum() > 0);
        QCOMPARE(view->verticalScrollBar()->value(), 0); // the top of the sheet
        click(window, QStringLiteral("次へ"));
        const auto* problems = window.findChild<QLabel*>(QStringLiteral("lblProblems"));
        QVERIFY(problems->isVisible());
        // Of the 15 equal messages the first three photos are named and the rest counted: 15 - 3 =
        // 12.
        QVERIFY(problems->text().endsWith(
            QStringLiteral("ファイルがありません。\n　写真 1、写真 2、写真 3 ほか 12 件")));
        QCOMPARE(WindowLook::faults(window, QStringLiteral("frmPreview")), QString());
        click(window, QStringLiteral("最後へ"));
        QCOMPARE(shownPage(window), QStringLiteral("5 / 5 ページ"));
        QVERIFY(!button(window, QStringLiteral("次へ"))->isEnabled());
        // Page 5 reports nothing, so the problems of page 2 must not stay on view.
        QVERIFY(!problems->isVisible());
        // Twelve steps are enough to reach the largest zoom, at which the button switches itself
        // off.
        for (int i = 0; i < 12; ++i)
            button(window, QStringLiteral("拡大"))->trigger(), QTest::qWait(1);
        QVERIFY(!button(window, QStringLiteral("拡大"))->isEnabled());
    }

    void showsBooklets() {
        Pages document;
        document.style.spread = Spread::SecondPlace;
        PrintSetup setup;
        setup.fitTo({16840, 11907});
        QStringList told;
        // Answers the message in place of a user and keeps its text. It is set up before the
        // window, so it also catches a message that comes while the window opens.
        const Messages::Answers answers([&](const Messages::Message& message) {
            told.append(message.text);
            return QMessageBox::Ok;
        });
        frmPreview window(nullptr, document, setup, {.explainsSpread = true});
        window.show();
        QTest::qWait(200);
        // The label counts sheets, not pages: with page 1 in the second place, five pages lie as
        // 1, 2-3 and 4-5.
        QCOMPARE(shownPage(window), QStringLiteral("1 / 3 ページ (袋とじ印刷)"));
        click(window, QStringLiteral("最後へ"));
        QCOMPARE(shownPage(window), QStringLiteral("3 / 3 ページ (袋とじ印刷)"));
        QCOMPARE(told.size(), 1); // only once
    }

    void asksForThePrinter() {
        PrintSetup setup;
        PageChoice pages{.last = 5};
        QString faults;
        // ask() returns only when the dialog is closed, so the timer is set first and fires inside
        // the dialog's own event loop. The look is examined after the change but before the click,
        // while the dialog is still open.
        const auto answerWith = [&](const char* name, const std::function<void(QWidget&)>& change) {
            QTimer::singleShot(0, qApp, [&faults, name, change] {
                QWidget* dialog = QApplication::activeModalWidget();
                change(*dialog);
                faults = WindowLook::faults(*dialog, QStringLiteral("PrinterDialog"));
                dialog->findChild<QPushButton*>(QLatin1String(name))->click();
            });
            return PrinterDialog::ask(nullptr, {5, true, true, true, true}, setup, pages);
        };
        QCOMPARE(answerWith("cmdPrint",
                            [](QWidget& dialog) {
                                // Enter prints.
                                QVERIFY(
                                    dialog.findChild<QPushButton*>(QStringLiteral("cmdPrint"))->isDefault());
                                dialog.findChild<QSpinBox*>(QStringLiteral("txtFrom"))->setValue(4);
                                dialog.findChild<QSpinBox*>(QStringLiteral("txtTo"))->setValue(2);
                            }),
                 PrinterDialog::Print);
        QCOMPARE(faults, QString());
        QCOMPARE(pages.kind, PageChoice::Range);
        // The range was entered backwards, 4 to 2, and comes back in order. Typing it was enough
        // to choose Range.
        QCOMPARE(pages.first, 2);
        QCOMPARE(pages.last, 4);
        QCOMPARE(answerWith("cmdCancel",
                            [](QWidget& dialog) {
                                dialog.findChild<QSpinBox*>(QStringLiteral("txtFrom"))->setValue(1);
                            }),
                 PrinterDialog::Cancelled);
        // The 1 entered before cancelling must not reach the caller's choice.
        QCOMPARE(pages.first, 2);

        faults = FieldWalk::faults([&](const FieldWalk::User& user) {
            QTimer::singleShot(0, qApp, [&] {
                // The user may close the dialog while trying its fields. The QPointer turns null
                // if that destroys it; otherwise it is closed here, or ask() would not return.
                const QPointer dialog(QApplication::activeModalWidget());
                user(*dialog);
                if (dialog) dialog->close();
            });
            PrinterDialog::ask(nullptr, {5, true, true, true, true}, setup, pages);
        });
        QVERIFY2(faults.isEmpty(), qPrintable(faults));
    }
};

int main(int count, char** arguments) {
    return runProgramTest<tst_frmPreview>(count, arguments);
}
#include "tst_frmPreview.moc"
