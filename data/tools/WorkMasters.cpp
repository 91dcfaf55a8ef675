// Masters of words: classification folders, candidates of the fields, registered folders, Taikei.dat.
#include "MasterFile.h"
#include "Masters.h"
#include "Paths.h"
#include "Text.h"

#include <stdexcept>

namespace {

// Puts the reading of a name together from those of its terms, the longest first.
class Readings {
public:
    explicit Readings(const QString& path) {
        for (const SourceLine& line : readSource(path))
            for (const QString& pair : line.cells) {
                const QString term = pair.section(' ', 0, 0);
                m_readings[term] = pair.section(' ', 1);
                m_longest = std::max(m_longest, term.size());
            }
    }

    QString of(const QString& name) const {
        QString reading;
        for (qsizetype at = 0; at < name.size();) {
            qsizetype length = std::min(m_longest, name.size() - at);
            while (length > 0 && !m_readings.contains(name.mid(at, length)))
                --length;
            reading += length ? m_readings[name.mid(at, length)] : ofKana(name[at], name);
            at += std::max<qsizetype>(length, 1);
        }
        return reading;
    }

private:
    static QString ofKana(QChar c, const QString& name) {
        if (QString("・()").contains(c)) return {};
        if (c >= u'ぁ' && c <= u'ゖ') return QChar(c.unicode() + (u'ァ' - u'ぁ'));
        if (c >= u'ァ' && c <= u'ー') return c;
        throw std::runtime_error(QString("no reading for %1 in %2").arg(c).arg(name).toStdString());
    }

    QHash<QString, QString> m_readings;
    qsizetype m_longest = 0;
};

void addClasses(MasterFile& file, const QList<SourceLine>& lines, const Readings& readings) {
    for (const QString table : {"tFolderBunrui", "tFolderKubun"}) {
        file.create(
            {table, {Column::Long("code"), Column::Text("Folder"), Column::Text("FolderKana")}, "code", {}});
        int code = 0;
        for (const SourceLine& line : lines)
            if (line.cell(0) == table)
                for (const QString& name : line.words(1))
                    file.add(table, {++code, name, readings.of(name)});
    }
}

void makeFolder(const QString& sources, const QString& path) {
    const Readings readings(sources + "/readings.tsv");
    MasterFile file(path, "Lumidex Folder Data", "既定の工種区分データ");
    addClasses(file, readSource(sources + "/photo-classes.tsv"), readings);

    CodeTree tree(file, {{"tFolder1", "Folder1", 0, {"Folder1Kana"}},
                         {"tFolder2", "Folder2", 0, {"Folder2Kana"}},
                         {"tFolder3", "Folder3", 0, {"Folder3Kana"}}});
    for (const SourceLine& line : readSource(sources + "/work-types.tsv")) {
        tree.add(line.depth + 1, line.cell(0), {readings.of(line.cell(0))});
        for (const QString& subkind : line.words(1))
            tree.add(3, subkind, {readings.of(subkind)});
    }
    file.finish();
}

void makePicInfo(const QString& sources, const QString& path) {
    MasterFile file(path, "Lumidex Photo Master Data");
    QList<std::pair<QString, QStringList>> lists;
    for (const SourceLine& line : readSource(sources + "/word-lists.tsv")) {
        if (line.depth == 0)
            lists << std::pair(line.cell(0), QStringList());
        else
            lists.last().second << line.words(0);
    }
    for (const auto& [table, words] : lists)
        file.addList(table, words);
    file.finish();
}

// Masters that users fill: lists for the fields of a job's record.
void makeCandidates(const QString& path, const QString& comment, const QStringList& tables) {
    MasterFile file(path, comment);
    for (const QString& table : tables)
        file.addList(table);
    file.finish();
}

void makeRegisteredFolders(const QString& path) {
    MasterFile file(path, "Lumidex Registered Folder Data");
    file.create({"tFolder",
                 {Column::Long("FolderID"), Column::Long("RegistID"), Column::Long("Level"),
                  Column::Long("ParentID"), Column::Text("Namae"), Column::Long("ViewNo")},
                 "FolderID",
                 {"RegistID"}});
    file.finish();
}

// Numbered rows of five quoted names, from the business category down to the subkind.
void makeTaikei(const QString& sources, const QString& path) {
    QHash<QString, QStringList> rowsOfType;
    QString type;
    for (const SourceLine& line : readSource(sources + "/work-types.tsv")) {
        if (line.depth == 0) type = line.cell(0);
        for (const QString& subkind : line.words(1))
            rowsOfType[type] << QString("\"%1\",\"%2\",\"%3\"").arg(type, line.cell(0), subkind);
    }

    QString text = ";TITLE:新土木工事積算大系\r\n";
    QString category;
    int number = 0;
    for (const SourceLine& line : readSource(sources + "/works.tsv")) {
        if (line.depth == 0) category = line.cell(0);
        for (const QString& workType : line.words(1)) {
            if (!rowsOfType.contains(workType))
                throw std::runtime_error("unknown work type " + workType.toStdString());
            for (const QString& row : rowsOfType[workType])
                text += QString("%1,\"%2\",\"%3\",%4\r\n").arg(++number).arg(category, line.cell(0), row);
        }
    }
    Paths::writeFile(path, Text::toCp932(text));
}

} // namespace

void makeWorkMasters(const QString& sources, const QString& folder) {
    makeFolder(sources, folder + "/Folder.dat");
    makePicInfo(sources, folder + "/PicInfo.dat");
    makeTaikei(sources, folder + "/Taikei.dat");
    makeCandidates(folder + "/KojiInfo.dat", "Lumidex Koji Master Data",
                   {"tRosen", "tKojiPlace", "tCompCode", "tCompName", "tShisetsu"});
    makeCandidates(folder + "/DsgnInfo.dat", "Lumidex Design Master Data",
                   {"tShisetsu", "tCompName", "tCompCode"});
    makeRegisteredFolders(folder + "/Registf.dat");
}
