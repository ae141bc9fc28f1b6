import type { ComponentProps, ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { HardDriveIcon, XIcon } from '#ui/icons/icons.ts';

interface WaitingCardProps extends ComponentProps<'section'> {
  /** Set if the user doesn't have to do anything. */
  isCalm?: boolean;
  /** Buttons beside the one that closes the card. */
  actions?: ReactNode;
  /** Called when the user closes the card. Undefined if the card can't be closed. */
  onPutAway?: () => void;
}

/** Shows a message about a recording that exists only on this device. */
export function WaitingCard({
  isCalm = false,
  actions,
  onPutAway,
  children,
  ...section
}: WaitingCardProps) {
  const { t } = useTranslation();
  return (
    <section
      {...section}
      className={cn(
        'vl-card flex items-start gap-3 py-3 pr-3 pl-4 text-sm',
        onPutAway && 'shadow-lg',
      )}
    >
      <HardDriveIcon
        size={18}
        aria-hidden
        className={cn('mt-1.5 shrink-0', isCalm ? 'text-muted' : 'text-danger')}
      />
      {children}
      <div className="flex items-center">
        {actions}
        {onPutAway && (
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label={t('common.collapse')}
            onClick={onPutAway}
          >
            <XIcon size={16} />
          </Button>
        )}
      </div>
    </section>
  );
}
