// Turns a picture and makes it brighter or darker.
#pragma once

#include <QDialog>
#include <QImage>

class QPushButton;
class QSlider;

class frmImageEdit : public QDialog {
    Q_OBJECT

public:
    // Shown by so many quarter turns; saved into another file.
    frmImageEdit(const QString& file, int quarterTurns, const QString& target, QWidget* owner = nullptr);

    // False when the file can't be read or saved; the user has been told.
    bool canEdit() const { return !m_picture.isNull(); }

    void accept() override; // saves

private:
    void save() const;
    void turn(int quarterTurns);
    void showPicture();
    bool isChanged() const;

    const QString m_file;
    const QString m_target;
    const int m_firstTurns;
    int m_turns;
    bool m_isScan;    // black and white: it can be turned, but can't become brighter
    QImage m_picture; // not turned, as large as a screen needs
    class PreviewBox* m_view;
    QSlider* sldBrightness;
    QPushButton* cmdReset;
    QPushButton* cmdSave;
};
