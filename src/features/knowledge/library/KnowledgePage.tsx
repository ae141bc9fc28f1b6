import { useState } from 'react';
import { Link } from 'react-router';
import type { Moment, MomentKnowledge } from '#models/moments/moment.ts';
import { titleOfOthers } from '#models/moments/titleOfOthers.ts';
import { updateMoment } from '#models/moments/momentChanges.ts';
import { appRoutes } from '#routing/paths.ts';
import { ignoreNotFound, isNotFoundError } from '#transport/failures/errors.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { useReplacedTextsToast } from '#ui/saving/useUnsavedTextToast.tsx';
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
  // The user may open another folder while one is being deleted.
  const latestList = useLatest(list);
  const [editedFolder, editFolder] = useState<{ folder?: KnowledgeFolderRecord }>();
  const [organized, organize] = useState<Moment>();
  const [confirm, dialog] = useConfirm();
  const report = useErrorToast();
  const showReplacedText = useReplacedTextsToast();
  const isMounted = useIsMounted();

  /** Reports an item that another device has deleted, because a retry can't succeed. Rethrows all other failures. */
  function reportDeleted(failure: unknown): void {
    if (!isNotFoundError(failure)) throw failure;
    report(failure);
  }

  /** Shows the name that another user has given, and throws to cancel the save. */
  function keepOthersName(name: string): never {
    showReplacedText(name);
    throw new Error('Renamed elsewhere');
  }

  async function renameFolder(folder: KnowledgeFolderRecord, name: string): Promise<void> {
    const folders = await knowledgeFoldersApi.listKnowledgeFolders();
    const latest = folders.find(({ id }) => id === folder.id);
    if (latest && ![folder.name, name].includes(latest.name)) {
      editFolder({ folder: latest });
      keepOthersName(latest.name);
    }
    await knowledgeFoldersApi.renameKnowledgeFolder(folder.id, name);
    show(t('knowledge.folderRenamed'), 'success');
  }

  async function saveFolder(name: string): Promise<void> {
    const { folder: renamed } = editedFolder ?? {};
    if (renamed) {
      if (name !== renamed.name) await renameFolder(renamed, name).catch(reportDeleted);
      void list.reload();
    } else {
      const created = await knowledgeFoldersApi.createKnowledgeFolder(name);
      // The choice changes the address, which may belong to another page by now.
      if (isMounted()) chooseFolder(created.id);
      show(t('knowledge.folderCreated'), 'success');
    }
    editFolder(undefined);
  }

  function showDeletion(folderId: number): void {
    const { change, reload } = latestList.current;
    change((known) => ({ ...known, folders: known.folders.filter(({ id }) => id !== folderId) }));
    // The entries that were in the folder have changed, too.
    void reload();
  }

  function endOrganizing(): void {
    organize(undefined);
    void list.reload();
  }

  async function savePlacement(
    moment: Moment,
    title: string,
    knowledge?: MomentKnowledge,
  ): Promise<void> {
    // Don't send an unchanged title, because another device may have changed it.
    const newTitle = title === moment.title ? undefined : title;
    try {
      const othersTitle = newTitle && (await titleOfOthers(moment.id, [moment.title, newTitle]));
      if (othersTitle) {
        organize({ ...moment, title: othersTitle });
        keepOthersName(othersTitle);
      }
      await updateMoment(moment.id, { title: newTitle, knowledge });
      show(t('knowledge.saved'), 'success');
    } catch (failure) {
      reportDeleted(failure);
    }
    endOrganizing();
  }

  async function removeMoment({ id }: Moment): Promise<void> {
    const wanted = await confirm({
      title: t('knowledge.removeMoment'),
      description: t('knowledge.removeMomentConfirm'),
      confirmLabel: t('knowledge.removeMoment'),
      danger: true,
    });
    if (!wanted) return;
    await knowledgeFoldersApi.removeMomentFromKnowledge(id).catch(ignoreNotFound);
    endOrganizing();
    show(t('knowledge.removed'), 'success');
  }

  const toTimeline = (variant: 'primary' | 'secondary') => (
    <Button size="sm" variant={variant} asChild>
      <Link to={appRoutes.timeline}>{t('knowledge.addFromTimeline')}</Link>
    </Button>
  );
  return (
    <PageFrame width="wide">
      <PageHeader title={t('knowledge.title')} actions={toTimeline('primary')} />
      <div className="grid gap-6 lg:grid-cols-[15rem_minmax(0,1fr)] lg:gap-10 pointer-coarse:pt-2">
        <KnowledgeFolders
          folders={knowledge.folders}
          chosenId={folderId}
          onChoose={chooseFolder}
          onCreate={() => editFolder({})}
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
                confirm={confirm}
                onRename={() => editFolder({ folder })}
                onDeleted={() => showDeletion(folder.id)}
              />
            )
          }
        />
      </div>
      <FolderEditor
        edited={editedFolder}
        onSave={saveFolder}
        onClose={() => editFolder(undefined)}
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
