/*
 * Turns an invitation token into a public link and shows it in a sheet with a copy button. Whether
 * the sheet is open follows from the token alone, so the parent opens it by passing a token and
 * closes it by clearing that token. The result of copying is reported as a toast.
 */
import { useTranslation } from '#i18n/texts.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CopyIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useToast } from '#ui/toast/useToast.ts';

interface CreatedInvitationWindowProps {
  /** The token of the new invitation. The window is open while this is set. */
  token?: string;
  /**
   * Has to clear the token in the parent, because this window has no open state of its own.
   */
  onClose: () => void;
}

/** Shows the link of a new invitation, which can't be shown again later. */
export function CreatedInvitationWindow({ token, onClose }: CreatedInvitationWindowProps) {
  const { t } = useTranslation();
  const show = useToast();
  // Stays undefined without a token, which keeps the sheet closed.
  const link = token && publicPageUrl(appRoutes.projectInvitation(token));

  async function copy(): Promise<void> {
    try {
      // The button that calls this is inside the sheet, which is open only while link is defined.
      await copyText(link!);
      show(t('projects.members.copied'), 'success');
    } catch {
      // The window stays open, and its text is select-all, so the link can still be copied by
      // hand.
      show(t('projects.members.copyFailed'), 'error');
    }
  }

  return (
    <FloatingSheet
      open={link !== undefined}
      title={t('projects.members.invitations')}
      width="min(30rem, 100%)"
      onClose={onClose}
    >
      <div className="grid gap-4">
        <p className="text-sm text-pretty text-muted">{t('projects.polish.linkCopyHint')}</p>
        <p className="rounded-md bg-surface p-3 font-mono text-sm wrap-anywhere select-all">
          {link}
        </p>
        <div className="flex flex-wrap justify-end gap-2">
          <Button variant="secondary" onClick={onClose}>
            {t('common.close')}
          </Button>
          <Button data-autofocus="" onClick={() => void copy()}>
            <CopyIcon size={16} />
            {t('projects.members.copy')}
          </Button>
        </div>
      </div>
    </FloatingSheet>
  );
}
