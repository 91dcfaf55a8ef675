/*
 * Plays the user of a modal wizard: a zero-interval timer polls for it, notes each new page and
 * the outcome, runs that page's step, then presses Enter, except on the progress page.
 */
#include "WizardUser.h"

#include <QApplication>
#include <QTest>

WizardUser::WizardUser() {
    connect(&m_hand, &QTimer::timeout, this, &WizardUser::act);
    m_hand.start(0);
}

void WizardUser::act() {
    auto* wizard = qobject_cast<WizardFrame*>(QApplication::activeModalWidget());
    if (!wizard || m_isBusy || (!pages.isEmpty() && pages.last() == wizard->currentPage())) return;
    m_isBusy = true;
    pages << wizard->currentPage();
    outcome = wizard->outcome();
    if (const auto step = onPage.find(pages.last()); step != onPage.end()) step->second(*wizard);
    if (pages.last() != u"progress") QTest::keyClick(wizard, Qt::Key_Return);
    m_isBusy = false;
}
