import { useTranslation } from '#i18n/texts.ts';
import { Notice } from '#ui/base/Notice.tsx';
import { Badge } from '#ui/common/Badge.tsx';

/** Tells the visitor that this shared meeting is only a sample. */
export function ShareDemoNotice({ synthetic }: { synthetic: boolean }) {
  const { t } = useTranslation();
  return (
    <Notice icon={<Badge tone="accent">{t('ui2.miniProgram.demo.badge')}</Badge>}>
      <p>{t('ui2.miniProgram.demo.notice')}</p>
      {synthetic && <p>{t('ui2.miniProgram.demo.synthetic')}</p>}
    </Notice>
  );
}
