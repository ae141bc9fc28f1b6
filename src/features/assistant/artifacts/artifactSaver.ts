import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { chatArtifactsApi } from './api.ts';
import { loadArtifactContent } from './artifactContent.ts';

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
export function createArtifactSaver(artifact: ProfileChatArtifact) {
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
