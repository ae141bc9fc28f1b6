/*
 * Raises toasts through sonner, in the toaster that `toasterId` selects. `show` dismisses the last
 * toast that isn't persistent, builds the body, and returns a function that dismisses the new
 * toast. A click on the action goes through `run`, which awaits the action and then dismisses the
 * toast, unless a persistent one has failed.
 */
import { toast } from 'sonner';
import { DiagnosticsCopyButton } from './DiagnosticsCopyButton.tsx';
import { ToastActionButton } from './ToastActionButton.tsx';
import { toastMarks } from './toastMarks.tsx';
import type { ShowToast, ToastKind } from './useToast.ts';

/** How long a toast stays, in milliseconds. One with something to press stays longer. */
const durations: Record<ToastKind | 'withAction', number> = {
  success: 4000,
  info: 4000,
  warning: 6000,
  error: 6000,
  loading: Infinity,
  withAction: 8000,
};

/** The toasts of one host: a new one replaces the last, persistent ones stay. */
export function createToasts(toasterId: string): { show: ShowToast; dismissAll: () => void } {
  // `dismissAll` needs these ids, because `lastId` never refers to a persistent toast.
  const persistentIds = new Set<string | number>();
  let lastId: string | number | undefined;

  const dismiss = (id: string | number) => {
    toast.dismiss(id);
    persistentIds.delete(id);
  };

  const show: ShowToast = (message, kind, options = {}) => {
    const { persistent = false, action, diagnostics, className } = options;
    // Without an id, sonner would dismiss all toasts, so `undefined` must not get through.
    if (!persistent && lastId !== undefined) toast.dismiss(lastId);
    const spoken = <div role={kind === 'error' ? 'alert' : 'status'}>{message}</div>;
    const body = diagnostics ? (
      <div className="vl-toast__body">
        {spoken}
        <DiagnosticsCopyButton text={diagnostics} />
      </div>
    ) : (
      spoken
    );

    // With `raised`, sonner updates that toast in place. Without it, the key is left out and
    // sonner assigns a new id.
    const raise = (duration: number, raised?: string | number): string | number =>
      toast(body, {
        ...(raised !== undefined && { id: raised }),
        toasterId,
        duration,
        className,
        icon: toastMarks[kind],
        classNames: { icon: `vl-toast__mark--${kind}` },
        action: action && <ToastActionButton action={action} run={run} />,
      });
    const run = async () => {
      // Lifts the time limit, so that the toast doesn't expire during a slow action. `id` is set
      // below, before any click can get here.
      if (!persistent) raise(Infinity, id);
      try {
        await action!.onClick();
      } catch {
        // Whoever offered the action reports its failure. A persistent toast offers it again.
        if (persistent) return;
      }
      dismiss(id);
    };

    // An error normally stays 6000 ms, but 8000 ms if it has diagnostics to copy.
    const duration = durations[action || diagnostics ? 'withAction' : kind];
    const id = raise(persistent ? Infinity : duration);
    if (persistent) persistentIds.add(id);
    else lastId = id;
    return () => dismiss(id);
  };

  const dismissAll = () => {
    // `dismiss` deletes from the set during this loop, which a JavaScript `Set` allows without
    // skipping entries.
    for (const id of persistentIds) dismiss(id);
    if (lastId !== undefined) toast.dismiss(lastId);
  };
  return { show, dismissAll };
}
