/*
 * Chooses the suggestions that the onboarding demo offers. Those made for the signed-in user come
 * first; otherwise translated texts stand in for the work options and preset topics for the
 * interests.
 */
import { useState } from 'react';
import { accountApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { loadPresetKeywords } from '#features/profilePage/attention/presetKeywords.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

export type WorkOptions = NonNullable<UserOnboardingRecord['work_options']>;

/** Returns the occupations and industries that the service suggests to the signed-in user, in the current language. */
function useServiceOptions(): WorkOptions | undefined {
  const { language } = useTranslation();
  const userId = useAuthStore(({ user }) => user?.id);
  const known = useAuthStore(({ onboarding }) => onboarding?.work_options);
  // Changes with the user and the language, and is undefined for visitors who aren't signed in.
  const subject = userId === undefined ? undefined : `${userId} ${language}`;
  const [firstSubject] = useState(subject);
  // The stored suggestions are used only while the user and language are those of the first
  // render. After a change of language they would still be in the old one.
  const own = subject && subject === firstSubject ? known : undefined;
  // Load the suggestions again when the language or the stored suggestions change.
  const { value } = useLoaded(subject && JSON.stringify([subject, own]), () =>
    accountApi.getUserOnboarding(),
  );
  return value?.work_options ?? own;
}

export function useOfferedWork(): WorkOptions {
  const { t } = useTranslation();
  const { occupations = [], industries = [] } = useServiceOptions() ?? {};
  // Each list falls back on its own. The translated text separates its entries with "|", so "A|B"
  // gives two options.
  const orSuggested = (options: string[], suggestions: string) =>
    options.length > 0 ? options : suggestions.split('|');
  return {
    occupations: orSuggested(occupations, t('onboard.occupationSuggestions')),
    industries: orSuggested(industries, t('onboard.industrySuggestions')),
  };
}

export function useOfferedTopics(): UserOnboardingRecord['interest_options'] {
  const own = useAuthStore(({ onboarding }) => onboarding?.interest_options) ?? [];
  // Only signed-in users may load the preset topics.
  const authed = useAuthStore((session) => session.authed);
  const { value: presets = [] } = useLoaded(authed ? 'presets' : undefined, () =>
    loadPresetKeywords(),
  );
  // An empty list counts as no suggestions. Until the presets have loaded, the result is empty as
  // well.
  return own.length > 0 ? own : presets;
}
