import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CheckIcon, CopyIcon, ExternalLinkIcon, QrCodeIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { conferenceAudienceLink } from './conferenceAudienceLink.ts';
import { QrCode } from './QrCode.tsx';

interface ConferenceAudienceQrProps {
  conferenceSlug: string;
  sessionId: number;
  sessionTitle: string;
  /** An icon alone. */
  compact?: boolean;
  className?: string;
  /** Under this name the guide points at the button. */
  guideTarget?: string;
  /** For a caller that opens and closes the window itself. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
}

interface InvitationProps {
  link: string;
  title: string;
  isCopied: boolean;
  onCopied: () => void;
}

/** The link in three forms: to scan, to copy and to open. */
function Invitation({ link, title, isCopied, onCopied }: InvitationProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const report = useErrorToast();

  async function copy(): Promise<void> {
    try {
      await copyText(link);
      onCopied();
      toast(t('conference.audienceLinkCopied'), 'success');
    } catch (failure) {
      report(failure, { message: t('common.copyFailed') });
    }
  }

  return (
    <div className="grid justify-items-center gap-5">
      <QrCode value={link} size={240} alt={t('conference.audienceQrAlt', { title })} />
      <label className="grid w-full gap-1.5 text-sm font-medium">
        {t('conference.audienceLink')}
        <input
          type="url"
          readOnly
          value={link}
          className="vl-input text-sm font-normal"
          onFocus={({ target }) => target.select()}
        />
      </label>
      <div className="flex w-full flex-wrap justify-end gap-2">
        <Button variant="outline" size="sm" onClick={() => void copy()}>
          {isCopied ? <CheckIcon size={14} /> : <CopyIcon size={14} />}
          {t(isCopied ? 'common.copied' : 'conference.copyAudienceLink')}
        </Button>
        <Button asChild size="sm">
          <a href={link} target="_blank" rel="noreferrer">
            <ExternalLinkIcon size={14} />
            {t('conference.openAudienceView')}
          </a>
        </Button>
      </div>
    </div>
  );
}

/** Invites the audience of a session: a button, and the window with the link that it opens. */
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
        <Invitation
          link={conferenceAudienceLink(conferenceSlug, sessionId)}
          title={sessionTitle}
          isCopied={isCopied}
          onCopied={() => setCopied(true)}
        />
      </FloatingSheet>
    </>
  );
}
