// Reads a document by its table: what DocumentWalk writes, the other way round.
#pragma once

#include "DeliveredDocument.h"

#include <map>
#include <string_view>
#include <utility>

// What a medium tells of one record of the job, and of those that hang on it.
struct DocumentRecord {
    std::vector<std::pair<std::string_view, QString>> texts{};         // by their columns
    std::map<std::string_view, std::vector<DocumentRecord>> records{}; // by their tables

    bool has(std::string_view column) const;
    QString text(std::string_view column) const;
    void set(std::string_view column, const QString& text);
    bool isEmpty() const; // nothing is told
};

// What doesn't come as the medium tells it, by the names of the elements.
struct ReadingLosses {
    QStringList cutTexts{};  // longer than a job keeps
    QStringList noDates{};   // with their texts
    QStringList unknown{};   // that no standard has, each once
    QStringList textFiles{}; // of building works, in which nothing could be told apart
};

class DocumentReader {
public:
    // A job keeps some texts in another form than the medium has; the viewer shows them as they are.
    enum class Target { Job, Viewer };

    DocumentReader(DocumentKind kind, Target target) : m_kind(kind), m_target(target) {}

    // Adds what an element tells, or what all in it do, to the record that it is of.
    void read(const DeliveredElement& element, DocumentRecord& record);
    void readContent(const DeliveredElement& group, DocumentRecord& record);

    ReadingLosses takeLosses() { return std::exchange(m_losses, {}); } // since the last time

private:
    void leaveOut(const DeliveredElement& delivered);
    void readRecords(const DeliveredElement& delivered, DocumentRecord& record);
    void put(const DeliveredElement& delivered, DocumentRecord& record, const char* column);
    QString textOf(const DeliveredElement& delivered);
    QString date(const DeliveredElement& delivered);
    QString cut(const QString& text, const DocumentElement& element);

    const DocumentKind m_kind;
    const Target m_target;
    QString m_standardName;
    ReadingLosses m_losses;
};
