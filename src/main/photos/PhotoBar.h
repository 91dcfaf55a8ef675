// The tools below the photo list: what is often done with photos, and how large they are shown.
#pragma once

#include <QHash>
#include <QWidget>

class CommandBars;
class PhotoPane;
class QSlider;
class QToolButton;
struct MainState;

class PhotoBar : public QWidget {
    Q_OBJECT

public:
    PhotoBar(CommandBars& commands, PhotoPane& pane, QWidget* parent = nullptr);

    // After the commands were brought up to date.
    void update(const MainState& state);

signals:
    void closeClicked();

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    QToolButton* addCommand(const QString& id, const QString& tip = {});
    QWidget* makeSmallButtons();
    QWidget* makeSizePanel();
    void showViewMode();

    CommandBars& m_commands;
    PhotoPane& m_pane;
    QHash<QString, QToolButton*> m_buttons; // by command
    QWidget* m_large;
    int m_captionWidth = 0; // of a large button with its caption
    QSlider* sldViewSize;
    QToolButton* rbnViewSizeDetail;
    QToolButton* rbnViewShowExif;
};
