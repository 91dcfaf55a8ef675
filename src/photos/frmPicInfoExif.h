// The shooting data of a photo, in two groups that fold.
#pragma once

#include <QDialog>

class CommandBars;
class FlexGrid;

class frmPicInfoExif : public QDialog {
    Q_OBJECT

public:
    explicit frmPicInfoExif(QWidget* owner = nullptr);
    ~frmPicInfoExif() override; // keeps place, groups and heights

    // Empty texts where the file has no shooting data.
    void setPicFileName(const QString& path);

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    void fitRows(); // each as high as the user made it, or higher: long texts can be read whole
    void initGrid();
    void restoreLook();
    void saveLook() const;
    void run(const QString& command);

    FlexGrid* vfaPicInfo;
    CommandBars* atbRichEdit;
    QList<int> m_heights; // of the rows, by the user
};
