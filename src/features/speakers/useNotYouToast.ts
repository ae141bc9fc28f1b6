import { useCallback } from 'react';
import { t } from '#i18n/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Returns a function that shows that a renamed speaker no longer counts as the user. Only the user can know whether the
 * new name is their own, so the toast has a button that calls `restore`.
 */
export function useNotYouToast(): (name: string, restore: () => Promise<unknown>) => void {
  const show = useToast();
  return useCallback(
    (name, restore) => {
      const isSameSession = sessionGuard();
      const onClick = () => (isSameSession() ? restore() : undefined);
      show(t('speakerReview.notYou', { name }), 'info', {
        action: { label: t('speakerReview.thatsMe'), onClick },
      });
    },
    [show],
  );
}
