/*
 * Composes the invitation from the user's name, a text and the address, and sends it by copying or
 * through the system's share dialog. A missing text is generated in the background, but sending
 * doesn't wait for it and uses fallback words until then. Both ways record a success only after
 * the text was really handed over, and report failures.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { shareApi } from '#models/shares/api.ts';
import type { ShareHistoryItem } from '#models/shares/shareMappers.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import {
  recordContentAction,
  recordContentFailure,
  recordMomentShared,
} from '#transport/telemetry/behaviorAnalytics.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { sharePageUrl } from '../sharePageUrl.ts';
import { systemShareText } from './systemShare.ts';
import type { SharedSubject } from './useShareLink.ts';

/** Generates the text that invites others to open a link, and sends it. `share` is undefined until the link has loaded. */
export function useInvitation(
  { momentId, title, contentMode = 'snapshot' }: SharedSubject,
  share?: ShareHistoryItem,
) {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const user = useAuthStore((session) => session.user);
  // Keeps the whole share as it was when copied, not just its token. Switching the recording on or
  // off therefore ends the copied state.
  const [copied, setCopied] = useState<ShareHistoryItem>();

  // Links to a running recording use a fixed text, so nothing is generated for them.
  const wantsText = share && !share.invite_text && contentMode === 'snapshot';
  // The key exists only when there is a share, which is why the loader can rely on `share!`.
  const generated = useLoaded(wantsText ? share.token : undefined, async (signal) => {
    try {
      return (await shareApi.generateShareInvite(share!.token, { signal })).invite_text;
    } catch (failure) {
      // An abort, such as on closing the dialog, isn't a failure to tell the user about.
      if (!isAbortError(failure)) show(t('detail.inviteFailed'), 'error');
      throw failure;
    }
  });

  function message(): string {
    // `||` also skips an empty text, which a newly created link has.
    const written = share?.invite_text || generated.value;
    const invite =
      contentMode === 'follow_recording'
        ? t('liveShare.invitation')
        : written || t('detail.inviteFallback', { title: title || 'Vorlane' });
    const name = getUserDisplayName(user) || t('detail.inviteSharerFallback');
    return t('detail.inviteTemplate', { name, invite, url: sharePageUrl(share!.token) });
  }

  function recordShare(channel: 'copy' | 'system') {
    recordMomentShared(momentId, channel);
    recordContentAction(momentId, 'share', 'link', 'succeeded');
    // A failure to record is ignored, because the invitation has already been sent.
    shareApi.recordExternalShare(momentId, 'link', share!.token).catch(() => {});
  }

  function reportFailure(failure: unknown, text: string) {
    recordContentFailure(momentId, 'share', 'link', failure);
    report(failure, { message: text });
  }

  return {
    /** Whether the user has copied an invitation to what the link shows now. */
    isCopied:
      share !== undefined &&
      copied?.token === share.token &&
      copied.include_recording === share.include_recording,

    async copy() {
      try {
        await copyText(message());
      } catch (failure) {
        reportFailure(failure, t('common.copyFailed'));
        // Stops here so that a failed copy is neither marked as copied nor recorded as shared.
        return;
      }
      setCopied(share);
      recordShare('copy');
      show(t('detail.inviteCopied'), 'success');
    },

    async shareBySystem() {
      try {
        const shared = await systemShareText({ title: title || 'Vorlane', text: message() });
        // False means that the user closed the system's dialog, so nothing is recorded.
        if (shared) recordShare('system');
      } catch (failure) {
        reportFailure(failure, t('detail.shareFailed'));
      }
    },
  };
}
