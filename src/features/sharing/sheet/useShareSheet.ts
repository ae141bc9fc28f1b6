import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { shareApi } from '#models/shares/api.ts';
import type { ShareContentModeName } from '#models/shares/shareLiveProjection.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import {
  recordContentAction,
  recordContentFailure,
  recordMomentShared,
} from '#transport/telemetry/behaviorAnalytics.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useNow } from '#ui/environment/useNow.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { sharePageUrl } from '../sharePageUrl.ts';
import {
  createShare,
  endSharing,
  findSentShare,
  isOpen,
  listOpenShares,
  removeSharedRecording,
} from './findShare.ts';
import { systemShareText } from './systemShare.ts';

export interface SharedSubject {
  momentId: number;
  /** Title of the moment. */
  title: string;
  /** With `follow_recording`, the link shows a running recording as it grows. */
  contentMode?: ShareContentModeName;
}

/** Finds or creates the link to a moment, and provides the actions of the share dialog. */
export function useShareSheet({ momentId, title, contentMode = 'snapshot' }: SharedSubject) {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const user = useAuthStore((session) => session.user);
  const now = useNow(1000);
  const { saving, save } = useSaving();
  const [copiedToken, setCopiedToken] = useState<string>();
  /** Token of a link whose last change may not have been saved. The link can't be sent until its content is known. */
  const [unsureToken, setUnsureToken] = useState<string>();

  const link = useLoaded(
    `${momentId} ${contentMode}`,
    async (signal, before?: ShareHistoryItem): Promise<ShareHistoryItem> => {
      const shares = await listOpenShares(momentId);
      // If the user has closed the dialog, don't create a link.
      signal.throwIfAborted();
      const sentShare = await findSentShare(shares, contentMode, { signal, before });
      if (sentShare) {
        // This link was just loaded, so its content is known.
        setUnsureToken(undefined);
        return sentShare;
      }
      // If the link on screen was ended on another device, show the link as ended. The user may not want a new link.
      if (before)
        return isOpen(before) ? { ...before, revoked_at: new Date().toISOString() } : before;
      try {
        return await createShare(momentId, contentMode);
      } catch (failure) {
        if (!signal.aborted) {
          recordContentFailure(momentId, 'share', 'link', failure);
          show(t('detail.shareFailed'), 'error');
        }
        throw failure;
      }
    },
  );
  const share = link.value;
  const url = share && sharePageUrl(share.token);
  const isUsable = share !== undefined && isOpen(share, now);
  const isUnsure = share !== undefined && share.token === unsureToken;
  useRevalidation(link.refresh, { canRefresh: () => !saving && isUsable });

  const wantsInvite = share && !share.invite_text && contentMode === 'snapshot';
  const invite = useLoaded(wantsInvite ? share.token : undefined, async (signal) => {
    try {
      return (await shareApi.generateShareInvite(share!.token, { signal })).invite_text;
    } catch (failure) {
      if (!isAbortError(failure)) show(t('detail.inviteFailed'), 'error');
      throw failure;
    }
  });

  function message(): string {
    const written = share?.invite_text || invite.value;
    const words =
      contentMode === 'follow_recording'
        ? t('liveShare.invitation')
        : written || t('detail.inviteFallback', { title: title || 'Vorlane' });
    const name = getUserDisplayName(user) || t('detail.inviteSharerFallback');
    return t('detail.inviteTemplate', { name, invite: words, url });
  }

  function recordShare(channel: 'copy' | 'system') {
    recordMomentShared(momentId, channel);
    recordContentAction(momentId, 'share', 'link', 'succeeded');
    shareApi.recordExternalShare(momentId, 'link', share!.token).catch(() => {});
  }

  function reportShare(failure: unknown, text: string) {
    recordContentFailure(momentId, 'share', 'link', failure);
    report(failure, { message: text });
  }

  return {
    share,
    url,
    error: link.error,
    isLoading: link.loading,
    reload: link.reload,
    isUsable,
    isUnsure,
    saving,
    copied: share !== undefined && share.token === copiedToken,
    canShare: isUsable && !isUnsure && !saving,

    async copyInvitation() {
      try {
        await copyText(message());
      } catch (failure) {
        reportShare(failure, t('common.copyFailed'));
        return;
      }
      setCopiedToken(share!.token);
      recordShare('copy');
      show(t('detail.inviteCopied'), 'success');
    },

    async shareBySystem() {
      try {
        const shared = await systemShareText({ title: title || 'Vorlane', text: message() });
        if (shared) recordShare('system');
      } catch (failure) {
        reportShare(failure, t('detail.shareFailed'));
      }
    },

    /** Adds the recording to the link on screen, or removes it from all links. */
    async toggleRecording(isWanted: boolean) {
      const saved = await save(async () => {
        if (isWanted) await shareApi.updateShare(share!.token, { include_recording: true });
        else await removeSharedRecording(momentId);
        link.replace({ ...share!, include_recording: isWanted });
        setCopiedToken(undefined);
      }, t('detail.recordingToggleFailed'));
      setUnsureToken(saved ? undefined : share!.token);
      // Saving may have failed because the link was ended elsewhere, so load it again.
      if (!saved) await link.refresh();
    },

    endSharing: () => endSharing(momentId),
  };
}
