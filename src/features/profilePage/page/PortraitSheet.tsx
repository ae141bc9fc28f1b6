/*
 * Collects what the share poster needs: the user's name and personality, the conversation
 * composition of the current month, and the topics of recent attention. Persona and topics come
 * from the profile store, while the composition is requested here. A failed composition request is
 * reported as a toast and doesn't keep the poster from rendering.
 */
import { useEffect } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { insightsApi } from '#features/profile/api.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { ProfileShareSheet } from '#features/sharing/profilePoster/ProfileShareSheet.tsx';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { useTranslation } from '#i18n/texts.ts';
import { recordProfileAction } from '#transport/telemetry/behaviorAnalytics.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { currentMonthKey } from '../composition/monthKey.ts';
import { PersonaImage } from '../persona/PersonaImage.tsx';
import { portraitShares, portraitWords } from './portraitOf.ts';

/** Shows a poster about the user for sharing. Open it only after the user has completed the questionnaire. */
export function PortraitSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const user = useAuthStore((store) => store.user);
  const { profile, onboarding } = useProfileStore();
  // The month is the key of the request, and there is no key while the sheet is closed.
  const { value: composition, error } = useLoaded(open ? currentMonthKey() : undefined, () =>
    insightsApi.getConversationComposition({
      month: currentMonthKey(),
      time_zone: deviceTimeZone(),
    }),
  );
  useEffect(() => {
    // Reported in an effect, so that rendering itself has no side effect and repeated renders with
    // the same error don't report it again.
    if (error !== undefined) report(error, { message: t('common.loadFailed') });
  }, [error, report, t]);

  // Must stay below the hooks. It also guarantees a personality for the poster, even if `open` is
  // set too early.
  if (onboarding?.status !== 'completed' || !onboarding.personality) return null;
  const { personality, starting_point } = onboarding;
  return (
    <ProfileShareSheet
      open={open}
      onClose={onClose}
      name={getUserDisplayName(user) || t('profile.me')}
      personality={personality}
      image={<PersonaImage exportable imageKey={personality.image_key} code={personality.code} />}
      startingPoint={starting_point?.sentence}
      shares={portraitShares(composition)}
      {...portraitWords(profile?.recent_attention?.topics ?? [])}
      onShared={() => recordProfileAction('shared')}
    />
  );
}
