#include "BuildingTexts.h"

#include "DocumentValues.h"
#include "Paths.h"
#include "Text.h"

#include <QFile>
#include <QFileInfo>

namespace {

struct Field {
    const char16_t* label;
    const char* column;
};

constexpr Field works[] = {
    {u"工事番号", "KojiNo"},       {u"工事名称", "KojiName"},      {u"工期開始日", "KojiBegin"},
    {u"工期終了日", "KojiEnd"},    {u"発注者コード", "OrderCode"}, {u"発注者名", "GyomuOrderName"},
    {u"請負者コード", "CompCode"}, {u"請負者名", "CompName"},
};

constexpr Field photo[] = {
    {u"写真タイトル", "PicFileTitle"},   {u"撮影箇所", "Place"},
    {u"撮影年月日", "ShootDate"},        {u"施工管理値", "ManagedVal"},
    {u"請負者説明文", "ContractorNote"},
};

// Of deliveries that other programs made.
constexpr QStringView otherLabels[] = {u"工事分野", u"工事業種", u"工種", u"工法型式",
                                       u"契約金額", u"工事内容", u"予備"};

bool isLabelOfWorks(const QString& text) {
    return std::ranges::find(otherLabels, text) != std::end(otherLabels) ||
           std::ranges::any_of(works, [&](const Field& field) { return text == QStringView(field.label); });
}

QString line(const Field& field, const QString& text) {
    constexpr int width = 6;
    return text.isEmpty()
               ? QString()
               : QString::fromUtf16(field.label).leftJustified(width, u'　') + '\t' + text + "\r\n";
}

QString withoutQuotes(QString text) {
    const bool quoted =
        (text.startsWith(u'"') && text.endsWith(u'"')) || (text.startsWith(u'<') && text.endsWith(u'>'));
    return quoted && text.size() >= 2 ? text.sliced(1, text.size() - 2) : text;
}

} // namespace

QString BuildingTexts::nameOf(List list) {
    return list == List::Works ? "INDEX.TXT" : "PHOTO.TXT";
}

QString BuildingTexts::find(const QString& folder, List list) {
    for (const QString& name : {nameOf(list), QString(list == List::Works ? "工事情報.TXT" : "写真一覧.TXT")})
        if (const QString path = Paths::resolve(folder + '/' + name); QFileInfo(path).isFile()) return path;
    return {};
}

QString BuildingTexts::ofWorks(const Query& management) {
    QString text;
    for (const Field& field : works)
        text += line(field, management.text(field.column));
    return text;
}

QString BuildingTexts::ofPhoto(const Database& job, const Query& row) {
    QString text;
    for (const Field& field : photo) {
        const QByteArrayView column = field.column;
        text += line(field, column == "ManagedVal" ? DocumentValues::managementValues(job, row)
                            : column == "ShootDate"
                                ? DocumentValues::date(row.text(field.column), TextForm::HyphenDate)
                                : row.text(field.column));
    }
    return text;
}

// Lines of a label and its text, or a label and its text on the next lines.
QList<std::pair<QString, QString>> BuildingTexts::read(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return {};
    QList<std::pair<QString, QString>> fields;
    for (QString line : Text::fromCp932(file.readAll()).split(u'\n')) {
        if (line.endsWith(u'\r')) line.chop(1);
        qsizetype separator = line.indexOf(u'\t');
        if (separator < 0) separator = line.indexOf(u',');
        const QString label = withoutQuotes(separator < 0 ? line : line.first(separator).trimmed());
        const QString text = separator < 0 ? QString() : withoutQuotes(line.sliced(separator + 1).trimmed());
        if (isLabelOfWorks(label))
            fields.append({label, text});
        else if (separator < 0 && !label.isEmpty() && !fields.isEmpty())
            fields.last().second += (fields.last().second.isEmpty() ? "" : "\r\n") + label;
    }
    return fields;
}
