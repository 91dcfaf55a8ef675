// Shows one sheet as it will be printed, at any zoom; dragging moves it.
#pragma once

#include "PagePictures.h"

#include <QScrollArea>

#include <memory>

class PagedDocument;
struct PrintSetup;

class SheetView : public QScrollArea {
    Q_OBJECT

public:
    SheetView(PagedDocument& document, const PrintSetup& setup, QWidget* parent = nullptr);
    ~SheetView() override;

    void showSheet(int sheet, double zoom); // 1 is the natural size on this screen
    void reload();                          // document, paper or pictures have changed

signals:
    // What can't be printed as it should on the sheet that was drawn.
    void drawn(const QStringList& problems);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void paintSheet();

    PagedDocument& m_document;
    const PrintSetup& m_setup;
    std::unique_ptr<PagePictures> m_pictures;
    QWidget* picPreview;
    int m_sheet = 1;
    double m_zoom = 1;
    QPoint m_dragStart;
};
