// What the wizards that read a delivered medium have in common: the user chooses it, it is read, and he
// learns what came of it.
#pragma once

#include "MediaPrompts.h"
#include "WizardFrame.h"

class ImportUnit;
class MediumBox;

class ReadWizard : public WizardFrame {
    Q_OBJECT

protected:
    struct Texts {
        QString confirmTitle, confirmSubtitle;
        QString runTitle, runSubtitle, runHint;
        QString done, faulty, cancelled; // of the last page
    };

    ReadWizard(const QString& caption, QWidget* owner) : WizardFrame(caption, owner) {}

    void addIntroduction(const QString& title, const QString& text);
    // The page can be left with a medium that can be read, when the wizard agrees.
    void addSource(const Page& page, MediumBox* source, const std::function<bool()>& leaving = {});
    // The pages behind the choices. The content stands below the outcome; read is told whom to ask.
    void addReading(const Texts& texts, const std::function<QString()>& summary,
                    const std::function<bool(ImportUnit&, MediaPrompts&)>& read);
    void addFinish(const Page& page, const std::function<void()>& finished = {});

    // Whether the chosen medium can be read; else the user is told.
    bool canRead() const;

    MediumBox* m_source = nullptr;

private:
    Outcome run(const Texts& texts, const std::function<bool(ImportUnit&, MediaPrompts&)>& read);
};
