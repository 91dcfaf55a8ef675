/*
 * Keeps a tree of keyed nodes on QTreeWidget and turns what the user does with them into signals
 * that carry nodes. m_nodes finds a node by its key; add(), setKey() and the node's destructor
 * keep it in step, so a node may simply be deleted. The delegate paints from state held by the
 * tree: tags, row height and the mark of a drag. A newly chosen node is told either by itemClicked
 * or by tellOfOther() after a key or mouse event, and m_seen keeps the two from telling it twice.
 * Drags ask dropAction at each move and once more at the drop.
 */
#include "TreeView.h"

#include "Failure.h"
#include "WindowStyle.h"

#include <QContextMenuEvent>
#include <QDragMoveEvent>
#include <QHeaderView>
#include <QLineEdit>
#include <QPainter>
#include <QSignalBlocker>
#include <QStyledItemDelegate>

constexpr int TagGap = 3; // pixels between a text and its tag

// Paints the text as the style does, the tag behind it, and lets the tree refuse a changed text.
class TreeNodeDelegate : public QStyledItemDelegate {
public:
    explicit TreeNodeDelegate(TreeView* tree) : QStyledItemDelegate(tree), m_tree(tree) {}

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override {
        // The text gets a rectangle just as wide as itself, so that the selection ends with it and
        // the tag stands outside. With a text 80 wide that begins at 20, right() is 99 and the tag
        // starts at 102.
        const TreeNode* item = node(index);
        QStyleOptionViewItem text = option;
        if (!m_tree->hasFocus()) text.state &= ~QStyle::State_Active; // grey, as in lists and grids
        // After the line for the focus: the target of a drag must look active although the tree
        // rarely has the focus then.
        if (item == m_tree->m_dropMark) text.state |= QStyle::State_Selected | QStyle::State_Active;
        // The base class's size hint is called by name, since the one below already contains the
        // tag.
        text.rect.setWidth(
            std::min(option.rect.width(), QStyledItemDelegate::sizeHint(option, index).width()));
        QStyledItemDelegate::paint(painter, text, index);
        if (item->tag().isEmpty()) return;
        QRect area = option.rect;
        area.setLeft(text.rect.right() + TagGap);
        area.setRight(m_tree->viewport()->width());
        m_tree->paintTag(painter, area, item);
    }

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override {
        QSize size = QStyledItemDelegate::sizeHint(option, index);
        const TreeNode* item = node(index);
        // tagWidth() has a gap of its own at the end: a text of 80 and a tag text of 30 make 80 +
        // 3 + 33 = 116. Without this the column would be too narrow and the tag cut off.
        if (!item->tag().isEmpty()) size.rwidth() += TagGap + m_tree->tagWidth(item);
        if (m_tree->m_rowHeight > 0) size.setHeight(m_tree->m_rowHeight);
        return size;
    }

    bool editorEvent(QEvent* event, QAbstractItemModel* model, const QStyleOptionViewItem& option,
                     const QModelIndex& index) override {
        const bool toggled = QStyledItemDelegate::editorEvent(event, model, option, index);
        if (toggled) emit m_tree->nodeCheck(node(index));
        return toggled;
    }

    // An unchanged text returns before acceptLabel is asked, so leaving the editor without a
    // change has no effect. A refusal leaves the old text in the model; without an acceptLabel
    // each changed text is taken.
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override {
        const QString text = qobject_cast<QLineEdit*>(editor)->text().trimmed();
        if (text == index.data().toString()) return;
        if (m_tree->acceptLabel && !m_tree->acceptLabel(node(index), text)) return;
        model->setData(index, text);
    }

protected:
    // The base class calls this for painting, so the second picture appears without a change to
    // the item's data. It goes by the current item, and comes after the base call, which fills in
    // the ordinary icon.
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        const TreeNode* item = node(index);
        if (item == m_tree->currentItem() && !item->selectedIcon().isNull())
            option->icon = item->selectedIcon();
    }

private:
    // The cast holds because add() puts in nothing but TreeNodes; a plain QTreeWidgetItem in this
    // tree would break it.
    TreeNode* node(const QModelIndex& index) const {
        return static_cast<TreeNode*>(m_tree->itemFromIndex(index));
    }

    TreeView* m_tree;
};

// The selection covers the node, not the lines and arrows before it.
class TreeNodeStyle : public WindowStyle {
public:
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* data) const override {
        if (hint == SH_ItemView_ShowDecorationSelected) return 0;
        return WindowStyle::styleHint(hint, option, widget, data);
    }
};

TreeNode::TreeNode(TreeView* tree, const QString& key, const QString& text) : m_tree(tree), m_key(key) {
    setText(text);
}

// Nodes below this one are deleted by the base class and pass through here too. The tree's members
// must still exist by then, which is why ~TreeView() clears the tree itself. The mark is dropped
// without a dropMarkChanged.
TreeNode::~TreeNode() {
    if (!m_key.isEmpty()) m_tree->m_nodes.remove(m_key);
    if (m_tree->m_dropMark == this) m_tree->m_dropMark = nullptr;
}

// The tag is no item data, so the view has to be told by hand to paint the node again.
void TreeNode::setTag(const QString& tag) {
    if (m_tag == tag) return;
    m_tag = tag;
    emitDataChanged();
}

// The second picture goes in first: it is setIcon() that tells the view, and by then both are in
// place.
void TreeNode::setIcons(const QIcon& icon, const QIcon& selected) {
    m_selectedIcon = selected;
    setIcon(0, icon);
}

void TreeNode::setBold(bool bold) {
    QFont changed = font(0);
    changed.setBold(bold);
    setFont(0, changed);
}

void TreeNode::setColor(const QColor& color) {
    setForeground(0, color);
}

// Past either end the result is null: for the first child and an offset of -1, childNode(-1) finds
// nothing. Roots have no parent item and are counted by the tree instead.
TreeNode* TreeNode::sibling(int offset) const {
    auto* self = const_cast<TreeNode*>(this);
    if (parent()) return parentNode()->childNode(parent()->indexOfChild(self) + offset);
    return m_tree->root(m_tree->indexOfTopLevelItem(self) + offset);
}

TreeView::TreeView(QWidget* parent) : QTreeWidget(parent) {
    setHeaderHidden(true);
    header()->setStretchLastSection(false);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    setUniformRowHeights(true);
    // The user's clicks and keys open no editor; that is left to startLabelEdit().
    setEditTriggers(NoEditTriggers);
    setExpandsOnDoubleClick(true);
    setAcceptDrops(true);
    setItemDelegate(new TreeNodeDelegate(this));
    auto* ownStyle = new TreeNodeStyle;
    // setStyle() doesn't take ownership, so the tree becomes the parent and deletes the style with
    // itself.
    ownStyle->setParent(this);
    setStyle(ownStyle);

    const auto tell = [this](auto signal) {
        return [this, signal](QTreeWidgetItem* item) { emit(this->*signal)(static_cast<TreeNode*>(item)); };
    };
    connect(this, &QTreeWidget::itemClicked, this, [this](QTreeWidgetItem* item) {
        // Noted before the signal: tellOfOther() runs after the release and would otherwise tell
        // the same node again.
        m_seen = item;
        emit nodeClick(static_cast<TreeNode*>(item));
    });
    connect(this, &QTreeWidget::itemDoubleClicked, this, tell(&TreeView::nodeDoubleClick));
    connect(this, &QTreeWidget::itemExpanded, this, tell(&TreeView::nodeExpanded));
    connect(this, &QTreeWidget::itemCollapsed, this, tell(&TreeView::nodeCollapsed));
}

TreeView::~TreeView() {
    blockSignals(true); // the window around it may be half gone
    clear();            // nodes take themselves off m_nodes
}

// The mark goes first, so that dropMarkChanged is emitted while the node still exists.
void TreeView::clear() {
    setDropMark(nullptr);
    QTreeWidget::clear();
}

TreeNode* TreeView::add(TreeNode* relative, Relation relation, const QString& key, const QString& text,
                        const QIcon& icon, const QIcon& selectedIcon) {
    // Checked before the node is made, so a failure leaves the tree as it was. An empty key is
    // never entered in m_nodes and so never counts as a duplicate.
    if (m_nodes.contains(key)) throw Failure(Failure::DuplicateKey);
    auto* node = new TreeNode(this, key, text);
    if (!key.isEmpty()) m_nodes.insert(key, node);
    node->setIcons(icon, selectedIcon);
    if (m_checkBoxes) node->setCheckState(0, Qt::Unchecked);
    insert(node, relative, relation);
    return node;
}

// First and Last mean the ends of the row in which the relative stands. With B as the relative
// among A, B, C: First gives 0, Previous 1, Next 2, Last 3. Without a relative the row is that of
// the roots, where First is the front and the others the end.
void TreeView::insert(TreeNode* node, TreeNode* relative, Relation relation) {
    if (relative && relation == Child) return relative->addChild(node);
    QTreeWidgetItem* parent = relative ? relative->parent() : nullptr;
    if (!parent) parent = invisibleRootItem();
    int place = parent->childCount();
    if (relation == First) place = 0;
    if (relative && relation == Next) place = parent->indexOfChild(relative) + 1;
    if (relative && relation == Previous) place = parent->indexOfChild(relative);
    parent->insertChild(place, node);
}

void TreeView::move(TreeNode* node, TreeNode* relative, Relation relation) {
    for (const TreeNode* above = relative; above; above = above->parentNode()) {
        if (above == node) return; // not below itself
    }
    // The view forgets what was expanded once nodes are taken out, so all open nodes of the branch
    // are collected beforehand.
    QList<QTreeWidgetItem*> expanded;
    QList<QTreeWidgetItem*> open{node};
    while (!open.isEmpty()) {
        QTreeWidgetItem* item = open.takeLast();
        if (item->isExpanded()) expanded << item;
        for (int i = 0; i < item->childCount(); ++i)
            open << item->child(i);
    }
    const bool wasSelected = selectedNode() == node;
    // Only the tree's own signals are held back, so the move doesn't look like the user's
    // expanding or choosing; the model still informs the view.
    const QSignalBlocker quiet(this);
    QTreeWidgetItem* parent = node->parent() ? node->parent() : invisibleRootItem();
    // Taken out before the new place is counted: moving A behind C in A, B, C finds C at 1 by
    // then, inserts at 2 and gives B, C, A.
    parent->removeChild(node);
    insert(node, relative, relation);
    for (QTreeWidgetItem* item : std::as_const(expanded))
        item->setExpanded(true);
    if (wasSelected) select(node);
}

// A key in use throws before anything has changed. An empty key takes the node off m_nodes and
// leaves it in the tree.
void TreeView::setKey(TreeNode* node, const QString& key) {
    if (node->m_key == key) return;
    if (m_nodes.contains(key)) throw Failure(Failure::DuplicateKey);
    m_nodes.remove(node->m_key);
    node->m_key = key;
    if (!key.isEmpty()) m_nodes.insert(key, node);
}

TreeNode* TreeView::nodeAt(const QPoint& viewportPosition) const {
    return static_cast<TreeNode*>(itemAt(viewportPosition));
}

void TreeView::select(TreeNode* node) {
    setCurrentItem(node);
    if (node) scrollToItem(node);
}

// A height that was set wins, then that of the first root; an empty tree gives an estimate, such
// as 16 + 4 = 20 for a font 16 high.
int TreeView::rowHeight() const {
    if (m_rowHeight > 0) return m_rowHeight;
    return topLevelItemCount() ? QTreeView::rowHeight(indexFromItem(topLevelItem(0)))
                               : fontMetrics().height() + 4;
}

// Zero goes back to the height of the style. The new layout is needed because the view keeps the
// heights it has measured.
void TreeView::setRowHeight(int pixels) {
    m_rowHeight = pixels;
    scheduleDelayedItemsLayout();
}

// An empty value takes the box away, whereas Unchecked shows an empty one. Turning boxes on also
// clears those already ticked; nodes added later get theirs in add().
void TreeView::setCheckBoxes(bool shown) {
    m_checkBoxes = shown;
    for (QTreeWidgetItemIterator node(this); *node; ++node)
        (*node)->setData(0, Qt::CheckStateRole, shown ? QVariant(Qt::Unchecked) : QVariant());
}

void TreeView::startLabelEdit(TreeNode* node) {
    if (!node) return;
    // First: a field that is left may have a message to show, which would close the editor while it opens.
    const QPersistentModelIndex place = indexFromItem(node);
    setFocus();
    // Moving the focus can run other code: the node may be deleted, which the persistent index
    // notices, or the focus may have gone elsewhere.
    if (!place.isValid() || window()->focusWidget() != this) return;
    // The flag is needed only to open the editor; taken away again below, it leaves the open
    // editor working.
    node->setFlags(node->flags() | Qt::ItemIsEditable);
    editItem(node);
    const QSignalBlocker quiet(model()); // the editor would read the text once more, and select it no longer
    node->setFlags(node->flags() & ~Qt::ItemIsEditable);
}

// Called at each move of a drag, so the same node again must cost nothing. The new mark is stored
// before the signal, and handlers already find it in dropMark().
void TreeView::setDropMark(TreeNode* node) {
    if (m_dropMark == node) return;
    m_dropMark = node;
    viewport()->update();
    emit dropMarkChanged(node);
}

void TreeView::paintTag(QPainter* painter, const QRect& area, const TreeNode* node) const {
    painter->setPen(Qt::blue);
    // The tree's font, not the node's: a bold node keeps a plain tag, and tagWidth() measures with
    // this same font.
    painter->setFont(font());
    painter->drawText(area, Qt::AlignVCenter | Qt::TextSingleLine, u'(' + node->tag() + u')');
}

// Must measure just what paintTag() draws; a class that overrides one of them needs to override
// the other as well.
int TreeView::tagWidth(const TreeNode* node) const {
    return fontMetrics().horizontalAdvance(u'(' + node->tag() + u')') + TagGap;
}

// A click beside the nodes, or with Ctrl, leaves the current one marked: commands still go to it.
QItemSelectionModel::SelectionFlags TreeView::selectionCommand(const QModelIndex& index,
                                                               const QEvent*) const {
    return index.isValid() ? QItemSelectionModel::ClearAndSelect : QItemSelectionModel::NoUpdate;
}

// Rows far from the visible ones have no say in the width of the column: they get all the room there is.
void TreeView::resizeEvent(QResizeEvent* event) {
    header()->setMinimumSectionSize(viewport()->width());
    QTreeWidget::resizeEvent(event);
}

// The pointer in m_seen is only compared, never followed, since its node may have been deleted.
void TreeView::tellOfOther() {
    TreeNode* node = selectedNode();
    if (node && std::exchange(m_seen, node) != node) emit nodeClick(node);
}

// With Down from A to B, m_seen is A and B is told; a key that leaves the selection where it was
// tells nothing.
void TreeView::keyPressEvent(QKeyEvent* event) {
    m_seen = selectedNode();
    QTreeWidget::keyPressEvent(event);
    tellOfOther();
}

void TreeView::mousePressEvent(QMouseEvent* event) {
    m_seen = selectedNode();
    QTreeWidget::mousePressEvent(event);
    // The right button selects too, but makes no click of the base class.
    if (event->button() == Qt::RightButton) tellOfOther();
}

// Nor does a button that was pressed on one node and let go on the next, which is selected by then.
void TreeView::mouseReleaseEvent(QMouseEvent* event) {
    QTreeWidget::mouseReleaseEvent(event);
    tellOfOther();
}

// With the menu key the pointer may be anywhere, so the menu opens below the selected node. With
// the mouse, a place beside the nodes opens none.
void TreeView::contextMenuEvent(QContextMenuEvent* event) {
    const bool byKey = event->reason() == QContextMenuEvent::Keyboard;
    TreeNode* node = byKey ? selectedNode() : nodeAt(event->pos());
    if (!node) return;
    if (byKey) return emit menuRequested(node, viewport()->mapToGlobal(visualItemRect(node).bottomLeft()));
    emit menuRequested(node, event->globalPos());
}

// The answer for the first node is overwritten here, so this must come after dragMoveEvent().
void TreeView::dragEnterEvent(QDragEnterEvent* event) {
    dragMoveEvent(event);
    event->setAccepted(dropAction != nullptr); // a refusal here would end the drag for the other nodes
}

void TreeView::dragMoveEvent(QDragMoveEvent* event) {
    const QPoint position = event->position().toPoint();
    const int margin = autoScrollMargin();
    // The base class's handler isn't called, so scrolling near the edge is started here. With a
    // margin of 16 in a view 200 wide, x from 16 to 183 is the quiet middle.
    if (!viewport()->rect().adjusted(margin, margin, -margin, -margin).contains(position)) startAutoScroll();
    TreeNode* node = nodeAt(position);
    const Qt::DropAction action = node && dropAction ? dropAction(event->mimeData(), node) : Qt::IgnoreAction;
    setDropMark(action == Qt::IgnoreAction ? nullptr : node);
    event->setDropAction(action);
    event->setAccepted(action != Qt::IgnoreAction);
}

void TreeView::dragLeaveEvent(QDragLeaveEvent*) {
    stopAutoScroll();
    setDropMark(nullptr);
}

void TreeView::dropEvent(QDropEvent* event) {
    stopAutoScroll();
    TreeNode* node = nodeAt(event->position().toPoint());
    // Asked afresh for the node under the pointer; the mark from the last move isn't relied on.
    const Qt::DropAction action = node && dropAction ? dropAction(event->mimeData(), node) : Qt::IgnoreAction;
    event->setDropAction(action);
    event->setAccepted(action != Qt::IgnoreAction);
    setDropMark(nullptr); // a question may come
    if (event->isAccepted()) emit dropped(event->mimeData(), node);
}
