import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useTranslation } from '#i18n/texts.ts';
import { Toast } from './Toast.tsx';
import { openToastsToKeyboard } from './toastFocus.ts';
import { useFrameMounted } from './toastPlace.ts';
import { createToasts, type Toasts } from './toasts.ts';
import { ToastContext } from './useToast.ts';

/** Shows the toasts of one provider. Only the last one is visible, and persistent toasts wait behind it. */
function Toaster({ toasts: { raised, dismiss } }: { toasts: Toasts }) {
  const { t } = useTranslation();
  const { toasts } = useStore(raised);
  const framed = useFrameMounted();
  useEffect(openToastsToKeyboard, []);
  const list = useRef<HTMLOListElement>(null);
  // On phones, `FloatingNotices` makes room for persistent toasts, so that they don't cover the title of the page.
  useLayoutEffect(() => {
    if (!toasts.some(({ persistent }) => persistent)) return undefined;
    const { style } = document.documentElement;
    style.setProperty('--vl-toast-height', `${list.current!.clientHeight}px`);
    return () => void style.removeProperty('--vl-toast-height');
  }, [toasts]);
  return (
    // Screen readers announce a live region even while an open dialog hides the rest of the page from them.
    <section
      className="vl-toaster"
      data-framed={framed}
      aria-live="polite"
      aria-label={t('topbar.notifications')}
    >
      <ol ref={list}>
        {toasts.map((toast) => (
          <Toast key={toast.id} toast={toast} onDismiss={dismiss} />
        ))}
      </ol>
    </section>
  );
}

/** Shows the toasts of all components inside. They don't replace the toasts of an outer provider. */
export function ToastProvider({ children }: { children: ReactNode }) {
  const [toasts] = useState(createToasts);
  return (
    <ToastContext value={toasts.show}>
      {children}
      <Toaster toasts={toasts} />
    </ToastContext>
  );
}
