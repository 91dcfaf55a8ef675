// The options of a designer: how far each arrow key moves what is selected, and what the designer adds.
#pragma once

#include "DesignCanvas.h"

#include <QDialog>

#include <array>

class LengthBox;
class QTabWidget;

class frmOption : public QDialog {
    Q_OBJECT

public:
    // What the designer calls the page, the frame on it, an arrow key alone, with Shift, with Ctrl.
    using Captions = std::array<const char*, 5>;

    frmOption(const KeySteps& steps, const Captions& captions, QWidget* owner);

    void addPage(QWidget* page, const QString& caption);
    KeySteps keySteps() const;

private:
    std::array<LengthBox*, 3> txtCtrlMove;
    QTabWidget* tabOpt;
};
