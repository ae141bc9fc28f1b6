/*
 * Shows the edit and delete buttons of one folder. Renaming is only announced through `onRename`,
 * and the parent reports its progress back as `renaming`. Deletion runs here: it asks for
 * confirmation, calls the service, and then tells the parent and the user. Each action blocks the
 * other while it runs.
 */
import { useTranslation } from '#i18n/texts.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { knowledgeFoldersApi } from '../api.ts';
import type { KnowledgeFolderRecord } from '../calls.ts';

interface FolderActionsProps {
  folder: KnowledgeFolderRecord;
  /** Whether a new name is being saved. Meanwhile, the folder can't be renamed again or deleted. */
  renaming: boolean;
  confirm: Confirm;
  onRename: () => void;
  onDeleted: () => void;
}

/** The buttons that rename and delete a folder. */
export function FolderActions({
  folder: { id },
  renaming,
  confirm,
  onRename,
  onDeleted,
}: FolderActionsProps) {
  const { t } = useTranslation();
  const show = useToast();
  const { saving, save } = useSaving();

  // The confirmation comes before `save`, so the buttons don't count as saving while the question
  // is open.
  async function remove(): Promise<void> {
    const isConfirmed = await confirm({
      title: t('knowledge.remove'),
      description: t('knowledge.removeConfirm'),
      confirmLabel: t('common.delete'),
      danger: true,
    });
    if (!isConfirmed) return;
    await save(async () => {
      // A folder that is already gone counts as deleted, so the parent is still told and the
      // success message still appears. Any other failure skips both and leaves the message to
      // `save`.
      await knowledgeFoldersApi.deleteKnowledgeFolder(id).catch(ignoreNotFound);
      onDeleted();
      show(t('knowledge.folderDeleted'), 'success');
    }, t('knowledge.deleteFailed'));
  }

  return (
    <>
      <EditIconButton
        className="vl-reach pointer-coarse:mr-3"
        label={t('knowledge.rename')}
        disabled={saving}
        loading={renaming}
        onClick={onRename}
      />
      <DeleteIconButton
        className="vl-reach"
        label={t('knowledge.remove')}
        disabled={saving || renaming}
        onClick={() => void remove()}
      />
    </>
  );
}
