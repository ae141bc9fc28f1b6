import { momentsApi } from '#models/moments/api.ts';
import type { CreateMomentInput } from '#models/moments/calls.ts';
import type { Moment } from '#models/moments/moment.ts';
import { deleteMoment } from '#models/moments/momentChanges.ts';
import { onSessionReset } from '#transport/session/generation.ts';

/** Notes whose response was lost. The service may have created their moments. */
let unansweredNotes: CreateMomentInput[] = [];
onSessionReset(() => {
  unansweredNotes = [];
});

const textOf = ({ sources }: CreateMomentInput): string =>
  sources?.find(({ type }) => type === 'text')?.text ?? '';

export function addUnansweredNote(note: CreateMomentInput): void {
  // The next version of a note with files uploads them again, so keep both moments.
  if (textOf(note) && note.sources!.length === 1) unansweredNotes.push(note);
}

/**
 * Deletes earlier versions of a saved note. After a lost response, a note returns to its field, and the user may
 * continue it there. Without this, the service would then have its first words twice.
 */
export async function deleteEarlierVersions(saved: Moment, note: CreateMomentInput): Promise<void> {
  const earlier = unansweredNotes.filter((each) => textOf(note).includes(textOf(each)));
  if (earlier.length === 0) return;
  unansweredNotes = unansweredNotes.filter((each) => !earlier.includes(each));
  const times = new Set(earlier.map(({ occurred_at }) => occurred_at));
  const { moments } = await momentsApi.listMoments({ limit: 10 });
  for (const { id, occurred_at, created_at, updated_at } of moments) {
    // Keep a moment that has been changed since, for example in another window.
    const isUnchanged = created_at === updated_at;
    if (id !== saved.id && times.has(occurred_at) && isUnchanged) await deleteMoment(id);
  }
}
