// The findings of a check: those about the index file in one list, those about the photos in another. It
// shows them, leads to what they are about, and gives them out as text.
#pragma once

#include "ErrLogs.h"
#include "LXXMLC8.h"
#include "PicInfo3.h"

#include <QDialog>

class CommandBars;
class FlexGrid;
class QLabel;
class QStackedWidget;
class QTabBar;

class frmDataCheckReport : public QDialog {
    Q_OBJECT

public:
    using List = LXXMLC8::DataCheck::List;

    // The photos are known by their serial numbers. Findings of a medium can't be jumped to: the list tells
    // the place in the file instead.
    frmDataCheckReport(const std::shared_ptr<ErrLogs>& findings, const std::shared_ptr<PicInfo3s>& photos,
                       bool isMedium);
    ~frmDataCheckReport() override; // keeps its place and its columns

    int KojiErrorsCount() const { return int(m_index.size()); }
    int PicErrorsCount() const { return int(m_photos.size()); }
    void SetListType(List list);

    void reject() override; // every way of closing it

signals:
    void Jump(LXXMLC8::DataCheck::List list, int item);
    void ListHide();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    using Findings = QList<ErrLogs::Record>;

    void addIndexGrid();
    void addPhotoGrid();
    QWidget* addTools();
    QLayout* addTabs();
    QWidget* addStatus();
    FlexGrid* addGrid(const char* name, const Findings& findings, const char* heightSetting, int lines);
    void showPhotoColumns();
    void fillPhotoRow(int row);
    List list() const;
    FlexGrid* grid() const; // of the list that shows
    const ErrLog* current() const;
    void showCurrent();

    void run(const QString& command);
    void jump();
    QList<QStringList> rowsToSave() const;
    void save();
    void chooseColumns();

    Findings m_index;
    Findings m_photos;
    const std::shared_ptr<PicInfo3s> m_photoRecords;
    const bool m_isMedium;

    CommandBars* atbMain;
    QTabBar* tabFeature;
    QStackedWidget* m_grids;
    FlexGrid* vfaIndex;
    FlexGrid* vfaPhoto;
    QLabel* m_finding; // the current one, whole
    QLabel* m_place;
};
