/*
 * Keeps a list of named settings in step with their files in the master folder. The constructor
 * finds the files and reads their names, read() fetches a file's content anew, and save() checks a
 * name, picks the file and writes it. Places in the list are what save() returns and read()
 * expects.
 */
#include "NamedSets.h"

#include "Failure.h"
#include "Messages.h"
#include "Paths.h"
#include "QuotedRecords.h"
#include "Text.h"
#include "basErrTrap.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFile>
#include <QWidget>

#include <algorithm>

static QString pathOf(const QString& file) {
    return mdlLX6App::GetMasterFolder() + u'/' + file;
}

static QByteArray contentOf(const QString& file) {
    QFile source(pathOf(file));
    if (!source.open(QIODevice::ReadOnly)) throw Failure(Failure::FileNotFound, {}, {});
    return source.readAll();
}

NamedSets::NamedSets(const QString& prefix, const QString& ending, const QString& shippedPrefix)
    : m_prefix(prefix), m_ending(ending) {
    const QDir folder(mdlLX6App::GetMasterFolder());
    for (const QString& file : folder.entryList(QDir::Files, QDir::Name | QDir::IgnoreCase)) {
        // A string starts with the empty prefix too, so without the first test each file would
        // count as shipped when no such prefix is given.
        const bool isShipped =
            !shippedPrefix.isEmpty() && file.startsWith(shippedPrefix, Qt::CaseInsensitive);
        if (!file.endsWith(ending, Qt::CaseInsensitive)) continue;
        if (!isShipped && !file.startsWith(prefix, Qt::CaseInsensitive)) continue;
        attempt([&] {
            const auto rows = QuotedRecords::fromFile(contentOf(file), QuotedRecords::Own);
            m_sets << Set{rows.value(0).value(0), file, isShipped};
        });
    }
    // Stable, so both groups keep the order by file name.
    std::stable_partition(m_sets.begin(), m_sets.end(), [](const Set& set) { return set.isShipped; });
}

QByteArray NamedSets::read(qsizetype index) const {
    return contentOf(m_sets[index].file);
}

qsizetype NamedSets::save(const QString& name, const QByteArray& content, QWidget* owner) {
    const QString title = owner->window()->windowTitle();
    if (name.contains(u'"')) { // the files have no way to write it
        Messages::warn(owner, "設定の名前に「\"」は使用できません。", title);
        return -1;
    }
    QStringList lacking; // nor these
    Text::toCp932(name, &lacking);
    if (!lacking.isEmpty()) {
        Messages::warn(owner, "使用できない文字があります。: " + lacking.join(u' '), title);
        return -1;
    }
    const auto isSame = [&](const Set& set) {
        return Text::compareIgnoringCase(Text::toNarrow(set.name), Text::toNarrow(name)) == 0;
    };
    // Shipped sets stand first, so a shipped one is found before a user's set of the same name.
    auto set = std::ranges::find_if(m_sets, isSame);
    if (set != m_sets.end()) {
        if (set->isShipped) {
            Messages::warn(owner, "この名前はシステムの規定の設定名です。名前を変更してください。", title);
            return -1;
        }
        const auto answer =
            Messages::show(owner, {"同じ名前の設定が既に存在します。上書き登録しますか?", title,
                                   QMessageBox::Warning, QMessageBox::Ok | QMessageBox::Cancel});
        if (answer != QMessageBox::Ok) return -1;
    }
    // Takes the lowest number that is free on disk: with 001 and 003 there, 002. Asking the disk
    // rather than the list spares files that didn't get into it.
    const auto freeFile = [&] {
        for (int number = 1;; ++number) {
            const QString file = m_prefix + QString::number(number).rightJustified(3, u'0') + m_ending;
            if (!QFile::exists(Paths::resolve(pathOf(file)))) return file;
        }
    };
    const Set stored{name, set != m_sets.end() ? set->file : freeFile()};
    // The list changes only after the file is written, so a failure leaves it as it was.
    if (!basErrTrap::reported([&] { Paths::writeFile(pathOf(stored.file), content); })) return -1;
    if (set == m_sets.end()) set = m_sets.insert(m_sets.end(), stored);
    *set = stored;
    return set - m_sets.begin();
}
