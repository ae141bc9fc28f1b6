import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { shareApi } from '#models/shares/api.ts';
import type { ShareContentModeName } from '#models/shares/shareLiveProjection.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { recordContentFailure } from '#transport/telemetry/behaviorAnalytics.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useNow } from '#ui/environment/useNow.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import {
  createShare,
  findShareToSend,
  isOpen,
  listOpenShares,
  removeSharedRecording,
} from './findShare.ts';

export interface SharedSubject {
  momentId: number;
  /** Title of the moment. */
  title: string;
  /** With `follow_recording`, the link shows a running recording as it grows. */
  contentMode?: ShareContentModeName;
}

/** Finds or creates the link to a moment, and adds the recording to it or removes the recording. */
export function useShareLink({ momentId, contentMode = 'snapshot' }: SharedSubject) {
  const { t } = useTranslation();
  const show = useToast();
  const now = useNow(1000);
  const { saving, save } = useSaving();
  /** Token of a link whose last change may not have been saved. The link can't be sent until its content is known. */
  const [unsureToken, setUnsureToken] = useState<string>();

  async function createLink(signal: AbortSignal): Promise<ShareHistoryItem> {
    try {
      return await createShare(momentId, contentMode);
    } catch (failure) {
      if (!signal.aborted) {
        recordContentFailure(momentId, 'share', 'link', failure);
        show(t('detail.shareFailed'), 'error');
      }
      throw failure;
    }
  }

  const link = useLoaded(
    `${momentId} ${contentMode}`,
    async (signal, before?: ShareHistoryItem): Promise<ShareHistoryItem> => {
      const shares = await listOpenShares(momentId);
      // If the user has closed the dialog, don't create a link.
      signal.throwIfAborted();
      const shareToSend = await findShareToSend(shares, contentMode, { signal, before });
      if (shareToSend) {
        // This link was just loaded, so its content is known.
        setUnsureToken(undefined);
        return shareToSend;
      }
      if (!before) return createLink(signal);
      // If the link on screen was ended on another device, show the link as ended. The user may not want a new link.
      return isOpen(before) ? { ...before, revoked_at: new Date().toISOString() } : before;
    },
  );
  const share = link.value;
  const isUsable = share !== undefined && isOpen(share, now);
  const isUnsure = share !== undefined && share.token === unsureToken;
  useRevalidation(link.refresh, { canRefresh: () => !saving && isUsable });

  return {
    ...link,
    share,
    isUsable,
    isUnsure,
    saving,
    canShare: isUsable && !isUnsure && !saving,

    /** Adds the recording to the link on screen, or removes it from all links. */
    async toggleRecording(isWanted: boolean) {
      const saved = await save(async () => {
        if (isWanted) await shareApi.updateShare(share!.token, { include_recording: true });
        else await removeSharedRecording(momentId);
        link.replace({ ...share!, include_recording: isWanted });
      }, t('detail.recordingToggleFailed'));
      setUnsureToken(saved ? undefined : share!.token);
      // Saving may have failed because the link was ended elsewhere, so load it again.
      if (!saved) await link.refresh();
    },
  };
}
