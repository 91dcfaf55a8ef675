// A tree whose nodes have keys. Behind the text of a node its tag is shown in blue: "工種 (12)".
#pragma once

#include <QHash>
#include <QIcon>
#include <QTreeWidget>

#include <functional>

class TreeView;

class TreeNode : public QTreeWidgetItem {
public:
    ~TreeNode() override;

    TreeView* tree() const { return m_tree; }
    const QString& key() const { return m_key; }
    using QTreeWidgetItem::setText;
    using QTreeWidgetItem::text;
    QString text() const { return text(0); }
    void setText(const QString& text) { setText(0, text); }
    const QString& tag() const { return m_tag; }
    void setTag(const QString& tag);
    // The second picture is shown while the node is selected; without one the first stays.
    void setIcons(const QIcon& icon, const QIcon& selected = {});
    const QIcon& selectedIcon() const { return m_selectedIcon; }
    void setBold(bool bold);
    void setColor(const QColor& color);

    TreeNode* parentNode() const { return static_cast<TreeNode*>(parent()); }
    TreeNode* firstChild() const { return childNode(0); }
    TreeNode* lastChild() const { return childNode(childCount() - 1); }
    TreeNode* childNode(int index) const { return static_cast<TreeNode*>(child(index)); }
    TreeNode* nextSibling() const { return sibling(1); }
    TreeNode* previousSibling() const { return sibling(-1); }

private:
    friend class TreeView;
    TreeNode(TreeView* tree, const QString& key, const QString& text);
    TreeNode* sibling(int offset) const;

    TreeView* m_tree;
    QString m_key;
    QString m_tag;
    QIcon m_selectedIcon;
};

class TreeView : public QTreeWidget {
    Q_OBJECT

public:
    // Where a node goes, seen from another one.
    enum Relation { First = 0, Last = 1, Next = 2, Previous = 3, Child = 4 };

    explicit TreeView(QWidget* parent = nullptr);
    ~TreeView() override;

    // Without a relative the node becomes the last root. A key that exists already is a
    // Failure::DuplicateKey; any number of nodes may have an empty one.
    TreeNode* add(TreeNode* relative, Relation relation, const QString& key, const QString& text,
                  const QIcon& icon = {}, const QIcon& selectedIcon = {});
    // Takes the node with all below it to another place; what was expanded stays so.
    void move(TreeNode* node, TreeNode* relative, Relation relation);
    void remove(TreeNode* node) { delete node; }
    void clear();
    void setKey(TreeNode* node, const QString& key);

    TreeNode* node(const QString& key) const { return m_nodes.value(key); }
    TreeNode* root(int index = 0) const { return static_cast<TreeNode*>(topLevelItem(index)); }
    TreeNode* nodeAt(const QPoint& viewportPosition) const;
    TreeNode* selectedNode() const { return static_cast<TreeNode*>(currentItem()); }
    // Selects without a nodeClick, and brings the node into view.
    void select(TreeNode* node);

    int rowHeight() const;
    void setRowHeight(int pixels);
    void setCheckBoxes(bool shown);
    bool isChecked(const TreeNode* node) const { return node->checkState(0) == Qt::Checked; }

    // Opens the editor on the node's text. acceptLabel sees what was entered, without
    // outer blanks, and may refuse it.
    void startLabelEdit(TreeNode* node);
    std::function<bool(TreeNode*, const QString& text)> acceptLabel;

    // What a drag over a node would do there; Qt::IgnoreAction refuses it. Without it nothing can be dropped.
    std::function<Qt::DropAction(const QMimeData*, TreeNode*)> dropAction;
    // The node that is marked as the target of a drag.
    TreeNode* dropMark() const { return m_dropMark; }
    void setDropMark(TreeNode* node);

signals:
    // The user chose the node. A left click tells it also of the selected one.
    void nodeClick(TreeNode* node);
    void nodeDoubleClick(TreeNode* node);
    void nodeCheck(TreeNode* node);
    void nodeExpanded(TreeNode* node);
    void nodeCollapsed(TreeNode* node);
    // Right button or menu key; the node is selected by then.
    void menuRequested(TreeNode* node, const QPoint& screenPosition);
    void dropped(const QMimeData* data, TreeNode* node);
    void dropMarkChanged(TreeNode* node);

protected:
    // What is painted behind the text of a node, and how wide it is.
    virtual void paintTag(QPainter* painter, const QRect& area, const TreeNode* node) const;
    virtual int tagWidth(const TreeNode* node) const;

    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex& index,
                                                         const QEvent* event = nullptr) const override;
    void resizeEvent(QResizeEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    friend class TreeNode;
    friend class TreeNodeDelegate;
    void insert(TreeNode* node, TreeNode* relative, Relation relation);
    void tellOfOther();

    QHash<QString, TreeNode*> m_nodes;
    TreeNode* m_dropMark = nullptr;
    const QTreeWidgetItem* m_seen = nullptr; // selected before the user's key or click; it may be gone
    int m_rowHeight = 0;
    bool m_checkBoxes = false;
};
