import { useState } from 'react';
import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useChatStore } from '../chat/chatStore.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import type { AskAssistant } from '../reviewPane.ts';
import { chatArtifactsApi } from './api.ts';
import { loadArtifactContent } from './artifactContent.ts';
import { artifactTitle } from './artifactKind.ts';
import { useArtifactDraft } from './useArtifactDraft.ts';
import { useArtifactSaver } from './useArtifactSaver.ts';

interface ArtifactPanelOptions {
  /** Puts a question about the file into the composer of the assistant. */
  onAskAssistant?: AskAssistant;
}

export type ArtifactPanelController = ReturnType<typeof useArtifactPanel>;

/** Whoever opens a file again while it is being saved goes on with what they have written. */
async function loadWhenSaved(id: string) {
  await withDocumentLock(id, async () => {});
  return loadArtifactContent(id);
}

/** What an `ArtifactSidePanel` shows, and what can be done with it. */
export function useArtifactPanel({ onAskAssistant }: ArtifactPanelOptions = {}) {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const { replaceArtifact } = useChatStore.getState();
  const [opened, setOpened] = useState<ProfileChatArtifact>();
  const id = opened?.artifact_id ?? '';
  const newest = useLoaded(opened && `${id} ${opened.revision}`, () => loadWhenSaved(id));
  const artifact = newest.value?.artifact ?? opened;
  const draft = useArtifactDraft(artifact);
  const [conflict, setConflict] = useState(false);
  const saver = useArtifactSaver();
  const { saving, save: runSaving } = useSaving();
  // A file that was closed meanwhile is still on its way.
  useUnloadWarning(saving);
  const { saving: isRestoring, save: runRestoring } = useSaving();
  const [restoredId, setRestoredId] = useState<string>();
  const { saving: downloading, save: runDownload } = useSaving();

  const [viewedRevision, viewRevision] = useState<number>();
  const viewed = useLoaded(viewedRevision && `${id} ${viewedRevision}`, async (signal) => {
    try {
      return await loadArtifactContent(id, viewedRevision);
    } catch (failure) {
      if (!signal.aborted) {
        report(failure, { message: t('assistant.artifacts.previewFailed') });
        viewRevision(undefined);
      }
      throw failure;
    }
  });

  function resetView() {
    draft.drop();
    setConflict(false);
    viewRevision(undefined);
  }
  function confirmDiscard(): boolean {
    if (saving ? draft.setAside === undefined : !draft.unsaved) return true;
    // oxlint-disable-next-line no-alert -- whoever leaves must wait for the answer
    const isAgreed = window.confirm(t('assistant.artifacts.panel.discardConfirm'));
    if (isAgreed) draft.forgetWords();
    return isAgreed;
  }

  return {
    artifact,
    newest,
    draft,
    conflict,
    saving,
    /** The file that is open gives way to an earlier version: whatever is written now would be lost. */
    restoring: isRestoring && restoredId === id,
    downloading,
    viewedRevision,
    viewed: viewed.value,
    /** There is a text to edit. */
    editable: newest.value?.source !== undefined,
    dirty: draft.unsaved,
    canAskAssistant: onAskAssistant !== undefined,
    /** Answers whether nothing is unsaved, or the user lets it go. */
    confirmDiscard,

    /** Keeps an equal or newer revision, and asks before unsaved changes are lost. */
    open(wanted: ProfileChatArtifact) {
      const isShown = artifact?.artifact_id === wanted.artifact_id;
      if ((isShown && artifact.revision >= wanted.revision) || !confirmDiscard()) return;
      saver.leave();
      resetView();
      setOpened(wanted);
    },
    /** Asks before unsaved changes are lost. */
    close() {
      if (!confirmDiscard()) return;
      saver.leave();
      resetView();
      setOpened(undefined);
    },
    /** After a conflict. What the user typed is set aside. */
    loadNewest() {
      draft.putAside();
      setConflict(false);
      void newest.reload();
    },
    cancelEdit() {
      if (confirmDiscard()) resetView();
    },
    save: () =>
      runSaving(async () => {
        const source = draft.currentText() ?? newest.value?.source;
        if (!artifact || !source?.trim()) return;
        setConflict(false);
        const saved = await saver.save(artifact, source, draft);
        if (saved === 'left') return;
        if (saved === 'conflict') return setConflict(true);
        draft.end();
        viewRevision(undefined);
        // The file that the service makes of the text comes a little later.
        newest.replace({ artifact: saved, source, text: source });
        void newest.reload();
        show(t('assistant.artifacts.panel.saved'), 'success');
      }, t('assistant.artifacts.panel.saveFailed')),

    viewVersion(revision: number) {
      if (revision === artifact?.revision) viewRevision(undefined);
      else if (confirmDiscard()) {
        resetView();
        viewRevision(revision);
      }
    },
    restoreVersion: (revision: number) =>
      runRestoring(async () => {
        if (!artifact) return;
        setRestoredId(id);
        setConflict(false);
        const isStillOpen = saver.followVisit();
        const { restoreProfileChatArtifactVersion: restore } = chatArtifactsApi;
        try {
          const restored = await restore(id, revision, artifact.revision);
          replaceArtifact(restored);
          if (!isStillOpen()) return;
          resetView();
          setOpened(restored);
          show(t('assistant.artifacts.panel.restored', { revision }), 'success');
        } catch (failure) {
          if (!isStaleEditError(failure)) throw failure;
          if (isStillOpen()) setConflict(true);
        }
      }, t('assistant.artifacts.panel.restoreFailed')),

    download: () =>
      runDownload(async () => {
        const shown = viewed.value ?? newest.value;
        const { blob } = shown?.blob ? shown : await loadArtifactContent(id);
        const { name, title } = (shown?.artifact ?? artifact)!;
        await saveFile(blob!, name || title);
      }, t('assistant.artifacts.downloadFailed')),

    /** Answers whether the question was handed over. */
    askAssistant(): boolean {
      if (!artifact || !onAskAssistant || !confirmDiscard()) return false;
      resetView();
      const title = artifactTitle(artifact);
      onAskAssistant(t('assistant.artifacts.panel.askPrefill', { title }), { id, title });
      return true;
    },
  };
}
