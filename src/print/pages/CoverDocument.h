// The cover of a photo ledger: what the job's record says, on ruled lines within a frame.
#pragma once

#include "CPrintManageInfo.h"
#include "JobDocument.h"

class CoverDocument : public JobDocument {
public:
    explicit CoverDocument(ProjectDatabase& job) : JobDocument(job) { reload(); }

    void reload() override { m_info = CPrintManageInfo::read(m_job); }
    QList<int> follow() override {
        return changesIn([this] { return QList{m_info}; }).isEmpty() ? QList<int>() : QList{1};
    }

    int pageCount() const override { return 1; }
    QSizeF pageSize(int page) const override;
    void drawPage(PagePainter& painter, int page) override;
    SheetStyle sheetStyle() const override;
    QString title() const override { return QStringLiteral("表紙"); }
    QString progressText() const override { return QStringLiteral("工事写真帳の表紙を印刷しています･･･"); }

    // The same cover for a word processor, one RTF file with frame and lines as shapes.
    QByteArray toRtf() const;

private:
    struct Row {
        double rule; // mm from the paper's top
        QString label;
        QString value;
    };
    QList<Row> rows() const;

    CPrintManageInfo m_info;
};
