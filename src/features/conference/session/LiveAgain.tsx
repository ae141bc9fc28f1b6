import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { RadioIcon } from '#ui/icons/icons.ts';
import type { LoadedSession } from './useConferenceSession.ts';

/** Offers the new broadcast to a user who is reading the summary of an earlier broadcast. */
export function LiveAgain({ session: { isLiveAgain, refresh } }: { session: LoadedSession }) {
  const { t } = useTranslation();
  if (!isLiveAgain) return null;
  return (
    <Notice
      tone="accent"
      icon={<RadioIcon size={16} />}
      action={
        <Button size="sm" onClick={() => void refresh().catch(() => {})}>
          {t('conference.watchLive')}
        </Button>
      }
    >
      {t('conference.liveBadge')}
    </Notice>
  );
}
