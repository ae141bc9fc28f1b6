import { useEffect, useEffectEvent } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentTextPlace } from '#models/moments/momentTextPlace.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { addPendingSummary } from '#models/moments/pendingSummaries.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { missingWords } from '#ui/saving/missingWords.ts';
import { type UnsavedWords, type WordsPlace, readAbandonedDrafts } from '#ui/saving/storedDraft.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import {
  keepOnDevice,
  notePlace,
  readNoteDraft,
  restoredNoteDraft,
} from '../compose/noteDrafts.ts';
import { sentNotes } from '../compose/pendingNotes.ts';
import { useMomentStore } from '../momentStore.ts';
import { transcriptEdits } from '../transcript/edit/sourceTextEdits.ts';

/**
 * Returns `words`, or an empty string if the user's note contains all of them, has been sent since, or contained them
 * when the page was loaded. The user may already have changed the note.
 */
function findUnsavedNote(words: string, userId: number): string {
  const owner = String(userId);
  const draft = readNoteDraft(owner);
  if (missingWords([draft, restoredNoteDraft(owner), sentNotes], words)) return words;
  // The draft is lost when its tab is closed, so store its words on the device again.
  if (draft) keepOnDevice(draft);
  return '';
}

/**
 * Returns the stored lines of a transcript. If the transcript hasn't changed since the user edited it, saves the words
 * first.
 */
async function saveToTranscript(
  { momentId, segmentId, revision }: MomentTextPlace & { kind: 'transcript' },
  words: string,
): Promise<string[] | undefined> {
  let transcript = await transcriptsApi.getMomentTranscript(momentId);
  if (transcript && transcript.revision === revision) {
    const edits = transcriptEdits(transcript, words, segmentId);
    const { updateMomentTranscript } = useMomentStore.getState();
    transcript = await updateMomentTranscript(momentId, edits, revision);
  }
  return transcript?.segments
    .filter(({ segment_id }) => !segmentId || segment_id === segmentId)
    .map(({ text }) => text);
}

/** A note that was saved at a later attempt has the time of its first attempt, which is at most this long ago. */
const longestRetryMs = 60 * 60 * 1000;

/** Returns the moments that may have been created from a note. Requests the summary of the one that was. */
async function readSentNote(sentAt: number, words: string): Promise<MomentDetail[]> {
  const { moments } = await momentsApi.listMoments({ limit: 10 });
  const since = sentAt - longestRetryMs;
  const recent = moments.filter(({ occurred_at }) => Date.parse(occurred_at!) >= since);
  const details = await Promise.all(recent.map(({ id }) => momentsApi.getMoment(id)));
  const saved = details.find((each) => !missingWords(each, words));
  // The page may have been closed before it received the id of the note, which it needs to request the summary.
  if (saved?.moment.status === 'uploaded') {
    addPendingSummary(saved.moment.id);
    announceNewMoment();
  }
  return details;
}

/** Returns what the service has stored at the place of the words, after another attempt to save them. */
async function readStored(place: MomentTextPlace, words: string): Promise<unknown> {
  switch (place.kind) {
    case 'transcript':
      return saveToTranscript(place, words);
    case 'summary': {
      const { documentId, sectionId, language } = place;
      const { sections } = await summaryDocumentsApi.getSummaryDocument(documentId, language);
      return sections.find(({ id }) => id === sectionId);
    }
    case 'sentNote':
      return readSentNote(place.sentAt, words);
  }
}

const momentTexts = ['transcript', 'summary', 'sentNote'];
const isMomentText = (place: WordsPlace | MomentTextPlace): place is MomentTextPlace =>
  momentTexts.includes(place.kind);

/** Returns the words that have not been saved. Throws if the service can't be reached. */
async function findUnsaved({ place, words }: UnsavedWords, userId: number): Promise<string> {
  if (place.name === notePlace.name) return findUnsavedNote(words, userId);
  // The text of another form can't be compared.
  if (!isMomentText(place)) return words;
  try {
    return missingWords(await readStored(place, words), words);
  } catch (failure) {
    if (isShutOut(failure)) return words;
    throw failure;
  }
}

/** How long the last request of the previous page may take, in milliseconds. */
const latestArrivalMs = 4000;

async function findUnsavedAfterLastSave(words: UnsavedWords, userId: number): Promise<string> {
  if (!(await findUnsaved(words, userId))) return '';
  // The last request of the previous page may not have arrived yet, so wait and check again.
  await abortableDelay(Math.max(0, latestArrivalMs - performance.now()));
  return findUnsaved(words, userId);
}

/** Returns words that were not saved before their page was closed. Deletes those that were. */
async function findUnsavedWords(userId: number) {
  const drafts = await readAbandonedDrafts(userId);
  const checks = await Promise.allSettled(
    drafts.map((draft) => findUnsavedAfterLastSave(draft, userId)),
  );
  return drafts.flatMap((draft, index) => {
    const check = checks[index]!;
    // Without the service, the words stay on this device until the next visit.
    if (check.status === 'rejected') return [];
    if (check.value) return { ...draft, unsaved: check.value };
    draft.remove();
    return [];
  });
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
      for (const { place, words, unsaved, remove } of found) {
        const name = JSON.stringify([place, words]);
        if (!offered.has(name)) keepWords(unsaved, remove);
        offered.add(name);
      }
    });
  }, [userId]);
}
