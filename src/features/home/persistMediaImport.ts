import type { ComposeServices } from '#features/moments/compose/persistMultimodalDraft.ts';
import type { OnProgress } from '#features/moments/compose/submission.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { KnowledgePlacement } from '#models/moments/calls.ts';
import { type Moment, momentSourceFromAsset } from '#models/moments/moment.ts';
import { errorCode, isIdempotencyConflict } from '#transport/failures/errors.ts';
import { type Attempt, firstAttempt, forgetAttempt } from './noteIdempotencyKeys.ts';

interface MediaImport {
  title: string;
  file: File;
  occurred_at: string;
  knowledge?: KnowledgePlacement;
  onProgress?: OnProgress;
}

/** Uploads the file, and creates a moment from it. Returns undefined if the upload was interrupted. */
async function send(
  { file, knowledge, onProgress }: MediaImport,
  { title, occurredAt, key: idempotencyKey }: Required<Attempt>,
  uploadAsset: ComposeServices['uploadAsset'],
): Promise<Moment | undefined> {
  const { keepWhileSent } = await import('#features/upload/sending/keepWhileSent.ts');
  const momentFields = { title, type: 'file', occurredAt, knowledge, idempotencyKey } as const;
  return keepWhileSent(file, momentFields, async (checkpoint, showSent) => {
    const kind = assetFileRules.importKind(file);
    const reportProgress = (fraction: number) => {
      showSent?.(fraction);
      onProgress?.(fraction);
    };
    const asset = await uploadAsset(file, kind, reportProgress, checkpoint);
    return useMomentStore.getState().createMoment({
      title,
      type: 'file',
      occurred_at: occurredAt,
      sources: [momentSourceFromAsset(asset)],
      knowledge,
      idempotency_key: idempotencyKey,
    });
  });
}

/**
 * Uploads a recording that was made elsewhere, and creates a moment from it. Returns undefined if the upload was
 * interrupted and continues later.
 */
export async function persistMediaImport(
  input: MediaImport,
  uploadAsset: ComposeServices['uploadAsset'],
): Promise<Moment | undefined> {
  const { title, file, occurred_at, knowledge } = input;
  const { name, size, lastModified } = file;
  // Leave the title out of the fingerprint, so that a retry with another title still counts as the same import.
  const fingerprint = JSON.stringify({ knowledge, name, size, lastModified });
  const first = firstAttempt(fingerprint, occurred_at, title);
  let moment: Moment | undefined;
  try {
    moment = await send(input, { ...first, title: first.title ?? title }, uploadAsset);
  } catch (failure) {
    // If the moment of an earlier import was deleted, this import needs a new key.
    if (!isIdempotencyConflict(failure) && errorCode(failure) !== 'MOMENT_DELETED') throw failure;
    forgetAttempt(fingerprint);
    return persistMediaImport(input, uploadAsset);
  }
  if (!moment) return undefined;
  if (moment.title !== title) await useMomentStore.getState().updateMoment(moment.id, { title });
  forgetAttempt(fingerprint);
  return moment;
}
