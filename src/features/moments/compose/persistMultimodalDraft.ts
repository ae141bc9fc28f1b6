import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { t } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { AssetKind } from '#models/assets/uploadOptions.ts';
import type { CreateMomentInput, KnowledgePlacement } from '#models/moments/calls.ts';
import { type Moment, type MomentAsset, momentSourceFromAsset } from '#models/moments/moment.ts';
import type { OnProgress } from './submission.ts';

/** The requests that are needed to create a moment with files. */
export interface ComposeServices {
  uploadAsset: (
    file: File,
    kind: AssetKind,
    onProgress?: OnProgress,
    checkpoint?: UploadCheckpoint,
  ) => Promise<MomentAsset>;
  createMoment: (input: CreateMomentInput) => Promise<Moment>;
}

interface MultimodalDraft {
  title: string;
  text: string;
  files: File[];
  occurred_at: string;
  knowledge?: KnowledgePlacement;
}

/** Uploads two files at a time. Returns the assets in the order of the files. */
async function uploadAll(
  files: File[],
  uploadAsset: ComposeServices['uploadAsset'],
): Promise<MomentAsset[]> {
  const assets: MomentAsset[] = [];
  const waiting = [...files.entries()];
  async function uploadNext(): Promise<void> {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [index, file] = next;
      assets[index] = await uploadAsset(file, assetFileRules.kind(file));
    }
  }
  try {
    await Promise.all([uploadNext(), uploadNext()]);
  } finally {
    waiting.length = 0;
  }
  return assets;
}

/** Creates a moment from a text and files. Throws before any upload if a file is not accepted. */
export async function persistMultimodalDraft(
  { title, text, files, occurred_at, knowledge }: MultimodalDraft,
  { uploadAsset, createMoment }: ComposeServices,
): Promise<Moment> {
  const { skippedKey } = assetFileRules.admit(files);
  if (skippedKey) throw new Error(t(skippedKey));
  const assets = await uploadAll(files, uploadAsset);
  const own = text.trim();
  return createMoment({
    title,
    type: 'multimodal',
    occurred_at,
    knowledge,
    sources: [
      ...(own ? [{ type: 'text' as const, text: own }] : []),
      ...assets.map(momentSourceFromAsset),
    ],
  });
}
