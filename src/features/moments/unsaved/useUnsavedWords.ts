import { useEffect, useEffectEvent } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { type UnsavedWords, wordsLeftBehind } from '#ui/saving/storedDraft.ts';
import { useMomentStore } from '../momentStore.ts';
import { transcriptEdits } from '../transcript/edit/sourceTextEdits.ts';
import { keepOnDevice, readNoteDraft } from '../compose/noteDrafts.ts';

const linesOf = (value: unknown): string[] => {
  if (typeof value === 'string') return value.split('\n').map((line) => line.trim());
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(linesOf) : [];
};

/** Returns the lines of `words` that are missing in the stored text. */
function missingWords(stored: unknown, words: string): string {
  const lines = new Set(linesOf(stored));
  return linesOf(words)
    .filter((line) => line && !lines.has(line))
    .join('\n');
}

interface TranscriptPlace {
  momentId: number;
  segmentId?: string;
  /** The revision that the user has edited. Undefined if the words can't be saved automatically. */
  revision?: number;
}

/**
 * Functions that load the stored text of a field, by the kind of field. The result shows whether the user's words were
 * saved.
 */
const readers: Record<string, (place: never, words: string) => Promise<unknown>> = {
  async transcript({ momentId, segmentId, revision }: TranscriptPlace, words) {
    let transcript = await transcriptsApi.getMomentTranscript(momentId);
    // The transcript hasn't changed since the user edited it, so the words can be saved now.
    if (transcript && transcript.revision === revision)
      transcript = await useMomentStore
        .getState()
        .updateMomentTranscript(momentId, transcriptEdits(transcript, words, segmentId), revision);
    return transcript?.segments
      .filter(({ segment_id }) => !segmentId || segment_id === segmentId)
      .map(({ text }) => text);
  },
  title: async ({ momentId }: { momentId: number }) =>
    (await momentsApi.getMoment(momentId)).moment.title,
  async summary({ documentId, sectionId, language }: Record<string, string>) {
    const { sections } = await summaryDocumentsApi.getSummaryDocument(documentId!, language);
    return sections.find(({ id }) => id === sectionId);
  },
};

/** Returns the words that have not been saved, or undefined if the service can't be reached. */
async function readUnsaved(
  { place, words }: UnsavedWords,
  userId: number,
): Promise<string | undefined> {
  const read = readers[place.kind];
  if (!read) {
    const draft = place.name === 'quick' && readNoteDraft(String(userId));
    if (!draft || missingWords(draft, words)) return words;
    // The page was reloaded, and the note is still in its draft. An empty result means that there are no unsaved words
    // to offer.
    keepOnDevice(draft);
    return '';
  }
  try {
    return missingWords(await read(place as never, words), words);
  } catch (failure) {
    return isShutOut(failure) ? words : undefined;
  }
}

/** How long the last request of the previous page may take, in milliseconds. */
const latestArrivalMs = 4000;

async function readUnsavedAfterLastSave(
  words: UnsavedWords,
  userId: number,
): Promise<string | undefined> {
  const unsaved = await readUnsaved(words, userId);
  if (!unsaved) return unsaved;
  // The last request of the previous page may not have arrived yet, so wait and check again.
  await abortableDelay(Math.max(0, latestArrivalMs - performance.now()));
  return readUnsaved(words, userId);
}

/** Returns words that were not saved before their page was closed. */
async function findUnsavedWords(userId: number) {
  const left = await wordsLeftBehind(userId);
  const checked = await Promise.all(
    left.map(async (each) => ({ ...each, unsaved: await readUnsavedAfterLastSave(each, userId) })),
  );
  for (const { unsaved, remove } of checked) if (unsaved === '') remove();
  return checked.filter(({ unsaved }) => unsaved);
}

/** Words that have already been offered to the user, so that they aren't offered twice. */
const offered = new Set<string>();
onSessionReset(() => offered.clear());

/** Offers the user words that were not saved before their page was closed. */
export function useUnsavedWords(userId?: number): void {
  const keepWords = useEffectEvent(useUnsavedTextToast());
  useEffect(() => {
    if (userId === undefined) return;
    const isSameSession = sessionGuard();
    void findUnsavedWords(userId).then((found) => {
      if (!isSameSession()) return;
      for (const { place, words, unsaved = '', remove } of found) {
        const name = JSON.stringify([place, words]);
        if (!offered.has(name)) keepWords(unsaved, remove);
        offered.add(name);
      }
    });
  }, [userId]);
}
