import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useTranslation } from '#texts/texts.ts';
import { Toast } from './Toast.tsx';
import { openToastsToKeyboard } from './toastFocus.ts';
import { useFrameMounted } from './toastPlace.ts';
import type { Toasts } from './toasts.ts';

/** Where the toasts of one provider appear: the last is seen, and those that stay wait behind it. */
export function Toaster({ toasts: { raised, dismiss } }: { toasts: Toasts }) {
  const { t } = useTranslation();
  const { toasts } = useStore(raised);
  const framed = useFrameMounted();
  useEffect(openToastsToKeyboard, []);
  return (
    // A live region is heard beside an open window too, which hides all else from screen readers.
    <section
      className="vl-toaster"
      data-framed={framed}
      aria-live="polite"
      aria-label={t('topbar.notifications')}
    >
      <ol>
        {toasts.map((toast) => (
          <Toast key={toast.id} toast={toast} onDismiss={dismiss} />
        ))}
      </ol>
    </section>
  );
}
