// The texts that labels take from their job and about the disc, to be seen and changed. What the user changes
// is the labels' own from then on; the job's record stays as it is.
#pragma once

#include "InputHost.h"
#include "LabelData.h"
#include "basDataFileIO.h"

#include <QDialog>

#include <functional>

class QFormLayout;
class QLineEdit;
class QPushButton;
class QTabWidget;
class frmSelectOrder;

class frmKojiInfo : public QDialog, private InputHost {
    Q_OBJECT

public:
    frmKojiInfo(LabelData& data, int showType, basDataFileIO::OrdererCodes codes, QWidget* owner);

    void accept() override;

private:
    QWidget* jobPage();
    QWidget* partiesPage();
    QWidget* discPage();
    QWidget* reservePage();
    QLineEdit* addText(QFormLayout* rows, const char* name, const QString& caption, QString& text,
                       int limit = 255, QPushButton* button = nullptr);
    void addDate(QFormLayout* rows, const char* name, const QString& caption, LinkedText& date);
    void selectOrderer();

    // Of an engagement the second caption.
    QString caption(const char* works, const char* engagement) const;

    QString convert(const QString& text, int, int) override { return text; }
    QString masterPath(Master master) const override;
    bool usesAgricultureCodes() const override;

    LabelData& m_data;
    LabelData m_edited;
    int m_showType;
    basDataFileIO::OrdererCodes m_codes;
    QList<std::function<void()>> m_takers; // each takes what its control holds
    QTabWidget* tabMain;
    QLineEdit* txtOrderCode = nullptr;
    QLineEdit* txtOrderClasses[3] = {};
    QLineEdit* txtOrderLbl = nullptr;
    frmSelectOrder* m_orderers = nullptr;
};
