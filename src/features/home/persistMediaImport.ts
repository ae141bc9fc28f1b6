import type { CreateMomentInput, KnowledgePlacement } from '#models/moments/calls.ts';
import type { ComposeServices } from '#features/moments/compose/persistMultimodalDraft.ts';
import type { NoteRequest } from '#features/upload/copies/keepWhileSent.ts';
import type { OnProgress } from '#features/moments/compose/submission.ts';
import { type Moment, momentSourceFromAsset } from '#models/moments/moment.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';

interface MediaImport {
  title: string;
  file: File;
  occurred_at: string;
  knowledge?: KnowledgePlacement;
  onProgress?: OnProgress;
}

/** Makes a moment of a recording that was made elsewhere. */
export async function persistMediaImport(
  media: MediaImport,
  services: ComposeServices,
): Promise<Moment> {
  const { title, file, occurred_at: occurredAt, knowledge } = media;
  const { keepWhileSent } = await import('#features/upload/copies/keepWhileSent.ts');
  return keepWhileSent(file, { title, type: 'file', occurredAt, knowledge }, (note) =>
    sendMedia(media, services, note),
  );
}

async function sendMedia(
  { title, file, occurred_at, knowledge, onProgress }: MediaImport,
  { uploadAsset, createMoment }: ComposeServices,
  note: NoteRequest,
): Promise<Moment> {
  const asset = await uploadAsset(file, assetFileRules.importKind(file), onProgress);
  const input: CreateMomentInput = {
    title,
    type: 'file',
    occurred_at,
    sources: [momentSourceFromAsset(asset)],
    knowledge,
  };
  return createMoment(input, ({ occurredAt, key: idempotencyKey }) =>
    note(asset, { title, type: 'file', occurredAt, knowledge, idempotencyKey }),
  );
}
