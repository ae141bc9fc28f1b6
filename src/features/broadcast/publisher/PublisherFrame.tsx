/*
 * Gives the real panel and the one of the guide the same layout, and both places that offer a
 * start the same button.
 */
import './publisher.css';
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { RadioIcon } from '#ui/icons/icons.ts';

interface PublisherFrameProps {
  stage: ReactNode;
  /** Shown under the stage. */
  note?: ReactNode;
  /** Shown beside the stage. */
  action?: ReactNode;
}

/**
 * `action` may be false, as when a caller controls the broadcast. The whole side column then
 * disappears, including its title, and the section keeps its name through `aria-label`.
 */
export function PublisherFrame({ stage, note, action }: PublisherFrameProps) {
  const { t } = useTranslation();
  return (
    <section aria-label={t('conference.media.publisherTitle')} className="vl-publisher">
      <div className="flex min-w-0 flex-col gap-2">
        <div className="vl-publisher-stage">{stage}</div>
        {note}
      </div>
      {action && (
        <div className="flex min-w-0 flex-col items-start justify-center gap-2">
          <p className="text-xs font-medium text-muted">{t('conference.media.publisherTitle')}</p>
          {action}
        </div>
      )}
    </section>
  );
}

interface StartBroadcastButtonProps {
  loading?: boolean;
  disabled?: boolean;
  onClick?: () => void;
}

/**
 * The props are spread after `size`, so `loading` and `disabled` reach the button unchanged and
 * may be left out.
 */
export function StartBroadcastButton(props: StartBroadcastButtonProps) {
  const { t } = useTranslation();
  return (
    <Button size="sm" {...props}>
      <RadioIcon size={14} />
      {t('conference.media.startBroadcast')}
    </Button>
  );
}
