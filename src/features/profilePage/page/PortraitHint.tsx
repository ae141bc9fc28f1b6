import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';

/** Tells the user that they can share their portrait only after completing the questionnaire. */
export function PortraitHint({ onBegin }: { onBegin: () => void }) {
  const { t } = useTranslation();
  return (
    <Notice
      tone="accent"
      action={
        <Button size="sm" onClick={onBegin}>
          {t('profileShare.hintCta')}
        </Button>
      }
    >
      <b>{t('profileShare.hintTitle')}</b>
      <br />
      {t('profileShare.hintMeta')}
    </Notice>
  );
}
