/*
 * Writes the inspector's marks to a quoted text file and sets them again from such a file. Saving
 * builds the lines from tPicInfo before it asks for a path; loading reads the file, asks when it
 * names another delivery, and only then changes the database. Lines and photos meet by seven
 * texts, not by PicInfoID, and both sides must pass through keyOf's or the file's form and then
 * folded to compare equal. The last folder and the last file are remembered for both commands
 * while the program runs.
 */
#include "mdlVWCheck.h"

#include "Database.h"
#include "FileWindows.h"
#include "Messages.h"
#include "OpenMedium.h"
#include "Paths.h"
#include "PhotoChecks.h"
#include "PointerHourglass.h"
#include "QuotedRecords.h"
#include "Text.h"
#include "basErrTrap.h"

#include <QFileInfo>
#include <QHash>
#include <QStandardPaths>

#include <algorithm>
#include <optional>
#include <utility>

using namespace PhotoChecks;

// Loading compares a file's first line with these eight names exactly, so changing one of them
// shuts out files saved before.
static const QStringList header{"写真ファイル名", "写真-大分類", "写真区分",     "工種",
                                "種別",           "細別",        "写真タイトル", "閲覧チェック"};
static const QString columns =
    QStringLiteral("PicFileName, Folder1, Folder2, Folder3, Folder4, Folder5, PicFileTitle");
// The columns above stand in the order of the header's first seven names. Both queries append one
// more column, which therefore has index 7: Viewflag when saving, PicInfoID when loading.
constexpr int keyFields = 7;

static QString nameOf(State state) {
    return state == Checked ? "チェック済" : state == Failed ? "不合格" : QString();
}

// A line has no room for line breaks.
static QStringList keyOf(const Query& row) {
    QStringList key;
    // The pair \r\n goes first, or it would become two spaces instead of one.
    for (int column = 0; column < keyFields; ++column)
        key << row.text(column).replace("\r\n", " ").replace(u'\n', u' ').replace(u'\r', u' ');
    return key;
}

// As texts compare here: as the file can hold them, and without regard to letter case.
static QString folded(const QStringList& key) {
    // QChar(1) keeps the borders between fields: "ab" with "c" doesn't equal "a" with "bc". The
    // way through CP932 gives a database text the same losses that the file's text has already
    // had.
    return Text::fromCp932(Text::toCp932(key.join(QChar(1)))).toCaseFolded();
}

// The delivery to which marks belong: a corrected one has photos of the same names and titles. It stands in
// the last line, in place of a photo.
static const QString deliveryName = "(提出データの識別)";

// --- the file's content ----------------------------------------------------------------------------------

QByteArray mdlVWCheck::BuildViewCheckLines(const OpenMedium& medium) {
    QuotedRecords::Rows rows{header};
    for (Query row(medium.database(),
                   "SELECT " + columns +
                       ", Viewflag FROM tPicInfo WHERE Viewflag <> 0 ORDER BY Folder1, Folder2, "
                       "Folder3, Folder4, Folder5, PicFileTitle, ViewNo, PicInfoID");
         row.next();)
        rows << (keyOf(row) << nameOf(State(row.number(keyFields))));
    // The header alone means that no photo is marked; SaveViewCheckFile takes the empty content as
    // nothing to save.
    if (rows.size() == 1) return {};
    // One name, six empty fields and the delivery make eight, as many as the header has.
    rows << (QStringList{deliveryName} << QStringList(keyFields - 1, QString()) << medium.delivery());
    return QuotedRecords::toFile(rows, QuotedRecords::Own);
}

static QStringList linesOf(const QByteArray& content) {
    return QuotedRecords::decoded(content).replace("\r\n", "\n").replace(u'\r', u'\n').split(u'\n');
}

// In our own files quotes and commas within a field stand as they are: what parts two fields is all three
// signs together. A spreadsheet has saved the others, maybe with more columns behind ours.
static QStringList allFieldsOf(const QString& line) {
    // Taking off the outer quotes and splitting at "," leaves a field such as a "b", c whole,
    // because a space follows its comma. The length test keeps a line of one single quote from
    // counting as both opening and closing. Any count other than eight sends the line to the
    // general reader.
    if (line.size() >= 2 && line.startsWith(u'"') && line.endsWith(u'"')) {
        const QStringList fields = line.mid(1, line.size() - 2).split(QStringLiteral("\",\""));
        if (fields.size() == header.size()) return fields;
    }
    return QuotedRecords::read(line, QuotedRecords::Commas).value(0);
}

// Cutting to eight fields lets the header and the last field be compared even when a spreadsheet
// has added columns. A shorter line stays short, which ApplyViewCheckLines checks.
static QStringList fieldsOf(const QString& line) {
    return allFieldsOf(line).mid(0, header.size());
}

bool mdlVWCheck::HasOtherColumns(const QByteArray& content) {
    return std::ranges::any_of(linesOf(content), [](const QString& line) {
        // Joining the extra fields means that empty cells behind the eighth column don't count as
        // added content.
        return !allFieldsOf(line).mid(header.size()).join(QString()).isEmpty();
    });
}

// Files of older editions don't tell, nor do lists from a spreadsheet that lost the line.
static bool isOfOtherDelivery(const OpenMedium& medium, const QByteArray& content) {
    const QString text = QuotedRecords::decoded(content);
    // The search runs over the plain text from the last mark to the end, so it doesn't depend on
    // how a spreadsheet has quoted that line.
    const qsizetype line = text.lastIndexOf(deliveryName);
    return line >= 0 && !text.sliced(line).contains(medium.delivery());
}

// Matches all lines in memory first and touches the database only when at least one fits. Each
// line uses up one photo with the same texts, lowest PicInfoID first: of three equal lines for two
// photos, two fit and the third goes to withoutPhoto.
int mdlVWCheck::ApplyViewCheckLines(const Database& medium, const QByteArray& content,
                                    QStringList* withoutPhoto) {
    QStringList lines = linesOf(content);
    if (fieldsOf(lines.takeFirst()) != header) return -1;

    QHash<QString, QList<int>> photos; // of the same texts, in their order
    for (Query row(medium, "SELECT " + columns + ", PicInfoID FROM tPicInfo ORDER BY PicInfoID"); row.next();)
        photos[folded(keyOf(row))] << row.number(keyFields);

    QHash<State, QList<int>> marked;
    int fitting = 0;
    for (const QString& line : std::as_const(lines)) {
        const QStringList fields = fieldsOf(line);
        const auto found = photos.find(folded(fields.mid(0, keyFields)));
        // The delivery line and empty lines end here too, but aren't told as missing photos.
        if (fields.size() != header.size() || found == photos.end() || found->isEmpty()) {
            if (withoutPhoto && !line.isEmpty() && fields.first() != deliveryName)
                *withoutPhoto << fields.first();
            continue;
        }
        ++fitting;
        const int photo = found->takeFirst();
        // A line whose last field is neither name still counts as fitting, but its photo ends up
        // without a mark.
        for (const State state : {Checked, Failed})
            if (fields.last() == nameOf(state)) marked[state] << photo;
    }
    if (fitting == 0) return 0;
    Transaction transaction(medium);
    // Clearing comes before setting, or it would wipe the new marks. Photos that no line names
    // lose their marks as well.
    medium.execute("UPDATE tPicInfo SET Viewflag = 0 WHERE Viewflag <> 0");
    for (const State state : {Checked, Failed})
        set(medium, marked[state], state);
    transaction.commit();
    return fitting;
}

// --- the commands ----------------------------------------------------------------------------------------

static const QStringList filters{"閲覧チェックファイル (*.csv)"};
static QString lastFolder;                   // of this run
// Set after a save or load has succeeded. SaveViewCheckFile uses it to name the file that still
// holds earlier marks when none are left.
static std::pair<QString, QString> lastFile; // with the delivery whose marks it holds

static std::optional<QByteArray> read(const QString& path) {
    // 256 << 20 is 268,435,456 bytes. A larger file isn't read, and LoadViewCheckFile reports it
    // like a failed read.
    constexpr qint64 largest = 256 << 20;
    if (QFileInfo(path).size() > largest) return {};
    return attemptOr(std::optional<QByteArray>(), [&] { return Paths::readFile(path); });
}

static QString usualPlace(const QString& name) {
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    // An empty name gives the folder with a slash behind it, which is how LoadViewCheckFile calls
    // this.
    const QString usual = QFileInfo(documents).isDir() ? documents : QDir::homePath();
    return (lastFolder.isEmpty() ? usual : lastFolder) + u'/' + name;
}

bool mdlVWCheck::SaveViewCheckFile(const OpenMedium& medium, QWidget* owner) {
    QByteArray content;
    if (!basErrTrap::reported([&] { content = BuildViewCheckLines(medium); })) return false;
    if (content.isEmpty()) {
        // A file remembered for another delivery isn't mentioned, since its marks don't concern
        // this medium.
        const QString left = lastFile.first == medium.delivery() ? lastFile.second : QString();
        Messages::warn(owner, left.isEmpty()
                                  ? "閲覧チェックはどの写真にもついていません。保存する必要はありません。"
                                  : "閲覧チェックはどの写真にもついていないため、保存しませんでした。\n"
                                    "次のファイルには、以前の閲覧チェックが残っています。\n\n" +
                                        left);
        return false;
    }
    const QString path = FileWindows::toSave(owner, "閲覧チェックデータの保存",
                                             usualPlace("閲覧チェックデータ.CSV"), filters, ".CSV");
    if (path.isEmpty()) return false;
    lastFolder = QFileInfo(path).path();
    // When the chosen file gives no content, an empty one stands in for it and has no columns to
    // lose.
    if (HasOtherColumns(read(path).value_or(QByteArray())) &&
        !Messages::ask(owner,
                       "このファイルには、表計算ソフトなどで追加した列があります。\n"
                       "上書きすると、その内容は失われます。\n"
                       "残すには、別の名前で保存してください。\n\n"
                       "上書きしますか？",
                       {}, QMessageBox::No, QMessageBox::Warning))
        return false;
    return basErrTrap::reported([&] {
        Paths::writeFile(path, content);
        // Stands after the writing, so a write that throws leaves the remembered file as it was.
        lastFile = {medium.delivery(), path};
    });
}

bool mdlVWCheck::LoadViewCheckFile(const OpenMedium& medium, QWidget* owner) {
    const QString path =
        FileWindows::toOpen(owner, "閲覧チェックデータファイルを開く", usualPlace({}), filters);
    if (path.isEmpty()) return false;
    lastFolder = QFileInfo(path).path();

    const std::optional<QByteArray> file = read(path);
    if (!file) {
        Messages::warn(owner, "ファイルの読み込みに失敗しました。");
        return false;
    }
    const QByteArray& content = *file;
    if (content.isEmpty()) {
        Messages::warn(owner, "ファイルに内容がありません。");
        return false;
    }
    if (isOfOtherDelivery(medium, content) &&
        !Messages::ask(owner,
                       "この閲覧チェックは、別の提出データの写真につけたものです。\n"
                       "読み込むと、内容の異なる写真にチェックがつくことがあります。\n\n"
                       "それでも読み込みますか？",
                       {}, QMessageBox::No, QMessageBox::Warning))
        return false;
    int fitting = 0;
    QStringList withoutPhoto;
    // The hourglass lives inside the lambda and is gone before the messages below appear.
    const bool isApplied = basErrTrap::reported([&] {
        const PointerHourglass hourglass;
        fitting = ApplyViewCheckLines(medium.database(), content, &withoutPhoto);
    });
    if (!isApplied) return false;
    // The count decides the message: below 0 the header was wrong, 0 means no line fitted, and
    // above 0 the lines left over are listed although the others were applied.
    if (fitting < 0) Messages::warn(owner, "選択したファイル内のデータが不正です。");
    if (fitting == 0) Messages::inform(owner, "閲覧チェックデータは読込みできませんでした。");
    if (fitting > 0 && !withoutPhoto.isEmpty())
        Messages::warn(owner, "次の閲覧チェックは、一致する写真が見つからないため、読込みできませんでした。\n"
                              "表計算ソフトなどで、写真タイトルが変わっていないか確認してください。\n\n" +
                                  Messages::listOf(withoutPhoto));
    if (fitting > 0) lastFile = {medium.delivery(), path};
    return fitting > 0;
}
