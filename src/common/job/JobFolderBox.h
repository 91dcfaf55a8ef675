// Lets the user say which new folder becomes a job: its name, and the folder in which it is made.
#pragma once

#include <QWidget>

class QLineEdit;

class JobFolderBox : public QWidget {
    Q_OBJECT

public:
    JobFolderBox(); // among the user's other jobs

    QString name() const;
    void setName(const QString& text); // made into a good one
    QString folder() const;

    // Whether a job with files of that size can be made there; else the user has been told why not.
    bool check(qint64 size);

signals:
    void changed();

private:
    void clean();
    void showFolder();
    void browse();

    QString m_place;
    QLineEdit* txtFolder;
    QLineEdit* txtSaveTo;
};
