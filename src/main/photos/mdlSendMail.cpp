/*
 * Turns chosen photos into a mail with their files and a text drawn from the job's database, then
 * hands it over. ComposePhotoMail writes the job's heading, then a block for each photo followed
 * by its drawings. SendPhotoMail checks first whether the mail can be handed over at all and only
 * then asks about the size of the files.
 */
#include "mdlSendMail.h"

#include "JobFile.h"
#include "JobRecord.h"
#include "Messages.h"
#include "Options.h"
#include "ProjectDatabase.h"

#include <QFileInfo>

#include <algorithm>
#include <numeric>

static const QString title = QStringLiteral("メール送信");

// A line for each caption, with the next columns of the row.
static QString linesOf(const Query& row, int column, std::initializer_list<const char*> captions) {
    // Captions and columns are paired by position, so the captions must follow the order of the
    // SELECT. From column 0, two captions read columns 0 and 1.
    QString lines;
    for (const char* caption : captions)
        lines += QString("%1: %2\n").arg(caption, row.text(column++));
    return lines;
}

static void attach(OutgoingMail& mail, const QString& folder, const QString& name) {
    // A file that isn't found is left out of the attachments; its name still appears in the text.
    if (const QString file = JobFile::find(folder, name); !file.isEmpty()) mail.files << file;
}

OutgoingMail mdlSendMail::ComposePhotoMail(const ProjectDatabase& job, const QList<int>& photos) {
    const Database& database = job.RequireConnection();
    OutgoingMail mail;
    Query record(database, "SELECT KojiName, KojiRosen, OrderChargeEmail FROM tManageInfo");
    if (record.next()) {
        mail.text = linesOf(record, 0, {"工事名称", "河川-路線名等"}) +
                    "工事箇所: " + JobRecord::placeOf(database) + '\n';
        if (Options::isOn(Option::MailToAddress)) mail.address = record.text(2).trimmed();
    }
    // Set up once and restarted with each photo's number; the 0 only holds the place until then.
    Query photo(database,
                "SELECT PicFileName, PicFileTitle, Place, Folder3, Folder4, Folder5 FROM tPicInfo "
                "WHERE PicInfoID = ?",
                {0});
    Query drawing(database,
                  "SELECT DraFileName, DraFileTitle FROM tPicInfoDra WHERE PicInfoID = ? ORDER BY ViewNo",
                  {0});
    for (const int id : photos) {
        photo.restart({id});
        // A number without a record is passed over, and the remaining photos still go into the
        // mail.
        if (!photo.next()) continue;
        attach(mail, job.GetPicFolder(), photo.text(0));
        mail.text +=
            '\n' + linesOf(photo, 0, {"写真ファイル名", "写真タイトル", "撮影箇所", "工種", "種別", "細別"});
        for (drawing.restart({id}); drawing.next();) {
            attach(mail, job.GetDraFolder(), drawing.text(0));
            mail.text += '\n' + linesOf(drawing, 0, {"参考図ファイル名", "参考図タイトル"});
        }
    }
    return mail;
}

void mdlSendMail::SendPhotoMail(const ProjectDatabase& job, const QList<int>& photos, QWidget* owner) {
    if (photos.isEmpty()) return;
    const OutgoingMail mail = ComposePhotoMail(job, photos);
    // Above 1 the mail is too full. The advice scales the count down and keeps a tenth in reserve:
    // 40 photos at 1.6 give 40 / 1.6 * 0.9 = 22.5, so 22. It never goes below 1.
    if (const double fullness = mail.fullness(); fullness > 1)
        return Messages::warn(owner,
                              QString("選択した写真が多いため、メール ソフトに渡せません。\n"
                                      "一度に送る写真を %1 枚以下にしてください。")
                                  .arg(std::max(1, int(double(photos.size()) / fullness * 0.9))),
                              title);
    const qint64 size =
        std::accumulate(mail.files.begin(), mail.files.end(), qint64(0),
                        [](qint64 sum, const QString& file) { return sum + QFileInfo(file).size(); });
    const int limit = Options::value(Option::MailToAttach);
    // The limit is in KB, and LL makes the product 64 bits wide so that a large limit can't
    // overflow. With 2048 the question comes above 2,097,152 bytes, not at exactly that size.
    if (Options::isOn(Option::MailToMessage) && size > limit * 1024LL &&
        !Messages::ask(owner,
                       QString("添付するファイルの合計が '%1 KB ' 以上になっています。\n\n"
                               "メールの送信を続けますか？")
                           .arg(limit),
                       title))
        return;
    mail.send(owner);
}
