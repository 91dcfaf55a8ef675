// Asks where a copied folder goes, and whether with its photos.
#pragma once

#include <QDialog>

class QCheckBox;
class QLineEdit;
class QRadioButton;
class TreeNode;

class frmPasteStyleFolder : public QDialog {
    Q_OBJECT

public:
    frmPasteStyleFolder(QWidget* owner, TreeNode* addNode);

    bool Edit() const { return result() == Accepted; }
    bool AddToFolder() const; // beside the node, not below it
    bool PastePhoto() const;
    TreeNode* TargetNode() const; // the parent of what is pasted

private:
    void ShowTarget();

    TreeNode* m_addNode;
    QRadioButton* optBelow;
    QRadioButton* optBeside;
    QLineEdit* txtAddTo;
    QCheckBox* chkPastePhoto;
};
