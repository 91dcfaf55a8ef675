/*
 * Leads the user from choosing a file to a filled form. The file is read into a Karte, the rows of
 * the import table turn it into a list of offers, frmRegistration lets the user tick them, and the
 * ticked ones go to the pages. Rows, offers and dialog lines share one index, so none of them may
 * be filtered or sorted alone.
 */
#include "Registration.h"

#include "CorinsFile.h"
#include "Failure.h"
#include "FileWindows.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "RecordForm.h"
#include "RecordPages.h"
#include "TecrisFile.h"
#include "basMoveForm.h"
#include "frmRegistration.h"

namespace {

struct SystemTexts {
    QString title;
    QStringList filters;
    QString failure;
};

const SystemTexts& textsOf(Registration::System system) {
    static const SystemTexts corins{
        "CORINS データ読み込み",
        {"CORINS ファイル (*.xml *.cfd)", "すべてのファイル (*)"},
        "CORINS ファイルからデータの読み込みに失敗しました。",
    };
    static const SystemTexts tecris{
        "TECRIS データ読み込み",
        {"TECRIS ファイル (KEIYAKU.FD HENKO.FD KANRYO.FD)", "すべての TECRIS ファイル (*.fd)",
         "すべてのファイル (*)"},
        "TECRIS ファイルからデータの読み込みに失敗しました。\r\n"
        "(読み込み可能なファイルは KEIYAKU.FD, HENKO.FD, KANRYO.FD の 3 種類です。\r\n"
        " TECRIS.FD ファイルは読み込めません。)",
    };
    return system == Registration::Corins ? corins : tecris;
}

std::optional<Karte> readFile(Registration::System system, const QString& path, const CodeTexts& codes) {
    const PointerHourglass pointer;
    if (system == Registration::Tecris) return TecrisFile::ReadFile(path, codes);
    // Only the ending decides, in upper or lower case: "A.XML" is read as XML, while a file with
    // another ending, chosen through the filter for all files, is read as CFD.
    const bool isXml = path.endsWith(".xml", Qt::CaseInsensitive);
    return isXml ? CorinsFile::ReadFileXML(path, codes) : CorinsFile::ReadFileCFD(path, codes);
}

} // namespace

void Registration::read(System system, std::span<const ImportRow> rows, RecordPages& pages,
                        const InputHost& host) {
    const SystemTexts& texts = textsOf(system);
    QWidget* owner = pages.window();
    const QString path = FileWindows::toOpen(owner, texts.title, {}, texts.filters);
    if (path.isEmpty()) return;

    const CodeTexts codes(host, pages.form().job == RecordForm::Engagement);
    const std::optional<Karte> karte = readFile(system, path, codes);
    QList<KarteText> offers;
    bool isEmpty = true;
    for (const ImportRow& row : rows) {
        // A null pointer means that the system has nothing for this row. An empty offer is still
        // appended, to keep the indexes in step.
        const auto item = system == Corins ? row.corins : row.tecris;
        const bool lands = karte && item && pages.canAdd(row.field);
        offers << (lands ? (*karte).*item : KarteText());
        isEmpty &= offers.last().isEmpty();
    }
    // An unreadable file leaves all offers empty, so this return also guarantees that karte has a
    // value below.
    if (isEmpty) return Messages::warn(owner, texts.failure, texts.title);

    frmRegistration window(karte->SystemName.text, system == Corins ? karte->SystemVersion.text : QString(),
                           owner);
    for (size_t i = 0; i < rows.size(); ++i)
        window.addRow(rows[i].caption.toString(), offers[i]);
    basMoveForm::CenterForm(&window, 2, 3);
    if (window.exec() != QDialog::Accepted) return;
    QString refused;
    for (size_t i = 0; i < rows.size(); ++i) {
        const KarteText& offer = offers[i];
        // Each entry is tried on its own, so one that throws doesn't stop the rest. It is listed
        // by its caption up to the bracket: "工事名称(&K):" becomes "工事名称: " and the text.
        if (window.Check(int(i)) && !attempt([&] { pages.add(rows[i].field, offer.code, offer.text); }))
            refused += "\r\n" + rows[i].caption.toString().section('(', 0, 0) + ": " + offer.text;
    }
    if (!refused.isEmpty())
        Messages::warn(owner, "次の項目は読み込めませんでした。画面上で入力してください。\r\n" + refused,
                       texts.title);
}
