/*
 * Joins the folder list, the entries and the dialogs that change them. useKnowledgeList owns the
 * loaded data and the chosen folder, while this page holds which folder form is open and which
 * moment is being organized. A change goes to the service first, and then the list is patched or
 * reloaded. Requests can outlast the render that started them, so code after an await reads the
 * list and the form's opening through latestList and latestOpening, and checks isMounted where the
 * page may have closed.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment, MomentKnowledge } from '#models/moments/moment.ts';
import { updateMoment } from '#models/moments/momentChanges.ts';
import { appRoutes } from '#routing/paths.ts';
import { ignoreNotFound, isNotFoundError } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { useBusyIds } from '#ui/base/useBusyIds.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { useEdited } from '#ui/saving/useEdited.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { knowledgeFoldersApi } from '../api.ts';
import type { KnowledgeFolderRecord } from '../calls.ts';
import { KnowledgePlacement } from '../KnowledgePlacement.tsx';
import { FolderActions } from './FolderActions.tsx';
import { FolderEditor } from './FolderEditor.tsx';
import { KnowledgeContents } from './KnowledgeContents.tsx';
import { KnowledgeFolders } from './KnowledgeFolders.tsx';
import { useKnowledgeList } from './useKnowledgeList.ts';

export default function KnowledgePage() {
  const { t } = useTranslation();
  const show = useToast();
  const knowledge = useKnowledgeList();
  const { list, folder, folderId, chooseFolder } = knowledge;
  // An edited value of {} means a new folder, and { folder } means renaming that folder. No value
  // means that the form is closed.
  const folderForm = useEdited<{ folder?: KnowledgeFolderRecord }>();
  // By the time a change has been saved, the user may have opened another folder or form.
  const latestList = useLatest(list);
  // Compared after a creation with the opening seen at its start, to notice that another form has
  // been opened meanwhile.
  const latestOpening = useLatest(folderForm.opening);
  /** The folders whose new names are being saved. */
  const [renamingIds, whileRenaming] = useBusyIds<number>();
  // The moment in the placement dialog, or undefined while that dialog is closed.
  const [organized, organize] = useState<Moment>();
  const [confirm, dialog] = useConfirm();
  const report = useErrorToast();
  const isMounted = useIsMounted();

  /** Reports an item that another device has deleted, because a retry can't succeed. Rethrows all other failures. */
  function reportDeleted(failure: unknown): void {
    // The rethrown failure also leaves the calling function, so the steps that would close its
    // dialog don't run and the user can try again.
    if (!isNotFoundError(failure)) throw failure;
    report(failure);
  }

  /** Shows changed folders at once, and loads the entries again, because each contains the name of its folder. */
  function showFolders(step: (known: KnowledgeFolderRecord[]) => KnowledgeFolderRecord[]): void {
    // The service has saved the change by now, so a closed page has nothing left to update.
    if (!isMounted()) return;
    const { change, reload } = latestList.current;
    change((known) => ({ ...known, folders: step(known.folders) }));
    void reload();
  }

  async function renameFolder(folder: KnowledgeFolderRecord, name: string): Promise<void> {
    await knowledgeFoldersApi.renameKnowledgeFolder(folder.id, name);
    // The patch gives the folder buttons the new name before the reload ends. The other records
    // stay the same objects.
    showFolders((known) => known.map((each) => (each.id === folder.id ? { ...each, name } : each)));
    show(t('knowledge.folderRenamed'), 'success');
  }

  async function createFolder(name: string): Promise<void> {
    // Must be read before the request, because the check below compares it with the address after
    // the answer.
    const address = window.location.href;
    const { id } = await knowledgeFoldersApi.createKnowledgeFolder(name);
    show(t('knowledge.folderCreated'), 'success');
    if (!isMounted()) return;
    // Don't open the new folder if the user has opened another folder, a search or the next form since.
    const isWaiting =
      window.location.href === address && latestOpening.current === folderForm.opening;
    // Opening the folder changes the filter, and the load for a new filter also fetches the
    // folders, so this branch needs no reload. Without the reload in the other branch, the new
    // folder would be missing from the list.
    if (isWaiting) chooseFolder(id);
    else void latestList.current.reload();
  }

  // The form must be open, as edited is read without a check. An unchanged name sends no request
  // and just closes the form. A failed creation skips the closing line, and so does a failed
  // rename unless the folder is gone.
  async function saveFolder(name: string): Promise<void> {
    const { folder } = folderForm.edited!;
    if (!folder) await createFolder(name);
    else if (name !== folder.name) {
      try {
        // Keeps the id in renamingIds until the rename ends, which FolderActions receives as
        // renaming.
        await whileRenaming(folder.id, () => renameFolder(folder, name));
      } catch (failure) {
        reportDeleted(failure);
        // A folder that no longer exists can't be renamed, so it leaves the list and the form
        // closes as after a success.
        showDeletion(folder.id);
      }
    }
    folderForm.close();
  }

  // If the removed folder is the open one, useKnowledgeList finds its id missing from the new
  // records and returns to all entries.
  const showDeletion = (folderId: number) =>
    showFolders((known) => known.filter(({ id }) => id !== folderId));

  // The entry may have a new title, may belong to another folder or may be gone, so the entries
  // are loaded again instead of patched.
  function endOrganizing(): void {
    organize(undefined);
    void latestList.current.reload();
  }

  async function savePlacement(
    moment: Moment,
    title: string,
    knowledge?: MomentKnowledge,
  ): Promise<void> {
    // Don't send an unchanged title, because another device may have changed it.
    const newTitle = title === moment.title ? undefined : title;
    try {
      await updateMoment(moment.id, { title: newTitle, knowledge });
      show(t('knowledge.saved'), 'success');
    } catch (failure) {
      // For a deleted moment the code goes on to endOrganizing, and the reload drops its row.
      // After another failure the dialog stays open with what the user entered.
      reportDeleted(failure);
    }
    endOrganizing();
  }

  async function removeMoment({ id }: Moment): Promise<void> {
    // Declining leaves the placement dialog open, since organized hasn't changed.
    const wanted = await confirm({
      title: t('knowledge.removeMoment'),
      description: t('knowledge.removeMomentConfirm'),
      confirmLabel: t('knowledge.removeMoment'),
      danger: true,
    });
    if (!wanted) return;
    // A moment that is already gone counts as removed, because the user gets the result they
    // wanted.
    await knowledgeFoldersApi.removeMomentFromKnowledge(id).catch(ignoreNotFound);
    endOrganizing();
    show(t('knowledge.removed'), 'success');
  }

  const toTimeline = (variant: 'primary' | 'secondary') => (
    <Button size="sm" variant={variant} asChild>
      <Link to={appRoutes.timeline}>{t('knowledge.addFromTimeline')}</Link>
    </Button>
  );
  // The two keys drop old state: FolderActions starts anew for another folder, and FolderEditor
  // for another opening. The placement callbacks may assert organized, as they belong to a dialog
  // that is open only with a moment.
  return (
    <PageFrame width="wide">
      <PageHeader title={t('knowledge.title')} actions={toTimeline('primary')} />
      <div className="grid gap-6 lg:grid-cols-[15rem_minmax(0,1fr)] lg:gap-10 pointer-coarse:pt-2">
        <KnowledgeFolders
          folders={knowledge.folders}
          chosenId={folderId}
          onChoose={chooseFolder}
          onCreate={() => folderForm.edit({})}
        />
        <KnowledgeContents
          knowledge={knowledge}
          toTimeline={toTimeline('secondary')}
          onOrganize={organize}
          actions={
            folder && (
              <FolderActions
                key={folder.id}
                folder={folder}
                renaming={renamingIds.includes(folder.id)}
                confirm={confirm}
                onRename={() => folderForm.edit({ folder })}
                onDeleted={() => showDeletion(folder.id)}
              />
            )
          }
        />
      </div>
      <FolderEditor
        key={folderForm.opening}
        edited={folderForm.edited}
        onSave={saveFolder}
        onClose={folderForm.close}
      />
      <KnowledgePlacement
        allowRename
        moment={organized}
        onClose={() => organize(undefined)}
        onSave={(title, placement) => savePlacement(organized!, title, placement)}
        onRemove={() => removeMoment(organized!)}
      />
      {dialog}
    </PageFrame>
  );
}
