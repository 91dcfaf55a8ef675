/*
 * Builds the pages of a wizard that reads a medium and runs the reading itself. Data goes from the
 * MediumBox on the source page to an ImportUnit made anew for each run, whose findings become the
 * text of the outcome. The derived wizard gives the reading as a callback, which gets the unit and
 * prompts that ask before a cancel counts. addSource must come before addReading is used, since
 * confirming and running both go through m_source.
 */
#include "ReadWizard.h"

#include "ImportUnit.h"
#include "MediaWindows.h"
#include "MediumBox.h"
#include "Messages.h"

#include <QLabel>
#include <QVBoxLayout>

namespace {

// Before the user gives up he is asked whether he means it.
class Prompts : public MediaWindows {
public:
    explicit Prompts(WizardFrame& wizard)
        : MediaWindows(&wizard, Work::Import, "写真ファイルの"), m_wizard(wizard) {}

    // A cancel that the user takes back puts the same disc question again, so the caller gets
    // Cancelled only once it is confirmed.
    Disc insertDisc(int number, QString& folder) override {
        for (;;) {
            const Disc answer = MediaWindows::insertDisc(number, folder);
            if (answer != Disc::Cancelled || m_wizard.askCancel()) return answer;
        }
    }

    // A cancel taken back becomes Retry: the caller goes on with the file instead of being told to
    // stop.
    Missing missingFile(const QString& message) override {
        const Missing answer = MediaWindows::missingFile(message);
        return answer == Missing::Cancelled && !m_wizard.askCancel() ? Missing::Retry : answer;
    }

private:
    WizardFrame& m_wizard;
};

} // namespace

void ReadWizard::addIntroduction(const QString& title, const QString& text) {
    addPage(
        {.key = "introduction", .title = title, .content = paragraph(text + "\n\n" + toGoOn), .look = Outer});
}

void ReadWizard::addSource(const Page& page, MediumBox* source, const std::function<bool()>& leaving) {
    m_source = source;
    const auto update = [this] { setNextEnabled(!m_source->path().isEmpty()); };
    // The path can change while another page is shown; the button then belongs to that page and
    // must be left alone.
    connect(m_source, &MediumBox::pathChanged, this, [this, update] {
        if (m_source->isVisible()) update();
    });
    Page whole = page;
    whole.content = m_source;
    whole.entered = [this, update] {
        update();
        if (m_source->path().isEmpty()) m_source->takeFocus();
    };
    // canRead comes first, so leaving can rely on a medium that has just been read, such as its
    // name of the works.
    whole.leaving = [this, leaving] { return canRead() && (!leaving || leaving()); };
    addPage(whole);
}

// read has already told the user why it failed; only a fault found by ImportUnit is told here.
bool ReadWizard::canRead() const {
    if (!m_source->read()) return false;
    const QString fault = ImportUnit::faultOf(m_source->medium());
    if (!fault.isEmpty()) Messages::warn(m_source->window(), fault, windowTitle());
    return fault.isEmpty();
}

void ReadWizard::addReading(const Texts& texts, const std::function<QString()>& summary,
                            const std::function<bool(ImportUnit&, MediaPrompts&)>& read) {
    // The medium is read once more on leaving, since the disc may have been changed after the
    // source page.
    addConfirmPage({.key = "confirm",
                    .title = texts.confirmTitle,
                    .subtitle = texts.confirmSubtitle,
                    .leaving = [this] { return canRead(); }},
                   summary);
    addRunPage({.key = "progress", .title = texts.runTitle, .subtitle = texts.runSubtitle}, texts.runHint,
               [=, this] { return run(texts, read); });
}

WizardFrame::Outcome ReadWizard::run(const Texts& texts,
                                     const std::function<bool(ImportUnit&, MediaPrompts&)>& read) {
    ImportUnit unit(m_source->medium());
    Prompts prompts(*this);
    const bool isRead = read(unit, prompts);
    QStringList lines;
    for (const auto& finding : unit.ErrorLogs())
        lines << finding->ErrMessage;
    // Not read and no findings counts as the user's cancel; with findings it is told as a failure.
    if (!isRead && lines.isEmpty()) return {false, texts.cancelled};
    const bool succeeded = lines.isEmpty();
    // Put in front from the bottom up. With 3 photos read and two findings the text is: the faulty
    // line, the count of 3, an empty line, the two findings.
    if (!succeeded) lines.prepend(QString());
    if (!succeeded && isRead) lines.prepend(QString("読み込んだ写真は %1 枚です。").arg(unit.photos()));
    lines.prepend(succeeded ? texts.done : texts.faulty);
    if (isRead && !unit.hint().isEmpty()) lines << '\n' + unit.hint();
    return {succeeded, lines.join(u'\n')};
}

void ReadWizard::addFinish(const Page& page, const std::function<void()>& finished) {
    auto* end = new QWidget;
    auto* layout = new QVBoxLayout(end);
    layout->setContentsMargins({});
    if (page.content) layout->addWidget(page.content);
    layout->addWidget(new QLabel("ウィザードを閉じるには、[完了] をクリックしてください。"));
    Page whole = page;
    whole.content = end;
    addFinishPage(whole, finished);
}
