import { useCallback, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { unspaced } from '#base/unspaced.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import {
  ArrowRightIcon,
  XIcon,
  CheckIcon,
  InfoIcon,
  LoaderCircleIcon,
  TriangleAlertIcon,
} from '#ui/icons/icons.ts';
import { DiagnosticsCopyButton } from './DiagnosticsCopyButton.tsx';
import type { RaisedToast } from './toasts.ts';
import { useSwipeAway } from './useSwipeAway.ts';
import type { ToastKind } from './useToast.ts';

const toastMarks: Record<ToastKind, ReactNode> = {
  success: <CheckIcon size={16} />,
  error: <XIcon size={16} />,
  info: <InfoIcon size={16} />,
  warning: <TriangleAlertIcon size={16} />,
  loading: <LoaderCircleIcon size={16} className="animate-spin" />,
};

/**
 * Matches a toast that the user is using. A toast may appear under the pointer and get the next click, so pointing at its
 * text or clicking on it doesn't count.
 */
const inUse = ':has(button:hover, :focus-visible), :focus-visible';

/** How long a toast stays at least. A toast with a button stays longer. */
const durationsMs: Record<ToastKind | 'withAction', number> = {
  success: 4000,
  info: 4000,
  warning: 6000,
  error: 6000,
  loading: Infinity,
  withAction: 8000,
};

/** Returns how long a slow reader needs for a text. */
const readingTimeMs = (text: string): number =>
  1000 + text.length * (unspaced.test(text) ? 200 : 80);

interface ToastProps {
  toast: RaisedToast;
  onDismiss: (id: number) => void;
}

/**
 * A short message that disappears after some time, but not while the user points at one of its buttons or has moved the
 * focus to it with the keyboard, or while the page is hidden.
 */
export function Toast({ toast, onDismiss }: ToastProps) {
  const { id, message, kind, persistent, action, onClose, diagnostics, leaving } = toast;
  const { t } = useTranslation();
  const [running, runAlone] = useOneAtATime();
  const element = useRef<HTMLLIElement>(null);
  // Show an error at the left while a dialog is open, so that the toast doesn't cover the dialog's buttons. A sheet that
  // is hidden during a save comes back after the error, so it counts, too.
  const [aside] = useState(
    () => kind === 'error' && (isDialogOpen() || document.querySelector('.vl-sheet') !== null),
  );
  const dismiss = useCallback(() => {
    onClose?.();
    onDismiss(id);
  }, [onClose, onDismiss, id]);
  const swipe = useSwipeAway(dismiss);
  const duration = durationsMs[action || diagnostics ? 'withAction' : kind];
  const stays = persistent || running || duration === Infinity;
  // A layout effect stops the timer at the moment in which the element is removed.
  useLayoutEffect(() => {
    if (stays) return;
    const leave = () => {
      if (!element.current!.matches(inUse) && !document.hidden) dismiss();
    };
    const timer = setInterval(
      leave,
      Math.max(duration, readingTimeMs(element.current!.textContent)),
    );
    return () => clearInterval(timer);
  }, [stays, duration, dismiss]);

  async function run() {
    try {
      await action!.onClick();
    } catch {
      // The function that runs the action reports its failure. A persistent toast stays, so that the user can try
      // again.
      if (persistent) return;
    }
    dismiss();
  }

  return (
    <li
      ref={element}
      className={cn('vl-toast', toast.className)}
      data-leaving={leaving}
      data-aside={aside || undefined}
      data-lasting={persistent || undefined}
      tabIndex={-1}
      {...swipe}
    >
      <span aria-hidden className={`vl-toast__mark vl-toast__mark--${kind}`}>
        {toastMarks[kind]}
      </span>
      <div className={cn('vl-toast__content', diagnostics && 'vl-toast__body')}>
        <div role={kind === 'error' ? 'alert' : 'status'}>{message}</div>
        {diagnostics && <DiagnosticsCopyButton text={diagnostics} />}
      </div>
      {action && (
        <button
          type="button"
          className="vl-toast__action vl-reach"
          aria-label={action.label}
          data-tooltip={action.label}
          disabled={running}
          onClick={() => runAlone(run)}
        >
          {action.icon ?? <ArrowRightIcon size={16} />}
          {action.label}
        </button>
      )}
      <button
        type="button"
        className="vl-toast__close vl-reach"
        aria-label={t('common.close')}
        onClick={dismiss}
      >
        <XIcon size={14} />
      </button>
    </li>
  );
}
