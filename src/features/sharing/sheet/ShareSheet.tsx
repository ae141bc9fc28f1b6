/*
 * Builds the dialog for sharing a moment. `ShareSheet` draws the frame and mounts `Sharing` only
 * while it is open, so a link is looked up or created only then. `Sharing` passes the link from
 * `useShareLink` on to `useInvitation`, and shows an error, a placeholder or the controls. The
 * controls that send the link are disabled while `canShare` is false. Ending asks for
 * confirmation, ends all links to the moment and closes the dialog.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Switch } from '#ui/base/Switch.tsx';
import { Share2Icon } from '#ui/icons/icons.ts';
import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { sharePageUrl } from '../sharePageUrl.ts';
import { MiniProgramCodeButton } from '../wechat/MiniProgramCodeButton.tsx';
import { canOpenMiniProgram, isWechatInstalled } from '../wechat/plugin.ts';
import { WechatShareButton } from '../wechat/WechatShareButton.tsx';
import { endSharing } from './findShare.ts';
import { ShareLink } from './ShareLink.tsx';
import { ShareSkeleton } from './ShareSkeleton.tsx';
import { ShareTile } from './ShareTile.tsx';
import { canSystemShare } from './systemShare.ts';
import { useInvitation } from './useInvitation.ts';
import { type SharedSubject, useShareLink } from './useShareLink.ts';

interface ShareSheetProps extends SharedSubject {
  open: boolean;
  onClose: () => void;
  /**
   * Decides whether the switch for the recording is shown. Whether the link includes the recording
   * is a separate matter, held in `share.include_recording`.
   */
  hasRecording: boolean;
  /** Button that saves the moment as a picture. */
  imageShare?: ReactNode;
}

/**
 * All hooks must stay above the two early returns, because React needs the same hooks in the same
 * order on every render.
 */
function Sharing({ onClose, hasRecording, imageShare, ...subject }: Omit<ShareSheetProps, 'open'>) {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const recordingId = useId();
  const [confirm, confirmDialog] = useConfirm();
  // Counts as false until the check has finished, so the button for the code can appear first and
  // then give way to the WeChat button.
  const { value: hasWechat = false } = useLoaded('wechat', isWechatInstalled);
  // `subject` is a new object on each render. That doesn't load the link again, because the hook
  // builds its key from the values, such as `7 snapshot`.
  const link = useShareLink(subject);
  const { share, canShare, isUsable, isUnsure, saving } = link;
  const invitation = useInvitation(subject, share);

  // Must come before the check for `share`, which is also undefined after a failed first load.
  // Otherwise the placeholder would hide the error.
  if (link.error !== undefined)
    return (
      <LoadFailedView
        variant="inline"
        message={t('detail.shareFailed')}
        cause={link.error}
        onRetry={link.reload}
      />
    );
  // Two tiles are certain: copying and one of the two WeChat variants. With system sharing and a
  // picture button, the count is 2 + 1 + 1 = 4.
  if (!share)
    return (
      <ShareSkeleton
        hasRecording={hasRecording}
        tiles={2 + Number(canSystemShare()) + Number(Boolean(imageShare))}
      />
    );

  // Ends every open link to the moment, including those on posters, and not just the one on
  // screen.
  async function revoke() {
    const revoked = await confirm({
      title: t('shareManagement.revokeTitle'),
      description: t('shareManagement.revokeHint'),
      confirmLabel: t('shareManagement.revoke'),
      danger: true,
      async action() {
        try {
          await endSharing(subject.momentId);
        } catch (failure) {
          // Reports the failure and then passes it on, because an action that completes normally
          // would tell `confirm` that the links were ended.
          report(failure);
          throw failure;
        }
      },
    });
    if (!revoked) return;
    // `share` isn't replaced after the links end, so it would still count as usable here if the
    // dialog stayed open.
    show(t('shareManagement.revoked'), 'success');
    onClose();
  }

  const url = sharePageUrl(share.token);
  // A title of spaces alone counts as empty here. Only the WeChat buttons get this value, since
  // `useInvitation` receives the title untrimmed.
  const title = subject.title.trim() || 'Vorlane';
  // Used by both WeChat buttons. Their `key` is the token, so a different link mounts them afresh.
  const wechat = { token: share.token, url, title, disabled: !canShare };
  // The switch shows `share.include_recording`, which changes only after a successful save, so a
  // failed change leaves it where it was. The warning about uncertain content needs a usable link;
  // an ended one gets the notice below its address instead.
  return (
    <div className="grid gap-6">
      {hasRecording && (
        <section aria-label={t('detail.shareSettings')} className="flex items-center gap-4">
          <div className="min-w-0 flex-1 text-sm">
            <label htmlFor={recordingId}>{t('detail.shareRecordingToggle')}</label>
            {isUnsure && isUsable ? (
              <p role="alert" className="text-xs text-danger">
                {t('shareManagement.saveFailed')}
              </p>
            ) : (
              <p className="text-xs text-muted">
                {t(share.include_recording ? 'detail.shareHeard' : 'detail.shareUnheard')}
              </p>
            )}
          </div>
          <Switch
            id={recordingId}
            checked={share.include_recording}
            loading={saving}
            disabled={!isUsable}
            onChange={(include) => void link.toggleRecording(include)}
          />
        </section>
      )}
      <ShareLink
        share={share}
        url={url}
        isUsable={isUsable}
        canShare={canShare}
        saving={saving}
        onRevoke={() => void revoke()}
      />
      {!isUsable && (
        <output className="text-sm text-muted">
          {t(share.revoked_at ? 'shareManagement.revoked' : 'shareManagement.expired')}
        </output>
      )}
      <section
        aria-label={t('detail.shareTo')}
        className="grid grid-cols-[repeat(auto-fill,minmax(4.25rem,1fr))] gap-2 sm:grid-cols-4"
      >
        <ShareTile
          icon={
            <MorphIcon
              icon={invitation.isCopied ? iconShapes.check : iconShapes.copy}
              size={20}
              reducedMotion="user"
            />
          }
          label={t(invitation.isCopied ? 'common.copied' : 'detail.copyInvite')}
          disabled={!canShare}
          onClick={() => void invitation.copy()}
        />
        {canSystemShare() && (
          <ShareTile
            icon={<Share2Icon size={20} />}
            label={t('detail.systemShareShort')}
            disabled={!canShare}
            onClick={() => void invitation.shareBySystem()}
          />
        )}
        {imageShare}
        {isUsable && hasWechat && <WechatShareButton key={share.token} {...wechat} />}
        {isUsable && !hasWechat && (
          <MiniProgramCodeButton key={share.token} token={share.token} disabled={!canShare} />
        )}
      </section>
      {isUsable && hasWechat && canOpenMiniProgram() && (
        <WechatShareButton key={share.token} {...wechat} action="open" />
      )}
      {confirmDialog}
    </div>
  );
}

/** Shows a dialog that creates a link to a moment, for people without an account, and offers ways to send it. */
export function ShareSheet({ open, ...sharing }: ShareSheetProps) {
  const { t } = useTranslation();
  const { title, contentMode, onClose } = sharing;
  // Affects only the heading and the hint here. A live share without a title gets a general
  // heading, and any other share without one gets the fallback name.
  const isLive = contentMode === 'follow_recording';
  return (
    <FloatingSheet
      open={open}
      onClose={onClose}
      title={
        isLive && !title
          ? t('liveShare.action')
          : t('detail.shareNamed', { title: title || 'Vorlane' })
      }
      width={440}
    >
      <p className="mb-5 text-sm text-muted">{t(isLive ? 'liveShare.hint' : 'detail.shareHint')}</p>
      {open && <Sharing {...sharing} />}
    </FloatingSheet>
  );
}
