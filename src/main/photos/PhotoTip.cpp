/*
 * Shows a tip over the thumbnails once the pointer has rested on a photo. pointerMoved() hides the
 * tip and starts the wait, and open() then checks whether the photo is still there to be told
 * about. In the marked corner of a photo tellFindings() fills the tip with what the check found;
 * elsewhere tellPhoto() fills it with the lines chosen in the options and the meaning of the
 * photo's marks. Both write into the same widgets, so each has to set the visibility of all of
 * them.
 */
#include "PhotoTip.h"

#include "Dates.h"
#include "Failure.h"
#include "JobSession.h"
#include "Options.h"
#include "PhotoColumns.h"
#include "PhotoFindings.h"
#include "PhotoMarks.h"
#include "PhotoPane.h"
#include "ThumbnailGrid.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QLabel>
#include <QToolTip>

#include <algorithm>

static constexpr int RestingTime = 800; // milliseconds

PhotoTip::PhotoTip(JobSession& session, PhotoPane& pane)
    : QFrame(pane.thumbnails()->viewport()),
      m_session(session),
      m_pane(pane),
      lblThumbnailTips(new QLabel),
      m_rest([this] { open(); }, RestingTime) {
    setObjectName("pnlThumbnailTips");
    setFrameStyle(QFrame::Box | QFrame::Plain);
    setPalette(QToolTip::palette());
    setAutoFillBackground(true);
    // The tip may come to lie under the pointer; the thumbnails below still have to get its moves.
    setAttribute(Qt::WA_TransparentForMouseEvents);
    lblThumbnailTips->setTextFormat(Qt::PlainText);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(4, 4, 4, 4);
    layout->setSpacing(2);
    layout->addWidget(lblThumbnailTips);
    // One line for each mark, in the order of their numbers; tellPhoto() picks the lines by this
    // order.
    for (int mark = PhotoMarks::Representative; mark <= PhotoMarks::HasFinding; ++mark) {
        auto* line = new QWidget;
        auto* parts = new QHBoxLayout(line);
        parts->setContentsMargins({});
        auto* picture = new QLabel;
        picture->setPixmap(PhotoMarks::picture(PhotoMarks::Mark(mark)));
        parts->addWidget(picture);
        parts->addWidget(new QLabel("： " + PhotoMarks::meaning(PhotoMarks::Mark(mark))), 1);
        layout->addWidget(line);
        pnlCheckTips << line;
    }
    hide();

    connect(pane.thumbnails(), &ThumbnailGrid::hovered, this, &PhotoTip::pointerMoved);
    // Another photo may be under the pointer after scrolling, so the tip goes and the wait is
    // called off.
    connect(pane.thumbnails(), &ThumbnailGrid::scrolled, this, [this] { pointerMoved(-1, {}); });
}

void PhotoTip::pointerMoved(int index, const QPoint& position) {
    // A report without a movement would otherwise hide a tip that is being read.
    if (index >= 0 && position == m_position) return;
    hide();
    m_index = index;
    m_position = position;
    if (index >= 0) {
        m_rest.request();
    } else {
        m_rest.cancel();
    }
}

// Another window beside this one tells more.
static bool isAlone(const QWidget* window) {
    return std::ranges::none_of(QApplication::topLevelWidgets(),
                                [=](const QWidget* other) { return other != window && other->isVisible(); });
}

void PhotoTip::open() {
    // The list may have changed during the wait: an index that is no longer in it gives 0, as does
    // -1.
    const int photo = m_pane.photos().value(m_index);
    if (photo == 0 || m_session.isBusy() || !isAlone(window())) return;
    const QRect cell = m_pane.thumbnails()->itemRect(m_index);
    // The cells may have moved too, so the pointer must still be in this one.
    if (!cell.contains(m_position)) return;
    if (!tellFindings(photo, m_position - cell.topLeft(), cell.size()) && !tellPhoto(photo)) return;
    place();
    show();
}

// In the top right corner of a photo of which the check found something.
bool PhotoTip::tellFindings(int photo, const QPoint& inCell, const QSize& cell) {
    constexpr int corner = 20;
    // In a cell 112 wide this leaves x from 93 on and y up to 19.
    if (inCell.x() <= cell.width() - corner || inCell.y() >= corner) return false;
    if (!m_pane.hasFindings(photo)) return false;
    QString text =
        "【データチェック エラー】\n" + PhotoFindings::text(m_pane.findings(), photo, 100).remove(u'\r');
    // The advice to check again comes with the first ten tips of this kind and is then left out.
    if (++m_findingsTold <= 10) text += "\n\n※チェック内容を更新する場合は、再度データチェックしてください。";
    lblThumbnailTips->setText(text);
    lblThumbnailTips->show();
    for (QWidget* line : std::as_const(pnlCheckTips))
        line->hide();
    return true;
}

bool PhotoTip::tellPhoto(int photo) {
    // One that can't be read shows nothing: whoever works with it is told.
    const PicInfo3 record =
        attemptOr(PicInfo3(), [&] { return mdlLXDBPicInfoData::GetPicInfo(m_session.database(), photo); });
    if (record.picid == 0) return false;
    QStringList lines;
    for (int line = int(Option::TooltipInfo1); line <= int(Option::TooltipInfo10); ++line) {
        QString text = lineOf(Options::value(Option(line)), record);
        if (!text.isEmpty()) lines << text.remove(u'\r');
    }
    lblThumbnailTips->setText(lines.join(u'\n'));
    // Without lines the label would leave an empty strip above the marks.
    lblThumbnailTips->setVisible(!lines.isEmpty());

    const bool withMarks = Options::isOn(Option::TooltipInfoMark);
    const PicFile* file = m_pane.file(photo);
    // In the order in which the constructor made the lines. The photo may be missing from the
    // pane's list, hence the test of file.
    const bool marks[] = {record.KeyFlags == u"1", record.PresentFlags == u"1", !record.DraFiles.isEmpty(),
                          file && file->TmkLinkData, m_pane.hasFindings(photo)};
    for (int mark = 0; mark < pnlCheckTips.size(); ++mark)
        pnlCheckTips[mark]->setVisible(withMarks && marks[mark]);
    // False if there would be nothing to see, so that no empty frame opens.
    return !lines.isEmpty() || (withMarks && std::ranges::count(marks, true) > 0);
}

static QString dateText(const QString& stored) {
    // Text of another length isn't a date in the stored form and is shown as it is.
    if (stored.size() != 8) return stored;
    return Dates::ofStored(stored).toString(Qt::ISODate);
}

QString PhotoTip::lineOf(int tag, const PicInfo3& photo) {
    const PhotoItemInfo* info = PhotoItems::ofCaptionTag(tag);
    const QString text = info ? PhotoColumns::textOf(photo, info->item) : QString();
    // Also returns for a tag without an item, so info can be used below.
    if (text.isEmpty()) return {};
    return info->captionText() + "： " + (info->item == PhotoItem::ShootDate ? dateText(text) : text);
}

// Below the pointer, above it where there is no room; never beside the list.
void PhotoTip::place() {
    const QSize room = parentWidget()->size();
    // Without wrapping the size hint tells the full width of the text, which decides whether it
    // has to be wrapped.
    lblThumbnailTips->setWordWrap(false);
    if (lblThumbnailTips->sizeHint().width() > room.width() * 2 / 3) {
        lblThumbnailTips->setWordWrap(true);
        lblThumbnailTips->setFixedWidth(room.width() * 2 / 3);
    } else {
        // Undoes the fixed width that a longer text before may have left.
        lblThumbnailTips->setMinimumWidth(0);
        lblThumbnailTips->setMaximumWidth(QWIDGETSIZE_MAX);
    }
    // The height is used below, so the size has to be settled first.
    adjustSize();
    constexpr int pointerHeight = 24;
    const int below = m_position.y() + pointerHeight, above = m_position.y() - height() - 4;
    const int left = std::min(m_position.x() - width() / 2, room.width() - width() - 4);
    // With the pointer at 300, a tip 80 high and a room of 400, below would be 324 and end at 404,
    // so the tip goes to 216. If it doesn't fit above either, it stays below. A tip too wide for
    // its place starts at the left edge.
    move(std::max(0, left), below + height() > room.height() && above >= 0 ? above : below);
    raise();
}
