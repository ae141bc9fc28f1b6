import { isHttpUrl } from '#base/isHttpUrl.ts';
import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import type { ComposeMode } from '#features/moments/compose/composeModes.ts';
import { fallbackMomentTitle } from '#features/moments/compose/fallbackMomentTitle.ts';
import {
  type ComposeServices,
  persistMultimodalDraft,
} from '#features/moments/compose/persistMultimodalDraft.ts';
import type {
  ComposeSubmission,
  OnProgress,
  SubmitCompose,
} from '#features/moments/compose/submission.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { requestSummary } from '#features/moments/processing/requestSummary.ts';
import { useMomentProcessingNotice } from '#features/moments/processing/useMomentProcessingNotice.ts';
import { t } from '#i18n/texts.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { Moment, MomentAsset } from '#models/moments/moment.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNetworkFailure } from '#transport/failures/errors.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { firstAttempt, forgetAttempt } from './noteIdempotencyKeys.ts';

/** Files that are already uploaded. A retry doesn't upload them again. */
let uploaded = new WeakMap<File, MomentAsset>();
onSessionReset(() => {
  uploaded = new WeakMap();
});

const uploadAsset: ComposeServices['uploadAsset'] = async (file, kind, onProgress, checkpoint) => {
  const { uploadMomentAsset } = await import('#models/assets/uploadMomentAsset.ts');
  const asset =
    uploaded.get(file) ?? (await uploadMomentAsset(file, kind, { onProgress, checkpoint }));
  uploaded.set(file, asset);
  return asset;
};

/** Creates a moment. A retry with the same content creates no second moment. */
const createMoment: ComposeServices['createMoment'] = async ({
  occurred_at = new Date().toISOString(),
  ...what
}) => {
  const fingerprint = JSON.stringify(what);
  const { occurredAt, key } = firstAttempt(fingerprint, occurred_at);
  const input = { ...what, occurred_at: occurredAt, idempotency_key: key };
  const isSameSession = sessionGuard();
  const create = () => useMomentStore.getState().createMoment(input);
  const moment = await create().catch((failure: unknown) => {
    if (!isNetworkFailure(failure) || !isSameSession()) throw failure;
    // Only the response may have been lost. Repeat the same request now, because the user may change the text before
    // the next attempt, and that would create a second moment.
    return create();
  });
  forgetAttempt(fingerprint);
  return moment;
};

/** Saves a note with files. A retry uses the same upload keys, so that the service creates only one moment. */
async function saveWithFiles({
  occurred_at,
  files,
  ...words
}: Parameters<typeof persistMultimodalDraft>[0]): Promise<Moment> {
  const fileFingerprints = files.map(({ name, size, lastModified }) => [name, size, lastModified]);
  const fingerprint = JSON.stringify({ ...words, about: fileFingerprints });
  const { key } = firstAttempt(fingerprint, occurred_at);
  const moment = await persistMultimodalDraft(
    { ...words, occurred_at, files },
    {
      uploadAsset: (file, kind) =>
        uploadAsset(file, kind, undefined, { clientUploadKey: `${key}:${files.indexOf(file)}` }),
      createMoment(input) {
        // If the response gets lost and the user then changes the note, the changed note needs files of its own.
        for (const file of files) uploaded.delete(file);
        return createMoment(input);
      },
    },
  );
  forgetAttempt(fingerprint);
  return moment;
}

/** Returns why these files can't be saved together, or undefined if they can. */
function refusalOf({ files, text }: ComposeSubmission): string | undefined {
  const isMixed = files.length > 1 || text.trim() !== '';
  if (files.some(assetFileRules.isMedia))
    return isMixed ? t('record.mediaImportStandalone') : undefined;
  const { skippedKey } = assetFileRules.admit(files);
  return skippedKey && t(skippedKey);
}

async function send(
  { title, text, uri, files, knowledge }: ComposeSubmission,
  isLink: boolean,
  onProgress?: OnProgress,
): Promise<Moment | undefined> {
  const name = isLink ? uri.trim() : (files[0]?.name ?? '');
  const label = t(isLink ? 'record.linkMode' : 'record.multimodalMode');
  const draft = {
    title: title.trim() || fallbackMomentTitle(text, name, label),
    occurred_at: new Date().toISOString(),
    knowledge,
  };
  if (isLink) {
    const source = { type: 'link' as const, uri: uri.trim(), text: text.trim() || undefined };
    return createMoment({ ...draft, type: 'link', sources: [source] });
  }
  const media = files.find(assetFileRules.isMedia);
  if (!media) return saveWithFiles({ ...draft, text, files });
  const { persistMediaImport } = await import('./persistMediaImport.ts');
  return persistMediaImport({ ...draft, file: media, onProgress }, uploadAsset);
}

/**
 * Returns a function that creates a moment from a text, files, a link or an imported recording. The function creates only
 * one moment at a time.
 */
export function useSubmitCompose(mode: ComposeMode = 'audio', onSaved: () => void = () => {}) {
  const show = useToast();
  const { saving: busy, save } = useSaving();
  const noteProcessingFailure = useMomentProcessingNotice();
  const isLink = mode === 'link';

  const submitCompose: SubmitCompose = async (submission, onProgress) => {
    if (isLink && !isHttpUrl(submission.uri)) return false;
    const refusal = isLink ? undefined : refusalOf(submission);
    if (refusal) {
      show(refusal, 'error');
      return false;
    }
    const imported = submission.files.find(assetFileRules.isMedia);
    // The id of the new moment, or 0 if the upload of an import continues later.
    let id = 0;
    const work = async () => {
      const moment = await withUnloadWarning(() => send(submission, isLink, onProgress));
      if (!moment) return;
      ({ id } = moment);
      requestSummary(id).catch((failure: unknown) =>
        noteProcessingFailure(
          failure,
          t(isLink ? 'record.linkProcessingFailed' : 'record.savedProcessingFailed'),
        ),
      );
    };
    const isSaved = await save(work, (failure) =>
      imported
        ? t('record.importFailed', { name: imported.name, reason: errorMessage(failure) })
        : undefined,
    );
    if (!isSaved) return false;
    onSaved();
    if (!id) {
      show(t('record.waitingToast'), 'info');
      return true;
    }
    const open = () => openAppPath(appRoutes.moment(id));
    show(t('record.savedGenerating'), 'success', {
      action: { label: t('common.view'), onClick: open },
    });
    return true;
  };
  return { busy, submitCompose };
}
