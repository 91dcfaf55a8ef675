// Lets the user choose a delivered medium, and shows what it is.
#pragma once

#include "StandardVersion.h"

#include <QWidget>

class QGridLayout;
class QGroupBox;
class QLabel;
class QLineEdit;

class MediumBox : public QWidget {
    Q_OBJECT

public:
    // The place is where the user begins to look as long as he has named none. The last text tells that there
    // is no medium.
    MediumBox(const QString& hint, const QString& pathCaption, const QString& usualPlace,
              const QString& noMedium = {});

    QString path() const; // as the user gave it
    void setPath(const QString& path);
    QString folder() const; // a file on the medium stands for its folder
    void takeFocus();
    // For whoever takes the data over, and doesn't judge how the disc was written.
    void setForImport() { m_isForImport = true; }

    // Reads what the medium is. False when there is none, which has been told.
    bool read();
    const StandardVersion& medium() const { return m_medium; }
    bool isEngagement() const { return m_medium.Codes.IndexC == 0 && m_medium.Codes.IndexD != 0; }
    QString standardName() const;
    QString summary() const;

signals:
    void pathChanged();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    // A line that tells about the medium.
    struct Row {
        QLabel* caption;
        QLabel* value;
    };

    void addRow(QGridLayout* layout, const QString& caption);
    bool detect();
    void choose();

    const QString m_usualPlace;
    const QString m_noMedium;
    bool m_isForImport = false;
    StandardVersion m_medium;
    QLineEdit* txtKoji;
    QGroupBox* fraInfo;
    QList<Row> m_rows;
};
