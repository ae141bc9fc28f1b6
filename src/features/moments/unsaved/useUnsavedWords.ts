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

/** The lines that are not stored. */
function missingWords(stored: unknown, words: string): string {
  const lines = new Set(linesOf(stored));
  return linesOf(words)
    .filter((line) => line && !lines.has(line))
    .join('\n');
}

interface TranscriptPlace {
  momentId: number;
  segmentId?: string;
  /** Absent where the words are not all that was to stand there. */
  revision?: number;
}

/** Reads what stands now where words were written, by the kind of that place. A short word may stand elsewhere, too. */
const readers: Record<string, (place: never, words: string) => Promise<unknown>> = {
  async transcript({ momentId, segmentId, revision }: TranscriptPlace, words) {
    let transcript = await transcriptsApi.getMomentTranscript(momentId);
    // Nobody has written there since.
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

/** Which of the words still need their user. Nothing while the service cannot be asked. */
async function readUnsaved(
  { place, words }: UnsavedWords,
  userId: number,
): Promise<string | undefined> {
  const read = readers[place.kind];
  if (!read) {
    const draft = place.name === 'quick' && readNoteDraft(String(userId));
    if (!draft || missingWords(draft, words)) return words;
    // The page was only loaded anew, and its note goes on.
    keepOnDevice(draft);
    return '';
  }
  try {
    return missingWords(await read(place as never, words), words);
  } catch (failure) {
    return isShutOut(failure) ? words : undefined;
  }
}

/** For how long after the end of a page its last save may still be on its way. */
const latestArrival = 4000;

async function readUnsavedSoon(words: UnsavedWords, userId: number): Promise<string | undefined> {
  const unsaved = await readUnsaved(words, userId);
  if (!unsaved) return unsaved;
  // That page usually gave way to this one: who had to sign in first has waited long enough.
  await abortableDelay(Math.max(0, latestArrival - performance.now()));
  return readUnsaved(words, userId);
}

/** What a user wrote on pages that ended before it was saved. */
async function findUnsavedWords(userId: number) {
  const left = await wordsLeftBehind(userId);
  const checked = await Promise.all(
    left.map(async (each) => ({ ...each, unsaved: await readUnsavedSoon(each, userId) })),
  );
  for (const { unsaved, remove } of checked) if (unsaved === '') remove();
  return checked.filter(({ unsaved }) => unsaved);
}

/** What is offered already, whichever page has found it. */
const offered = new Set<string>();
onSessionReset(() => offered.clear());

/** Gives a user back what they wrote on a page that ended before it was saved. */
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
