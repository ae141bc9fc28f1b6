import type { ReactNode } from 'react';
import { createStore } from 'zustand';
import type { ShowToast, ToastKind, ToastOptions } from './useToast.ts';

export interface RaisedToast extends ToastOptions {
  id: number;
  message: ReactNode;
  kind: ToastKind;
  /** Set while the toast is fading out. */
  leaving?: boolean;
}

/** How long a toast takes to fade out. */
const leaveTimeMs = 200;

let isMuted = false;

/** While toasts are muted, new ones are ignored. */
export const muteToasts = (muted: boolean): void => void (isMuted = muted);

/**
 * Creates the list of toasts of one provider. The last toast in the list is visible. A new toast replaces earlier ones,
 * except for persistent toasts. "Saving…" replaces none, because it could hide an error that nobody has read yet.
 */
export function createToasts() {
  const raised = createStore<{ toasts: RaisedToast[] }>(() => ({ toasts: [] }));
  const change = (next: (toasts: RaisedToast[]) => RaisedToast[]) =>
    raised.setState(({ toasts }) => ({ toasts: next(toasts) }));
  let lastId = 0;

  function dismiss(id: number): void {
    change((toasts) =>
      toasts.map((toast) => (toast.id === id ? { ...toast, leaving: true } : toast)),
    );
    setTimeout(() => change((toasts) => toasts.filter((toast) => toast.id !== id)), leaveTimeMs);
  }

  const show: ShowToast = (message, kind, options = {}) => {
    if (isMuted) return () => {};
    const id = (lastId += 1);
    const isLasting = options.persistent || kind === 'loading';
    if (!isLasting) {
      for (const toast of raised.getState().toasts) if (!toast.persistent) dismiss(toast.id);
    }
    const toast = { ...options, id, message, kind };
    change((toasts) => {
      // A lasting toast can wait behind a toast that disappears after some time.
      const canWait = isLasting && !options.urgent;
      const inFront = canWait ? toasts.filter(({ persistent }) => !persistent) : [];
      return [...toasts.filter((each) => !inFront.includes(each)), toast, ...inFront];
    });
    return () => dismiss(id);
  };
  return { raised, show, dismiss };
}

export type Toasts = ReturnType<typeof createToasts>;
