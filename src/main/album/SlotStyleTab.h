// The looks of album slots as the user sets them: one tab for each kind of them.
#pragma once

#include "CLayouts2.h"

#include <QList>
#include <QWidget>

class QButtonGroup;
class QCheckBox;
class QComboBox;
class QLabel;
class QPushButton;

class SlotStyleTab : public QWidget {
    Q_OBJECT

public:
    explicit SlotStyleTab(Looks looks, QWidget* parent = nullptr);

    const Looks looks;
    // A number that no list has leaves its list as it was.
    void setStyles(const SlotStyles& styles);
    SlotStyles styles() const; // only the looks of this tab count

signals:
    void edited(); // by the user

private:
    struct List {
        QComboBox* box;
        int SlotStyles::*member;
    };
    struct Color {
        QPushButton* button;
        int SlotStyles::*member;
        int value;
    };
    struct Line {
        QComboBox* style;
        QComboBox* width;
        QPushButton* color;
    };

    void makeLines();
    void makeFrames();
    void makeFits();
    QComboBox* addList(const QString& name, int SlotStyles::*member);
    QPushButton* addColor(const QString& name, const QString& caption, int SlotStyles::*member);
    void addWidths(QComboBox* list);
    void showColors();
    void showStates();
    void showFit();

    QList<List> m_lists;
    QList<Color> m_colors;
    QList<Line> m_lines; // the ruled one, or the frames
    QCheckBox* chkRuledStyle = nullptr;
    QCheckBox* chkRowInterval = nullptr; // the lines follow the letters
    QComboBox* cboRowInterval = nullptr;
    QButtonGroup* optDispMode = nullptr;
    QLabel* lblDispModeInfo = nullptr;
};
