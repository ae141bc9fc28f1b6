import { useEffect, useEffectEvent, useRef } from 'react';
import { holdReloads } from '#base/chunkReload.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { hasTypedWords } from '#ui/environment/typedWords.ts';
import { useTranslation } from '#texts/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** A part that a deployment has taken away needs a new page. Whoever has typed something says when. */
export function ReloadQuestion() {
  const { t } = useTranslation();
  const showToast = useToast();
  const path = useCurrentPath();
  const allow = useRef<() => void>(undefined);

  const untilAllowed = useEffectEvent(() => {
    if (!hasTypedWords()) return undefined;
    return new Promise<void>((resolve) => {
      const isAsked = allow.current !== undefined;
      allow.current = resolve;
      if (isAsked) return;
      showToast(t('errors.reloadForUpdate'), 'warning', {
        persistent: true,
        action: { label: t('errors.crashReload'), onClick: () => allow.current?.() },
        onClose: () => (allow.current = undefined),
      });
    });
  });
  useEffect(() => holdReloads(() => untilAllowed()), []);
  // Where the words were, another page stands now.
  useEffect(() => {
    if (!hasTypedWords()) allow.current?.();
  }, [path]);
  return null;
}
