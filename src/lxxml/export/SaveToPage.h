// The page of the export wizard on which the user says where the data goes, and what goes with it.
#pragma once

#include <QWidget>

#include <functional>

class QCheckBox;
class QLineEdit;
class SaveFolderBox;
struct ExportJob;

class SaveToPage : public QWidget {
    Q_OBJECT

public:
    SaveToPage();

    void offer(const ExportJob& job); // the options of its standards
    void showNeeded(const QString& size);
    void propose(); // unless the folder in the box will do

    void finishInput(); // the text takes the form that it is delivered in, and the user is told

    QString folder() const;
    bool exportPhoto04DTD() const;
    bool exportStyleSheet() const;
    bool exportViewer() const;
    QString mediaInfo() const;
    bool appendPicTitle() const; // of building works, as the next
    bool createAllFolder() const;
    void saveOptions() const;

signals:
    void folderChanged();
    void viewerChosen();

private:
    QWidget* option(QCheckBox* box, const std::function<void()>& explain);
    void explain(const QString& help);
    void explainViewer();

    SaveFolderBox* m_folder;
    QCheckBox* chkExpPhoto04DTD;
    QCheckBox* chkExportStyleSheet;
    QCheckBox* chkExportViewer;
    QCheckBox* chkAppendPicTitle;
    QCheckBox* chkCreateAllFolder;
    QLineEdit* txtMediaInfo;
    QWidget* m_photo04;
    QWidget* m_styleSheet;
    QWidget* m_mediaInfo;
    bool m_needsViewer = false; // by the job's standard
    int m_mediaInfoLimit = 0;   // in bytes
};
