// Size and place of the picture below a label's objects.
#pragma once

#include <QDialog>

class LengthBox;
class QLineEdit;
struct LabelPage;

class frmPictureProperty : public QDialog {
    Q_OBJECT

public:
    frmPictureProperty(LabelPage& page, QWidget* owner);

    void accept() override;

private:
    void deletePicture();

    LabelPage& m_page;
    LengthBox* txtZoom;
    LengthBox* m_left;
    LengthBox* m_top;
};
