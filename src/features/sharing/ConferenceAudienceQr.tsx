import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { QrCodeIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { AudienceInvitation } from './AudienceInvitation.tsx';
import { conferenceAudienceLink } from './conferenceAudienceLink.ts';

interface ConferenceAudienceQrProps {
  conferenceSlug: string;
  sessionId: number;
  sessionTitle: string;
  /** Whether the button shows only its icon. */
  compact?: boolean;
  className?: string;
  /** Name by which the guide for organizers finds this button and highlights it. */
  guideTarget?: string;
  /** Set when the caller opens and closes the dialog itself. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
}

/** Shows a button that opens a dialog with the link for the audience of a session. */
export function ConferenceAudienceQr({
  conferenceSlug,
  sessionId,
  sessionTitle,
  compact = false,
  className,
  guideTarget,
  open,
  onOpenChange,
}: ConferenceAudienceQrProps) {
  const { t } = useTranslation();
  const [isOpened, setOpened] = useState(false);
  const [isCopied, setCopied] = useState(false);
  function change(next: boolean): void {
    setCopied(false);
    (onOpenChange ?? setOpened)(next);
  }
  const label = t('conference.audienceQr');
  return (
    <>
      <Button
        variant="ghost"
        size={compact ? 'icon-sm' : 'sm'}
        tooltip={compact}
        aria-label={label}
        className={className}
        data-guide-target={guideTarget}
        onClick={() => change(true)}
      >
        <QrCodeIcon size={compact ? 16 : 14} />
        {!compact && label}
      </Button>
      <FloatingSheet
        open={open ?? isOpened}
        title={
          <>
            {t('conference.audienceQrTitle')}
            <small className="block text-sm font-normal text-muted">{sessionTitle}</small>
          </>
        }
        width={420}
        onClose={() => change(false)}
      >
        <AudienceInvitation
          link={conferenceAudienceLink(conferenceSlug, sessionId)}
          title={sessionTitle}
          isCopied={isCopied}
          onCopied={() => setCopied(true)}
        />
      </FloatingSheet>
    </>
  );
}
