import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import type { useTranscriptBatch } from './useTranscriptBatch.ts';
import './transcriptEdit.css';

interface WithBatch {
  batch: ReturnType<typeof useTranscriptBatch>;
  /** Undefined if the user may not regenerate the summary. */
  onRegenerate?: () => void;
}

/** Says that the transcript was saved, and offers to regenerate the summary. */
function SavedNotice({ batch, onRegenerate }: WithBatch) {
  const { t } = useTranslation();
  return (
    <section className="vl-card grid w-full gap-3 p-4 text-sm">
      <output>
        <strong className="block">{t('detail.transcriptSaved')}</strong>
        {onRegenerate && <span className="text-muted">{t('detail.transcriptSavedHint')}</span>}
      </output>
      <div className="flex flex-wrap gap-2">
        {onRegenerate && (
          <Button
            size="sm"
            onClick={() => {
              batch.endWith('now');
              onRegenerate();
            }}
          >
            {t('detail.regenerateSummary')}
          </Button>
        )}
        <Button
          size="sm"
          variant={onRegenerate ? 'ghost' : 'secondary'}
          onClick={() => batch.endWith('later')}
        >
          {t(onRegenerate ? 'detail.regenerateLater' : 'common.done')}
        </Button>
      </div>
    </section>
  );
}

/**
 * Header of the editor for all lines, with buttons to save and to cancel. After a save it offers to regenerate the
 * summary.
 */
export function TranscriptBatchHeader({
  batch,
  onSave,
  onRegenerate,
}: WithBatch & { onSave: () => void }) {
  const { t } = useTranslation();
  const { rows, busy, isChanged, isTooLong, refusal } = batch;
  return (
    <header className="vl-transcript-batch__header">
      <h2 className="mr-auto text-sm font-semibold">
        {t('detail.transcriptEditing', { n: rows.length })}
      </h2>
      <Button size="sm" variant="ghost" disabled={busy} onClick={batch.cancel}>
        {t('common.cancel')}
      </Button>
      <Button size="sm" loading={busy} disabled={!isChanged || isTooLong} onClick={onSave}>
        {t('common.save')}
      </Button>
      {refusal && (
        <p role="alert" className="w-full text-sm text-danger">
          {refusal}
        </p>
      )}
      {batch.isSaved && !isChanged && <SavedNotice batch={batch} onRegenerate={onRegenerate} />}
    </header>
  );
}
