/*
 * Moves texts between the record of a job and the data of a label. ReadJob fetches the record into
 * a JobTexts, LoadLabelData copies from it into the texts that still follow, and UpdateFollowFlags
 * decides anew which ones do. These and TakeChanges loop over the same table, so a text added
 * there is handled in all four. Addresses and the two calendar dates are outside the table and
 * treated apart.
 */
#include "basDataFileIO.h"

#include "Codes.h"
#include "Dates.h"
#include "JobRecord.h"
#include "OrdererCode.h"
#include "ProjectDatabase.h"
#include "basRegCtrlEx.h"

namespace {

const QString softwareSection = QStringLiteral("Label\\VirusSoft");
const QString softwareName = QStringLiteral("SoftName");

// The columns of the record, of works and of engagements. The orderer's code has a rule of its own.
constexpr struct {
    // A pointer to member lets the loops find the same text in the label and in the job. Exactly
    // one of the two columns is read, depending on the sort of job.
    LinkedText LabelData::*text;
    const char* works;
    const char* engagement;
} fields[] = {
    {&LabelData::KojiNendo, "KojiNendo", "KojiNendo"},
    {&LabelData::KojiNo, "KojiNo", "GyomuNo"},
    {&LabelData::KojiRosen, "KojiRosen", "KojiRosen"},
    {&LabelData::KojiName, "KojiName", "GyomuName"},
    {&LabelData::KojiPlace, "KojiPlace", "GyomuCode"},
    {&LabelData::KojiBegin, "KojiBegin", "GyomuBegin"},
    {&LabelData::KojiEnd, "KojiEnd", "GyomuEnd"},
    {&LabelData::OrderCode, "OrderCode", "GyomuOrderCode"},
    {&LabelData::OrderL, "OrderName1", "OrderName1"},
    {&LabelData::OrderM, "OrderName2", "OrderName2"},
    {&LabelData::OrderS, "OrderName3", "OrderName3"},
    {&LabelData::OrderLbl, "GyomuOrderName", "GyomuOrderName"},
    {&LabelData::OrderChargeName, "OrderChargeName", "OrderChargeName"},
    {&LabelData::OrderChargeEmail, "OrderChargeEmail", "OrderChargeEmail"},
    {&LabelData::OrderNote, "OrderNote", "OrderNote"},
    {&LabelData::CompCode, "CompCode", "CompCode"},
    {&LabelData::CompName, "CompName", "CompName"},
    {&LabelData::CompNote, "CompNote", "CompNote"},
};

// What a job without a record has.
bool isKnownAnyway(LinkedText LabelData::*text) {
    // ReadJob fills these three from today's date, so LoadLabelData can take them over even
    // without a record.
    return text == &LabelData::KojiNendo || text == &LabelData::KojiBegin || text == &LabelData::KojiEnd;
}

} // namespace

LabelData basDataFileIO::SetDefaultLabelData() {
    LabelData data;
    LoadToday(data);
    data.Page = QStringLiteral("1");
    data.VirusSoft = basRegCtrlEx::GetAppSettingText(softwareSection, softwareName);
    data.Format = QStringLiteral("ISO9660(レベル1)");
    return data;
}

void basDataFileIO::RememberVirusSoft(const LabelData& data) {
    // A blank entry doesn't wipe out the software that was remembered before.
    if (!data.VirusSoft.trimmed().isEmpty())
        basRegCtrlEx::SaveAppSetting(softwareSection, softwareName, data.VirusSoft);
}

std::optional<basDataFileIO::JobTexts> basDataFileIO::ReadJob(const QString& folder) {
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    job.InitializeDatabase();
    if (!job.OpenProjectDatabase(folder)) return {};
    // The reader hands a failure back through this pointer. It has to be thrown again before the
    // record is used, or a record that couldn't be read might pass for a job without one.
    std::exception_ptr failure;
    const JobRecord record = JobRecord::read(job.GetConnection(), failure);
    if (failure) std::rethrow_exception(failure);
    const StandardSettings standard = job.GetStandardSettings();

    // Any IndexD but 0 makes the job an engagement, which selects the columns below.
    const bool isEngagement = standard.IndexD != 0;
    const bool isAgriculture = includes(WorksCodes::agriculture, standard.IndexC) ||
                               includes(EngagementCodes::agriculture, standard.IndexD);
    const auto column = [&](const char* name) { return record.columns.value(QLatin1String(name)); };
    JobTexts texts;
    texts.hasRecord = !record.columns.isEmpty();
    for (const auto& [text, works, engagement] : fields)
        (texts.data.*text).Value = column(isEngagement ? engagement : works);
    // Must come after the loop, since it replaces the plain column value that the table has put
    // there.
    texts.data.OrderCode.Value =
        ordererCode(column, isEngagement ? "GyomuOrderCode" : "OrderCode", isAgriculture);
    // An agricultural job gets the ministry's codes only while UseKKOrderCode is 0; otherwise it
    // is treated like the rest, by engagement or works.
    const bool hasMinistryCode = isAgriculture && VariantToLong(column("UseKKOrderCode")) == 0;
    texts.ordererCodes = hasMinistryCode ? OrdererCodes::Agriculture
                         : isEngagement  ? OrdererCodes::Tecris
                                         : OrdererCodes::Corins;
    if (!texts.hasRecord) {
        const QDate today = QDate::currentDate();
        texts.data.KojiNendo.Value = QString::number(Dates::fiscalYear(today));
        texts.data.KojiBegin.Value = texts.data.KojiEnd.Value = Dates::stored(today);
    }
    // A fresh list holds one blank address, which would otherwise stay in front of the real ones.
    // Without any rows the list remains empty, and LoadLabelData looks out for that.
    texts.data.KojiAddress.List.clear();
    QString code; // goes on where an address has none; labels show single addresses
    for (const QStringList& row : record.lists.value(QStringLiteral("tManageAddr"))) {
        const QString own = row.value(0), address = row.value(1);
        // Rows (12, A), (blank, B) and (blank, blank) become 12 A, 12 B and an empty entry: the
        // code goes on only to a row that has an address.
        if (!own.isEmpty()) code = own;
        texts.data.KojiAddress.List.append({address.isEmpty() ? own : code, address});
    }
    return texts;
}

void basDataFileIO::LoadLabelData(LabelData& data, const JobTexts& job) {
    for (const auto& field : fields) {
        LinkedText& text = data.*field.text;
        // Without a record the other texts keep what they have, as the job's empty ones would wipe
        // them out.
        if (text.FollowsDb && (job.hasRecord || isKnownAnyway(field.text)))
            text.Value = (job.data.*field.text).Value;
    }
    // An empty list from the job is not taken over, so it can't leave the label without an
    // address.
    if (data.KojiAddress.FollowsDb && !job.data.KojiAddress.List.isEmpty())
        data.KojiAddress.List = job.data.KojiAddress.List;
}

void basDataFileIO::LoadToday(LabelData& data) {
    for (LinkedText* date : {&data.CreateDate, &data.CheckDate})
        if (date->FollowsDb) date->Value = Dates::stored(QDate::currentDate());
}

void basDataFileIO::TakeChanges(LabelData& data, const LabelData& before, const LabelData& now) {
    const auto take = [&](auto LabelData::*text) {
        // The flag is compared along with the text. With A before and B now, a label still at A
        // becomes B, while one at C stays as it is.
        if (data.*text == before.*text) data.*text = now.*text;
    };
    for (const auto& field : fields)
        take(field.text);
    take(&LabelData::KojiAddress);
    take(&LabelData::CreateDate);
    take(&LabelData::CheckDate);
}

void basDataFileIO::UpdateFollowFlags(LabelData& data, const JobTexts& job) {
    for (const auto& field : fields) {
        LinkedText& text = data.*field.text;
        // An orderer's code that is the label's own stays so even when it equals the job's. For
        // the other texts, being equal is enough to follow again.
        const bool isOwnForGood = field.text == &LabelData::OrderCode && !text.FollowsDb;
        if (job.hasRecord && !isOwnForGood) text.FollowsDb = text.Value == (job.data.*field.text).Value;
    }
    // The addresses are followed as a whole: one changed entry detaches the entire list.
    if (!job.data.KojiAddress.List.isEmpty())
        data.KojiAddress.FollowsDb = data.KojiAddress.List == job.data.KojiAddress.List;
}
