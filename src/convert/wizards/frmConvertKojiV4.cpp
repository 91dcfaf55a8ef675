/*
 * Converts a job where it lies, so there is no page for choosing a folder. After the hints on the
 * start page, the confirm page shows summary(), and the work page calls JobConversion::convert()
 * with the wizard as its progress and the question about damage. ConversionWizard does the rest,
 * from catching failures to the offer to open the job.
 */
#include "frmConvertKojiV4.h"

#include "Failure.h"
#include "JobSummary.h"

#include <QGroupBox>
#include <QVBoxLayout>

frmConvertKojiV4::frmConvertKojiV4(const QString& inputFile, QWidget* owner)
    : ConversionWizard(inputFile, owner) {
    setObjectName("frmConvertKojiV4");
    auto* hints = new QGroupBox("ヒント");
    auto* hintLayout = new QVBoxLayout(hints);
    hintLayout->addWidget(
        paragraph("1. 変換後のデータは、以前のバージョンの Lumidex では開けません。変換前のデータベースは、"
                  "工事のフォルダに Photo.bak として残ります。\n"
                  "2. データに含まれる写真枚数（数千枚以上）やパソコンの性能によって変換にかかる時間が"
                  "数分必要になる場合があります。"));
    auto* start = new QWidget;
    auto* layout = new QVBoxLayout(start);
    layout->setContentsMargins({});
    layout->addWidget(
        paragraph("このウィザードを使うと、以前のバージョンの Lumidex で作成されたデータをこのソフトで"
                  "使用できるデータ形式に変換して読み込めるようにします。"));
    layout->addWidget(hints);
    layout->addStretch();
    layout->addWidget(paragraph(toGoOn));
    addPage({.key = "start", .title = "データ変換ウィザードの開始", .content = start, .look = Outer});
    addConfirmPage(
        {.key = "confirm", .title = "データの変換開始", .subtitle = "次のデータの変換をおこないます。"},
        [this] { return summary(); });
    addWorkPages([this]() -> Converted {
        // Nothing is ever reported as missing here, so a run that returns counts as a full
        // success. The path of the earlier database goes into the note, and is left out when
        // convert() gives none.
        const auto [file, kept] = JobConversion::convert(this->inputFile(), *this, askAboutDamage());
        return {file, {}, kept.isEmpty() ? QString() : "変換前のデータベース:\n" + kept};
    });
}

QString frmConvertKojiV4::summary() const {
    // Reading can throw or find no summary. Both end in an empty one, so the page still shows the
    // file's path, with blanks behind the other captions.
    const JobSummary job =
        attemptOr(JobSummary(), [&] { return ReadJobSummary(inputFile()).value_or(JobSummary()); });
    return QStringList{"変換するデータ:",
                       inputFile(),
                       "",
                       "工事名:" + job.Name,
                       "河川-路線名等:" + job.Route,
                       "工事箇所:" + job.Place,
                       "工　　期:",
                       "　開始日:" + job.BeginDate,
                       "　終了日:" + job.EndDate}
        .join(u'\n');
}
