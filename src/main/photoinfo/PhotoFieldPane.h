// The rows of labelled fields that show a photo, or one of its drawings, and save what the user writes: field
// by field, when he leaves it or presses Enter. Order, height and choice of the rows are the user's.
#pragma once

#include "PhotoFields.h"
#include "mdlLX5RegView.h"

#include <QPointer>
#include <QWidget>

#include <optional>
#include <vector>

class JobSession;
class KanriPane;
class QLabel;

class PhotoFieldPane : public QWidget {
    Q_OBJECT

public:
    // The view is that of photos or that of drawings.
    PhotoFieldPane(JobSession& session, mdlLX5RegView::View view, QWidget* parent = nullptr);
    ~PhotoFieldPane() override;

    // 0: nothing, the fields are empty, and the pane itself keeps the focus for them. Save first: what isn't
    // saved is gone.
    void showPhoto(int photo, int drawing = 0);
    // False when something couldn't be saved; it is still in its field, and the user has been told why.
    bool saveAll();
    // The field that has the focus, as when the window is left.
    bool saveActive();

    // What was typed and isn't saved yet.
    QStringList unsavedTexts() const;

    void focusTitle();
    // The labels of number and file name lead to the window in which these are changed.
    void setCanRename(bool can);
    // The item in whose field the user is.
    std::optional<PhotoItem> activeItem();
    void arrangeRows(); // anew, by the settings of the view

    QSize sizeHint() const override; // no field is cut

    KanriPane* values = nullptr; // in the pane of photos

signals:
    void saved();
    void photoGone(); // others have deleted it, and what was typed can't be saved
    void renameWanted();
    void helpChanged(const QString& title, const QString& text);
    void editStateChanged(); // selection of a field

protected:
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    struct Row {
        const PhotoField* field;
        QLabel* label;
        QWidget* editor;
        int position = 0;   // in the view
        QString saved = {}; // of a date or a check box: as the job has it
    };

    void addRow(const PhotoField& field);
    QWidget* makeEditor(const PhotoField& field);
    void showState(Row& row, bool isRequired, bool canEdit);
    void fill(Row& row);
    int labelsWidth() const;
    void placeRows();
    void focusMoved(QWidget* from, QWidget* to);
    bool isTypedOn(const Row& row) const;
    Row* rowOf(const QWidget* widget);
    void showLink(const Row& row, bool isLink);
    Row* linkAt(const QPoint& point); // whose label leads somewhere
    void pickWord(Row& row);
    Row* rowAbove(const QPoint& gap); // whose height can be dragged there

    bool isEdited(const Row& row) const;
    bool save(Row& row);
    static QString valueOf(const Row& row); // of a date or a check box
    QString helpOf(const PhotoField& field) const;

    JobSession& m_session;
    mdlLX5RegView::View m_view;
    std::vector<Row> m_rows; // by id
    int m_photo = 0;
    int m_drawing = 0;
    bool m_filling = false;
    Row* m_dragged = nullptr;
    Row* m_clicked = nullptr; // its label
    bool m_canRename = false;
    QPointer<QWidget> m_picked; // the field that took a word from a list
    QPointer<QWidget> m_before; // where the user was then
};
