import { useEffect } from 'react';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { recordProfileAction } from '#transport/telemetry/behaviorAnalytics.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';

/** Loads what the profile page shows. Returns a function that loads the profile again, also after an error. */
export function useProfileData(): () => Promise<void> {
  const { language } = useTranslation();
  const { loadProfile, loadOnboarding } = useProfileStore.getState();
  const isLoaded = useProfileStore(({ profile }) => profile !== undefined);

  // The service writes the profile in the language of the request, so load it again when the language changes.
  useEffect(() => {
    void loadOnboarding();
    void loadProfile();
  }, [loadOnboarding, loadProfile, language]);

  // Load the todos before the user opens their tab.
  useEffect(() => {
    const { loadTodos } = usePersonalizationStore.getState();
    void loadTodos({ status: 'pending' });
    void loadTodos({ status: 'completed' });
  }, []);

  useEffect(() => {
    if (isLoaded) recordProfileAction('viewed');
  }, [isLoaded]);

  // After an error, the store loads the profile again only with `force`.
  const reload = async () => {
    await Promise.all([loadProfile({ force: true }), loadOnboarding()]);
  };
  // A refresh could disturb the user in an open dialog.
  useRevalidation(reload, { canRefresh: () => !isDialogOpen() });
  return reload;
}
