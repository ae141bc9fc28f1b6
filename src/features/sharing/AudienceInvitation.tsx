/*
 * Presents one link in three forms, all built from the same `link` value, so the QR code, the text
 * field and the opening button lead to the same place. Copying reports back through `onCopied`,
 * and the caller then passes `isCopied` to switch the icon and the label. No state is held here.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CheckIcon, CopyIcon, ExternalLinkIcon } from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { QrCode } from './QrCode.tsx';

interface AudienceInvitationProps {
  link: string;
  title: string;
  /**
   * Held by the caller, which can reset it: ConferenceAudienceQr clears it whenever its dialog
   * opens or closes.
   */
  isCopied: boolean;
  onCopied: () => void;
}

/** Shows the link to a conference session: as a QR code, as text to copy, and as a button that opens the session. */
export function AudienceInvitation({ link, title, isCopied, onCopied }: AudienceInvitationProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const report = useErrorToast();

  // Failures while copying end in the catch block, so the click handler can drop the promise.
  async function copy(): Promise<void> {
    try {
      // Must finish before `onCopied`, or the check mark would appear even when copying failed.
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
