/*
 * Provides the state and actions of the invitation page. The personal code and the offer load
 * together as one value, which is refreshed on revalidation and fully reloaded by `renew`. The
 * copy action reads that same value.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { referralApi } from './api.ts';
import { buildReferralUrl } from './invitation.ts';

/**
 * Both requests run in parallel, and if either fails, the whole load fails. The two results have
 * no field names in common, so the merge loses nothing.
 */
async function loadInvitation() {
  const [personal, offer] = await Promise.all([
    referralApi.getPersonalReferral(),
    referralApi.getReferralOffer(),
  ]);
  return { ...personal, ...offer };
}

/** Loads the user's invitation code and the current offer, and copies the code or the link. */
export function useInvitationWorkspace() {
  const { t } = useTranslation();
  const toast = useToast();
  const userId = useAuthStore(({ user }) => user?.id);
  const invitation = useLoaded(userId, loadInvitation);
  const { value: data, reload, refresh: refreshInvitation } = invitation;
  // The offer may have ended since it was loaded.
  useRevalidation(refreshInvitation);
  const [rules, setRules] = useState(false);
  /** Increases when the history of redemptions should reload. */
  const [refresh, setRefresh] = useState(0);

  async function copy(asLink: boolean): Promise<void> {
    // Nothing can be copied until the first load has finished.
    if (!data) return;
    // A link that buildReferralUrl refuses ends in the same error message as a clipboard failure.
    try {
      const { code, url } = data;
      await copyText(asLink ? buildReferralUrl(url, getPublicSiteOrigin(), code) : code);
      toast(t(asLink ? 'invitation.copied' : 'invitation.referral.copied'), 'success');
    } catch {
      toast(t('invitation.copyFailed'), 'error');
    }
  }

  // The counter and the reload belong together: one signals the history, the other updates the
  // code and the offer.
  function renew(): void {
    setRefresh((count) => count + 1);
    void reload();
  }

  return { userId, invitation, data, rules, setRules, refresh, copy, renew };
}
