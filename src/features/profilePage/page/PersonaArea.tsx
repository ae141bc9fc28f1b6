/*
 * Shows the persona card once the questionnaire is completed, and otherwise an entry that calls
 * `onStart`. Onboarding data and its error come from the profile store through `LoadedView`, which
 * also gets the function that loads them again. A completed questionnaire without a personality
 * renders nothing inside the view.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { PersonaPreviewEntry } from '../coldStart/PersonaPreviewEntry.tsx';
import { PersonaCard } from '../persona/PersonaCard.tsx';
import { PersonalityRetakeButton } from '../persona/PersonalityRetakeButton.tsx';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';

/** Who the user is, or the way to find out. */
export function PersonaArea({ onStart }: { onStart: () => void }) {
  const user = useAuthStore((store) => store.user);
  const { onboarding, onboardingError, loadOnboarding } = useProfileStore();
  return (
    <LoadedView
      loaded={{
        value: onboarding,
        error: onboardingError,
        // Waits for the request but drops its result, because the new value arrives through the
        // store.
        reload: async () => void (await loadOnboarding()),
      }}
      placeholder={<Skeleton className="h-56 rounded-lg" />}
    >
      {({ status, personality }) =>
        status === 'completed' ? (
          personality && (
            <PersonaCard
              personality={personality}
              nickname={getUserDisplayName(user)}
              action={<PersonalityRetakeButton />}
            />
          )
        ) : (
          <PersonaPreviewEntry onStart={onStart} />
        )
      }
    </LoadedView>
  );
}
