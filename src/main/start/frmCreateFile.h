// Makes a new job: its name, its folder and where that lies.
#pragma once

#include <QDialog>

class ProjectDatabase;
class QLabel;
class QLineEdit;

class frmCreateFile : public QDialog {
    Q_OBJECT

public:
    enum DialogType { Either, Works, Engagement };

    // The open job's settings rule which characters names may have.
    explicit frmCreateFile(const ProjectDatabase& openJob, QWidget* owner = nullptr);

    void SetDialogType(DialogType type);

    bool Create() const { return !m_fileName.isEmpty(); } // whether the job was made
    QString FileName() const { return m_fileName; }       // its database

    void accept() override;

private:
    void build();
    void followName();
    void showPlace();
    void convertName();
    void convertFolder();
    void browse();
    bool refuse(const QString& reason, QLineEdit* box);
    bool reserve(const QString& folder);
    void make(const QString& folder);

    const ProjectDatabase& m_openJob;
    DialogType m_type = Either;
    QString m_fileName;
    QString m_saveTo;
    QString m_followed; // the folder name as it follows from the job's name
    QLabel* lblCreate;
    QLabel* lblName;
    QLineEdit* txtName;
    QLineEdit* txtFolder;
    QLineEdit* txtSaveTo;
};
