/*
 * Guides the user from a version 3 job to a new job in a folder of their choice. The constructor
 * reads the job's summary once; the start page shows it and lets the user go on only if there is
 * one, which the later pages rely on. After the folder has been checked and the settings
 * confirmed, the work page passes folder and input file to Version3Job::convertInto(), and
 * ConversionWizard reports the result.
 */
#include "frmConvertKojiV3.h"

#include "Database.h"
#include "Failure.h"
#include "JobFolderBox.h"
#include "Messages.h"
#include "Version3Job.h"

#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QVBoxLayout>

frmConvertKojiV3::frmConvertKojiV3(const QString& inputFile, QWidget* owner)
    : ConversionWizard(inputFile, owner),
      m_job(attemptOr(std::optional<JobSummary>(), [&] { return ReadJobSummary(inputFile); })),
      m_folder(new JobFolderBox) {
    setObjectName("frmConvertKojiV3");
    // A job of another format is treated like one that can't be read: the start page says so and
    // Next stays disabled.
    if (m_job && m_job->DataVersion != 3) m_job.reset();

    addPage({.key = "start",
             .title = "データ変換ウィザードの開始",
             .content = startPage(),
             .look = Outer,
             .entered = [this] { showStart(); },
             .leaving =
                 [this] {
                     // Only an empty name is filled, so a name the user typed survives going back
                     // to this page. m_job has a value here, because showStart() enables Next only
                     // then.
                     if (m_folder->name().isEmpty()) m_folder->setName(m_job->Name);
                     return true;
                 }});
    // The callbacks write this->inputFile() because the plain name is the constructor's parameter,
    // which they don't capture.
    addPage({.key = "saveto",
             .title = "データの保存先の選択",
             .subtitle = "変換したデータを保存する場所を選択してください。",
             .content = folderPage(),
             .leaving = [this] { return m_folder->check(Version3Job::neededSpace(this->inputFile())); }});
    addConfirmPage(
        {.key = "confirm", .title = "データの変換開始", .subtitle = "次の設定でデータ変換をおこないます。"},
        [this] {
            return "変換元データ:\n" + this->inputFile() + "\n\n保存先フォルダ名:\n" + m_folder->folder() +
                   u'\n';
        });
    addWorkPages([this]() -> Converted {
        // The wizard itself serves as the Progress. The result is taken apart because
        // Version3Job::Converted and the wizard's own Converted are different types.
        const auto [file, missing] =
            Version3Job::convertInto(m_folder->folder(), this->inputFile(), *this, askAboutDamage());
        return {file, missing};
    });
}

QWidget* frmConvertKojiV3::startPage() {
    // Without a job the rows are still built, with empty values in a disabled box.
    const JobSummary job = m_job.value_or(JobSummary());
    auto* fraKoji =
        new QGroupBox(m_job ? "選択された工事の情報" : "(工事データを開くことが出来ませんでした）");
    fraKoji->setEnabled(m_job.has_value());
    auto* values = new QFormLayout(fraKoji);
    const auto row = [&](const QString& name, const QString& text) {
        auto* value = new QLabel(text);
        value->setWordWrap(true);
        values->addRow(name, value);
    };
    row("工事名称:", job.Name);
    row("河川-路線名等:", job.Route);
    row("工事箇所:", job.Place);
    row("工期 開始日:", job.BeginDate);
    row("工期 終了日:", job.EndDate);

    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(
        paragraph("このウィザードを使うと、バージョン 3.0 の Lumidex で作成されたデータをこのソフトで"
                  "使用できるデータ形式に変換して読み込めるようにします。"));
    layout->addWidget(fraKoji);
    layout->addStretch();
    layout->addWidget(paragraph(toGoOn));
    return page;
}

QWidget* frmConvertKojiV3::folderPage() {
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(paragraph(
        "データ変換によって作成されたデータを保存する場所を選択します。データは新しく作成したフォルダの中に"
        "コピーされます。フォルダの作成場所を変更する場合は [選択] ボタンをクリックしてフォルダを選択して"
        "ください。"));
    layout->addWidget(m_folder);
    layout->addStretch();
    return page;
}

void frmConvertKojiV3::showStart() {
    setNextEnabled(m_job.has_value());
    const auto countPhotos = [this] {
        return Database::open(inputFile(), Database::Mode::ReadOnly)
            .number("SELECT count(*) FROM tDatPicInfo WHERE FolderID > 0");
    };
    // If the count fails, 1 stands in for it, so the warning appears only when the number is known
    // to be 0. It doesn't stop the user from going on.
    if (m_job && attemptOr(1, countPhotos) == 0)
        Messages::warn(this, "選択したファイルには提出写真が 1 枚も含まれていません。", windowTitle());
}
