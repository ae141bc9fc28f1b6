import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';

/** Says that the summary is older than the words that it sums up, and offers a new one. */
export function ChangedSinceNotice({ onRegenerate }: { onRegenerate: () => void }) {
  const { t } = useTranslation();
  return (
    <div className="mb-5" data-vl-export-hide="">
      <Notice
        action={
          <Button variant="secondary" size="sm" onClick={onRegenerate}>
            {t('detail.regenerateSummary')}
          </Button>
        }
      >
        <output>{t('detail.transcriptSavedHint')}</output>
      </Notice>
    </div>
  );
}
