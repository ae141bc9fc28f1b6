import { useEffect, useEffectEvent, useRef } from 'react';
import { holdReloads } from '#base/reloadHolds.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { hasTypedWords } from '#ui/environment/typedWords.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Asks the user before an automatic reload that would delete typed text. */
export function ReloadQuestion() {
  const { t } = useTranslation();
  const showToast = useToast();
  const path = useCurrentPath();
  const allowReload = useRef<() => void>(undefined);

  const ask = useEffectEvent((resolve: () => void) => {
    const isAsked = allowReload.current !== undefined;
    allowReload.current = resolve;
    if (isAsked) return;
    showToast(t('errors.reloadForUpdate'), 'warning', {
      persistent: true,
      action: { label: t('errors.crashReload'), onClick: () => allowReload.current?.() },
      onClose: () => (allowReload.current = undefined),
    });
  });
  useEffect(() => {
    const untilFree = () => new Promise<void>((resolve) => ask(resolve));
    return holdReloads({ isNeeded: hasTypedWords, untilFree });
  }, []);
  // Allow a pending reload if the user has left the page with the typed text.
  useEffect(() => {
    if (!hasTypedWords()) allowReload.current?.();
  }, [path]);
  return null;
}
