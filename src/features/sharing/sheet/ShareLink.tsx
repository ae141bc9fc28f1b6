/*
 * Shows the address in a read-only field that selects its whole text on focus, ready for copying
 * by hand. The buttons to open the page and to end the link are there only while `isUsable` is
 * true, whereas the expiry date also stays visible for a link that has ended. The component keeps
 * no state: its parent decides what is allowed and carries out the ending.
 */
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { Button } from '#ui/base/Button.tsx';
import { ExternalLinkIcon, Link2OffIcon } from '#ui/icons/icons.ts';

interface ShareLinkProps {
  share: ShareHistoryItem;
  url: string;
  /** Whether the link still works. */
  isUsable: boolean;
  /**
   * Blocks only the button that opens the page. The button that ends the link depends on `saving`
   * alone, so a link with uncertain content can still be ended.
   */
  canShare: boolean;
  /** Whether a change of the link is being saved. */
  saving: boolean;
  /**
   * Called directly on click, so the caller has to ask for confirmation.
   */
  onRevoke: () => void;
}

/** Shows the address of a link, with buttons to open the page and to end the link. */
export function ShareLink({ share, url, isUsable, canShare, saving, onRevoke }: ShareLinkProps) {
  const { t } = useTranslation();
  return (
    <div className="grid gap-2">
      <div className="flex items-center gap-1">
        <input
          readOnly
          value={url}
          aria-label={t('detail.shareLinkLabel')}
          className="vl-input min-w-0 flex-1 text-sm"
          onFocus={({ target }) => target.select()}
        />
        {isUsable && (
          <>
            <Button
              variant="ghost"
              size="icon-sm"
              tooltip
              aria-label={t('common.view')}
              disabled={!canShare}
              onClick={() => window.open(url, '_blank', 'noopener,noreferrer')}
            >
              <ExternalLinkIcon size={16} />
            </Button>
            <Button
              variant="ghost"
              size="icon-sm"
              tooltip
              aria-label={t('shareManagement.revoke')}
              disabled={saving}
              onClick={onRevoke}
            >
              <Link2OffIcon size={16} />
            </Button>
          </>
        )}
      </div>
      {share.expires_at && (
        <p className="text-xs text-muted">
          {t('shareManagement.expires', { date: formatDateTime(share.expires_at) })}
        </p>
      )}
    </div>
  );
}
