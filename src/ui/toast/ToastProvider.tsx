import { type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useTranslation } from '#i18n/texts.ts';
import { Toast } from './Toast.tsx';
import { openToastsToKeyboard } from './toastFocus.ts';
import { useFrameMounted } from './toastPlace.ts';
import { createToasts, type Toasts } from './toasts.ts';
import { ToastContext } from './useToast.ts';

/** Where the toasts of one provider appear: the last is seen, and those that stay wait behind it. */
function Toaster({ toasts: { raised, dismiss } }: { toasts: Toasts }) {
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

/** Gives everything below it toasts of its own, which never replace those of the page behind. */
export function ToastProvider({ children }: { children: ReactNode }) {
  const [toasts] = useState(createToasts);
  return (
    <ToastContext value={toasts.show}>
      {children}
      <Toaster toasts={toasts} />
    </ToastContext>
  );
}
