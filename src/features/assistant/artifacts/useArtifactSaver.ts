import { useRef } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { useChatStore } from '../chat/chatStore.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { chatArtifactsApi } from './api.ts';
import { loadArtifactContent } from './artifactContent.ts';
import type { ArtifactDraft } from './useArtifactDraft.ts';

interface Version {
  artifact: ProfileChatArtifact;
  source?: string;
}

interface Change {
  source: string;
  /** Absent where the title stays. */
  title?: string;
}

const says = ({ artifact, source }: Version, change: Change): boolean =>
  source === change.source && (change.title ?? artifact.title) === artifact.title;

/**
 * Saves what was written over one revision of a file, each time whole. Gives the file as it is then, or nothing where
 * somebody else has saved another text.
 */
function createArtifactSaver(artifact: ProfileChatArtifact) {
  let latest: Version = { artifact };
  let failure: unknown;

  const save = saveBesideOthers<Version, Change>({
    opened: latest,
    changeFor: (_, text) => JSON.parse(text) as Change,
    async send(change, version) {
      // After a lost answer it is there already.
      if (says(version, change)) return (latest = version);
      const { artifact_id: id, revision } = version.artifact;
      try {
        const saved = await chatArtifactsApi.updateProfileChatArtifact(id, {
          base_revision: revision,
          ...change,
        });
        return (latest = { artifact: saved, source: change.source });
      } catch (reason) {
        failure = reason;
        throw reason;
      }
    },
    async readNewer({ artifact: { artifact_id: id, revision } }) {
      const newest = await loadArtifactContent(id);
      return newest.artifact.revision > revision ? newest : undefined;
    },
    isMadeBy: (change, newer) => says(newer, change),
    goOnFrom: () => undefined,
  });

  return async (change: Change): Promise<ProfileChatArtifact | undefined> => {
    const outcome = await save(JSON.stringify(change));
    if (outcome === 'error') throw failure;
    return outcome === 'saved' ? latest.artifact : undefined;
  };
}

/**
 * Saves what is written in a file. Whoever has left it may be writing in another by now, or in the same one again, and
 * hears of the outcome only where that is in danger.
 */
export function useArtifactSaver() {
  const keepWords = useUnsavedTextToast();
  /** For as long as the same revision is written over. */
  const saver = useRef<{ writing: string; save: ReturnType<typeof createArtifactSaver> }>(
    undefined,
  );
  const visit = useRef({});

  /** Returns what tells whether the user is still at the file that is open now. */
  function followVisit(): () => boolean {
    const { current } = visit;
    return () => visit.current === current;
  }

  function saverOf(artifact: ProfileChatArtifact) {
    const writing = `${artifact.artifact_id} ${artifact.revision}`;
    if (saver.current?.writing !== writing)
      saver.current = { writing, save: createArtifactSaver(artifact) };
    return saver.current.save;
  }

  return {
    followVisit,
    leave: () => void (visit.current = {}),
    /** Returns the saved file, or why there is nothing to show: somebody else's text, or that its writer has left. */
    async save(
      artifact: ProfileChatArtifact,
      source: string,
      draft: ArtifactDraft,
    ): Promise<ProfileChatArtifact | 'conflict' | 'left'> {
      const isStillOpen = followVisit();
      const isSameSession = sessionGuard();
      const save = saverOf({ ...artifact, revision: draft.base ?? artifact.revision });
      const sending = withDocumentLock(artifact.artifact_id, () =>
        save({ source, title: draft.newTitle }),
      );
      void draft.follow(sending.then(Boolean, () => false));
      const saved = await sending.catch((failure: unknown) => {
        if (isStillOpen()) throw failure;
      });
      if (saved) useChatStore.getState().replaceArtifact(saved);
      if (isStillOpen()) return saved ?? 'conflict';
      if (!saved && isSameSession()) keepWords(source);
      return 'left';
    },
  };
}
