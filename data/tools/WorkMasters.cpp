// Masters of words: classification folders, candidates of the fields, registered folders, Taikei.dat.
#include "DefaultFolders.h"
#include "MasterFile.h"
#include "Masters.h"
#include "Paths.h"
#include "RegisteredFolders.h"
#include "Text.h"

#include <algorithm>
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

// The names of an outline's lines with those of their second cells below them. A last line without a second
// cell has the words of the first one of its name. Above those, a second cell tells namesakes apart.
FolderOutline readOutline(const QString& path) {
    const QList<SourceLine> lines = readSource(path);
    const int last = std::ranges::max(lines, {}, &SourceLine::depth).depth;
    FolderOutline outline;
    QStringList names;
    QHash<QString, QStringList> wordsOf;
    for (const SourceLine& line : lines) {
        names = names.first(line.depth) << (line.depth < last ? line.cells.join('\t') : line.cell(0));
        FolderOutline& folder = outline.at(names);
        if (line.depth < last) continue;
        QStringList words = line.words(1);
        if (words.isEmpty()) words = wordsOf.value(line.cell(0));
        if (words.isEmpty()) throw std::runtime_error("nothing below " + line.cell(0).toStdString());
        if (!wordsOf.contains(line.cell(0))) wordsOf[line.cell(0)] = words;
        for (const QString& word : std::as_const(words))
            folder.at({word});
    }
    return outline;
}

void merge(FolderOutline& into, const FolderOutline& from) {
    for (const FolderOutline& folder : from.folders)
        merge(into.at({folder.name}), folder);
}

FolderOutline* find(FolderOutline& outline, const QString& name) {
    for (FolderOutline& folder : outline.folders) {
        if (folder.name == name) return &folder;
        if (FolderOutline* found = find(folder, name)) return found;
    }
    return nullptr;
}

// Puts what stands below each top folder of an outline below the prescribed folder of that name.
void graft(FolderOutline& prescribed, const FolderOutline& outline) {
    for (const FolderOutline& folder : outline.folders) {
        FolderOutline* place = find(prescribed, folder.name);
        if (!place) throw std::runtime_error("no prescribed folder " + folder.name.toStdString());
        merge(*place, folder);
    }
}

FolderOutline cut(FolderOutline outline, int levels) {
    if (levels == 0) outline.folders.clear();
    for (FolderOutline& folder : outline.folders)
        folder = cut(folder, levels - 1);
    return outline;
}

// The names of each level of the folders; those of the first two stand in lists.
void makeFolders(const QString& path, const FolderOutline& folders, const Readings& readings) {
    MasterFile file(path, "Lumidex Folder Data", folders.name);
    FolderOutline sections, workTypes;
    for (const FolderOutline& top : folders.folders)
        for (const FolderOutline& section : top.folders) {
            sections.at({section.name});
            merge(workTypes, section);
        }
    for (const auto& [table, names] : {std::pair("tFolderBunrui", &folders), {"tFolderKubun", &sections}}) {
        file.create(
            {table, {Column::Long("code"), Column::Text("Folder"), Column::Text("FolderKana")}, "code", {}});
        int code = 0;
        for (const FolderOutline& folder : names->folders)
            file.add(table, {++code, folder.name, readings.of(folder.name)});
    }

    CodeTree tree(file, {{"tFolder1", "Folder1", 0, {"Folder1Kana"}},
                         {"tFolder2", "Folder2", 0, {"Folder2Kana"}},
                         {"tFolder3", "Folder3", 0, {"Folder3Kana"}}});
    const auto add = [&](const auto& self, const FolderOutline& above, int level) -> void {
        for (const FolderOutline& folder : above.folders) {
            tree.add(level, folder.name, {readings.of(folder.name)});
            self(self, folder, level + 1);
        }
    };
    add(add, workTypes, 1);
    file.finish();
}

// Civil works: one master for all standards that have them, and for engagements.
FolderOutline civilFolders(const FolderOutline& workTypes) {
    FolderOutline folders{"既定の工種区分データ"};
    merge(folders, DefaultFolders::For({.Photo = 16}, {.hasMachineMaking = true}));
    merge(folders, DefaultFolders::For({.Photo = 3}));
    merge(folders, DefaultFolders::For({.IndexD = 1}));
    FolderOutline* section = find(folders, "施工状況写真");
    for (const FolderOutline& type : workTypes.folders)
        merge(section->at({type.name.section('\t', 0, 0)}), type);
    return folders;
}

// Masters for other jobs: the name of source and master, how users see it, and the standard whose prescribed
// folders stand above the names.
struct OtherJobs {
    const char* source;
    const char* description;
    StandardSettings standard;
    DefaultFolders::Options options = {};
};
const OtherJobs otherJobs[] = {
    {"architecture", "建築工事", {.Photo = 7}},
    {"electrical", "電気設備工事", {.Photo = DefaultFolders::EquipmentOfBuildings}},
    {"mechanical", "機械設備工事", {.Photo = DefaultFolders::EquipmentOfBuildings}, {.isMechanical = true}},
    {"sewage", "下水道設備工事", {.Photo = 16}, {.hasMachineMaking = true}},
    {"engagements", "業務(測量・地質調査・設計)", {.IndexD = 1}},
};

FolderOutline foldersOf(const OtherJobs& jobs, const QString& sources) {
    FolderOutline folders = DefaultFolders::For(jobs.standard, jobs.options);
    folders.name = jobs.description;
    graft(folders, readOutline(sources + "/folders/" + jobs.source + ".tsv"));
    return folders;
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

// A work type as a work of this business category has it.
const FolderOutline& typeOf(const FolderOutline& workTypes, const QString& name, const QString& category) {
    for (const QString& wanted : {name + '\t' + category, name})
        for (const FolderOutline& type : workTypes.folders)
            if (type.name == wanted) return type;
    throw std::runtime_error("unknown work type " + name.toStdString());
}

// Business categories, their works and the work types of these; and what is named in the third cells: works
// by the names of their structures.
struct Works {
    FolderOutline classification;
    QList<FolderOutline> structures;
};

Works readWorks(const QString& path, const FolderOutline& workTypes) {
    Works works;
    QString category;
    for (const SourceLine& line : readSource(path)) {
        if (line.depth == 0) {
            category = line.cell(0);
            continue;
        }
        FolderOutline& work = works.classification.at({category, line.cell(0)});
        for (const QString& name : line.words(1))
            merge(work.at({name}), typeOf(workTypes, name, category));
        if (!line.cell(2).isEmpty()) works.structures << FolderOutline{line.cell(2), work.folders};
    }
    return works;
}

// Complete trees for new jobs, down to the kinds.
void makeRegisteredFolders(const QString& path, const QList<FolderOutline>& works,
                           const QList<FolderOutline>& others) {
    MasterFile file(path, "Lumidex Registered Folder Data");
    file.create({"tFolder",
                 {Column::Long("FolderID"), Column::Long("RegistID"), Column::Long("Level"),
                  Column::Long("ParentID"), Column::Text("Namae"), Column::Long("ViewNo")},
                 "FolderID",
                 {"RegistID"}});
    for (const FolderOutline& work : works) {
        FolderOutline structure = DefaultFolders::For({.IndexC = 1});
        structure.name = work.name;
        for (const char* section : {"施工状況写真", "出来形管理写真"})
            graft(structure, {{}, {{section, cut(work, 2).folders}}});
        RegisteredFolders::save(file.database(), structure);
    }
    for (const FolderOutline& folders : others)
        RegisteredFolders::save(file.database(), cut(folders, 4));
    file.finish();
}

// Numbered rows of five quoted names, from the business category down to the subkind.
void makeTaikei(const QString& path, const FolderOutline& classification) {
    QString text = ";TITLE:新土木工事積算大系\r\n";
    int number = 0;
    const auto add = [&](const auto& self, const FolderOutline& above, const QString& row) -> void {
        if (above.folders.isEmpty()) text += QString::number(++number) + row + "\r\n";
        for (const FolderOutline& folder : above.folders)
            self(self, folder, row + ",\"" + folder.name + '"');
    };
    add(add, classification, {});
    Paths::writeFile(path, Text::toCp932(text));
}

} // namespace

void makeWorkMasters(const QString& sources, const QString& folder) {
    const QString data = folder + "/Data";
    const Readings readings(sources + "/readings.tsv");
    const FolderOutline workTypes = readOutline(sources + "/work-types.tsv");
    const Works works = readWorks(sources + "/works.tsv", workTypes);
    makeFolders(data + "/Folder.dat", civilFolders(workTypes), readings);
    makeTaikei(data + "/Taikei.dat", works.classification);
    QList<FolderOutline> others;
    for (const OtherJobs& jobs : otherJobs) {
        others << foldersOf(jobs, sources);
        makeFolders(folder + "/Folder/" + jobs.source + ".dat", others.last(), readings);
    }
    makeRegisteredFolders(data + "/Registf.dat", works.structures, others);

    makePicInfo(sources, data + "/PicInfo.dat");
    makeCandidates(data + "/KojiInfo.dat", "Lumidex Koji Master Data",
                   {"tRosen", "tKojiPlace", "tCompCode", "tCompName", "tShisetsu"});
    makeCandidates(data + "/DsgnInfo.dat", "Lumidex Design Master Data",
                   {"tShisetsu", "tCompName", "tCompCode"});
}
