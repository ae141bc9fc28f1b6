import { useState } from 'react';
import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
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

interface ArtifactPanelOptions {
  /** Puts a question about the file into the composer of the assistant. */
  onAskAssistant?: AskAssistant;
}

export type ArtifactPanelController = ReturnType<typeof useArtifactPanel>;

/** Loads a file. Waits for a running save first, so that the file contains the user's latest text. */
async function loadWhenSaved(id: string) {
  await withDocumentLock(id, async () => {});
  return loadArtifactContent(id);
}

/** Loads an earlier version of a file. `revision` is undefined while the user sees the newest one. */
function useViewedVersion(id: string) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [revision, view] = useState<number>();
  const { value } = useLoaded(revision && `${id} ${revision}`, async (signal) => {
    try {
      return await loadArtifactContent(id, revision);
    } catch (failure) {
      if (!signal.aborted) {
        report(failure, { message: t('assistant.artifacts.previewFailed') });
        view(undefined);
      }
      throw failure;
    }
  });
  return { revision, content: value, view };
}

/** Manages the file in an `ArtifactSidePanel`: loads, saves, restores and downloads it. */
export function useArtifactPanel({ onAskAssistant }: ArtifactPanelOptions = {}) {
  const { t } = useTranslation();
  const show = useToast();
  const { replaceArtifact } = useChatStore.getState();
  const [opened, setOpened] = useState<ProfileChatArtifact>();
  const latestOpened = useLatest(opened);
  /** Whether the file that was open when this function was created is still open. */
  const isStillOpen = () => latestOpened.current === opened;
  const id = opened?.artifact_id ?? '';
  const newest = useLoaded(opened && `${id} ${opened.revision}`, () => loadWhenSaved(id));
  const artifact = newest.value?.artifact ?? opened;
  const draft = useArtifactDraft(artifact);
  const [conflict, setConflict] = useState(false);
  const { saving, save: runSaving } = useSaving();
  // Warn before the page closes, because a file may still be saving after the user has closed its panel.
  useUnloadWarning(saving);
  const { saving: isRestoring, save: runRestoring } = useSaving();
  const [restoredId, setRestoredId] = useState<string>();
  const { saving: downloading, save: runDownload } = useSaving();

  const version = useViewedVersion(id);

  function resetView() {
    draft.leave();
    setConflict(false);
    version.view(undefined);
  }
  function showSaved(saved: ProfileChatArtifact, source: string): void {
    resetView();
    // Show the saved text until the service has generated the new file.
    newest.replace({ artifact: saved, source, text: source });
    void newest.reload();
    show(t('assistant.artifacts.panel.saved'), 'success');
  }
  function confirmDiscard(): boolean {
    // A running save contains the changes. If it fails, `draft.leave` offers them to the user.
    if (saving || !draft.changed) return true;
    const isAgreed = window.confirm(t('assistant.artifacts.panel.discardConfirm'));
    if (isAgreed) draft.discardText();
    return isAgreed;
  }

  return {
    artifact,
    newest,
    draft,
    conflict,
    saving,
    /** Set while an earlier version of the open file is being restored. Editing is disabled during this time. */
    restoring: isRestoring && restoredId === id,
    downloading,
    viewedRevision: version.revision,
    viewed: version.content,
    /** Whether the file has a text that can be edited. */
    editable: newest.value?.source !== undefined,
    dirty: draft.changed,
    canAskAssistant: onAskAssistant !== undefined,
    /** Asks the user before unsaved changes are discarded. Returns true if the user agrees or nothing is unsaved. */
    confirmDiscard,

    /**
     * Opens a file, unless the same or a newer revision of it is already open. Asks before discarding unsaved changes.
     */
    open(next: ProfileChatArtifact) {
      const isShown = artifact?.artifact_id === next.artifact_id;
      if ((isShown && artifact.revision >= next.revision) || !confirmDiscard()) return;
      resetView();
      // A new object, so that a save from before the user closed the same file doesn't change the panel.
      setOpened({ ...next });
    },
    /** Closes the file. Asks before discarding unsaved changes. */
    close() {
      if (!confirmDiscard()) return;
      resetView();
      setOpened(undefined);
    },
    /** Loads the newest revision after a conflict. The user's own text is offered in a toast. */
    loadNewest() {
      resetView();
      void newest.reload();
    },
    cancelEdit() {
      if (confirmDiscard()) resetView();
    },
    save: () =>
      runSaving(async () => {
        const source = draft.readText?.() ?? newest.value?.source;
        if (!artifact || !source?.trim()) return;
        setConflict(false);
        const change = {
          base_revision: draft.base ?? artifact.revision,
          source,
          title: draft.newTitle,
        };
        try {
          await draft.submit(async () => {
            const { updateProfileChatArtifact: update } = chatArtifactsApi;
            const saved = await withDocumentLock(id, () => update(id, change));
            replaceArtifact(saved);
            if (isStillOpen()) showSaved(saved, source);
            return true;
          });
        } catch (failure) {
          if (!isStillOpen()) return;
          if (!isStaleEditError(failure)) throw failure;
          setConflict(true);
        }
      }, t('assistant.artifacts.panel.saveFailed')),

    viewVersion(revision: number) {
      if (revision === artifact?.revision) version.view(undefined);
      else if (confirmDiscard()) {
        resetView();
        version.view(revision);
      }
    },
    restoreVersion: (revision: number) =>
      runRestoring(async () => {
        if (!artifact) return;
        setRestoredId(id);
        setConflict(false);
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
        const shown = version.content ?? newest.value;
        // After a save, the file isn't loaded yet.
        const { blob } = shown?.blob ? shown : await loadArtifactContent(id);
        const { name, title } = (shown?.artifact ?? artifact)!;
        await saveFile(blob!, name || title);
      }, t('assistant.artifacts.downloadFailed')),

    /** Puts a question about the file into the composer. Returns whether that was possible. */
    askAssistant(): boolean {
      if (!artifact || !onAskAssistant || !confirmDiscard()) return false;
      resetView();
      const title = artifactTitle(artifact);
      onAskAssistant(t('assistant.artifacts.panel.askPrefill', { title }), { id, title });
      return true;
    },
  };
}
