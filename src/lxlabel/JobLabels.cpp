#include "JobLabels.h"

#include "Failure.h"
#include "Paths.h"
#include "basDesignFileIO.h"
#include "basErrTrap.h"
#include "basGetData.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFile>

#include <cerrno>

static QString shippedFile(const char* name) {
    return Paths::resolve(mdlLX6App::GetAppPath() + QStringLiteral("/style/") + QLatin1String(name));
}

QString JobLabels::defaultFile() const {
    return shippedFile(m_showType == basGetData::Engagement ? "GDefault.ztd" : "KDefault.ztd");
}

QList<LabelSheet> JobLabels::templates() {
    const QString file = shippedFile("Tempstl.ztd");
    if (!basDesignFileIO::CheckStyleFile(file)) return {};
    return basDesignFileIO::ReadStyleFile(file).sheets;
}

// --- opening -----------------------------------------------------------------------------------------------

bool JobLabels::read() {
    if (!basDesignFileIO::CheckStyleFile(m_file)) return false;
    style = basDesignFileIO::ReadStyleFile(m_file);
    return true;
}

QStringList JobLabels::open(const QString& file) {
    const QString own = m_showType == basGetData::Engagement ? QStringLiteral("/style/Glblstl.ztd")
                                                             : QStringLiteral("/style/Klblstl.ztd");
    m_file = Paths::resolve(file.isEmpty() ? m_folder + own : file);
    const bool isNew = !QFile::exists(m_file);

    QStringList problems;
    const auto attempted = [&](const QString& consequence, const auto& step) {
        try {
            return step();
        } catch (...) {
            problems << basErrTrap::CurrentFailure().description() + QStringLiteral("\n\n") + consequence;
            return false;
        }
    };
    const bool isOpen = attempted(QStringLiteral("標準のスタイルを開きます。このファイルは変更しません。"),
                                  [this] { return read(); });
    m_damage = problems.value(0);
    if (!isOpen) {
        attempted(QStringLiteral("レイアウトがありません。"), [this] {
            if (basDesignFileIO::CheckStyleFile(defaultFile()))
                style = basDesignFileIO::ReadStyleFile(defaultFile());
            return true;
        });
        style.data = basDataFileIO::SetDefaultLabelData();
    }
    attempted(QStringLiteral("工事データを読み込めないため、ラベルには保存されている値が表示されます。"),
              [this] {
                  m_job = basDataFileIO::ReadJob(m_folder);
                  if (m_job) basDataFileIO::LoadLabelData(style.data, *m_job);
                  return true;
              });
    for (LabelSheet& sheet : style.sheets)
        if (positions.placeOf(sheet) >= 0) sheet.Margin = {}; // the position has it
    m_saved = style;
    // A job on a medium that can't be written has its labels, too: only saving tells the user.
    if (isNew && !style.sheets.isEmpty()) attempt([this] { write(); });
    return problems;
}

basDataFileIO::OrdererCodes JobLabels::ordererCodes() const {
    return m_job ? m_job->ordererCodes : basDataFileIO::OrdererCodes::Corins;
}

// --- saving ------------------------------------------------------------------------------------------------

QStringList JobLabels::lacking() const {
    LabelStyle own = style;
    if (m_job) { // what follows the job comes from its record again, whatever the file keeps of it
        basDataFileIO::UpdateFollowFlags(own.data, *m_job);
        basDataFileIO::LoadLabelData(own.data, {.hasRecord = true});
    }
    QStringList lacking;
    basDesignFileIO::encode(own, &lacking);
    return lacking;
}

void JobLabels::save() {
    if (!m_damage.isEmpty()) throw Failure(Failure::InternalError, m_damage);
    style.LabelKind = m_showType;
    if (m_job) basDataFileIO::UpdateFollowFlags(style.data, *m_job);
    write();
    m_saved = style;
    m_declined.reset();
    basDataFileIO::RememberVirusSoft(style.data);
}

void JobLabels::write() const {
    const QString folder = QFileInfo(m_file).path();
    if (!QDir().mkpath(folder)) throw Failure::fromErrno(errno, folder);
    // Other editions print where the sheet itself says, whatever its position has become.
    LabelStyle stored = style;
    for (LabelSheet& sheet : stored.sheets)
        sheet.Margin = positions.marginOf(sheet);
    basDesignFileIO::WriteStyleFile(m_file, stored);
}
