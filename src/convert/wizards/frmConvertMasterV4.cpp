/*
 * Lets the user tick masters of an older version and takes them over one by one. The rows of the
 * list stand in the order of m_masters, and chosen() relies on this to get from a tick to its
 * master, so the list must not be sorted or changed on its own. The ticks decide whether Next is
 * enabled, what mayReplace() asks about when the page is left, and what run() copies.
 */
#include "frmConvertMasterV4.h"

#include "Failure.h"
#include "Icons.h"
#include "InstallFolder.h"
#include "Messages.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QVBoxLayout>

frmConvertMasterV4::frmConvertMasterV4(const QList<OlderMaster>& masters, QWidget* owner)
    : WizardFrame("マスタデータ コンバート", owner), m_masters(masters), lstMaster(new QListWidget) {
    setObjectName("frmConvertMasterV4");
    addPage({.key = "choose",
             .title = "以前のバージョンのマスタデータ読み込み",
             .subtitle =
                 "以前のバージョンの Lumidex で使用していたマスタデータを取り込んで使用することができます。"
                 "下記のデータ一覧から使用したいデータを選択してください。",
             .content = choicePage(),
             .entered = [this] { setNextEnabled(!chosen().isEmpty()); },
             .leaving = [this] { return mayReplace(); }});
    addRunPage({.key = "progress",
                .title = "マスタデータ コンバート",
                .subtitle = "前バージョン で使用していたマスターデータを このシステムに取り込んでいます。"},
               "中断する場合は、[キャンセル] をクリックしてください。", [this] { return run(); });
    addFinishPage({.key = "finish", .title = "マスタデータコンバート終了"});
    setPicture(Icons::get("import"));
    // The first question is for a wizard at rest, the second for a running import. Both announce
    // that there will be no further offer; the mark for that is written by
    // OlderMasters::decline(), not by this class.
    setQuestions("以後データのコンバートはおこないません。キャンセルしてもよろしいですか?",
                 "コンバート処理中です。中断した場合は以後データのコンバートはおこないません。\n"
                 "中断してもよろしいですか?",
                 QMessageBox::No);
}

QWidget* frmConvertMasterV4::choicePage() {
    lstMaster->setObjectName("lstMaster");
    for (const OlderMaster& master : m_masters) {
        auto* item = new QListWidgetItem(master.name, lstMaster);
        item->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsUserCheckable);
        item->setCheckState(Qt::Checked);
    }
    lstMaster->setCurrentRow(0);
    // Connected after the rows are filled and ticked, so building the list doesn't set off the
    // callback. Until a tick changes, the page's entered callback sets the button.
    connect(lstMaster, &QListWidget::itemChanged, this, [this] { setNextEnabled(!chosen().isEmpty()); });

    auto* lblMaster = new QLabel("データ一覧(&L)");
    lblMaster->setBuddy(lstMaster);
    auto* buttons = new QHBoxLayout;
    for (const auto& [name, text, on] :
         {std::tuple("cmdSelect", "すべて選択(&S)", true), std::tuple("cmdClear", "すべて解除(&R)", false)}) {
        auto* button = new QPushButton(text);
        button->setObjectName(name);
        button->setAutoDefault(false);
        // The binding is copied under a new name, since a structured binding can't be captured
        // directly before C++20.
        connect(button, &QPushButton::clicked, this, [this, all = on] { tickAll(all); });
        buttons->addWidget(button);
    }
    buttons->addStretch();

    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(lblMaster);
    layout->addWidget(lstMaster, 1);
    layout->addLayout(buttons);
    return page;
}

void frmConvertMasterV4::tickAll(bool on) {
    // Changing a tick emits itemChanged, so Next follows without being set here.
    for (int i = 0; i < lstMaster->count(); ++i)
        lstMaster->item(i)->setCheckState(on ? Qt::Checked : Qt::Unchecked);
}

// Words and layouts that were made here are gone then.
bool frmConvertMasterV4::mayReplace() {
    QStringList replaced;
    // Only chosen masters whose target InstallFolder::isOwn() confirms are named. When there are
    // none, the page may be left without a question.
    for (const OlderMaster& master : chosen())
        if (InstallFolder::isOwn(master.target)) replaced << master.name;
    return replaced.isEmpty() ||
           Messages::ask(this,
                         "現在お使いの次のデータは、以前のバージョンのデータに置き換えられます。\n\n" +
                             Messages::listOf(replaced) +
                             "\n\n現在のデータを残しておきたい場合は、チェックを外すか、先に"
                             "『マスターデータのバックアップ』を行ってください。\n\n"
                             "取り込みを実行してもよろしいですか？",
                         windowTitle(), QMessageBox::No, QMessageBox::Warning);
}

QList<OlderMaster> frmConvertMasterV4::chosen() const {
    QList<OlderMaster> masters;
    // The row number is also the index in m_masters.
    for (int i = 0; i < lstMaster->count(); ++i)
        if (lstMaster->item(i)->checkState() == Qt::Checked) masters << m_masters[i];
    return masters;
}

WizardFrame::Outcome frmConvertMasterV4::run() {
    // Taken once at the start, so that the shares below refer to a fixed number of masters.
    const QList<OlderMaster> masters = chosen();
    QStringList report;
    for (qsizetype i = 0; i < masters.size(); ++i) {
        // With four masters the shares are 0, 0.25, 0.5 and 0.75. A cancel takes effect between
        // two masters: those already taken stay, and failures noted so far remain in the report
        // above the cancel line.
        if (!step(double(i) / double(masters.size()), masters[i].name + "をコンバートしています･･･")) {
            report << "コンバートがキャンセルされました。";
            return {false, report.join(u'\n')};
        }
        // A master that fails is noted and the next one is still tried, but a single failure makes
        // the whole outcome false.
        if (!attempt([&] { masters[i].take(); })) report << masters[i].name + "のコンバートに失敗しました。";
    }
    if (report.isEmpty()) return {true, "前バージョンのマスターデータのコンバートは正常に終了しました。"};
    return {false, report.join(u'\n')};
}
